/*
 * Hides an object at once and then passes it to the engine's Destroy; when there is no parent,
 * DestroyParent does nothing.
 */
#include "ui/widgets/DestroySelf.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DestroySelf) {
  QORV_METHODS(Destroy, DestroyParent);
}

static void TakeAway(SceneObject* a_object) {
  if (!a_object) return;
  a_object->SetActive(false);
  Destroy(a_object);
}

void DestroySelf::Destroy() {
  TakeAway(&Owner());
}
void DestroySelf::DestroyParent() {
  TakeAway(Owner().Parent());
}

}  // namespace qorv
