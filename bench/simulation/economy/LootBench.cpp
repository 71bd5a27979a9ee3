/*
 * Times weighted rolls on one loot table that is tied to a history template by the shared name
 * "H". The table and its event are set up once, and each iteration then rolls 100,000 times.
 */
#include <benchmark/benchmark.h>

#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"

namespace qorv {
namespace {

// 100,000 rolls on a table of 50 options whose weights depend on the earlier rolls.
void RollWithHistory(benchmark::State& a_state) {
  const auto loot = New<LootManager>();
  const auto limits = New<LootHistoryTemplate>();
  limits->Name = "H";
  limits->MinHistorySize = 100;
  limits->MaxHistorySize = 1000;
  loot->HistoryManifest = New<LootManager::LootHistoryManifest>();
  loot->HistoryManifest->Templates = {limits};
  const auto table = New<LootTableTemplate>(1);
  table->HistoryName = "H";
  for (int32_t i = 0; i < 50; ++i) {
    const auto option = New<LootResultList>();
    option->AddResult(New<ResAddResource>(Enums::RTYPE::GOLD));
    // The base weights rise from 10 for the first option to 59 for the last, 1725 in total.
    table->AddEntry(option, 10 + i);
  }
  const auto game = New<GameInstance>();
  game->Random = New<RandomManager>();
  // One event with one history serves all rolls, so later iterations continue from the history
  // that the earlier ones left.
  GameEventParticipant event(game.Get());
  event.AddData(New<LootTableEventData>(1));
  event.AddData(New<LootHistoryEventData>());
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 100000; ++i) benchmark::DoNotOptimize(table->Roll(event));
  }
}
BENCHMARK(RollWithHistory)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
