/*
 * Filters the candidates of an effect by movement type, building type, template and relation to
 * the source. Every condition that is set must hold, and it fails if its record is missing.
 * Movement and building type are read from TargetEventData, the rest from CombatResultTargetData,
 * so both records must name the same candidate.
 */
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatTargetSelectRequirements) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_validMovementTypes, m_isNotSource, m_buildingType, m_templateIDs, m_citizenAndNotSourced);
}

// Types are bits and can be combined. A building that is both tower and star matches either bit,
// while FODDER matches only a building that is neither tower, star nor wall.
bool IsOfBuildingType(BuildingInstance& a_building, Enums::BuildingType a_types) {
  using enum Enums::BuildingType;
  if (a_types == ALL) return true;
  const auto includes = [&](Enums::BuildingType a_type) {
    return (static_cast<int32_t>(a_types) & static_cast<int32_t>(a_type)) != 0;
  };
  const bool isTower = a_building.Template()->IsDefenseBuilding();
  const bool isStar = a_building.Data->StarBuilding();
  const bool isWall = a_building.IsWall();
  return (isTower && includes(TOWER)) || (isStar && includes(STAR)) || (isWall && includes(WALL)) ||
         (!isTower && !isStar && !isWall && includes(FODDER));
}

bool CombatTargetSelectRequirements::TestRequirement(const GameEventParticipant& a_participant) const {
  if (m_validMovementTypes != EMovementType::None) {
    const auto* candidate = a_participant.GetDataByType<TargetEventData>();
    if (!candidate || !IsWithin(candidate->Unit()->MovementType(), m_validMovementTypes)) return false;
  }
  if (m_isNotSource) {
    const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
    // Compares the instances and not their templates, so another unit of the source's kind still
    // passes.
    if (!record || record->m_target == record->m_source) return false;
  }
  return CheckBuildingTypes(a_participant) && CheckTemplates(a_participant) && CheckCitizenAndNotSourced(a_participant);
}

bool CombatTargetSelectRequirements::CheckBuildingTypes(const GameEventParticipant& a_participant) const {
  if (m_buildingType == Enums::BuildingType::None) return true;
  const auto* candidate = a_participant.GetDataByType<TargetEventData>();
  auto* building = candidate ? As<BuildingInstance>(candidate->Unit()) : nullptr;
  // Units fail as soon as a building type is set.
  return building && IsOfBuildingType(*building, m_buildingType);
}

bool CombatTargetSelectRequirements::CheckTemplates(const GameEventParticipant& a_participant) const {
  if (m_templateIDs.empty()) return true;
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  TargetableInstance* target = record ? record->m_target.Get() : nullptr;
  int32_t templateID;
  if (const auto* building = As<BuildingInstance>(target)) {
    // For a building the id comes from its template data, for a unit from the instance. Other
    // kinds of targets fail, and so does a missing one.
    templateID = building->Template()->TemplateID;
  } else if (As<UnitInstance>(target)) {
    templateID = target->TemplateID();
  } else {
    return false;
  }
  return std::find(m_templateIDs.begin(), m_templateIDs.end(), templateID) != m_templateIDs.end();
}

bool CombatTargetSelectRequirements::CheckCitizenAndNotSourced(const GameEventParticipant& a_participant) const {
  if (!m_citizenAndNotSourced) return true;
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  if (!record || !record->m_source || !As<CitizenInstance>(record->m_target)) return false;
  // Template ids are compared only if the source is a unit. With a building as source, any citizen
  // passes.
  return !As<UnitInstance>(record->m_source) || record->m_source->TemplateID() != record->m_target->TemplateID();
}

}  // namespace qorv
