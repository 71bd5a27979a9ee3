// Simulates whole fights in the shipped towns and reports the speed as a multiple of real time. The label is the
// checksum of the last tick: an optimisation must not change it. Run it from the project's folder.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>

#include "analytics/events/GameReports.h"
#include "foundation/files/Files.h"
#include "server/battle/Battle.h"
#include "server/battle/BattleState.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"

namespace qorv {
namespace {

// --- Large fights ---

// The town "Fortress" with additional towers on all free ground and on its roads.
class FilledFortress {
 public:
  static TownDefinition Draw() {
    Json picture = Json::Parse(Files::Read("content/towns/Fortress.town"));
    FilledFortress town(picture["map"]);
    for (const char* free : {".", ".="}) town.Fill(free);
    Json map = Json::Array();
    for (const std::string& line : town.m_lines) map.Add(line);
    picture.Set("map", std::move(map));
    return TownDefinition(picture);
  }

 private:
  static constexpr size_t c_first = 4, c_last = 26;  // lines and columns inside the attacker's zones

  explicit FilledFortress(const Json& a_map) {
    for (const Json& line : a_map.Items()) m_lines.push_back(*line.AsText());
    for (const std::string& line : m_lines) {
      m_count += static_cast<int32_t>(std::ranges::count_if(line, [](char a_sign) { return IsTower(a_sign); }));
    }
    m_count /= 4;
  }
  static bool IsTower(char a_sign) { return std::string_view("rmc").find(a_sign) != std::string_view::npos; }

  void Fill(std::string_view a_free) {
    constexpr std::string_view c_kinds = "rrmrrc";
    for (size_t line = c_first; line <= c_last; ++line) {
      for (size_t column = c_first; column <= c_last; ++column) {
        char* const tiles[] = {&m_lines[line][column], &m_lines[line][column + 1], &m_lines[line + 1][column],
                               &m_lines[line + 1][column + 1]};
        if (!std::ranges::all_of(tiles, [&](const char* a_tile) { return a_free.find(*a_tile) != a_free.npos; })) {
          continue;
        }
        for (char* tile : tiles) *tile = c_kinds[static_cast<size_t>(m_count) % c_kinds.size()];
        ++m_count;
      }
    }
  }

  std::vector<std::string> m_lines;
  int32_t m_count = 0;
};

// Keeps a constant number of units alive and spawns new ones on alternating sides of the town.
class Crowd {
 public:
  static constexpr int32_t c_units = 100;

  void Act(Battle& a_battle) {
    int32_t living = 0;
    for (const auto* side : {&a_battle.Town().Attackers(), &a_battle.Town().Defenders()}) {
      living +=
          static_cast<int32_t>(std::ranges::count_if(*side, [](const auto& a_unit) { return a_unit->IsAlive(); }));
    }
    for (; living < c_units; ++living, ++m_sent) {
      const int32_t along = m_sent * 7 % 30 - 15, across = m_sent % 2 ? -15 : 14;
      const IntVector2 tile = m_sent % 4 < 2 ? IntVector2(along, across) : IntVector2(across, along);
      a_battle.Deploy(m_army[static_cast<size_t>(m_sent) % m_army.size()],
                      GridData::GridToWorldCoordinatesCentered(tile));
    }
  }

 private:
  // Without units that summon others: they would make the crowd larger.
  static std::vector<int32_t> Army() {
    std::vector<int32_t> army = ScriptedAttacker::AllUnits();
    std::erase_if(army,
                  [](int32_t a_unit) { return !UnitManager::Get().FindUnit(a_unit)->ActivateEffectData.empty(); });
    return army;
  }

  const std::vector<int32_t> m_army = Army();
  int32_t m_sent = 0;
};

void Report(benchmark::State& a_state, const Battle& a_battle, int64_t a_ticks) {
  a_state.SetLabel(fmt::format("{:016x}", BattleChecksum(a_battle.Game())));
  a_state.counters["ticks"] = benchmark::Counter(static_cast<double>(a_ticks), benchmark::Counter::kAvgIterations);
  a_state.counters["speed"] = benchmark::Counter(
      static_cast<double>(a_ticks) / GameLogicProcessManager::c_ticksPerSecond, benchmark::Counter::kIsRate);
}

void LargeFight(benchmark::State& a_state) {
  Battle::StartManagers("content");
  const TownDefinition town = FilledFortress::Draw();
  int64_t ticks = 0;
  for (auto _ : a_state) {
    a_state.PauseTiming();
    {
      Battle battle(town, Battle::Place::Point, ScriptedAttacker::AllUnits(), 3);
      battle.Visit(1);
      battle.Start();
      Crowd crowd;
      a_state.ResumeTiming();
      for (; battle.IsRunning(); ++ticks) {
        crowd.Act(battle);
        battle.Tick();
      }
      a_state.PauseTiming();
      Report(a_state, battle, ticks);
    }
    a_state.ResumeTiming();
  }
}
BENCHMARK(LargeFight)->Unit(benchmark::kMillisecond);

// With the combat statistics enabled, as in the client.
void LargeFightWithStatistics(benchmark::State& a_state) {
  GameReports reports;
  const AnalyticsPort::Installation installed(reports);
  LargeFight(a_state);
}
BENCHMARK(LargeFightWithStatistics)->Unit(benchmark::kMillisecond);

// --- Verification of fights by the server ---

// Reads the record of an ordinary fight, builds the town and simulates the whole fight again.
void VerifyFight(benchmark::State& a_state, const char* a_town, Battle::Place a_place) {
  Battle::StartManagers("content");
  const TownDefinition town = TownDefinition::Load("content", a_town);
  Battle battle(town, a_place, ScriptedAttacker::AllUnits());
  ScriptedAttacker(battle, {}, 1).Play();
  battle.End();
  int64_t ticks = 0;
  for (auto _ : a_state) {
    battle.Replay();
    for (; battle.IsRunning(); ++ticks) battle.Tick();
    a_state.PauseTiming();
    Report(a_state, battle, ticks);
    battle.End();
    a_state.ResumeTiming();
  }
}
BENCHMARK_CAPTURE(VerifyFight, HamletPoint, "Hamlet", Battle::Place::Point)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(VerifyFight, HamletPlayer, "Hamlet", Battle::Place::PlayerTown)->Unit(benchmark::kMillisecond);

// The part of the verification before the first tick.
void LoadFight(benchmark::State& a_state, const char* a_town, Battle::Place a_place) {
  Battle::StartManagers("content");
  const TownDefinition town = TownDefinition::Load("content", a_town);
  Battle battle(town, a_place, ScriptedAttacker::AllUnits());
  ScriptedAttacker(battle, {}, 1).Play();
  battle.End();
  for (auto _ : a_state) {
    battle.Replay();
    a_state.PauseTiming();
    battle.End();
    a_state.ResumeTiming();
  }
}
BENCHMARK_CAPTURE(LoadFight, HamletPoint, "Hamlet", Battle::Place::Point)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadFight, HamletPlayer, "Hamlet", Battle::Place::PlayerTown)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
