#include "assets/AssetFactory.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/combat/UnitViews.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/effects/status/ModifierEffects.h"
#include "tests/simulation/units/TestBattle.h"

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

TEST_F(UnitViewTest, CopiesPositionAndRotationOfUnit) {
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

TEST_F(UnitViewTest, RotatesInstantlyWithUnit) {
  const Ref<UnitInstance> unit = Spawn({0, 0, 0});
  unit->TurnToFaceTargetInstantly({-9, 0, 0});
  EXPECT_NEAR(UnitRenderBehavior::Of(unit.Get())->Owner().Forward().x, -1, 0.001f);
}

TEST_F(UnitViewTest, PlaysJumpAnimationUntilJumpEnds) {
  const Ref<UnitInstance> unit = Spawn({5, 0, 5});
  clock.Frames(2, c_tick);
  const UnitRenderBehavior& view = *UnitRenderBehavior::Of(unit.Get());
  unit->StartJump();
  clock.Frames(3, c_tick);
  EXPECT_TRUE(Is(view, "Jump"));
  unit->EndJump(true);
  clock.Frames(3, c_tick);
  EXPECT_FALSE(Is(view, "Jump"));
}

TEST_F(UnitViewTest, RestoresAnimationSpeedAfterSlowedJump) {
  const Ref<UnitInstance> unit = Spawn({5, 0, 5});
  unit->JumpEndDuration = FixedValue(0.2f);
  unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 0, 0.5f));
  Ticks(2);
  const float& speed = UnitRenderBehavior::Of(unit.Get())->Animator()->speed;
  unit->StartJump();
  unit->EndJump(true);
  Ticks(3);
  EXPECT_NEAR(speed, 0.5f, 0.001f);
  Ticks(20);
  EXPECT_FALSE(unit->Jumping());
  EXPECT_EQ(speed, 1);
}

TEST_F(UnitViewTest, PlaysDeathOnceIfKilledBeforeFirstFrame) {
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

TEST_F(UnitViewTest, DeadUnitsIgnoreEndOfBattle) {
  for (const bool hasWon : {true, false}) {
    const Ref<UnitInstance> dead = Spawn({0, 0, 0});
    const Ref<UnitInstance> survivor = Spawn({50, 0, 0});
    Ticks(2);
    dead->Destroy(false, nullptr);
    Ticks(30);
    battle.game->Combat->HandlePostCombatUnitSequence({dead, survivor}, hasWon);
    float share = 0;
    for (int i = 0; i < 70; ++i) {
      const AnimatorState state = UnitRenderBehavior::Of(dead.Get())->Animator()->State();
      ASSERT_TRUE(state.Is("Death"));
      ASSERT_GE(state.share, std::exchange(share, state.share));  // it does not start again
      Ticks(1);
    }
    EXPECT_TRUE(Is(*UnitRenderBehavior::Of(survivor.Get()), hasWon ? "Celebrate" : "Death"));
  }
}

// During a battle, the hidden model first plays its animation back to the initial state.
TEST_F(UnitViewTest, ReusesModel) {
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
  battle.EndCombat();  // the model is released immediately after the battle
  clock.Frames(3, c_tick);
  EXPECT_EQ(Models(), 0);
}

}  // namespace qorv
