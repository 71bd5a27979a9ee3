/*
 * Passes a button tap on to a method named in data, offering it to one component after another
 * until a call succeeds.
 */
#include "ui/widgets/CallAbove.h"

#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CallAbove) {
  QORV_FIELDS(m_method);
}

void CallAbove::OnCreated() {
  if (Button* button = Get<Button>()) button->onClick.Add(this, &CallAbove::Call);
}

void CallAbove::Call() {
  for (SceneObject* object = &Owner(); object; object = object->Parent()) {
    // Loops over a copy, because the called method may change the components.
    for (const Ref<Component>& component : std::vector(object->Components())) {
      if (component && component.Get() != this && component->Component::Call(m_method)) return;
    }
  }
}

}  // namespace qorv
