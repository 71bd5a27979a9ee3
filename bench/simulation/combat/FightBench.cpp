#include <benchmark/benchmark.h>

#include <array>

#include "simulation/combat/recording/PowerActivatedRecord.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {
namespace {

// 100 attackers and 100 buildings that cannot be destroyed within the benchmark.
struct LongFight : TestFight {
  LongFight() : TestFight() {
    manager->Manifest->BuildingTemplates[0]->HealthProgression = {1000000000};
    soldier.LevelData[0]->Health = 1000000000;
    constexpr std::array c_rows = {-11, -9, -7, -5, -3, 3, 5, 7, 9};  // leaves out the rows of the star buildings
    for (size_t i = 0; i < 97; ++i) Record(House1, {static_cast<int32_t>(i % 12) * 2 - 11, c_rows[i / 12]});
    Load();
    rules->m_initialCombatDuration = 1000000;
    Start(Location::LOCATIONTYPE::OWNTOWN);
    for (int32_t i = 0; i < 100; ++i) Deploy({i % 25 * 12 - 150, 0, i / 25 * 12 + 120});
    for (size_t i = 0; i < stars.size(); ++i) Star(i)->Data->SetStarBuilding(false);
    Ticks(300);
  }
};

void TickOfFight(benchmark::State& a_state) {
  LongFight fight;
  for (auto _ : a_state) fight.Tick();
  a_state.counters["ticks"] =
      benchmark::Counter(static_cast<double>(a_state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(TickOfFight)->Unit(benchmark::kMicrosecond);

// The ticks that a single frame runs after the device was suspended for a long time.
void CatchUpAfterSuspension(benchmark::State& a_state) {
  LongFight fight;
  for (auto _ : a_state) fight.Ticks(GameLogicProcessManager::c_maxSuspendCatchUpFrames);
}
BENCHMARK(CatchUpAfterSuspension)->Unit(benchmark::kMillisecond)->Iterations(3);

void WriteRecording(benchmark::State& a_state) {
  TestFight fight;
  fight.Load();
  fight.Start(Location::LOCATIONTYPE::OWNTOWN);
  for (int32_t i = 0; i < 150; ++i) {
    fight.Deploy({i, 0, 100});
    fight.game->Input->Record(New<PowerActivatedRecord>(fight.game.Get(), FixedVector3(i, 0, 0), 7));
  }
  size_t size = 0;
  for (auto _ : a_state) size = SerializerBridge::ToJson(Ref<BattleRecording>(fight.game->Input->Recording())).size();
  a_state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(WriteRecording)->Unit(benchmark::kMicrosecond);

// Writes the record of a battle with its replay, which the client sends to the server at the end.
void ConcludeBattle(benchmark::State& a_state) {
  TestPlayer fight;
  fight.Load();
  fight.Visit(fight.TownText());
  fight.Combat().DefendingPlayer = New<PvPTarget>("them");
  for (auto _ : a_state) {
    a_state.PauseTiming();
    fight.Combat().SetStage(CombatManager::Stage::OutOfCombat);
    fight.Start(Location::LOCATIONTYPE::PVPTOWNS);
    for (int32_t i = 0; i < 20; ++i) fight.Deploy({i, 0, 100});
    fight.Ticks(300);
    a_state.ResumeTiming();
    fight.Combat().HandleCombatConclusion(0);
  }
}
BENCHMARK(ConcludeBattle)->Unit(benchmark::kMicrosecond)->Iterations(50);

}  // namespace
}  // namespace qorv
