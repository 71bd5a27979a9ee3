#include "client/combat/CombatPreloader.h"

#include "platform/pools/PrefillHelper.h"
#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/world/POIObject.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

struct CombatPreloaderTest : testing::Test, ClientPort {
  static constexpr int32_t c_soldier = 1;
  static constexpr int32_t c_bomber = 2;
  static constexpr int32_t c_statusIcons[] = {1199966392, 1205130065};

  TestBattle battle;
  Ref<CombatPowerManager> powers = New<CombatPowerManager>();
  CombatPreloader& preloader = CombatPreloader::Instance();
  TownArmyList army{{c_soldier, 0, c_bomber, 99}};  // contains an empty seat and an unknown unit

  CombatPreloaderTest() {
    powers->Manifest = New<CombatPowerManifest>();
    for (const int32_t id : {c_soldier, c_bomber}) AddCitizen(id).DeploymentCost = 3;
    battle.units->Manifest->UnitTemplates.back()->IsSuicidal = true;
  }
  GameInstance* Game() const override { return battle.game.Get(); }

  UnitTemplate& AddCitizen(int32_t a_id) {
    UnitTemplate& unit = AddUnit(a_id);
    unit.IsCitizen = true;
    return unit;
  }
  UnitTemplate& AddUnit(int32_t a_id) {
    UnitTemplate& unit = battle.AddUnitKind(a_id);
    unit.CombatPrefabID = 500 + a_id;
    return unit;
  }
  // Lets a_unit create other units when it dies.
  static void Summons(UnitTemplate& a_unit, int32_t a_summoned, int32_t a_count) {
    const Ref<CombatEffectLevelData> effect = TestBattle::Damage(0);
    effect->GetResults(1)->BaseResults()->m_summonCreature = New<CombatResultSummonCreature>(
        std::vector<int32_t>{a_summoned}, 1, 1,
        New<ValueProvider>(ValueProvider::ValueType::NotScalable, a_count, 0, 0), FixedValue(), true, false);
    a_unit.DeathEffectData = {effect};
  }
  void AddMonsters(int32_t a_unit, int32_t a_count) {
    const auto group = New<POIMonsterGroup>();
    group->TemplateID = a_unit;
    group->SetCount(a_count);
    battle.data->Monsters.push_back(group);
  }
  void Gather(int32_t a_energy = 20) { preloader.GatherPreloadStats(army, *battle.town, 180, a_energy); }
  int32_t CountOf(int32_t a_unit) const { return preloader.UnitCounts().at(a_unit).m_preloadCount; }
  const ClientPort::Installation clientPort{*this};
};

}  // namespace

TEST_F(CombatPreloaderTest, PreloadsAffordableUnitsAndIconsForTargets) {
  for (int32_t i = 0; i < 8; ++i) battle.Record(TestTown::House1, {2 * i - 8, 0});
  battle.Walls({{-8, 4}, {-6, 4}, {-4, 4}, {-2, 4}});
  battle.Load();
  preloader.PreloadCombatObjects(army, nullptr, nullptr, 180, 20);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(501), 7);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(502), 4);  // suicidal units die before many others are deployed
  EXPECT_EQ(PrefillHelper::GetPrefillCount(CitizenInstance::CITIZEN_BASE_TID), 7);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(UnitInstance::UNIT_BASE_TID), 0);
  for (const int32_t tid : c_statusIcons) EXPECT_EQ(PrefillHelper::GetPrefillCount(tid), 19);
}

TEST_F(CombatPreloaderTest, PreloadsAtMostFortyCopies) {
  battle.units->FindUnit(c_soldier)->DeploymentCost = 1;
  Gather(60);
  EXPECT_EQ(preloader.CitizenCounts().at(c_soldier).m_maxSpawnable, 61);
  EXPECT_EQ(preloader.CitizenCounts().at(c_soldier).m_preloadCount, 40);
  battle.units->FindUnit(c_soldier)->DeploymentCost = 0;  // treated as 1
  Gather(60);
  EXPECT_EQ(preloader.CitizenCounts().at(c_soldier).m_maxSpawnable, 61);
}

