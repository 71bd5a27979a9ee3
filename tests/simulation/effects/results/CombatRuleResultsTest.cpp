/*
 * Runs rule results, such as refunds, status effects and spawned buildings, through the result
 * list of a combat block and checks the battle afterwards. Run wraps one result in a fresh block
 * and lands it on a target, a source and an aim, where target and source may be null. The battle's
 * state carries over from one Run to the next, while Reached shows only the last landing.
 * Templates and recorded buildings have to be in place before Start.
 */
#include "simulation/effects/results/CombatRuleResults.h"

#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/effects/results/StatusEffectResults.h"
#include "simulation/effects/status/BuildingShield.h"
#include "simulation/effects/status/ModifierEffects.h"
#include "simulation/effects/status/ProtectionEffects.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/effects/targets/CombatTargetRequirement.h"
#include "tests/simulation/effects/TestEffect.h"

namespace qorv {

namespace {

struct RuleResults : TestEffect {
  CombatManager& combat = *battle.game->Combat;

  // The block lives only for this call, but a test may keep a_result and pass it again, which
  // shows what a result shares between its runs.
  void Run(Ref<CombatResult> a_result, const Ref<TargetableInstance>& a_target, const Ref<TargetableInstance>& a_source,
           FixedVector3 a_aim = {}) {
    CombatResultData block;
    block.m_effectResults = New<ServerShared::ResultList>();
    block.m_effectResults->AddResult(std::move(a_result));
    block.RunResults(*Landing(a_aim, a_target, a_source));
  }
};

}  // namespace

TEST_F(RuleResults, RefundKillsUnitAndReturnsEnergy) {
  kind.DeploymentCost = 3;
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  for (int i = 0; i < 2; ++i) {
    const Ref<UnitInstance> unit = Spawn(Side::Attacker, {10, 0, 0});
    // The first refund would give 9 + 3 = 12 and is cut off at 10. The second starts with the full
    // 10, where the unit still has to die although nothing can be added.
    if (i == 0) combat.Goo = FixedValue(9);
    Run(New<ResRefundGoo>(), unit, source);
    EXPECT_FALSE(unit->IsAlive());
    EXPECT_EQ(combat.Goo, FixedValue(10));
    EXPECT_EQ(Reached(), Targets{unit.Get()});
  }
}

TEST_F(RuleResults, RemovesOnlyWholeSeconds) {
  Start();
  const struct {
    float seconds;
    int32_t ticks;
  } cases[] = {{1.9f, -30}, {0.5f, 0}, {2.5f, -60}};
  // The fraction is dropped before the conversion to ticks: 1.9 seconds become 1 * 30 = 30 ticks,
  // and 0.5 seconds remove nothing.
  for (const auto& [seconds, ticks] : cases) {
    const int32_t before = combat.RemainingCombatTicks = 1000;
    Run(New<ResRemoveCombatTime>(seconds), nullptr, nullptr);
    EXPECT_EQ(combat.RemainingCombatTicks - before, ticks) << seconds;
  }
}

TEST_F(RuleResults, ReplacesUnitByCreaturesForItsCost) {
  kind.DeploymentCost = 4;
  // Copied out first because assign must not get an element of the vector it overwrites. Three
  // entries are needed for the unit and the creatures of level 3.
  const auto level = kind.LevelData[0];
  kind.LevelData.assign(3, level);
  battle.AddUnitKind(2).LevelData.assign(3, level);
  Start();
  const Ref<UnitInstance> unit = TownInstance::CreateCombatant(*battle.game, 1, Side::Defender, 3, false, true, false);
  unit->AddToWorld(FixedVector3(50, 0, 50));
  battle.town->AddCombatant(unit, false, nullptr);
  const Ref<ResSpawnCreatureByGoo> result = New<ResSpawnCreatureByGoo>(std::vector<int32_t>{2}, 0, 1);
  // A cost of 4 gives four creatures at two draws each. They take over the unit's level and appear
  // within 16 of its place. They are listed in Attackers although the unit was created as a
  // defender.
  EXPECT_EQ(Draws([&] { Run(result, unit, nullptr); }), 8);
  EXPECT_FALSE(unit->IsAlive());
  const auto& creatures = battle.town->Attackers();
  ASSERT_EQ(creatures.size(), 4u);
  for (const auto& creature : creatures) {
    EXPECT_EQ(creature->TemplateID(), 2);
    EXPECT_EQ(creature->Level(), 3);
    EXPECT_LE((creature->Position() - FixedVector3(50, 0, 50)).Magnitude(), FixedValue(16));
  }
}

TEST_F(RuleResults, AddsStatusEffectUnlessAvoided) {
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = Spawn(Side::Defender, {10, 0, 0});
  const auto slow = New<SlowMoveSpeed>(nullptr, 0, 0.5f);
  // With the Source selector the roles swap: the effect lands on the source of the landing and
  // names the target as its own source. Reached then lists the unit that got the effect, not the
  // one aimed at.
  Run(New<ResApplyStatusEffect>(slow, CombatResultTargetSelector::Source, 0), target, source);
  EXPECT_EQ(source->StatusEffects()->Get<SlowMoveSpeed>().Source(), target.Get());
  EXPECT_EQ(Reached(), Targets{source.Get()});
  Run(New<ResApplyStatusEffect>(slow, CombatResultTargetSelector::Primary, 0), target, source);
  EXPECT_EQ(target->StatusEffects()->Get<SlowMoveSpeed>().Source(), source.Get());

  Run(New<ResRemoveStatusEffect>(SlowMoveSpeed::StaticType(), CombatResultTargetSelector::Primary), target, source);
  EXPECT_EQ(target->StatusEffects()->Count(), 0);
  EXPECT_EQ(source->StatusEffects()->Count(), 1);

  // Avoidance keeps the effect off the target, and a target that avoided it is not listed as
  // reached either.
  target->StatusEffects()->Add(New<AvoidanceGeneral>(target, 0));
  Run(New<ResApplyStatusEffect>(slow, CombatResultTargetSelector::Primary, 0), target, source);
  EXPECT_FALSE(target->StatusEffects()->Contains<SlowMoveSpeed>());
  EXPECT_EQ(Reached(), Targets{});
}

TEST_F(RuleResults, DeadTargetsGetNoStatusEffects) {
  battle.Record(TestTown::House2, {4, 0});
  Start();
  const Ref<BuildingInstance> house = battle.BuildingAt({4, 0});
  const Ref<UnitInstance> unit = Spawn(Side::Defender, {10, 0, 0});
  const auto stun = New<ResApplyStatusEffect>(New<Stunned>(nullptr, 30), CombatResultTargetSelector::Primary, 0);
  // Both elements are converted to the base type because a braced list in a loop needs a single
  // element type.
  for (const Ref<TargetableInstance>& target : {Ref<TargetableInstance>(house), Ref<TargetableInstance>(unit)}) {
    target->Destroy(false, nullptr);
    Run(stun, target, nullptr);
    Run(New<ResSpawnShield>(FixedValue(0.25f), 60), target, target);
    EXPECT_EQ(target->StatusEffects()->Count(), 0);
  }
}

TEST_F(RuleResults, RemovedUnitsKeepNoStatusEffects) {
  Start();
  const Ref<UnitInstance> unit = Spawn(Side::Defender, {10, 0, 0});
  const auto boost = New<ResApplyStatusEffect>(New<ModifyHP>(nullptr, 0, 5), CombatResultTargetSelector::Primary, 0);
  unit->Destroy(true, nullptr);
  // Right after Destroy the unit is dead but may still be in the world. The boost is tried once in
  // this state and once after the removal; neither may leave an effect or raise the 1000 hit
  // points.
  Run(boost, unit, nullptr);
  ASSERT_GE(battle.TicksUntil([&] { return !unit->AddedToWorld; }), 0);
  EXPECT_EQ(unit->MaxHP(), 1000);
  Run(boost, unit, nullptr);
  EXPECT_EQ(unit->StatusEffects()->Count(), 0);
}

TEST_F(RuleResults, ShieldSizeDependsOnBuildingHP) {
  battle.Record(TestTown::House2, {4, 0});  // 100 hit points
  Start();
  const Ref<BuildingInstance> house = battle.BuildingAt({4, 0});
  Run(New<ResSpawnShield>(FixedValue(0.25f), 60), house, house);
  // A quarter of the house's 100 hit points: 100 * 0.25 = 25.
  EXPECT_EQ(house->StatusEffects()->Get<BuildingShield>().HP(), 25);
}

TEST_F(RuleResults, BuildingShieldOnlyProtectsBuildings) {
  battle.Record(TestTown::House2, {4, 0});
  Start();
  const Ref<BuildingInstance> house = battle.BuildingAt({4, 0});
  const Ref<UnitInstance> unit = Spawn(Side::Defender, {10, 0, 0});
  const auto shield = New<ResApplyStatusEffect>(New<BuildingShield>(nullptr, nullptr, 50, 0, 0),
                                                CombatResultTargetSelector::Primary, 0);
  for (const Ref<TargetableInstance>& target : {Ref<TargetableInstance>(house), Ref<TargetableInstance>(unit)}) {
    const int32_t hp = target->HP;
    // The shield is added twice, so that combining it with an existing one is covered too. The 40
    // damage stays below its 50 points: the house loses nothing, while the unit takes all 40.
    for (int i = 0; i < 2; ++i) Run(shield, target, house);
    battle.Ticks(2);
    target->ApplyDamage(nullptr, 40, nullptr);
    EXPECT_EQ(hp - target->HP, target == house ? 0 : 40);
  }
}

TEST_F(RuleResults, TowersOfOneResultShareTheirData) {
  TowerDataTemplate& tower = battle.AddTowerKind(50);
  // The result below places towers of level 2, which is the second entry, 2000.
  tower.m_healthAtLevel = {1000, 2000};
  const auto look = New<BuildingAppearanceTemplate>();
  look->m_templateID = look->m_buildingTemplateID = 50;
  battle.manager->m_appearanceManifest->AppearanceTemplates.push_back(look);
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Defender, {0, 0, 100});
  // Created once, outside the loop, because the towers share their data only through a common
  // result object.
  const Ref<ResSpawnBuilding> result = New<ResSpawnBuilding>(50, 50, 2, 0);
  std::vector<const DefenseTowerUnitData*> data;
  for (const int32_t x : {0, 5}) {
    Run(result, nullptr, source, TestTown::Center(x, 0));
    const Ref<BuildingInstance> placed = battle.BuildingAt({x, 0});
    ASSERT_TRUE(placed);
    EXPECT_EQ(placed->HP, 2000);
    data.push_back(As<BuildingDataDefenseTower>(placed->Data)->TowerData.Get());
  }
  // Compares addresses and not contents: both towers must point to the very same data.
  EXPECT_EQ(data[0], data[1]);
  EXPECT_EQ(source->SpawnedInstancesCount(), 2);
}

