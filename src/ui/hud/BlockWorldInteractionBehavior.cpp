#include "ui/hud/BlockWorldInteractionBehavior.h"

#include "foundation/types/Describe.h"
#include "ui/hud/HUDClickBarrier.h"

namespace qorv {

QORV_DESCRIBE(BaseBlockWorldInteractionBehavior) {}

QORV_DESCRIBE(BlockWorldInteractionBehavior) {
  QORV_FIELDS(useInvisibleBarrier, m_gameObjectStateOnHide);
}

void BlockWorldInteractionBehavior::OnEnabled() {
  HUDClickBarrier* barrier = HUDClickBarrier::Instance();
  if (barrier) barrier->Register(this);
}

void BlockWorldInteractionBehavior::OnDisabled() {
  if (HUDClickBarrier::HasInstance()) HUDClickBarrier::Instance()->Unregister(this);
}

void BlockWorldInteractionBehavior::Hide() {
  if (OnHideCallback) {
    OnHideCallback();
  } else {
    Owner().SetActive(m_gameObjectStateOnHide);
  }
}

}  // namespace qorv
