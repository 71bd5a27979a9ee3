/*
 * Registers five presentation data types with the type system; the empty bodies add no fields to
 * them.
 */
#include "simulation/effects/presentation/CombatPresentationData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CombatEffectTimeData) {}
QORV_DESCRIBE(CombatEffectIndexData) {}
QORV_DESCRIBE(CombatEffectPulseData) {}
QORV_DESCRIBE(CombatEffectTintCurveData) {}
QORV_DESCRIBE(CombatImpactTintCurveData) {}

}  // namespace qorv
