// Requirements about the state of the game: the player's level, possessions or the current object of an event. Those
// that use the game require a GameEventParticipant.
#pragma once

#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/effects/targets/CombatTargetRequirement.h"

namespace qorv {

class ReqPlayerLevel : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqPlayerLevel, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t PlayerLevel = 0;
};

class ReqUnitLevel : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqUnitLevel, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t UnitLevel = 0;
  int32_t UnitID = 0;  // less than 1: any citizen
};

class ReqUnitOwned : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqUnitOwned, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_unitID = 0;
};

class ReqBuildingOwned : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqBuildingOwned, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string BuildingIdentifier;
};

class ReqPOICompleted : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqPOICompleted, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t POIID = 0;
};

class ReqDMOfferSeen : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqDMOfferSeen, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  std::string OfferSku;
};

class ReqFullScreenOpen : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqFullScreenOpen, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

class ReqWeeklyCounter : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqWeeklyCounter, ServerShared::Requirement)
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t m_requiredWeek = 0;
};

// Limits how often an activity can be completed. RewardProgressBarTemplate reads the limit, too.
class ReqRewardActivityCompleteLimit : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqRewardActivityCompleteLimit, ServerShared::Requirement)
  explicit ReqRewardActivityCompleteLimit(int32_t a_limit = 0) : Limit(a_limit) {}
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  int32_t GetNumericArgument(ServerShared::EventParticipant& a_participant, bool& a_valid) const;
  bool CanContinue(int32_t a_completeCount) const { return a_completeCount < Limit; }
  int32_t Limit;
};

class ReqTowerSlotType : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqTowerSlotType, ServerShared::Requirement)
  explicit ReqTowerSlotType(Enums::TowerSlotType a_slotType = Enums::TowerSlotType::ANY) : m_slotType(a_slotType) {}
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  Enums::TowerSlotType m_slotType;
};

class ReqIsBuildingType : public ServerShared::Requirement {
  QORV_REQUIREMENT(ReqIsBuildingType, ServerShared::Requirement)
  explicit ReqIsBuildingType(Enums::BuildingType a_type = Enums::BuildingType::None) : m_type(a_type) {}
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  Enums::BuildingType m_type;
};

// Met by units that can be revived, and by all buildings.
class ReqRessable : public CombatTargetRequirement {
  QORV_REQUIREMENT(ReqRessable, CombatTargetRequirement)
  ReqRessable() = default;
  explicit ReqRessable(CombatResultTargetSelector a_targetSelector) : CombatTargetRequirement(a_targetSelector) {}
  bool EvaluateTarget(TargetableInstance& a_target) override;
};

}  // namespace qorv
