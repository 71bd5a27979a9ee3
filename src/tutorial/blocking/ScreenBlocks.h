// Steps that disable parts of a screen while their StatefulActionList runs. Some of them enable these parts at the end
// even if they were disabled before.
#pragma once

#include <string>
#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class ResourceBarPanel;
class SceneObject;

// Keeps the combat summary open: a tap on its background does not close it.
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

// Prevents a tap outside of an open panel from closing it.
class BlockHUDClickBarrierAction : public StatefulAction {
  QORV_TYPE(BlockHUDClickBarrierAction, StatefulAction)
 public:
  BlockHUDClickBarrierAction();
  ~BlockHUDClickBarrierAction() override;

  void Start() override;
  void CleanUp() override;

 private:
  std::string m_attachedTo;  // the name of the barrier's parent; empty: the barrier that all panels share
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

// Disables the details of the crystals that OpenMeteorUI reveals. They stay disabled after the step.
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

// Hides the buttons in the army bar that show what a unit is good and bad against. They stay hidden after the step.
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

// CleanUp turns the smart filter on, even if the player had turned it off.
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
