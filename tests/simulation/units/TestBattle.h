// A town in which units live and fight, with templates of its own. Ticks are run by hand.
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
#include "simulation/effects/CombatResultApplyDamage.h"
#include "simulation/effects/CombatResultData.h"
#include "simulation/effects/SerializedCombatEffectInfo.h"
#include "simulation/effects/ValueProvider.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/state/DefenseTowerUnitData.h"
#include "simulation/state/TestTown.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

class TestBattle : public TestTown {
 public:
  using Side = TargetableInstance::BattleSide;

  Ref<UnitManager> units = New<UnitManager>();

  explicit TestBattle(int32_t a_columns = 32, int32_t a_rows = 32) : TestTown(a_columns, a_rows) {
    units->Manifest = New<UnitManager::UnitManifest>();
    game->UnitGrid->InitUnitGrid(*data);
  }
  ~TestBattle() {
    EndCombat();
    game->Combat->m_combatEffects->DestroyEffects();
    UnitInstancePool::ResetAndClearPool();
  }

  void Load() { town->PostConstructInit(); }

  // A ground unit that walks a tile per second and attacks whatever it finds within 20, every second, for 10.
  UnitTemplate& AddUnitKind(int32_t a_id) {
    const Ref<UnitTemplate> kind = New<UnitTemplate>();
    kind->UnitTemplateID = a_id;
    kind->DebugName = "Soldier";
    kind->MoveSpeed = FixedValue(11);
    kind->MovementType = EMovementType::Ground;
    kind->TargetTypes = static_cast<EMovementType>(3);
    kind->TargetCategories = {UnitTemplate::TargetCategory::Any};
    kind->MaxAttackRange = FixedValue(20);
    kind->SightRange = FixedValue(100);
    kind->AttackCooldownTime = FixedValue(1);
    kind->NumAttackTargets = 1;
    kind->AttackEffectData = {Damage(10)};
    const Ref<UnitTemplate::UnitLevelData> level = New<UnitTemplate::UnitLevelData>();
    level->Health = 120;
    kind->LevelData = {level};
    units->Manifest->UnitTemplates.push_back(kind);
    units->Manifest->OnPostLoad();
    return *kind;
  }

  // A tower of one tile that aims at a ground unit within 100 and hits it at once, every second, for 10.
  TowerDataTemplate& AddTowerKind(int32_t a_id, const std::string& a_function = "DefenseTower") {
    const Ref<TowerDataTemplate> kind = New<TowerDataTemplate>();
    kind->TemplateID = kind->DefaultAppearanceID = a_id;
    kind->Function = a_function;
    kind->Dimension = {1, 1};
    kind->m_healthAtLevel = {1000};
    kind->m_cooldown = FixedValue(1);
    kind->m_maxRange = FixedValue(100);
    kind->m_numTargets = 1;
    kind->m_targetTypes = EMovementType::Ground;
    kind->AttackEffectData = {Damage(10)};
    manager->m_towerdataManifest->TowerDataTemplates.push_back(kind);
    manager->m_towerdataManifest->OnPostLoad();
    return *kind;
  }
  // Before Load.
  template <class T = BuildingDataDefenseTower>
  Ref<T> RecordTower(int32_t a_kind, IntVector2 a_tile) {
    const Ref<T> record = New<T>();
    record->m_templateId = a_kind;
    record->SetGridPos(a_tile);
    record->TowerData = New<DefenseTowerUnitData>(a_kind);
    Grid().DefenseBuildings.push_back(record);
    return record;
  }
  Ref<BuildingInstance> BuildingAt(IntVector2 a_tile) const {
    return At<BuildingTileOccupant>(a_tile.X, a_tile.Y)->BuildingInstance();
  }

  // An effect of that time shape that deals so much to its target.
  static Ref<CombatEffectLevelData> Damage(int32_t a_amount, Ref<SerializedCombatEffectInfo> a_shape = nullptr) {
    if (!a_shape) {
      a_shape = SerializedCombatEffectInfo::CreateSerializedInstantInfo(0, 0, 0, PositionSelectTime::Start,
                                                                        CombatResultTargetSelector::Primary);
    }
    const Ref<CombatResultData> results = New<CombatResultData>();
    results->m_damage =
        New<CombatResultApplyDamage>(CombatResultApplyDamage::DamageType::Normal,
                                     New<ValueProvider>(ValueProvider::ValueType::NotScalable, a_amount, 0, 0),
                                     FixedValue(), Enums::DAMAGEMODCAT::NONE, FixedValue());
    const Ref<SerializedCombatResultEffectInfo> info = New<SerializedCombatResultEffectInfo>(std::move(a_shape));
    info->OnPostLoad();
    return New<CombatEffectLevelData>(
        std::vector<Ref<CombatEffectLevelResults>>{New<CombatEffectLevelResults>(nullptr, results)}, info);
  }

  // In the order of a real battle: buildings, effects, then those who are there.
  void StartCombat() {
    game->Combat->SetStage(CombatManager::Stage::CombatUnderWay);
    game->Logic->ClearActiveProcesses();
    for (const Ref<BuildingTileOccupant>& building : Grid().GetBuildings(true)) {
      building->BuildingInstance()->EnterCombatMode();
    }
    game->Logic->AddProcess(game->Combat->m_combatEffects);
  }
  void EndCombat() {
    town->RemoveBattleUnits();
    for (const Ref<BuildingTileOccupant>& building : Grid().GetBuildings(true)) {
      building->BuildingInstance()->ExitCombatMode();
    }
    game->Combat->SetStage(CombatManager::Stage::PreCombat);
  }

  Ref<UnitInstance> Spawn(int32_t a_kind, Side a_side, FixedVector3 a_position) {
    const Ref<UnitInstance> unit = TownInstance::CreateCombatant(*game, a_kind, a_side, 1, false, true, false);
    unit->AddToWorld(a_position);
    town->AddCombatant(unit, false, nullptr);
    return unit;
  }

  void Tick() { game->Logic->UpdateFixed(); }
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) Tick();
  }
  // How many ticks it takes; -1 when it does not happen.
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
