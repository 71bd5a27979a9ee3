/*
 * Runs single steps of a CombatResultData block in a small battle and checks what they do to
 * units, buildings, deployment tiles and random numbers. Typically a test fills in steps of the
 * shared block and passes a participant from Landing to RunResults. Kinds and buildings have to be
 * recorded before Start, which loads the battle, while units are spawned after it. Each Landing
 * replaces the list behind Reached, so that list covers only the last run.
 */
#include "simulation/effects/results/CombatResultSteps.h"

#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/results/CombatResultCreateDeploymentArea.h"
#include "simulation/effects/results/UnitLogicSteps.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/units/TowerControl.h"
#include "tests/simulation/effects/TestEffect.h"

namespace qorv {

using CombatEffectTarget = Enums::CombatEffectTarget;
using Priority = Enums::CombatResultPriority;
using ResumeActions = CombatResultResumeLogic::ResumeActions;

namespace {

struct ResultSteps : TestEffect {
  Ref<CombatResultData> block = New<CombatResultData>();
};

// A tower linked to its support building, with an attacker nearby. The block already pauses and
// resumes the unit at Teleport priority; a test adds the move itself with MoveAfter.
struct MovingSteps : ResultSteps {
  static constexpr int32_t c_tower = 50;
  Ref<BuildingInstance> tower;
  Ref<BuildingInstance> support;
  Ref<UnitInstance> unit;

  MovingSteps() {
    battle.AddTowerKind(c_tower, "PairedDefenseTower");
    battle.Record(TestTown::House2, {10, 0});
    battle.RecordTower<BuildingDataPairedDefenseTower>(c_tower, {0, 0});
    Start();
    tower = battle.BuildingAt({0, 0});
    support = battle.BuildingAt({10, 0});
    As<BuildingDataPairedDefenseTower>(tower->Data)->SupportBuildingID = support->InstanceID();
    // Spawned through battle because Spawn of TestEffect would set IsLogicStopped, which the tests
    // read to see whether the block has paused the unit.
    unit = battle.Spawn(1, Side::Attacker, {30, 0, 30});
    block->m_pauseLogic = New<CombatResultPauseLogic>(
        CombatEffectTarget::Primary, CombatResultPauseLogic::DisplayModifications::None, Priority::Teleport);
    block->m_resumeLogic =
        New<CombatResultResumeLogic>(CombatEffectTarget::Primary, ResumeActions::None, Priority::Teleport);
  }
  // With the default a_resumes the move frees no lock itself and leaves that to the block's resume
  // step. With Teleport it frees the unit once it has moved.
  void MoveAfter(int32_t a_delay, Priority a_resumes = Priority::None) {
    block->m_changeUnitPosition = New<CombatResultChangeUnitPosition>(
        CombatEffectTarget::Primary, CombatEffectTarget::Source, a_delay, a_resumes, ResumeActions::None);
    block->LoadList();
  }
  bool IsAtSupport() const {
    std::vector<FixedVector3> nodes;
    support->PopulateClearBorderNodes(nodes, unit->PassageRules());
    return std::find(nodes.begin(), nodes.end(), unit->Position()) != nodes.end();
  }
  bool IsLocked() const { return unit->CurrentResultPriority() != Priority::None; }
};

}  // namespace

TEST_F(MovingSteps, MovesPausedUnitToSupportBuilding) {
  // The tower needs these ticks to take the unit as target 0. The move must make it let go again,
  // which gives index -1.
  battle.Ticks(2);
  ASSERT_EQ(tower->GetIndexOfTarget(unit.Get()), 0);
  MoveAfter(0);
  EXPECT_EQ(Draws([&] { block->RunResults(*Landing({0, 0, 0}, unit, tower)); }), 1);
  EXPECT_TRUE(IsAtSupport());
  EXPECT_FALSE(IsLocked());
  EXPECT_FALSE(unit->IsLogicStopped);
  EXPECT_EQ(tower->GetIndexOfTarget(unit.Get()), -1);
}

TEST_F(MovingSteps, DelayedMoveRequiresLock) {
  // The block's resume step does not wait for the delay, so it frees the unit in the same run that
  // paused it. When the delay is over there is no lock left, and the move is dropped.
  MoveAfter(10);
  block->RunResults(*Landing({0, 0, 0}, unit, tower));
  EXPECT_FALSE(IsLocked());
  for (int i = 0; i < 20; ++i) {
    battle.Tick();
    ASSERT_FALSE(IsAtSupport());
  }

  // Without a resume step the lock outlasts the run. The move waits 10 full ticks, happens in the
  // 11th and then frees the unit through its own Teleport argument.
  block->m_resumeLogic = nullptr;
  MoveAfter(10, Priority::Teleport);
  block->RunResults(*Landing({0, 0, 0}, unit, tower));
  battle.Ticks(10);
  EXPECT_TRUE(IsLocked());
  EXPECT_TRUE(unit->IsLogicStopped);
  battle.Tick();
  EXPECT_TRUE(IsAtSupport());
  EXPECT_FALSE(IsLocked());
}

TEST_F(MovingSteps, KeepsEqualLockOfAnotherSource) {
  const Ref<UnitInstance> other = Spawn(Side::Defender, {100, 0, 100});
  // Another unit already holds a lock with the same priority as the block's pause. An equal
  // priority does not take it over, so the tower's block must not move the unit.
  unit->SetCurrentResultPriority(Priority::Teleport);
  unit->SetResultPrioritySourceID(other->InstanceID());
  MoveAfter(0);
  block->RunResults(*Landing({0, 0, 0}, unit, tower));
  EXPECT_FALSE(IsAtSupport());
  EXPECT_TRUE(IsLocked());
}

TEST_F(ResultSteps, DeploymentAreaIsOpenDuringToggle) {
  Start();
  battle.town->ResetDeploymentZones();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  block->m_createDeploymentArea = New<CombatResultCreateDeploymentArea>(3, 2, DeploymentType::Deployable, 100);
  // Scans row by row, y before x; the expected area has to be listed in the same order.
  const auto tiles = [&] {
    std::vector<IntVector2> open;
    for (int32_t y = 0; y < 10; ++y) {
      for (int32_t x = 5; x < 12; ++x) {
        if (battle.town->DeploymentGrid->GetDeploymentType(x, y) == DeploymentType::Deployable) open.push_back({x, y});
      }
    }
    return open;
  };
  const std::vector<IntVector2> area = {{9, 6}, {10, 6}, {11, 6}, {9, 7}, {10, 7}, {11, 7}};
  const std::vector<IntVector2> none;
  ASSERT_EQ(tiles(), none);

  // The area lasts 30 ticks: play uses the first, 28 more leave it open, and the 30th closes it.
  CombatToggleEffectInfo info(0, 30, 0);
  CombatEffectsHelper::EffectList effects;
  const auto play = [&] {
    CombatEffectsHelper::PlayCombatResultEffect(*Landing({112, 0, 85}, nullptr, source),
                                                New<CombatEffectLevelResults>(nullptr, block), info, -1, &effects);
    battle.Tick();
  };
  play();
  EXPECT_EQ(tiles(), area);
  battle.Ticks(28);
  EXPECT_EQ(tiles(), area);
  battle.Tick();
  EXPECT_EQ(tiles(), none);

  play();
  EXPECT_EQ(tiles(), area);
  // Destroying the collected effects closes the second area by the next tick, long before its 30
  // ticks are over.
  battle.game->Combat->m_combatEffects->DestroyEffects(effects);
  battle.Tick();
  EXPECT_EQ(tiles(), none);
}

TEST_F(ResultSteps, MovesAimAlongDirectionOfEffect) {
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {10, 0, 0});
  const auto aim = [&](FixedValue a_distance) {
    block->m_setTargetPositionData = New<CombatResultSetPosition>(true, a_distance);
    const auto participant = Landing({10, 0, 40}, source, source);
    block->ExecuteOnPreEffectResults(*participant);
    EXPECT_FALSE(participant->GetDataByType<CombatResultTargetData>()->m_target);
    return participant->GetDataByType<TargetPositionData>()->Position();
  };
  // The effect runs from z = 0 to z = 40. The distance counts from its origin and not from the old
  // aim, so 5 gives z = 5. A distance of -1 is no step backwards but moves the aim far beyond the
  // old one.
  EXPECT_EQ(aim(FixedValue(5)), FixedVector3(10, 0, 5));
  EXPECT_EQ(aim(FixedValue::NEGONE), FixedVector3(10, 0, 352));
}

