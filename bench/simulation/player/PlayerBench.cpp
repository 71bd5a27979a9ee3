/*
 * Times the random number functions and the decoding of a player from JSON. The random benchmarks
 * keep one generator for the whole loop, so its construction is not measured. The decoding
 * benchmark first builds a town through the test player, writes it as JSON and wraps it in a
 * player's text, which is then read anew in each iteration.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/SelectRandom.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {
namespace {

void NextInt(benchmark::State& a_state) {
  RandomManager random;
  for (auto _ : a_state) benchmark::DoNotOptimize(random.NextInt(0, 100));
}
BENCHMARK(NextInt);

void NextFixed(benchmark::State& a_state) {
  RandomManager random;
  for (auto _ : a_state) benchmark::DoNotOptimize(random.NextFixed(FixedValue(), FixedValue::ONE));
}
BENCHMARK(NextFixed);

void SelectRandomIndex(benchmark::State& a_state) {
  RandomManager random;
  const std::array<int32_t, 8> weights = {1, 2, 3, 4, 5, 6, 7, 8};
  for (auto _ : a_state) benchmark::DoNotOptimize(SelectRandom<>::SelectRandomIndex(random, weights));
}
BENCHMARK(SelectRandomIndex);

// Decodes a player as the server sends it, with 100 citizens, 200 buildings and walls around the town.
void DecodePlayer(benchmark::State& a_state) {
  TestPlayer fight;
  fight.data->AllCitizens.clear();
  for (int32_t id = 1; id <= 100; ++id) {
    fight.AddUnitKind(id);
    // The second argument runs from 1 to 50, so each value occurs for two of the 100 citizens.
    fight.data->AllCitizens.push_back(New<CitizenData>(id, id % 50 + 1));
  }
  for (int32_t i = 0; i < 200; ++i) fight.Record(TestTown::House1, {i % 14 * 2 - 14, i / 14 * 2 - 12});
  fight.WallRing({-16, -16}, {15, 15});
  std::string town = SerializerBridge::ToJson(fight.data);
  // Strips the outer object and its key by keeping what lies between the first colon and the last
  // brace. For {"a":{"b":1}} the colon is at 4 and the last brace at 12, so 7 characters from
  // position 5 remain: {"b":1}.
  town = town.substr(town.find(':') + 1, town.rfind('}') - town.find(':') - 1);
  const std::string text = R"({"Info":{"m_lastAccessTime":5.5,"Army":{"m_occupantIDs":[1,2,3]}},"Town":)" + town + "}";
  size_t citizens = 0;
  for (auto _ : a_state) {
    // Created inside the loop, so that the reader's own work on the text is timed too.
    QSJsonReader reader(text);
    const auto player = New<PlayerData>(reader);
    citizens = player->Town->AllCitizens.size();
  }
  a_state.counters["citizens"] = static_cast<double>(citizens);
  a_state.SetBytesProcessed(static_cast<int64_t>(text.size()) * a_state.iterations());
}
BENCHMARK(DecodePlayer)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
