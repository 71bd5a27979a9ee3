/*
 * Times one call, GatherPreloadStats, over a battle that is built before the timed loop. The
 * constructor of the fixture registers the units and towers and then loads the battle, while its
 * Installation member makes the fixture the client port through which the running game is found.
 * Every pass gathers from the same army and town, and the counters are read from the shared
 * preloader after the last pass.
 */
#include "client/combat/CombatPreloader.h"

#include <benchmark/benchmark.h>

#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ClientPort.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

// Eight kinds of citizens whose units summon further units, five levels deep, against sixty towers. The player waits
// for this count when he declares an attack.
struct FullBattle : ClientPort {
  static constexpr int32_t c_depth = 5;
  static constexpr int32_t c_firstSummoned = 100;

  TestBattle battle;
  Ref<CombatPowerManager> powers = New<CombatPowerManager>();
  TownArmyList army{{1, 2, 3, 4, 5, 6, 7, 8}};

  FullBattle() {
    powers->Manifest = New<CombatPowerManifest>();
    for (int32_t citizen = 1; citizen <= 8; ++citizen) {
      UnitTemplate& unit = battle.AddUnitKind(citizen);
      unit.IsCitizen = true;
      unit.DeploymentCost = 3;
      Summons(unit, c_firstSummoned * citizen);
      // Citizen 3 summons 300 on its death, 300 summons 301, and so on up to 304, which gets no
      // death effect and so ends the chain. The chains stay apart as long as c_depth is not above
      // c_firstSummoned.
      for (int32_t step = 0; step < c_depth; ++step) {
        const int32_t summoned = c_firstSummoned * citizen + step;
        UnitTemplate& next = battle.AddUnitKind(summoned);
        if (step + 1 < c_depth) Summons(next, summoned + 1);
      }
    }
    for (int32_t kind = 0; kind < 6; ++kind) {
      battle.AddTowerKind(5000 + kind).m_targetingCategory = Enums::TARGETINGCATEGORY::DEFENSE;
    }
    // Fills a grid of ten columns and six rows with a spacing of 3 while the kinds rotate. Tower
    // 13 is of kind 5001 and stands at {-6, -6}.
    for (int32_t i = 0; i < 60; ++i) battle.RecordTower(5000 + i % 6, {3 * (i % 10) - 15, 3 * (i / 10) - 9});
    battle.Load();
  }
  // Declared after the battle, so that it is constructed after the member that Game() reads and
  // destroyed before it. It is in place before the constructor body runs.
  const Installation installed{*this};
  GameInstance* Game() const override { return battle.game.Get(); }

  static void Summons(UnitTemplate& a_unit, int32_t a_summoned) {
    const Ref<CombatEffectLevelData> effect = TestBattle::Damage(0);
    effect->GetResults(1)->BaseResults()->m_summonCreature = New<CombatResultSummonCreature>(
        std::vector<int32_t>{a_summoned}, 1, 1, New<ValueProvider>(ValueProvider::ValueType::NotScalable, 2, 0, 0),
        FixedValue(), true, false);
    // Replaces the whole list, so a second call for the same unit would drop its first summon.
    a_unit.DeathEffectData = {effect};
  }
};

void CountAssetsOfFullBattle(benchmark::State& a_state) {
  const FullBattle fight;
  CombatPreloader& preloader = CombatPreloader::Instance();
  for (auto _ : a_state) preloader.GatherPreloadStats(fight.army, *fight.battle.town, 180, 60);
  a_state.counters["units"] = static_cast<double>(preloader.UnitCounts().size());
  a_state.counters["towers"] = preloader.TotalTowers();
}
BENCHMARK(CountAssetsOfFullBattle)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
