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

void CombatEffectTargetData::HandToPresentation() {
  m_presentationImpactList.insert(m_presentationImpactList.end(), m_effectedTargets.begin(), m_effectedTargets.end());
  m_effectedTargets.clear();
}

}  // namespace qorv