TEST_F(RuleResults, SpawnsBuildingOnlyOnFreeTiles) {
  battle.Record(TestTown::House1, {0, 0});
  battle.Record(TestTown::House2, {5, 5});
  Start();
  const Ref<BuildingInstance> rubble = battle.BuildingAt({0, 0});
  rubble->Destroy(true, nullptr);
  const Ref<ResSpawnBuilding> result = New<ResSpawnBuilding>(TestTown::House1, TestTown::House1, 1, 0);
  // The destroyed house still occupies (0, 0), and (6, 6) conflicts with the house recorded at (5,
  // 5). The last two tiles are refused as well, although nothing was recorded there. The count of
  // 2 below includes the destroyed house.
  for (const IntVector2 tile : {IntVector2(0, 0), {6, 6}, {16, 0}, {-40, 3}}) {
    Run(result, nullptr, nullptr, TestTown::Center(tile.X, tile.Y));
  }
  EXPECT_EQ(battle.BuildingAt({0, 0}), rubble);
  EXPECT_EQ(battle.Grid().GetBuildings(true).size(), 2u);
}

TEST_F(RuleResults, AddsBuildingsBesideStandingStarBuildings) {
  const Ref<BuildingData> star = battle.Record(TestTown::House1, {0, 0});
  star->SetStarBuilding(true);
  battle.Record(TestTown::House1, {10, 0})->SetStarBuilding(true);
  Start();
  // Only the star building at (0, 0) is left standing, so all three new buildings have to end up
  // around it. Each of them costs one draw.
  battle.BuildingAt({10, 0})->Destroy(true, nullptr);
  EXPECT_EQ(Draws([&] { Run(New<ResAddBuildings>(TestTown::House1, TestTown::House1, 3, 1, 50), nullptr, nullptr); }),
            3);
  std::vector<int32_t> beside;
  for (int32_t x = -1; x <= 1; ++x) {
    for (int32_t y = -1; y <= 1; ++y) {
      // The middle tile is skipped because it holds the star building itself. The other eight may
      // hold just the three new ones, each with the 50 hit points from the result.
      const auto* building = battle.At<BuildingTileOccupant>(x, y);
      if (building && (x != 0 || y != 0)) beside.push_back(building->BuildingInstance()->HP);
    }
  }
  EXPECT_EQ(beside, std::vector<int32_t>(3, 50));
}

