#include "engine/screen/Button.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Button) {
  type.Namespace("Engine");
  QORV_FIELDS(onClick, onRefused, needsRest, isTab, isFinal);
  QORV_METHODS(Press);
}

void Button::Press() {
  if (Usable()) onClick.Raise();
}

// Removes the listeners, since they may hold references to the button.
void Button::OnDestroyed() {
  onClick.Clear();
  onRefused.Clear();
}

void Button::OnPointerClick(PointerData&) {
  if (!Interactive() && GroupsAllow()) {
    onRefused.Raise();
  } else {
    Press();
  }
}

}  // namespace qorv
