/*
 * Lets rules test the instances of a combat result in two steps: ValidateRequirement checks that
 * the records exist, and TestRequirement then reads them without a null check, so it must come
 * second.
 */
#include "simulation/effects/targets/CombatTargetRequirement.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatTargetRequirement) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetSelector);
}
QORV_DESCRIBE(ReqTargetIsBuildingType) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_type);
}
QORV_DESCRIBE(ReqTargetCanAttackSource) {
  type.Namespace("QorvSim.Common");
}

bool CombatTargetRequirement::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  return a_participant.GetDataByType<CombatResultTargetData>() != nullptr;
}

bool CombatTargetRequirement::TestRequirement(ServerShared::EventParticipant& a_participant) {
  TargetableInstance* instance = a_participant.GetDataByType<CombatResultTargetData>()->GetTarget(m_targetSelector);
  // A selector that yields no instance fails the requirement.
  return instance && EvaluateTarget(*instance);
}

bool ReqTargetIsBuildingType::EvaluateTarget(TargetableInstance& a_target) {
  auto* building = As<BuildingInstance>(&a_target);
  // Units fail here even if m_type is ALL, since the cast is tested first.
  return building && IsOfBuildingType(*building, m_type);
}

bool ReqTargetCanAttackSource::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  return record && record->m_target && record->m_source;
}

bool ReqTargetCanAttackSource::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  // The target is asked about the source, so swapping the two would test the opposite direction of
  // attack.
  return record->m_target->IsTargetValidType(record->m_source.Get());
}

}  // namespace qorv
