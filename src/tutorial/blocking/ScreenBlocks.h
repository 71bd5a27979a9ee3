// Steps that switch parts of single screens off as long as their list runs, whatever some of them were before.
#pragma once

#include <string>
#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class Button;
class ResourceBarPanel;
class SceneObject;

// The summary of a fight stays until the step is over.
class BlockCombatSummaryViewClickAction : public StatefulAction {
  QORV_TYPE(BlockCombatSummaryViewClickAction, StatefulAction)
 public:
  static constexpr const char* m_buttonObjectName = "BG";

  BlockCombatSummaryViewClickAction();
  ~BlockCombatSummaryViewClickAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  Ref<SceneObject> m_background;
};

class BlockFadePanelClickAction : public StatefulAction {
  QORV_TYPE(BlockFadePanelClickAction, StatefulAction)
 public:
  static constexpr const char* m_clickPanelName = "FadePanel";

  BlockFadePanelClickAction();
  ~BlockFadePanelClickAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  bool m_turnOffGO = false;

  Ref<SceneObject> m_panel;
};

// A tap beside what is open no longer closes it.
class BlockHUDClickBarrierAction : public StatefulAction {
  QORV_TYPE(BlockHUDClickBarrierAction, StatefulAction)
 public:
  BlockHUDClickBarrierAction();
  ~BlockHUDClickBarrierAction() override;

  void Start() override;
  void CleanUp() override;

 private:
  std::string m_attachedTo;  // whose child it is; empty: there is one for all
  std::string m_hudClickBarrierName = "HUDClickBarrier";

  Ref<SceneObject> m_barrier;
};

class BlockLockSmithInteractionAction : public StatefulAction {
  QORV_TYPE(BlockLockSmithInteractionAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override { m_buttons.Restore(); }

 private:
  LockedControls m_buttons;
};

// Cards that were turned over show no details on that screen any more, also afterwards.
class BlockMeteorCrystalInteractionOnRevealAction : public StatefulAction {
  QORV_TYPE(BlockMeteorCrystalInteractionOnRevealAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
};

class TurnOffUIElementAction : public StatefulAction {
  QORV_TYPE(TurnOffUIElementAction, StatefulAction)
 public:
  TurnOffUIElementAction();
  ~TurnOffUIElementAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::string m_objectToTurnOff;

  Ref<SceneObject> m_element;
};

// What units are good and bad against, in the army bar; it stays off.
class TurnOffGoodBadAgainstAction : public StatefulAction {
  QORV_TYPE(TurnOffGoodBadAgainstAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
};

class TurnOffResourceButtonsAction : public StatefulAction {
  QORV_TYPE(TurnOffResourceButtonsAction, StatefulAction)
 public:
  TurnOffResourceButtonsAction();
  ~TurnOffResourceButtonsAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::vector<Ref<ResourceBarPanel>> m_bars;
};

// Afterwards the player's filter is on, whatever he had chosen.
class TurnOffSmartFilterAction : public StatefulAction {
  QORV_TYPE(TurnOffSmartFilterAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

class UMVClickBlockerAction : public StatefulAction {
  QORV_TYPE(UMVClickBlockerAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

}  // namespace qorv
