/*
 * Follows a unit through its life, from the spawn delay and the search for targets to damage,
 * death, removal and reset. The fixture loads a town without buildings, and the tests start combat
 * themselves when they need it, because damage has no effect before that. Units of this kind start
 * with 120 HP, and time is counted in battle ticks.
 */
#include <gtest/gtest.h>

#include "simulation/effects/status/ControlEffects.h"
#include "simulation/effects/status/ShieldHP.h"
#include "simulation/effects/status/Stunned.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

namespace {

struct UnitLifeTest : testing::Test {
  // The members are initialized before this body runs, so kind already exists when the battle is
  // loaded.
  UnitLifeTest() { battle.Load(); }
  TestBattle battle;
  UnitTemplate& kind = battle.AddUnitKind(1);
};

}  // namespace

TEST_F(UnitLifeTest, WaitsUntilSpawningEnds) {
  kind.CombatSpawnDuration = 30;
  battle.StartCombat();
  battle.Ticks(100);
  const Ref<UnitInstance> enemy = battle.Spawn(1, Side::Attacker, {60, 0, 0});
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Defender, {0, 0, 0});
  unit->StatusEffects()->Add(New<UnitPushingDisabled>(unit, 10));

  // The unit appears after 100 ticks and stays passive for 30 more, so its target is expected in
  // frame 131. The push effect of 10 ticks still runs out in the meantime.
  while (battle.game->Logic->FrameNumber() < 130) {
    battle.Tick();
    EXPECT_FALSE(unit->HaveTarget());
    EXPECT_EQ(unit->Position(), FixedVector3());
  }
  EXPECT_EQ(unit->StatusEffects()->Count(), 0);
  battle.Tick();
  EXPECT_EQ(unit->SuggestedTarget().Instance, enemy);
}

TEST_F(UnitLifeTest, EvaluatesTargetsEveryEightTicks) {
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
  int evaluations = 0;
  unit->OnFoundTargetCB.Add(nullptr, [&](const TargetInfo&) { ++evaluations; });
  battle.Spawn(1, Side::Defender, {10, 0, 0});
  battle.Ticks(7);
  EXPECT_EQ(evaluations, 0);
  battle.Tick();
  EXPECT_EQ(evaluations, 1);
  // RestartAI brings the next evaluation forward to the following tick and restarts the interval,
  // so 7 more ticks add nothing.
  unit->RestartAI();
  battle.Tick();
  EXPECT_EQ(evaluations, 2);
  battle.Ticks(7);
  EXPECT_EQ(evaluations, 2);
}

TEST_F(UnitLifeTest, DiesOnceAndLeavesTheTown) {
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Defender, {0, 0, 0});
  int deaths = 0;
  battle.game->Combat->OnUnitDeath.Add(nullptr, [&](CombatEffectParticipant&) { ++deaths; });
  unit->ApplyDamage(nullptr, 500, nullptr);
  unit->ApplyDamage(nullptr, 500, nullptr);
  EXPECT_EQ(unit->HP, 0);
  EXPECT_EQ(deaths, 1);
  unit->ApplyHeal(nullptr, 50);
  EXPECT_EQ(unit->HP, 0);
  EXPECT_FALSE(unit->ValidTarget());

  // The dead unit stays in the town for 120 ticks and leaves it in the next one.
  battle.Ticks(120);
  EXPECT_EQ(battle.town->Defenders().size(), 1u);
  battle.Tick();
  EXPECT_TRUE(battle.town->Defenders().empty());
  EXPECT_FALSE(unit->AddedToWorld);
}

TEST_F(UnitLifeTest, TakesDamageOnlyInBattle) {
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Defender, {0, 0, 0});
  unit->ApplyDamage(nullptr, 50, nullptr);
  EXPECT_EQ(unit->HP, 120);
  battle.StartCombat();
  unit->ReceiveDamageEnabled = false;
  unit->ApplyDamage(nullptr, 50, nullptr);
  EXPECT_EQ(unit->HP, 120);
  unit->ReceiveDamageEnabled = true;
  unit->ApplyDamage(nullptr, 50, nullptr);
  EXPECT_EQ(unit->HP, 70);
  // Added to 70, this amount would exceed the range of int32_t, so the heal has to stop at the
  // maximum of 120 without overflow.
  unit->ApplyHeal(nullptr, INT32_MAX);
  EXPECT_EQ(unit->HP, 120);
}

TEST_F(UnitLifeTest, SpawnsAtOneOfNineteenPoints) {
  for (int i = 0; i < 200; ++i) {
    UnitInstance unit(*battle.game, 1, Side::Attacker, 1, false);
    const FixedVector3 point = unit.GetDefaultSpawnPoint();
    EXPECT_EQ(FixedMath::Abs(point.x), FixedMath::Abs(point.z));
    // This point lies on the diagonal as well, but must not be chosen.
    EXPECT_NE(point, FixedVector3(-14, 0, -14));
  }
}

TEST_F(UnitLifeTest, ResetRestoresInitialState) {
  battle.StartCombat();
  const Ref<UnitInstance> unit = battle.Spawn(1, Side::Defender, {0, 0, 0});
  const Ref<UnitInstance> enemy = battle.Spawn(1, Side::Attacker, {10, 0, 0});
  battle.Ticks(20);
  EXPECT_TRUE(unit->EngagedTarget);
  unit->OnMoveComplete.Add(nullptr, [] {});
  // The unit leaves the world before it is reset. The reset also returns the side from Defender to
  // Attacker, which shows in the identifier.
  unit->RemoveFromWorld();
  unit->Reset();
  EXPECT_FALSE(unit->EngagedTarget);
  EXPECT_FALSE(unit->OnMoveComplete.Has());
  EXPECT_FALSE(unit->Template());
  EXPECT_EQ(unit->Side(), Side::Attacker);
  EXPECT_EQ(unit->GetTemplateIdentifier(), "UAttacker0");
}

}  // namespace qorv
