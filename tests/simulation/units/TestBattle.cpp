#include "tests/simulation/units/TestBattle.h"

namespace qorv {

TestBattle::TestBattle(int32_t a_columns, int32_t a_rows) : TestTown(a_columns, a_rows), units(New<UnitManager>()) {
  units->Manifest = New<UnitManager::UnitManifest>();
  game->UnitGrid->InitUnitGrid(*data);
}

TestBattle::~TestBattle() {
  EndCombat();
  game->Combat->m_combatEffects->DestroyEffects();
  UnitInstancePool::ResetAndClearPool();
}

void TestBattle::Load() {
  town->PostConstructInit();
}

UnitTemplate& TestBattle::AddUnitKind(int32_t a_id) {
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

TowerDataTemplate& TestBattle::AddTowerKind(int32_t a_id, const std::string& a_function) {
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

Ref<BuildingInstance> TestBattle::BuildingAt(IntVector2 a_tile) const {
  return At<BuildingTileOccupant>(a_tile.X, a_tile.Y)->BuildingInstance();
}

Ref<CombatEffectLevelData> TestBattle::Damage(int32_t a_amount, Ref<SerializedCombatEffectInfo> a_shape) {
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

void TestBattle::StartCombat() {
  game->Combat->SetStage(CombatManager::Stage::CombatUnderWay);
  game->Logic->ClearActiveProcesses();
  for (const Ref<BuildingTileOccupant>& building : Grid().GetBuildings(true)) {
    building->BuildingInstance()->EnterCombatMode();
  }
  game->Logic->AddProcess(game->Combat->m_combatEffects);
}

void TestBattle::EndCombat() {
  town->RemoveBattleUnits();
  for (const Ref<BuildingTileOccupant>& building : Grid().GetBuildings(true)) {
    building->BuildingInstance()->ExitCombatMode();
  }
  game->Combat->SetStage(CombatManager::Stage::PreCombat);
}

Ref<UnitInstance> TestBattle::Spawn(int32_t a_kind, Side a_side, FixedVector3 a_position) {
  const Ref<UnitInstance> unit = TownInstance::CreateCombatant(*game, a_kind, a_side, 1, false, true, false);
  unit->AddToWorld(a_position);
  town->AddCombatant(unit, false, nullptr);
  return unit;
}

}  // namespace qorv
