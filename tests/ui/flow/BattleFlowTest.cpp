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

TEST(BattleFlow, RoundsEnergyDown) {
  TestFlow test;
  test.Combat().Goo = FixedValue(2.75f);
  EXPECT_EQ(test.flow->GetCurrentDeployEnergy(), 2);
}

}  // namespace qorv
