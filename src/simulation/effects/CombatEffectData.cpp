#include "simulation/effects/CombatEffectData.h"

#include "foundation/types/Describe.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatEffectData) {}
QORV_DESCRIBE(CombatEffectRadiusAreaData) {}
QORV_DESCRIBE(CombatEffectRectangleAreaData) {}
QORV_DESCRIBE(CombatEffectTargetData) {}

CombatEffectTargetData::CombatEffectTargetData() : m_effectedTargets(std::make_shared<Targets>()) {}
CombatEffectTargetData::~CombatEffectTargetData() = default;

std::shared_ptr<CombatEffectTargetData::Targets> CombatEffectTargetData::BeginAnew() {
  return std::exchange(m_effectedTargets, std::make_shared<Targets>());
}

void CombatEffectTargetData::MoveTo(Targets& a_list) {
  a_list.insert(a_list.end(), m_effectedTargets->begin(), m_effectedTargets->end());
  m_effectedTargets->clear();
}

}  // namespace qorv
