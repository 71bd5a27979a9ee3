#include "client/buildings/BuildingTints.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BuildingTintCurveBehaviour) {}
QORV_DESCRIBE(ShieldComponentGather) {
  type.Add("m_animator", &Self::m_animator);
}
QORV_DESCRIBE(RangeIndicatorTintBehaviour) {
  type.Add("m_unselectedColor", &Self::m_unselectedColor);
}

ShieldComponentGather::ShieldComponentGather() = default;
ShieldComponentGather::~ShieldComponentGather() = default;

}  // namespace qorv