TEST_F(ResultSteps, RemovesStepsThatDoNothing) {
  // An area 1 wide and 0 high has no tiles, and the next three steps are default-constructed.
  // LoadList clears these four fields and keeps only the destroy step.
  block->m_createDeploymentArea = New<CombatResultCreateDeploymentArea>(1, 0, DeploymentType::Deployable, 0);
  block->m_pauseLogic = New<CombatResultPauseLogic>();
  block->m_summonCreature = New<CombatResultSummonCreature>();
  block->m_damage = New<CombatResultApplyDamage>();
  block->m_destroyUnit = New<CombatResultDestroyUnit>(CombatEffectTarget::Primary, true);
  block->LoadList();
  EXPECT_FALSE(block->m_createDeploymentArea || block->m_pauseLogic || block->m_summonCreature || block->m_damage);
  EXPECT_TRUE(block->m_destroyUnit);
}

TEST_F(ResultSteps, SelectsSummonsByPowerSources) {
  for (int32_t id = 2; id < 5; ++id) battle.AddUnitKind(id);
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  const auto summon = [&](int32_t a_sources, int32_t a_scale) {
    source->ClearSpawnedInstances();
    block->m_summonCreature =
        New<CombatResultSummonCreature>(std::vector<int32_t>{2, 3, 4}, a_scale, 1, Fixed(3), FixedValue(), true, false);
    const auto participant = Landing({50, 0, 50}, nullptr, source);
    if (a_sources > 0) participant->AddCombatEffectData(New<PowerSourcesEventData>(a_sources));
    EXPECT_EQ(Draws([&] { block->RunResults(*participant); }), 6);
    EXPECT_EQ(source->SpawnedInstancesCount(), 3);
    EXPECT_EQ(*reached->m_effectedTargets, source->SpawnedInstances());
    for (const auto& unit : source->SpawnedInstances()) EXPECT_EQ(unit->Position(), FixedVector3(50, 0, 50));
    return source->SpawnedInstances()[0]->TemplateID();
  };
  // Without power sources the first kind is chosen, two sources choose the second, and ten are
  // limited to the last. A scale of 0 gives the same choice as 1.
  EXPECT_EQ(summon(0, 1), 2);
  EXPECT_EQ(summon(2, 1), 3);
  EXPECT_EQ(summon(10, 1), 4);
  EXPECT_EQ(summon(2, 0), 3);
  int32_t amount = 0;
  block->m_damage = Damage(5);
  block->GetScalableAmount(amount);
  // The summon step of the last call is still set, so the amount is its 3 creatures and not the 5
  // damage.
  EXPECT_EQ(amount, 3);
}

