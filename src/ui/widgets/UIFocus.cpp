/*
 * Takes the input focus when enabled and reports to the InputManager when closed or disabled.
 */
#include "ui/widgets/UIFocus.h"

#include "client/input/InputManager.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UIFocus) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(OnFocusLostThroughKeypress);
}

// If a handler of the event disables this object, OnDisabled has already called UIClosed, and it
// is called again here.
void UIFocus::CloseUI(bool /*a_force*/) {
  OnFocusLostThroughKeypress.Raise();
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
}

void UIFocus::OnEnabled() {
  InputManager* input = InputManager::Instance();
  if (!input) return;
  input->DeselectCurrentObject();
  input->GiveFocus(this);
}
void UIFocus::OnDisabled() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
}

}  // namespace qorv
