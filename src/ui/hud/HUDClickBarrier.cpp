#include "ui/hud/HUDClickBarrier.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(HUDClickBarrier) {
  type.Add("m_animator", &Self::m_animator);
}

void HUDClickBarrier::Register(BlockWorldInteractionBehavior* /*a_blocker*/) {
  NotBuilt("HUDClickBarrier::Register");
}
void HUDClickBarrier::Unregister(BlockWorldInteractionBehavior* /*a_blocker*/) {
  NotBuilt("HUDClickBarrier::Unregister");
}
void HUDClickBarrier::OnCreated() {
  NotBuilt("HUDClickBarrier::OnCreated");
}
void HUDClickBarrier::OnPointerClick(PointerData& /*a_data*/) {
  NotBuilt("HUDClickBarrier::OnPointerClick");
}
void HUDClickBarrier::Show(bool /*a_invisible*/) {
  NotBuilt("HUDClickBarrier::Show");
}
void HUDClickBarrier::Hide() {
  NotBuilt("HUDClickBarrier::Hide");
}

}  // namespace qorv
