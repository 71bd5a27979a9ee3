/*
 * Checks when QorvUICentralizer passes on the activation of a combat power and how it reports the
 * deploy energy. The power tests call OnActivatedPower directly and count OnPowerActivated events,
 * so a rejected power shows as an unchanged count. The combat state that matters is set by hand on
 * the CombatManager of the TestFlow.
 */
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "tests/ui/flow/TestFlow.h"

namespace qorv {

TEST(BattleFlow, IgnoresUnavailablePower) {
  TestFlow test;
  int32_t activations = 0;
  QorvUICentralizer::OnPowerActivated.Add(nullptr, [&](int32_t) { ++activations; });
  const auto type = New<CombatPowerTemplate>();
  const auto cooldown = New<CooldownInfo>();
  cooldown->m_cooldownValue = 10;
  type->m_powerCooldownInfo = {cooldown};
  CombatPower power(type, 1);  // no unit provides it
  EXPECT_FALSE(test.flow->OnActivatedPower(power, {}, false));
  EXPECT_EQ(activations, 0);
}

TEST(BattleFlow, UsesPowersOnlyDuringFight) {
  TestFlow test;
  int32_t activations = 0;
  QorvUICentralizer::OnPowerActivated.Add(nullptr, [&](int32_t) { ++activations; });
  const auto type = New<CombatPowerTemplate>();
  type->m_powerCooldownInfo = {New<CooldownInfo>()};
  CombatPower power(type, 1);
  const Ref<UnitInstance> carrier =
      test.fight.Spawn(TestFight::c_soldier, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
  power.AddSourceToAbility(*carrier);
  power.ReadyHandler()->EndCooldown();
  // With a source and an ended cooldown the power itself is usable, so the combat stage alone
  // decides between the two calls below.
  ASSERT_TRUE(power.IsReady() && power.HasSources());
  test.Combat().CurrentStage = CombatManager::Stage::CombatUnderWay;
  test.flow->OnActivatedPower(power, {}, false);
  EXPECT_EQ(activations, 1);
  test.Combat().CurrentStage = CombatManager::Stage::PostCombat;
  test.flow->OnActivatedPower(power, {}, false);
  EXPECT_EQ(activations, 1);
}

TEST(BattleFlow, RoundsEnergyDown) {
  TestFlow test;
  // Rounding to the nearest integer would give 3, so this value tells it apart from rounding down.
  test.Combat().Goo = FixedValue(2.75f);
  EXPECT_EQ(test.flow->GetCurrentDeployEnergy(), 2);
}

}  // namespace qorv
