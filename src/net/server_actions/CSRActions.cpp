#include "net/server_actions/CSRActions.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"

namespace qorv {

QORV_DESCRIBE(CSRSyncResourcesAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_quantities);
}
QORV_DESCRIBE(CSRSyncCitizenTokensAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenID, m_amount);
}
QORV_DESCRIBE(CSRSyncDefenseTokensAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerID, m_amount);
}
QORV_DESCRIBE(CSRSyncXPAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_amount);
}
QORV_DESCRIBE(CSRSetPlayerLevelAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_level);
}
QORV_DESCRIBE(CSRSetUnitLevelAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_level);
}
QORV_DESCRIBE(CSRLevelCitizenMaxAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenTemplateID);
}
QORV_DESCRIBE(CSRLevelTowerMaxAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerTemplateID);
}
QORV_DESCRIBE(CSRResetCitizensAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRRemoveCitizenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenID);
}
QORV_DESCRIBE(CSRRemoveTowerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerID);
}
QORV_DESCRIBE(CSRUnlockPOIsAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRCompleteAllPOIsAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRCompleteAllPOIsInRegionAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_regionID, m_mainlineOnly);
}
QORV_DESCRIBE(CSRCompletePOIAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_poiID);
}
QORV_DESCRIBE(CSRForceResetAllPeriodicPOIControllersAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRResetPeriodicPOIRefreshTimerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_periodicPOIControllerID);
}
QORV_DESCRIBE(CSRExpirePeriodicPOIReplenishTimerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_periodicPOIControllerID);
}
QORV_DESCRIBE(CSRSetPeriodicPOIControllerReplenishTimeRemaining) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_controllerID, m_timeRemaining);
}
QORV_DESCRIBE(CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_groupID, m_timeRemaining);
}
QORV_DESCRIBE(CSRAddSafeAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_safeID);
}
QORV_DESCRIBE(CSRUnlockSafesAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRGetSurvivalDataSafeAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRSetDefenseRewardTimerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_minutes);
}
QORV_DESCRIBE(CSRCompleteQuestAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenID);
}
QORV_DESCRIBE(CSRResetQuestAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_citizenID);
}
QORV_DESCRIBE(CSRResetDailyMissionsAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRCompleteDailyMissionsAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRResetDailyMissionsTimerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_minutes);
}
QORV_DESCRIBE(CSRResetExhaustionDataAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CSRResetTutorialAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_id);
}
QORV_DESCRIBE(CSRSetPlayerPvPBandAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_bandID, m_playerID);
}
QORV_DESCRIBE(CSRSetPlayerELOAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_elo, m_playerID);
}
QORV_DESCRIBE(ChangeGuildSafeToActiveAction) {
  type.Namespace(c_actionsNamespace);
  type.Implements<IGuildAction>();
  QORV_FIELDS(m_guildID, m_length);
}
QORV_DESCRIBE(SetTimeRemainingGuildSafeAction) {
  type.Namespace(c_actionsNamespace);
  type.Implements<IGuildAction>();
  QORV_FIELDS(m_length, m_guildID);
}
QORV_DESCRIBE(AddStarsToGuildSafe) {
  type.Namespace(c_actionsNamespace);
  type.Implements<IGuildAction>();
  QORV_FIELDS(m_guildID, m_playerID, m_starsToAdd);
}
QORV_DESCRIBE(ChangeGuildSafeToInactiveAction) {
  type.Namespace(c_actionsNamespace);
  type.Implements<IGuildAction>();
  QORV_FIELDS(m_guildID, m_length);
}
QORV_DESCRIBE(CSRResetTokenRequestTime) {
  type.Namespace(c_actionsNamespace);
  type.Implements<IGuildAction>();
  QORV_FIELDS(m_guildID, m_playerID);
}
QORV_DESCRIBE(CSRCompleteTokenActionDelayAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(TestFailAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_exampleData);
}
QORV_DESCRIBE(TestAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_exampleData);
}
QORV_DESCRIBE(CSRAddDefenseCrateAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(RewardBand);
}
QORV_DESCRIBE(CSRClearSafeSlotAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_slotIndex);
}
QORV_DESCRIBE(CSRSetDefenseSlotAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_towerID, m_slot);
}
QORV_DESCRIBE(CSRSwapBuildingAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_buildingID, m_templateID);
}
QORV_DESCRIBE(CSRMarkQuestComplete) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_questID);
}
QORV_DESCRIBE(CSRPlaceSafeInPurchaseStorageAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_safeID);
}
QORV_DESCRIBE(CSRClearExternalMessageData) {
  type.Namespace(c_actionsNamespace);
}

// --- Changes to the client's copy of the player ---

static void Complete(MapPOIData& a_point) {
  a_point.SetIsUnlocked(true);
  a_point.IsAvailable = true;
  a_point.SetWorldPeriodicPOIViewed(true);
  a_point.SetRegionPeriodicPOIViewed(true);
  a_point.SetHighestRewardCollected(3);
}

// Reports one victory to the missions, for the completed point with the highest id.
static void TellOfVictory(int32_t a_newStars, int32_t a_poiID, int32_t a_regionID) {
  TellMissions({New<MissionCombatEndedData>(3, a_newStars, MissionCombatEndedData::LOCATIONTYPE::SUPPLYRUN, "", a_poiID,
                                            true, a_regionID)},
               ToldTo::Missions);
}

void CSRResetCitizensAction::Execute(PlayerData& a_player) {
  GameInstance* game = Current::Game();
  if (!game || !a_player.Town) return;
  for (const Ref<CitizenData>& citizen : a_player.Town->AllCitizens) citizen->SetLevel(1, *game);
}

void CSRCompleteAllPOIsAction::Execute(PlayerData& a_playerData) {
  if (!a_playerData.MapData) return;
  int32_t highest = 0;
  for (const Ref<RegionData>& region : a_playerData.MapData->RegionsData) {
    region->SetIsUnlocked(true);
    for (const Ref<MapPOIData>& point : region->m_pois) {
      Complete(*point);
      highest = std::max(highest, point->TemplateID());
    }
  }
  TellOfVictory(0, highest, -1);
}

void CSRCompleteAllPOIsInRegionAction::Execute(int32_t a_regionID, bool a_mainLineOnly, PlayerData& a_playerData) {
  RegionData* region = a_playerData.MapData ? a_playerData.MapData->LookupRegionByID(a_regionID) : nullptr;
  if (!region) return;
  region->SetIsUnlocked(true);
  int32_t highest = 0;
  for (const Ref<MapPOIData>& point : region->m_pois) {
    const MapPOITemplate* kind = point->Template();
    if (!kind || (a_mainLineOnly && !kind->m_isMainline)) continue;
    Complete(*point);
    if (!kind->IsPeriodicPOI()) highest = std::max(highest, point->TemplateID());
  }
  if (highest >= 1) TellOfVictory(3, highest, a_regionID);
}

}  // namespace qorv
