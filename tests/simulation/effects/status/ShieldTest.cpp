/*
 * Checks two kinds of shields that take damage before the hit points do. ShieldHP belongs to a
 * unit, is sized as a fraction of its health and is gone once used up or timed out. BuildingShield
 * belongs to a building, depends on a second building as its source, and returns some time after
 * it was broken. The tests deal damage, advance the battle by ticks and tell from the remaining
 * hit points how much was absorbed.
 */
#include "simulation/effects/status/BuildingShield.h"
#include "simulation/effects/status/ShieldHP.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/ports/BuildingViewPort.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

namespace {

struct ShieldTest : testing::Test {
  TestBattle battle;
  Ref<UnitInstance> unit;
  Ref<UnitInstance> source;

  ShieldTest() {
    UnitTemplate& kind = battle.AddUnitKind(1);
    // With 400 hit points and a cost of 3, a shield of 0.25 holds 100, or 300 when scaled by the
    // cost of its source.
    kind.LevelData[0]->Health = 400;
    kind.DeploymentCost = 3;
    battle.Load();
    battle.StartCombat();
    unit = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
    source = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {50, 0, 0});
    unit->IsLogicStopped = source->IsLogicStopped = true;
  }
  Ref<ShieldHP> Shield(FixedValue a_fraction, int32_t a_duration = 0,
                       ShieldScaleMethod a_scale = ShieldScaleMethod::None) {
    Ref<ShieldHP> shield =
        New<ShieldHP>(unit, 0, std::vector<Ref<PresentationEffectInfo>>{}, a_fraction, a_scale, a_duration);
    // The source is set before adding, so that it is known when the shield takes effect.
    shield->SetSource(source);
    unit->StatusEffects()->Add(shield);
    return shield;
  }
  void Hit(int32_t a_damage) { unit->ApplyDamage(nullptr, a_damage, nullptr); }
};

}  // namespace

TEST_F(ShieldTest, AbsorbsDamageUntilUsedUp) {
  EXPECT_EQ(Shield(0.25f, 0, ShieldScaleMethod::SourceGooCost)->HP(), 300);
  Hit(350);
  EXPECT_FALSE(unit->StatusEffects()->Contains<ShieldHP>());
  // The shield takes 300 of the 350 damage and the remaining 50 pass through to the unit in the
  // same hit.
  EXPECT_EQ(unit->HP, 350);

  const Ref<ShieldHP> shield = Shield(0.25f);
  Hit(60);
  // The new shield holds 100, a quarter of the full 400 and not of the 350 hit points left.
  EXPECT_EQ(shield->HP(), 40);
  Hit(40);
  EXPECT_EQ(unit->HP, 350);
  Hit(1);
  EXPECT_EQ(unit->HP, 349);
}

TEST_F(ShieldTest, ShieldOfSizeZeroAbsorbsNothing) {
  Shield(FixedValue::ZERO, 20);
  Hit(10);
  EXPECT_EQ(unit->HP, 390);
  // Holding nothing does not remove the shield; it stays until its 20 ticks have run out.
  EXPECT_TRUE(unit->StatusEffects()->Contains<ShieldHP>());
  battle.Ticks(21);
  EXPECT_FALSE(unit->StatusEffects()->Contains<ShieldHP>());
}

TEST_F(ShieldTest, KeepsLargerShield) {
  const Ref<ShieldHP> first = Shield(0.25f, 30);
  Hit(90);
  battle.Ticks(20);
  // An equal shield renews the time, from 10 ticks left to 30, but does not refill the first one.
  // Full sizes are compared: the shield of 0.125 holds 50, more than the 10 left in the first, and
  // still does not replace it.
  Shield(0.25f, 30);
  Shield(0.125f, 30);
  EXPECT_EQ(first->TimeLeft(), 30);
  EXPECT_EQ(first->HP(), 10);
  const Ref<ShieldHP> larger = Shield(0.5f, 30);
  Hit(150);
  EXPECT_EQ(larger->HP(), 50);
  EXPECT_EQ(first->HP(), 10);  // the larger shield has replaced it
  battle.Ticks(31);
  Hit(1);
  EXPECT_EQ(unit->HP, 399);
}

TEST_F(ShieldTest, BuildingShieldReturnsWhileSourceIsActive) {
  const Ref<BuildingInstance> house = battle.Place(TestTown::House2, {5, 5});  // 100 hit points
  const Ref<BuildingInstance> generator = battle.Place(TestTown::House2, {9, 5});
  house->EnterCombatMode();
  generator->EnterCombatMode();
  // The shield has strength 50 and returns 60 ticks after it was broken.
  house->StatusEffects()->Add(New<BuildingShield>(house, generator, 50, 60, 0));
  const auto hit = [&](int32_t a_damage) {
    house->ApplyDamage(nullptr, a_damage, nullptr);
    return house->HP;
  };
  EXPECT_EQ(hit(80), 70);
  battle.Ticks(59);
  // The shield is still down after 59 ticks. This hit does not restart the wait, as the shield is
  // back one tick later.
  EXPECT_EQ(hit(1), 69);
  battle.Tick();
  EXPECT_EQ(hit(50), 69);
  battle.Ticks(60);

  generator->StatusEffects()->Add(New<Stunned>(generator, 10));
  battle.Tick();
  // A stunned source switches the shield off even though it is full, so the hit reaches the house.
  // It protects again once the stun is over.
  EXPECT_EQ(hit(1), 68);
  battle.Ticks(12);
  EXPECT_EQ(hit(1), 68);

  // The combination with another shield is full, and has the higher strength of both.
  house->StatusEffects()->Add(New<BuildingShield>(house, generator, 60, 0, 0));
  EXPECT_EQ(hit(60), 68);
  battle.Ticks(60);
  EXPECT_EQ(hit(60), 68);

  generator->Destroy(true, nullptr);
  battle.Tick();
  EXPECT_FALSE(house->StatusEffects()->Contains<BuildingShield>());
}

TEST_F(ShieldTest, ShowsOnlyActiveShield) {
  struct View : Object, BuildingView {
    // Starts as true, so the first check below can pass only if HideShield was called.
    bool isShown = true;
    void ShowShield() override { isShown = true; }
    void HideShield() override { isShown = false; }
  };
  const Ref<BuildingInstance> house = battle.Place(TestTown::House2, {5, 5});
  const Ref<BuildingInstance> generator = battle.Place(TestTown::House2, {9, 5});
  const Ref<View> view = New<View>();
  house->SetRenderBehavior(view);
  house->EnterCombatMode();
  generator->EnterCombatMode();
  house->StatusEffects()->Add(New<BuildingShield>(house, generator, 50, 60, 0));
  // Damage equal to the strength breaks the shield without hurting the house, and the 60 ticks
  // start here. Ticks 20, 65 and 75 are checked below; the second stun starts at tick 20 and ends
  // in tick 71.
  house->ApplyDamage(nullptr, 50, nullptr);
  EXPECT_FALSE(view->isShown);
  generator->StatusEffects()->Add(New<Stunned>(generator, 10));
  battle.Ticks(20);
  EXPECT_FALSE(view->isShown);  // the stun is over, but the shield is still broken
  generator->StatusEffects()->Add(New<Stunned>(generator, 50));
  battle.Ticks(45);
  EXPECT_FALSE(view->isShown);  // the shield has returned, but its generator is stunned
  battle.Ticks(10);
  EXPECT_TRUE(view->isShown);
  house->SetRenderBehavior(nullptr);
}

}  // namespace qorv