// Content refers to classes by name. A single unknown class would leave the whole list empty.
TEST_F(RuleResults, ResultBlockSurvivesSerialization) {
  Start();
  const Ref<UnitInstance> target = Spawn(Side::Defender, {10, 0, 0});
  const auto block = New<CombatResultData>();
  block->m_damage = Damage(10);
  block->m_effectResults = New<ServerShared::ResultList>();
  // The duration given as a value provider takes precedence over the plain 30, so the stun that is
  // read back has to last 45 ticks.
  const auto stun =
      New<ResApplyStatusEffect>(New<Stunned>(nullptr, 30, Fixed(45)), CombatResultTargetSelector::Primary, 0);
  stun->m_ResultRequirements->AddRequirement(New<ReqTargetCanAttackSource>());
  block->m_effectResults->AddResult(stun);
  // The removal stands before the result that adds SlowMoveSpeed. In the opposite order it would
  // take the effect away again, and the last check would find nothing.
  block->m_effectResults->AddResult(
      New<ResRemoveStatusEffect>(SlowMoveSpeed::StaticType(), CombatResultTargetSelector::Primary));
  block->m_effectResults->AddResult(
      New<ResApplyStatusEffect>(New<SlowMoveSpeed>(nullptr, 20, 0.5f), CombatResultTargetSelector::Primary, 0));
  const std::string text = SerializerBridge::ToJson(block);
  EXPECT_NE(text.find("QorvSim.Common.ResApplyStatusEffect"), text.npos) << text;
  EXPECT_NE(text.find("QorvSim.Common.SlowMoveSpeed"), text.npos);

  const auto read = SerializerBridge::FromJson(text).GetObject<CombatResultData>();
  ASSERT_TRUE(read);
  read->LoadList();
  // Source and target are on opposite sides, which suits the requirement attached to the stun.
  read->RunResults(*Landing({}, target, Spawn(Side::Attacker, {0, 0, 0})));
  EXPECT_EQ(target->HP, 990);
  EXPECT_EQ(target->StatusEffects()->Get<Stunned>().Duration(), 45);
  EXPECT_EQ(target->StatusEffects()->Get<SlowMoveSpeed>().Modifier(), FixedValue::POINTFIVE);
}

}  // namespace qorv
