#include "simulation/effects/CombatEffectData.h"

#include "foundation/types/Describe.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatEffectData) {}
QORV_DESCRIBE(CombatEffectRadiusAreaData) {}
QORV_DESCRIBE(CombatEffectRectangleAreaData) {}
QORV_DESCRIBE(CombatEffectTargetData) {}

CombatEffectTargetData::CombatEffectTargetData() = default;
CombatEffectTargetData::~CombatEffectTargetData() = default;

}  // namespace qorv
