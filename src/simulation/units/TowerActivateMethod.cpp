#include "simulation/units/TowerActivateMethod.h"

#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/Distances.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(TowerActivateMethod) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_activateType, m_frameDelay, m_activationRadius, m_targetTypes);
}
QORV_DESCRIBE_ENUM(TowerActivateType) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(TowerActivateType, Immediate, TimeDelay, ProximityDelay);
}

bool TowerActivateMethod::EvaluateActivation(const IDefenseBuilding& a_tower, const BuildingInstance& a_towerInstance,
                                             const Attackers& a_attackers, int32_t& a_delay) const {
  switch (m_activateType) {
    case TowerActivateType::ProximityDelay:
      return EvalProximityActivation(a_attackers, a_towerInstance.Position());
    case TowerActivateType::TimeDelay:
      return !a_tower.Paused() && ++a_delay >= m_frameDelay;
    case TowerActivateType::Immediate:
      break;
  }
  return true;
}

bool TowerActivateMethod::EvalProximityActivation(const Attackers& a_attackers, FixedVector3 a_towerPosition) const {
  const FixedValue radiusSquared = m_activationRadius * m_activationRadius;
  for (const Ref<UnitInstance>& attacker : a_attackers) {
    if (AreFurtherApart(attacker->Position(), a_towerPosition, m_activationRadius)) continue;
    if (IsValidTarget(*attacker) && (attacker->Position() - a_towerPosition).SqrMagnitude() <= radiusSquared) {
      return true;
    }
  }
  return false;
}
// Does not check whether the unit is alive or can be targeted.
bool TowerActivateMethod::IsValidTarget(const UnitInstance& a_target) const {
  return IsWithin(a_target.MovementType(), m_targetTypes);
}

}  // namespace qorv