TEST_F(ResultSteps, AppliesDamageBeforeReactivationAndDestruction) {
  kind.ActivateEffectData = {TestBattle::Damage(0)};
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = Spawn(Side::Defender, {20, 0, 0});
  block->m_damage = Damage(10);
  block->m_reactivate = New<CombatResultReactivate>(CombatEffectTarget::Source);
  block->m_destroyUnit = New<CombatResultDestroyUnit>(CombatEffectTarget::Primary, true);
  // Asking for the next ID uses one up: this call takes id and the landing takes id + 1. A later
  // answer above id + 2 shows that the reactivation has created an effect as well.
  const int32_t id = battle.game->Combat->GetNextCombatEffectID();
  block->RunResults(*Landing({20, 0, 0}, target, source));
  EXPECT_FALSE(target->IsAlive());
  EXPECT_GT(battle.game->Combat->GetNextCombatEffectID(), id + 2);
  EXPECT_EQ(Reached(), (Targets{target.Get(), target.Get()}));
}

TEST_F(ResultSteps, ReactivatesItselfOnlyOnce) {
  // This block reactivates its source and is also the source's activation effect, so it would
  // trigger itself endlessly if nothing stopped the second round.
  const auto again = New<CombatResultData>();
  again->m_reactivate = New<CombatResultReactivate>(CombatEffectTarget::Source);
  const auto info = New<SerializedCombatResultEffectInfo>();
  info->OnPostLoad();
  kind.ActivateEffectData = {New<CombatEffectLevelData>(
      std::vector<Ref<CombatEffectLevelResults>>{New<CombatEffectLevelResults>(nullptr, again)}, info)};
  Start();
  const Ref<UnitInstance> source = Spawn(Side::Attacker, {0, 0, 0});
  const int32_t id = battle.game->Combat->GetNextCombatEffectID();
  again->RunResults(*Landing({0, 0, 0}, nullptr, source));
  EXPECT_EQ(battle.game->Combat->GetNextCombatEffectID(), id + 3);  // one for the landing and one for the reactivation
}

TEST_F(ResultSteps, CalculatesDamageByType) {
  battle.AddTowerKind(50).AttackEffectData = {TestBattle::Damage(90)};
  battle.RecordTower(50, {0, 0});
  battle.Record(TestTown::House2, {4, 0});
  battle.Record(TestTown::House2, {8, 0})->SetStarBuilding(true);
  Start();
  const Ref<BuildingInstance> house = battle.BuildingAt({4, 0});
  const Ref<BuildingInstance> star = battle.BuildingAt({8, 0});
  const CombatResultApplyDamage typed(DamageType::TypeDamage, Fixed(200), FixedValue(), house->DamageModifierCategory(),
                                      FixedValue(1.5f));
  // For the matching category 200 * 1.5 = 300. The star building comes from the same template but
  // gets no multiplier and takes the plain 200.
  EXPECT_EQ(typed.GetDamageForTarget(200, house.Get(), nullptr), 300);
  EXPECT_EQ(typed.GetDamageForTarget(200, star.Get(), nullptr), 200);
  EXPECT_EQ(typed.ComputeDamage(house.Get()), 300);  // the value for display

  const CombatResultApplyDamage share(DamageType::PercentBase, Fixed(7), FixedValue::POINTFIVE,
                                      Enums::DAMAGEMODCAT::NONE, FixedValue());
  // Only half of the source's own attack damage counts, not the 7: the tower's 90 gives 45. A
  // house as the source gives 0.
  EXPECT_EQ(share.GetDamageForTarget(7, house.Get(), battle.BuildingAt({0, 0}).Get()), 45);
  EXPECT_EQ(share.GetDamageForTarget(7, house.Get(), Spawn(Side::Attacker, {0, 0, 50}).Get()), 5);
  EXPECT_EQ(share.GetDamageForTarget(7, house.Get(), house.Get()), 0);
}

}  // namespace qorv
