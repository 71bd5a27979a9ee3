/*
 * Converts settings and daily missions of the current player. Two short methods switch push
 * notifications off and turn their filters on. The daily missions are converted by a routine that
 * spans two frames: it marks the conversion as done, reports the last completed POI to the
 * missions and the server, clears the mission groups and then requests new data.
 */
#include "simulation/player/ConvertDataUtility.h"

#include "engine/routines/Routine.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"

namespace qorv {

void ConvertDataUtility::ConvertPNData() {
  if (PlayerData::Current()->Info->PNEnabled) PlayerSetUpPort::Get().SwitchPushNotificationsOff();
}

void ConvertDataUtility::ClearPNFilters() {
  PlayerData::Current()->Info->ConvertPNFiltersToOn();
}

// "Last" means the highest template id, not the latest completion: of 4, 9 and 7 it picks 9.
// Starting at -1 lets id 0 count. Returns null if no POI is completed.
static MapPOIData* FindLastCompletedPOI(const PlayerMapData& a_map) {
  MapPOIData* last = nullptr;
  for (const Ref<RegionData>& region : a_map.RegionsData) {
    for (const Ref<MapPOIData>& poi : region->m_pois) {
      if (poi->IsCompleted() && poi->TemplateID() > (last ? last->TemplateID() : -1)) last = poi.Get();
    }
  }
  return last;
}

Routine ConvertDataUtility::ConvertDailyMissionData() {
  // The Refs keep these objects alive while the routine is suspended until the next frame.
  const Ref<PlayerData> player = PlayerData::Current();
  player->Challenges->m_convertedDailyMissions = true;
  const Ref<PlayerMissionData> missions = player->Challenges->m_playerMissionData;
  const Ref<MapPOIData> poi = FindLastCompletedPOI(*player->MapData);
  const auto action = New<ConvertDailyMissionsAction>();
  if (poi) {
    action->ResetMissions = true;
    action->StarsEarned = poi->HighestRewardCollected();
    action->TemplateId = poi->TemplateID();
    TellMissions({New<MissionCombatEndedData>(action->StarsEarned, 0, Location::LOCATIONTYPE::SUPPLYRUN,
                                              poi->Template() ? poi->Template()->m_debugName : "", action->TemplateId,
                                              true, -1)},
                 ToldTo::Missions);
  }
  // Sent even without a completed POI; the action then keeps its default values, and the local
  // mission groups stay as they are.
  ServerActionManager::SendAction(action);
  if (!poi) co_return;
  missions->ClearDailyMissionGroups();
  co_await NextFrame();
  missions->RequestSyncDailyMissions();
}

}  // namespace qorv
