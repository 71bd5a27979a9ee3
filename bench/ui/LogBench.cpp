// Measures the attack log with 200 entries, and the update of the missions screen, which runs once per second.
#include <benchmark/benchmark.h>

#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/ScreenRect.h"
#include "net/TimeUtility.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/MainUICanvas.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {
namespace {

// Counts the ScreenRect components below the canvas. MinuteWithOpenMissions compares two of these
// counts to notice objects that an update adds or loses.
size_t ObjectsOnScreen(const ScreenGame& a_game) {
  return a_game.Canvas().Owner().GetAllInChildren<ScreenRect>(true).size();
}

void OpenLogOf200Attacks(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  for (int i = 0; i < 200; ++i) {
    const auto record = New<BattleRecordPvP>();
    record->m_id = i + 1;
    record->m_attackerName = "Rival " + std::to_string(i);
    // Attack i happened i minutes ago, so the records go from the newest to one that is 199
    // minutes old. The stars cycle through 0 to 3.
    record->m_attackTime = QorvTime(TimeUtility::Server() - TimeSpan::FromMinutes(i));
    record->m_starsAwarded = i % 4;
    record->m_citizenIDs = {1, 3};
    record->m_citizenLevels = {5, 2};
    game.Game().PlayerTown->PendingResults.push_back(record);
  }
  for (auto _ : a_state) {
    const SeenScreen screen = game.Open("DefenseRewardsUI");
    screen.Get<DefenseRewardsUI>()->Init(false);
    // Opening, Init, these three frames and destroying the screen all belong to the measured time.
    for (int i = 0; i < 3; ++i) FrameLoop::Step(1 / 30.0f);
    DestroyNow(screen.Top());
  }
}
BENCHMARK(OpenLogOf200Attacks)->Unit(benchmark::kMillisecond);

void MinuteWithOpenMissions(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  const SeenScreen screen = game.Open("MissionsUI");
  screen.Get<MissionsUI>()->Init(true);
  const auto pass = [] {
    // 1800 frames of 1/30 second make one minute of game time, so an update that runs once per
    // second runs about 60 times per pass.
    for (int i = 0; i < 60 * 30; ++i) FrameLoop::Step(1 / 30.0f);
  };
  // Objects that are created once, during the first minute, must exist before the count is taken.
  // Otherwise they would look like a change in the check below.
  pass();
  const size_t objects = ObjectsOnScreen(game);
  for (auto _ : a_state) pass();
  if (ObjectsOnScreen(game) != objects) a_state.SkipWithError("The number of objects has changed.");
}
BENCHMARK(MinuteWithOpenMissions)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
