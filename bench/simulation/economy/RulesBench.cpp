/*
 * Times how the rules react to the end of a battle. One benchmark tests the event against lists of
 * requirements, the other passes it to a player's missions, whose results it may trigger. Both use
 * the same event from Battle(), built once before the timed loop. The missions exist twice, as
 * templates in the manifest and as JSON for the player, and the two are matched by id.
 */
#include <benchmark/benchmark.h>

#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/economy/rules/ActivityRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

ServerShared::EventParticipant Battle() {
  ServerShared::EventParticipant event;
  event.AddData(New<MissionJoinGuildData>());
  event.AddData(New<MissionCombatEndedData>(3, 1, Location::LOCATIONTYPE::PVPTOWNS, "", 0, true, 0));
  event.AddData(New<CombatActivityData>());
  return event;
}

// Tests one event against 500 lists of three conditions.
void TestListsOfConditions(benchmark::State& a_state) {
  std::vector<Ref<ServerShared::RequirementList>> lists;
  for (int32_t i = 0; i < 500; ++i) {
    const auto list = New<ServerShared::RequirementList>();
    list->AddRequirement(New<ReqMissionCombatVictory>());
    // The argument runs through 0 to 3, so the 500 lists form four groups of 125 that differ in
    // this condition alone.
    list->AddRequirement(New<ReqMissionCombatStars>(i % 4));
    list->AddRequirement(New<ReqCombatActivity>());
    lists.push_back(list);
  }
  ServerShared::EventParticipant event = Battle();
  for (auto _ : a_state) {
    for (const auto& list : lists) benchmark::DoNotOptimize(list->TestRequirement(event));
  }
}
BENCHMARK(TestListsOfConditions)->Unit(benchmark::kMicrosecond);

// Sends one event to 60 groups of 5 missions.
void SendEventToMissions(benchmark::State& a_state) {
  TestEconomy economy;
  auto& manifest = *economy.missions->m_missionManifest;
  std::string text;
  for (int32_t group = 100; group < 160; ++group) {
    std::vector<int32_t> ids;
    // The doubled braces are how fmt writes a literal brace. The comma goes before each group
    // except the first, when the text is still empty.
    text += fmt::format(R"({}{{"TID":{},"SUB":[)", text.empty() ? "" : ",", group);
    for (int32_t i = 0; i < 5; ++i) {
      // Group 100 gets the missions 1000 to 1004 and group 159 gets 1590 to 1594, so no two
      // missions share an id.
      ids.push_back(group * 10 + i);
      const auto mission = New<MissionTemplate>(ids.back(), 2000000000, "", MissionRewardType::Gold, 1);
      mission->m_results = New<ServerShared::ResultList>();
      mission->m_results->AddResult(New<ResIncrementProgressByStarsEarned>());
      manifest.MissionTemplates.push_back(mission);
      text += fmt::format(R"({}{{"TID":{}}})", i ? "," : "", ids.back());
    }
    text += "]}";
    manifest.MissionGroupTemplates.push_back(
        New<MissionGroupTemplate>(group, 5, "", 0, MissionRewardType::Gold, 1, ids));
  }
  // Runs once all templates are in the manifest and before the player's data that refers to them
  // is read.
  manifest.OnPostLoad();
  QSJsonReader reader("{\"m_missionGroups\":[" + text + "]}");
  const auto missions = New<PlayerMissionData>(reader);
  ServerShared::EventParticipant event = Battle();
  // The missions are not reset between iterations, so progress made in one carries over to the
  // next.
  for (auto _ : a_state) missions->HandleMissionEvent(event);
}
BENCHMARK(SendEventToMissions)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
