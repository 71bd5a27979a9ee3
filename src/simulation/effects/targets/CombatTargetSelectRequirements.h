// The filter for the targets of an effect. Conditions that are not set accept all targets.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/units/EMovementType.h"

namespace qorv {

class BuildingInstance;
class GameEventParticipant;

class CombatTargetSelectRequirements : public Object {
  QORV_TYPE(CombatTargetSelectRequirements, Object)
 public:
  CombatTargetSelectRequirements() = default;
  CombatTargetSelectRequirements(EMovementType a_moveTypes, bool a_isNotSource, Enums::BuildingType a_buildingType,
                                 std::vector<int32_t> a_templateIDs, bool a_citizenNotSourced)
      : m_validMovementTypes(a_moveTypes),
        m_isNotSource(a_isNotSource),
        m_buildingType(a_buildingType),
        m_templateIDs(std::move(a_templateIDs)),
        m_citizenAndNotSourced(a_citizenNotSourced) {}

  // The participant must contain the candidate as TargetEventData and as the target of CombatResultTargetData.
  bool TestRequirement(const GameEventParticipant& a_participant) const;

 private:
  bool CheckBuildingTypes(const GameEventParticipant& a_participant) const;
  bool CheckTemplates(const GameEventParticipant& a_participant) const;
  bool CheckCitizenAndNotSourced(const GameEventParticipant& a_participant) const;

  EMovementType m_validMovementTypes = EMovementType::None;
  bool m_isNotSource = false;
  Enums::BuildingType m_buildingType = Enums::BuildingType::None;
  std::vector<int32_t> m_templateIDs;
  // Accepts only citizens. If the source is a unit, the citizen's template must differ from the source's.
  bool m_citizenAndNotSourced = false;
};

// Returns true if the building has one of these types.
bool IsOfBuildingType(BuildingInstance& a_building, Enums::BuildingType a_types);

}  // namespace qorv