TEST_F(CombatPreloaderTest, SummonedUnitsDependOnNumberOfSummoners) {
  Summons(*battle.units->FindUnit(c_bomber), 10, 2);
  Summons(AddUnit(10), 11, 1);
  AddUnit(11);
  Gather();
  EXPECT_EQ(CountOf(10), 2 * (4 + 2));
  EXPECT_EQ(CountOf(11), 1 * (12 + 2));
}

// A unit's count depends on the counts of the units that create it. Monsters that are not created by others have no
// such count.
TEST_F(CombatPreloaderTest, HandlesCircularSummons) {
  Summons(AddUnit(10), 11, 2);
  Summons(AddUnit(11), 12, 1);
  Summons(AddUnit(12), 11, 1);
  AddMonsters(10, 5);
  AddMonsters(10, 8);
  Gather();
  EXPECT_EQ(CountOf(10), 0);
  EXPECT_GE(CountOf(11), 2);
  EXPECT_GE(CountOf(12), 1);
}

TEST_F(CombatPreloaderTest, LimitsNumberOfPreloadedEffects) {
  const auto effects = New<DelayedEffectManager>();
  effects->Manifest = New<DelayedEffectManager::DelayedEffectManifest>();
  const auto effect = New<PresentationEffectInfo>("Spawn", 70, 0);
  effect->m_type = PresentationEffectInfo::EffectType::Point;
  effect->m_pointInfo.m_effectPrefabID = 700;
  effects->Manifest->PresentationEffects = {effect};
  battle.units->FindUnit(c_soldier)->LevelData[0]->SpawnEffectsID = 70;
  for (const auto& [energy, count] : {std::pair(20, 20), {36, 26}, {90, 40}}) {
    Gather(energy);
    ASSERT_EQ(preloader.FXCounts().size(), 1u);  // starts with empty results each time
    EXPECT_EQ(preloader.FXCounts().at(700).m_preloadCount, count) << energy;
  }
}

TEST_F(CombatPreloaderTest, CountsDependentPowersFirst) {
  const auto addPower = [&](int32_t a_id, CooldownType a_type, float a_value, std::vector<int32_t> a_units) {
    const auto power = New<CombatPowerTemplate>();
    power->m_templateID = a_id;
    const auto cooldown = New<CooldownInfo>();
    cooldown->m_cooldownType = a_type;
    cooldown->m_cooldownValue = a_value;
    cooldown->m_intList = std::move(a_units);
    power->m_powerCooldownInfo = {cooldown};
    powers->Manifest->CombatPowerTemplates.push_back(power);
    return power;
  };
  // The first power can be used once for every three units created by the second one.
  addPower(20, CooldownType::InstanceCount, 3, {10})->m_dependentPowers = {21};
  const auto bringer = addPower(21, CooldownType::Time, 30, {});
  const Ref<CombatEffectLevelData> effect = TestBattle::Damage(0);
  effect->GetResults(1)->BaseResults()->m_summonCreature = New<CombatResultSummonCreature>(
      std::vector<int32_t>{10}, 1, 1, New<ValueProvider>(ValueProvider::ValueType::NotScalable, 2, 0, 0), FixedValue(),
      true, false);
  bringer->m_effectLevelData = {effect};
  powers->Manifest->OnPostLoad();
  AddUnit(10);
  battle.units->FindUnit(c_soldier)->ActivePowerTID = 20;
  battle.units->FindUnit(c_bomber)->ActivePowerTID = 21;
  Gather();
  EXPECT_EQ(preloader.ActivateCount(21), 6);          // once every 30 seconds in 180 seconds
  EXPECT_EQ(preloader.ActivateCount(20), 2 * 6 / 3);  // twelve units
}

}  // namespace qorv
