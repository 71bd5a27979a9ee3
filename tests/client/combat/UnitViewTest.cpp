#include <cmath>
#include <set>

#include "assets/AssetFactory.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/combat/UnitViews.h"
#include "client/effects/EffectViews.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TestBattle.h"
#include "support/TestClock.h"

namespace qorv {
namespace {

struct UnitViewTest : testing::Test {
  static constexpr float c_tick = 1 / 30.0f;
  static constexpr int32_t c_brawler = 2000001;

  TestClock clock;
  TestBattle battle;
  UnitViews views;

  UnitViewTest() {
    Content::SetFolder("content");
    AssetFactory::Instance();
    battle.AddUnitKind(1).CombatPrefabID = c_brawler;
    battle.Record(TestTown::House1, {-12, -12});  // far away from all others
    battle.Load();
    battle.StartCombat();
  }
  ~UnitViewTest() override { GameObjectPool::ClearAll(); }
  void Ticks(int a_count) {
    for (int i = 0; i < a_count; ++i) {
      battle.Tick();
      clock.Frames(1, c_tick);
    }
  }
  Ref<UnitInstance> Spawn(FixedVector3 a_place) { return battle.Spawn(1, TestBattle::Side::Attacker, a_place); }
  static bool Is(const UnitRenderBehavior& a_view, const char* a_state) {
    return a_view.Animator()->State().Is(a_state);
  }
  static int Models() { return GameObjectPool::GetPool(c_brawler)->CountActive(); }
  const UnitViewPort::Installation unitViewPort{views};
};

}  // namespace

TEST_F(UnitViewTest, StandsAndLooksWhereTheSimulationSays) {
  const Ref<UnitInstance> unit = Spawn({0, 0, 0});
  Spawn({50, 0, 0})->SetPaused(true);
  const SceneObject& view = UnitRenderBehavior::Of(unit.Get())->Owner();
  for (int i = 0; i < 30; ++i) {
    Ticks(1);
    EXPECT_EQ(view.Position(), unit->Position().ToVector());
  }
  unit->SetRotation(FixedMath::ToFixedAngle(90));
  clock.Frames(1, c_tick);
  EXPECT_NEAR(view.Forward().x, 1, 0.001f);
}

TEST_F(UnitViewTest, TurnsAtOnceWithItsUnit) {
  const Ref<UnitInstance> unit = Spawn({0, 0, 0});
  unit->TurnToFaceTargetInstantly({-9, 0, 0});
  EXPECT_NEAR(UnitRenderBehavior::Of(unit.Get())->Owner().Forward().x, -1, 0.001f);
}

TEST_F(UnitViewTest, StepsAsideForOthersWhileTheFightKnowsNothing) {
  const Ref<UnitInstance> units[] = {Spawn({5, 0, 5}), Spawn({5, 0, 5})};
  const auto place = [&](int a_index) { return UnitRenderBehavior::Of(units[a_index].Get())->Owner().Position(); };
  clock.Frames(30, c_tick);
  EXPECT_GT(Distance(place(0), place(1)), 5);
  EXPECT_EQ(units[0]->Position(), units[1]->Position());
  units[1]->SetPosition(FixedVector3{50, 0, 5});
  clock.Frames(300, c_tick);
  EXPECT_LT(Distance(place(0), units[0]->Position().ToVector()), 0.1f);
}

TEST_F(UnitViewTest, ThoseWhoSetOutTogetherAreNotInStep) {
  std::set<int> places;  // in the clip, in twentieths
  std::vector<Ref<UnitInstance>> units;
  for (int32_t i = 0; i < 4; ++i) units.push_back(Spawn({30 * i, 0, 0}));
  clock.Frames(30, c_tick);
  for (const Ref<UnitInstance>& unit : units) UnitRenderBehavior::Of(unit.Get())->SetAnimMoving(true);
  clock.Frames(30, c_tick);
  for (const Ref<UnitInstance>& unit : units) {
    const UnitRenderBehavior& view = *UnitRenderBehavior::Of(unit.Get());
    ASSERT_TRUE(Is(view, "Walk"));
    places.insert(static_cast<int>(std::fmod(view.Animator()->State().share, 1.0f) * 20));
  }
  EXPECT_EQ(places.size(), units.size());
}

TEST_F(UnitViewTest, ItStepsUpToTheWallAndDrawsBackBeforeItStrikesAgain) {
  UnitManager::Instance()->FindUnit(1)->MaxAttackRange = FixedValue(8);
  const Ref<BuildingInstance> house = battle.BuildingAt({-12, -12});
  const Ref<UnitInstance> unit = Spawn({-100, 0, -126});
  const UnitRenderBehavior& view = *UnitRenderBehavior::Of(unit.Get());
  int blows = 0;
  for (int tick = 0; tick < 200 && blows < 3; ++tick) {
    const int32_t pause = unit->AttackCooldownTime();
    const bool isDrawnBack = Is(view, "WindUp");
    Ticks(1);
    if (unit->AttackCooldownTime() < pause) continue;
    EXPECT_EQ(isDrawnBack, blows > 0);
    ++blows;
  }
  EXPECT_EQ(blows, 3);
  const auto distance = [&](Vector3 a_place) { return house->DistanceFromPoint(FixedVector3(a_place)).ToFloat(); };
  EXPECT_GT(distance(unit->Position().ToVector()), 5);
  EXPECT_NEAR(distance(view.Owner().Position()), 4.5f, 0.3f);
}

// The way over a wall begins long before it.
TEST_F(UnitViewTest, JumpsWhereTheWallIs) {
  battle.Grid().AddTileToQuadTree(0, 2, LeafType::Wall);
  const Ref<UnitInstance> unit = Spawn({5, 0, 5});
  clock.Frames(2, c_tick);
  UnitRenderBehavior& view = *UnitRenderBehavior::Of(unit.Get());
  const auto jumpsAt = [&](int32_t a_z) {
    unit->SetPosition(FixedVector3{5, 0, a_z});
    clock.Frames(3, c_tick);
    return Is(view, "Jump");
  };
  view.StartJumpAnim();
  EXPECT_FALSE(jumpsAt(5));
  EXPECT_TRUE(jumpsAt(21));
  EXPECT_TRUE(jumpsAt(28));
  EXPECT_FALSE(jumpsAt(35));
}

TEST_F(UnitViewTest, AShellLandsWhereItIsSeen) {
  constexpr int32_t c_shell = 5000118;
  constexpr int32_t c_landing = 5000002;
  EffectViews effects;
  const EffectViewPort::Installation effectViewPort{effects};
  const Ref<UnitInstance> unit = Spawn({10, 0, 0});
  UnitRenderBehavior::Of(unit.Get())->Owner().SetPosition({14, 0, 0});  // it has stepped up to a wall

  const auto participant = New<GameEventParticipant>();
  participant->Game = battle.game.Get();
  participant->AddData(New<CombatResultTargetData>(unit, nullptr));
  participant->AddData(New<OriginPositionData>(FixedVector3{0, 0, 0}));
  participant->AddData(New<PositionSelectTimeData>(PositionSelectTime::Impact));
  participant->AddData(New<CombatEffectTimeData>(3));
  const auto info = New<PresentationEffectInfo>("Test", 0, 0);
  info->m_type = PresentationEffectInfo::EffectType::Projectile;
  info->m_pointInfo.m_effectPrefabID = c_shell;
  info->m_projectileInfo.m_impactLocationPrefabID = c_landing;
  const Ref<CombatEffect> shell = info->CreateInstance(*participant);
  for (int i = 0; i < 4; ++i) shell->Update();
  const GameObjectPool* landings = GameObjectPool::GetPool(c_landing);
  ASSERT_TRUE(landings && landings->CountActive() == 1);
  EXPECT_EQ(landings->Instances().front()->Position(), Vector3(14, 0, 0));
}

TEST_F(UnitViewTest, KilledBeforeItIsSeenItFallsAtOnceAndOnlyOnce) {
  const Ref<UnitInstance> unit = Spawn({0, 0, 0});
  const UnitRenderBehavior& view = *UnitRenderBehavior::Of(unit.Get());
  unit->Destroy(false, nullptr);
  EXPECT_FALSE(Is(view, "Death"));
  clock.Frames(2, c_tick);
  EXPECT_TRUE(Is(view, "Death"));
  EXPECT_FALSE(view.UnitSettings()->ShadowRenderer()->Owner().Active());
  clock.Frames(10, c_tick);
  const float share = view.Animator()->State().share;
  UnitRenderBehavior::Of(unit.Get())->OnDamageApplied();
  EXPECT_GE(view.Animator()->State().share, share);
}

// In a fight the model plays itself back to its first state, unseen, before another unit gets it.
TEST_F(UnitViewTest, ItsModelIsUsedAgain) {
  const Ref<UnitInstance> unit = Spawn({0, 0, 0});
  Ticks(3);
  const UnitOffsetSettings* model = UnitRenderBehavior::Of(unit.Get())->UnitSettings();
  unit->Destroy(true, nullptr);
  Ticks(2);
  EXPECT_FALSE(unit->AddedToWorld);
  EXPECT_EQ(Models(), 1);
  Ticks(60);
  EXPECT_EQ(Models(), 0);
  const Ref<UnitInstance> next = Spawn({9, 0, 0});
  Ticks(2);
  const UnitRenderBehavior& view = *UnitRenderBehavior::Of(next.Get());
  EXPECT_EQ(view.UnitSettings(), model);
  EXPECT_TRUE(model->OtherRenderers().front()->Running());
  EXPECT_TRUE(model->ShadowRenderer()->Owner().Shown());

  next->Destroy(true, nullptr);
  Ticks(1);
  battle.EndCombat();  // nobody waits any longer
  clock.Frames(3, c_tick);
  EXPECT_EQ(Models(), 0);
}

}  // namespace qorv
