// Steps that leave only some buttons or toggles usable, or switch some off, as long as their list runs. They know what
// is there when they start: a bubble that is listed after such a step can be closed, one before it is locked, too.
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

// Locks the named ones. It starts when all of them can be used.
class DeactivateButtonAction : public ControlSwitchAction {
  QORV_TYPE(DeactivateButtonAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
};

// Locks all buttons but the named ones, those that are always on, and those of message boxes.
class ButtonInteractableAction : public ControlSwitchAction {
  QORV_TYPE(ButtonInteractableAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
  std::vector<std::string> m_errorMsgBoxBtnNames{"MessageBoxButton_Green", "MessageBoxButton_Red"};
};

// Locks all toggles but the named ones.
class ToggleInteractableAction : public ControlSwitchAction {
  QORV_TYPE(ToggleInteractableAction, ControlSwitchAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_toggleNames;
};

}  // namespace qorv
