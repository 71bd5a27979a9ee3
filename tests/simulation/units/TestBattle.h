// A town with units and towers for tests. The test adds their templates and runs the ticks.
//
//   TestBattle battle;
//   UnitTemplate& soldier = battle.AddUnitKind(1);
//   battle.StartCombat();
//   const Ref<UnitInstance> unit = battle.Spawn(1, UnitInstance::BattleSide::Attacker, {0, 0, 0});
//   battle.Ticks(30);
#pragma once

#include <gtest/gtest.h>

#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/results/CombatResultApplyDamage.h"
#include "simulation/effects/results/CombatResultData.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/units/UnitManager.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {

class TestBattle : public TestTown {
 public:
  using Side = TargetableInstance::BattleSide;

  Ref<UnitManager> units;

  explicit TestBattle(int32_t a_columns = 32, int32_t a_rows = 32);
  ~TestBattle();

  void Load();

  // Adds a ground unit that walks one tile per second, and attacks any target within a range of 20 once per second,
  // with a damage of 10.
  UnitTemplate& AddUnitKind(int32_t a_id);

  // Adds a tower of one tile that attacks one ground unit within a range of 100 once per second, with a damage of 10.
  TowerDataTemplate& AddTowerKind(int32_t a_id, const std::string& a_function = "DefenseTower");
  // Must be called before Load.
  template <class T = BuildingDataDefenseTower>
  Ref<T> RecordTower(int32_t a_kind, IntVector2 a_tile) {
    const Ref<T> record = New<T>();
    record->m_templateId = a_kind;
    record->SetGridPos(a_tile);
    record->TowerData = New<DefenseTowerUnitData>(a_kind);
    Grid().DefenseBuildings.push_back(record);
    return record;
  }
  Ref<BuildingInstance> BuildingAt(IntVector2 a_tile) const;

  // Returns an effect that deals that damage to its target. a_shape defines its timing.
  static Ref<CombatEffectLevelData> Damage(int32_t a_amount, Ref<SerializedCombatEffectInfo> a_shape = nullptr);

  // Adds the processes in the order of a real battle: buildings, then effects. Units must be spawned afterwards.
  void StartCombat();
  void EndCombat();

  Ref<UnitInstance> Spawn(int32_t a_kind, Side a_side, FixedVector3 a_position);

  void Tick() { game->Logic->UpdateFixed(); }
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) Tick();
  }
  // Returns the number of ticks until a_test returns true, or -1 if it does not.
  template <class Test>
  int32_t TicksUntil(Test a_test, int32_t a_limit = 10000) {
    for (int32_t i = 1; i <= a_limit; ++i) {
      Tick();
      if (a_test()) return i;
    }
    return -1;
  }
};

}  // namespace qorv
