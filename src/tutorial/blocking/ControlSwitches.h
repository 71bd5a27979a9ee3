// Steps that disable buttons or toggles while their StatefulActionList runs. They only affect controls that exist when
// the step starts. The close button of a speech bubble therefore stays usable if the bubble is listed after such a
// step, but not if it is listed before.
#pragma once

#include <string>
#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class ControlSwitchAction : public StatefulAction {
  QORV_TYPE(ControlSwitchAction, StatefulAction)
 public:
  void CleanUp() override { m_controls.Restore(); }

 protected:
  LockedControls m_controls;
};

// Disables the named buttons. Starts when all of them exist and are interactive.
class DeactivateButtonAction : public ControlSwitchAction {
  QORV_TYPE(DeactivateButtonAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
};

// Disables all buttons except the named ones, those in TutorialManager::AlwaysOnButtons and those of message boxes.
class ButtonInteractableAction : public ControlSwitchAction {
  QORV_TYPE(ButtonInteractableAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
  std::vector<std::string> m_errorMsgBoxBtnNames{"MessageBoxButton_Green", "MessageBoxButton_Red"};
};

// Disables all toggles except the named ones.
class ToggleInteractableAction : public ControlSwitchAction {
  QORV_TYPE(ToggleInteractableAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_toggleNames;
};

}  // namespace qorv
