#include "simulation/economy/missions/MissionRequirements.h"

#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CloseFriendRewardCollectedData::RewardTypeFlags) {
  type.In<CloseFriendRewardCollectedData>();
  QORV_MEMBERS(CloseFriendRewardCollectedData::RewardTypeFlags, None, Invitee, Inviter, Slot, Global, Any);
}
QORV_DESCRIBE_PLAIN(CloseFriendRewardCollectedData)
QORV_DESCRIBE_PLAIN(ReqMissionAcceptCloseFriendInvite)
QORV_DESCRIBE_PLAIN(ReqMissionAcceptFriendInvite)
QORV_DESCRIBE_PLAIN(ReqMissionSendCloseFriendInvite)
QORV_DESCRIBE_PLAIN(ReqMissionSendFriendInvite)
QORV_DESCRIBE_VALUE(ReqMissionCollectCloseFriendReward, m_rewardType)
QORV_DESCRIBE_PLAIN(ReqMissionBuilding)
QORV_DESCRIBE_PLAIN(ReqMissionCombatEnded)
QORV_DESCRIBE_VALUE(ReqMissionCombatStars, m_requiredStars)
QORV_DESCRIBE_VALUE(ReqMissionCombatType, m_typeRequired)
QORV_DESCRIBE_VALUE(ReqMissionCombatTownName, m_townName)
QORV_DESCRIBE_VALUE(ReqMissionCompletePOIInRegion, m_regionID)
QORV_DESCRIBE_VALUE(ReqMissionMapRegionID, m_requiredMapRegionID)
QORV_DESCRIBE_PLAIN(ReqMissionCombatVictory)
QORV_DESCRIBE_TWO(ReqMissionCompletedUpToRegionID, m_requiredMapRegionID, m_excludePeriodicPOIIDs)
QORV_DESCRIBE_PLAIN(ReqMissionInstance)
QORV_DESCRIBE_PLAIN(ReqMissionGroupInstance)
QORV_DESCRIBE_VALUE(ReqMissionProgressLess, m_progress)
QORV_DESCRIBE_PLAIN(ReqMissionResource)
QORV_DESCRIBE_PLAIN(ReqMissionResourceGain)
QORV_DESCRIBE_PLAIN(ReqMissionResourceSpend)
QORV_DESCRIBE_VALUE(ReqMissionResourceType, m_resourceType)
QORV_DESCRIBE_VALUE(ReqMissionGoldTransactionType, TransactionType)
QORV_DESCRIBE_VALUE(ReqMissionTPTransactionType, TransactionType)
QORV_DESCRIBE_VALUE(ReqMissionLootDataLocation, m_location)
QORV_DESCRIBE_VALUE(ReqMissionLootGranted, m_type)
QORV_DESCRIBE_VALUE(ReqMissionTutorialComplete, m_tutorialID)
QORV_DESCRIBE_VALUE(ReqMissionUnitAcquired, m_unitID)
QORV_DESCRIBE_PLAIN(ReqMissionMeteorsCollected)

static BuildingInstance* BuildingOf(const ServerShared::EventParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<MissionBuildingData>();
  BuildingInstance* building = record ? record->Building.Get() : nullptr;
  return building && building->Data && building->Template() ? building : nullptr;
}

bool ReqMissionBuilding::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  return BuildingOf(a_participant) != nullptr;
}
bool ReqMissionBuilding::TestRequirement(ServerShared::EventParticipant& a_participant) {
  BuildingInstance* building = BuildingOf(a_participant);
  return building && EvaluateData(*building);
}

bool ReqMissionCompletedUpToRegionID::EvaluateData(const MissionCombatEndedData& a_data) {
  if (m_excludePeriodicPOIIDs) {
    const MapPOITemplate* poi = WorldMapManager::Get().GetPOITemplate(a_data.m_poiTID);
    if (!poi || poi->IsPeriodicPOI()) return false;
  }
  return a_data.m_poiTID >= m_requiredMapRegionID;
}

bool ReqMissionGroupInstance::EvaluateData(const MissionEventData& a_data) {
  return dynamic_cast<MissionGroupInstance*>(a_data.Mission()) != nullptr;
}
bool ReqMissionProgressLess::EvaluateData(const MissionEventData& a_data) {
  return a_data.Mission() && a_data.Mission()->Progress() < m_progress;
}

}  // namespace qorv
