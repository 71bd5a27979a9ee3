#include "engine/screen/Button.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Button) {
  type.Namespace("Engine");
  type.Add("onClick", &Self::onClick);
  type.Add("onRefused", &Self::onRefused);
  type.Method("Press", &Self::Press);
}

void Button::Press() {
  if (Usable()) onClick.Raise();
}

void Button::OnPointerClick(PointerData&) {
  if (!Interactive() && GroupsAllow()) {
    onRefused.Raise();
  } else {
    Press();
  }
}

}  // namespace qorv
