/*
 * Times two conversions of game data: a batch of actions becomes JSON in memory, and a player's
 * local data goes to a file and comes back. Both benchmarks build their objects before the timed
 * loop, so a pass holds only the conversion itself.
 */
#include <benchmark/benchmark.h>

#include "net/server_actions/TownActions.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "storage/LocalData.h"
#include "storage/PersistSerializer.h"
#include "tests/simulation/combat/TestFight.h"

namespace qorv {
namespace {

// Serializes a batch of the whole town grid and 20 small actions. The game does this within a frame.
void SerializeActionBatch(benchmark::State& a_state) {
  TestFight fight;
  fight.Load();
  const auto batch = New<ActionBatch>();
  const auto town = New<UpdateTownAction>();
  town->m_grid = fight.data->Grid;
  batch->m_actions = {town};
  for (int i = 0; i < 20; ++i) batch->m_actions.push_back(New<DemolishBuildingAction>());
  for (auto _ : a_state) benchmark::DoNotOptimize(SerializerBridge::ToJson(batch));
}
BENCHMARK(SerializeActionBatch)->Unit(benchmark::kMicrosecond);

void SaveAndLoadLocalData(benchmark::State& a_state) {
  const auto data = New<LocalData>("0f8fad5b-d9cb-469f-a165-70867728950e");
  data->SetLastActivePvPBattle(New<BattleRecordPvP>());
  const PersistSerializer serializer;
  for (auto _ : a_state) {
    // Each pass writes before it reads, so the read finds the file of the same pass. Both calls
    // must use the same name.
    serializer.SerializeToFile("LocalData", Value(data));
    benchmark::DoNotOptimize(PersistSerializer::DeserializeFile<Ref<LocalData>>("LocalData"));
  }
}
BENCHMARK(SaveAndLoadLocalData)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
