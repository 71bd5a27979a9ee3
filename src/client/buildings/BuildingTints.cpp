/*
 * Registers the tint and shield components with the fields that the .tree file sets: the shield's
 * animator and the unselected ring color.
 */
#include "client/buildings/BuildingTints.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BuildingTintCurveBehaviour) {}
QORV_DESCRIBE(ShieldComponentGather) {
  QORV_FIELDS(m_animator);
}
QORV_DESCRIBE(RangeIndicatorTintBehaviour) {
  QORV_FIELDS(m_unselectedColor);
}

ShieldComponentGather::ShieldComponentGather() = default;
ShieldComponentGather::~ShieldComponentGather() = default;

}  // namespace qorv
