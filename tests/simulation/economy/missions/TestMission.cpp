#include "tests/simulation/economy/missions/TestMission.h"

#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/player/PlayerData.h"

namespace qorv {

TestMission::TestMission(PlayerData& a_player) : missions(New<MissionManager>()) {
  const auto mission = New<MissionGroupTemplate>();
  mission->m_templateID = 1;
  mission->m_goal = 1;
  mission->m_results = New<ServerShared::ResultList>();
  mission->m_results->AddResult(New<Listener>(heard));
  missions->m_missionManifest->MissionGroupTemplates = {mission};
  missions->m_missionManifest->OnPostLoad();
  QSJsonReader reader(R"({"m_missionGroups":[{"TID":1}]})");
  a_player.Challenges->m_playerMissionData = New<PlayerMissionData>(reader);
}

}  // namespace qorv
