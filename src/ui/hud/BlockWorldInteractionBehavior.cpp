#include "ui/hud/BlockWorldInteractionBehavior.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BaseBlockWorldInteractionBehavior) {}

QORV_DESCRIBE(BlockWorldInteractionBehavior) {
  type.Add("useInvisibleBarrier", &Self::useInvisibleBarrier);
  type.Add("m_gameObjectStateOnHide", &Self::m_gameObjectStateOnHide);
}

void BlockWorldInteractionBehavior::Hide() {
  NotBuilt("BlockWorldInteractionBehavior::Hide");
}
void BlockWorldInteractionBehavior::OnEnabled() {
  NotBuilt("BlockWorldInteractionBehavior::OnEnabled");
}
void BlockWorldInteractionBehavior::OnDisabled() {
  NotBuilt("BlockWorldInteractionBehavior::OnDisabled");
}

}  // namespace qorv
