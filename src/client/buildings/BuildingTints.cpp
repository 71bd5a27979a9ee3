#include "client/buildings/BuildingTints.h"

#include "engine/animation/Animator.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BuildingTintCurveBehaviour) {}
QORV_DESCRIBE(ShieldComponentGather) {
  QORV_FIELDS(m_animator);
}
QORV_DESCRIBE(RangeIndicatorTintBehaviour) {
  QORV_FIELDS(m_unselectedColor);
}

bool BuildingTintCurveBehaviour::MayFlash() {
  constexpr float c_pause = 0.5f;
  if (Clock::Game() < m_nextFlash) return false;
  m_nextFlash = Clock::Game() + c_pause;
  return true;
}

ShieldComponentGather::ShieldComponentGather() = default;
ShieldComponentGather::~ShieldComponentGather() = default;

}  // namespace qorv
