#include <benchmark/benchmark.h>

#include "foundation/json/Json.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {
namespace {

// Returns several megabytes of player data: many small records of short names, numbers and texts.
const std::string& PlayerData() {
  static const std::string text = [] {
    std::vector<Json> crystals;
    for (int i = 0; i < 20000; ++i) {
      crystals.push_back(Json::Object({{"m_id", i},
                                       {"m_setIndex", i % 7},
                                       {"m_primaryModifierName", "AttackSpeed"},
                                       {"m_secondaryModifierNames", Json::Array({"Health", "Armour", "Dodge"})},
                                       {"m_created", 1772906400000.0 + i * 1000.5},
                                       {"m_isNew", i % 2 == 0},
                                       {"m_owner", nullptr}}));
    }
    return Json::Object({{"Obj", Json::Object({{"m_crystals", Json::Array(std::move(crystals))}})}}).ToText();
  }();
  return text;
}

void CountBytes(benchmark::State& a_state) {
  a_state.SetBytesProcessed(static_cast<int64_t>(a_state.iterations() * PlayerData().size()));
}

void JsonTokensRead(benchmark::State& a_state) {
  for (auto _ : a_state) {
    JsonTokens tokens(PlayerData());
    while (tokens.Next()) benchmark::DoNotOptimize(tokens.Kind());
  }
  CountBytes(a_state);
}
BENCHMARK(JsonTokensRead);

void JsonTreeRead(benchmark::State& a_state) {
  for (auto _ : a_state) benchmark::DoNotOptimize(Json::Parse(PlayerData()));
  CountBytes(a_state);
}
BENCHMARK(JsonTreeRead);

void JsonTreeWrite(benchmark::State& a_state) {
  const Json json = Json::Parse(PlayerData());
  for (auto _ : a_state) benchmark::DoNotOptimize(json.ToText());
  CountBytes(a_state);
}
BENCHMARK(JsonTreeWrite);

// Reads the members one by one with a PropertyHandler.
void PlayerDataRead(benchmark::State& a_state) {
  for (auto _ : a_state) {
    int64_t sum = 0;
    const QSJsonReader::PropertyHandler readCrystal = [&](QSJsonReader& a_reader, const std::string& a_name) {
      if (a_name == "m_id") sum += a_reader.ValueAsInt();
      if (a_name == "m_created") sum += static_cast<int64_t>(a_reader.ValueAsDouble());
      if (a_name == "m_primaryModifierName") sum += static_cast<int64_t>(a_reader.ValueAsString().size());
      if (a_name == "m_secondaryModifierNames") sum += static_cast<int64_t>(a_reader.ValueAsStringList().size());
    };
    QSJsonReader reader(PlayerData());
    reader.ProcessObject([&](QSJsonReader& a_reader, const std::string&) {
      a_reader.ProcessObject([&](QSJsonReader& a_reader, const std::string&) {
        while (a_reader.Next() && a_reader.Kind() == JsonToken::StartObject) a_reader.ProcessObject(readCrystal);
      });
    });
    benchmark::DoNotOptimize(sum);
  }
  CountBytes(a_state);
}
BENCHMARK(PlayerDataRead);

}  // namespace
}  // namespace qorv
