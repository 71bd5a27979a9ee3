// Steps that change the behaviour of a screen, for example the combat timer, scrolling, or what a button does. Changes
// of scrolling, buttons and regions end with their StatefulActionList.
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

// Gives the player unlimited time for the fight. The step succeeds when the fight has ended.
class DisableCombatTimerAction : public StatefulAction {
  QORV_TYPE(DisableCombatTimerAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
};

// Scrolls the first list of a screen to its beginning and disables scrolling.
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

  std::string m_panelType;  // the class name of the screen

  Ref<ScrollView> m_scrollRect;
  bool m_isFrozen = false;
  bool m_scrollhorizontal = false;  // the previous values, restored by CleanUp
  bool m_scrollvertical = false;
};

// Replaces the calls that the content has bound to a button by other results. Listeners that were added in code are
// still called.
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

// A tap on the region shows a text instead of opening the region.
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
