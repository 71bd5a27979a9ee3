#include "ui/missions/DailyMissions.h"

#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "ui/base/GameSettings.h"

namespace qorv {

static constexpr int32_t c_firstRegionMission = 1008;
static constexpr int32_t c_regionMissions = 5;

void DailyMissions::RequestUpdates() {
  PlayerMissionData* missions = PlayerMissionData::Current();
  if (!missions) return;
  const bool isOutOfDate = !missions->IsRefreshing() && missions->IsOutOfDate();
  if (isOutOfDate || missions->MissionCompletedLocally) missions->RequestSyncDailyMissions();
  if (!missions->IsCheckingCompletedStates() && missions->MissionCompletedLocally) {
    missions->RequestVerifyCompletedMissions();
  }
}

Routine DailyMissions::Synchronise() {
  RequestUpdates();
  co_await While([] {
    const PlayerMissionData* missions = PlayerMissionData::Current();
    return missions && (missions->IsRefreshing() || missions->IsCheckingCompletedStates());
  });
}

bool DailyMissions::IsPVPDailyMission(const MissionInstance& a_mission) {
  return a_mission.TemplateID() == GameSettings::Game().m_pvpDailyMissionID;
}
bool DailyMissions::IsDailyGroupMission(const MissionInstance& a_mission) {
  return a_mission.TemplateID() == GameSettings::Game().m_dailyMissionGroupID;
}

int32_t DailyMissions::RegionSlot(const MissionGroupInstance& a_group) {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Challenges->GetCrateMissionIndex(a_group) : 0;
}

int32_t DailyMissions::RegionIndexOf(const MissionInstance& a_mission) {
  const int32_t index = a_mission.TemplateID() - c_firstRegionMission;
  return index >= 0 && index < c_regionMissions ? index : -1;
}

DailyMissions::Progress DailyMissions::ProgressOf(const MissionInstance& a_mission, int32_t a_subMissionIndex) {
  const Progress own{a_mission.Progress(), a_mission.Goal()};
  const PlayerData* player = PlayerData::Current();
  if (!player || IsPVPDailyMission(a_mission) || IsDailyGroupMission(a_mission)) return own;
  if (a_subMissionIndex >= player->Challenges->GetDailyMissionCount() - 1) return own;
  const std::vector<Ref<RegionData>>& regions = player->MapData->RegionsData;
  const auto index = static_cast<size_t>(RegionIndexOf(a_mission));  // -1 becomes larger than any valid index
  if (index >= regions.size()) return own;
  return {regions[index]->CompletedNonExhaustionMainlinePOIAmount(), regions[index]->NumNonExhaustionMainlinePOIs()};
}

}  // namespace qorv
