// Steps that change how a screen behaves as long as their list runs: the time of a fight, lists that stand still, taps
// that do something else.
#pragma once

#include <string>

#include "tutorial/StatefulAction.h"

namespace qorv {

class Button;
class Component;
class LocalizationText;
class LogSubSystem;
class Routine;
class ScrollView;
class WorldMap_RegionOverride;
namespace ServerShared {
class ResultList;
}

class TurnOffTimerUIAction : public StatefulAction {
  QORV_TYPE(TurnOffTimerUIAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  bool m_bCombatComplete = false;
};

class TurnOnTimerUIAction : public StatefulAction {
  QORV_TYPE(TurnOnTimerUIAction, StatefulAction)
 public:
  void Start() override;
};

// The fight takes as long as the player needs. It waits for its end.
class DisableCombatTimerAction : public StatefulAction {
  QORV_TYPE(DisableCombatTimerAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
};

// The first list of a screen stands still at its beginning.
class DisableScrollingAction : public StatefulAction {
  QORV_TYPE(DisableScrollingAction, StatefulAction)
 public:
  static LogSubSystem& SubSys;

  DisableScrollingAction();
  ~DisableScrollingAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  const Component* FindPanel() const;
  static Routine FreezeCR(Ref<DisableScrollingAction> a_self, Ref<ScrollView> a_list);

  std::string m_panelType;  // class of the screen

  Ref<ScrollView> m_scrollRect;
  bool m_isFrozen = false;
  bool m_scrollhorizontal = false;  // as they were
  bool m_scrollvertical = false;
};

// A tap on a button has other effects than the content says. What code listens for still happens.
class OverrideButtonAction : public StatefulAction {
  QORV_TYPE(OverrideButtonAction, StatefulAction)
 public:
  OverrideButtonAction();
  ~OverrideButtonAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  void OnClicked();

  std::string m_btnName;
  Ref<ServerShared::ResultList> m_action;

  Ref<Button> m_btn;
};

// A region of the map tells something in place of opening.
class OverridePvPRegionAction : public StatefulAction {
  QORV_TYPE(OverridePvPRegionAction, StatefulAction)
 public:
  OverridePvPRegionAction();
  ~OverridePvPRegionAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  int32_t m_regionID = 0;
  Ref<LocalizationText> m_floatyText;

  Ref<WorldMap_RegionOverride> m_regionOverride;
};

}  // namespace qorv
