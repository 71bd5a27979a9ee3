#include <gtest/gtest.h>

#include <algorithm>

#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerResults.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownTimeHandler.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultSteps.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;
using TargetType = CombatPowerTemplate::CombatPowerTargetType;

namespace {

struct CombatPowerTest : testing::Test {
  static constexpr int32_t c_power = 7;

  CombatPowerTest() {
    powers->Manifest = New<CombatPowerManifest>();
    powers->Manifest->CombatPowerTemplates = {kind};
    kind->m_templateID = c_power;
    kind->m_powerCooldownInfo = {cooldown};
    kind->m_effectLevelData = {TestBattle::Damage(10)};
    cooldown->m_cooldownValue = 10;
    battle.AddUnitKind(1).ActivePowerTID = c_power;
    battle.Load();
    battle.StartCombat();
    battle.game->Logic->AddProcess(&Powers());
  }

  CombatPowerContainer& Powers() { return battle.game->Combat->Powers(); }
  CombatPower& Power() {
    Powers().RegisterActivePower(c_power, 1);
    return *Powers().GetPower(c_power);
  }
  Ref<UnitInstance> Carrier(int32_t a_x) {
    Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {a_x, 0, 0});
    unit->IsLogicStopped = true;
    Power().AddSourceToAbility(*unit);
    return unit;
  }

  TestBattle battle;
  Ref<CombatPowerManager> powers = New<CombatPowerManager>();
  Ref<CombatPowerTemplate> kind = New<CombatPowerTemplate>();
  Ref<CooldownInfo> cooldown = New<CooldownInfo>();
};

}  // namespace

TEST_F(CombatPowerTest, ReadyAfterCooldownWhileCarrierLives) {
  EXPECT_FALSE(Power().HasSources());
  const Ref<UnitInstance> carrier = Carrier(0);
  battle.Ticks(150);
  EXPECT_EQ(Power().Progress(), FixedValue(0.5f));
  battle.Ticks(149);
  EXPECT_FALSE(Power().IsReady());
  battle.Tick();
  EXPECT_TRUE(Power().IsReady());

  carrier->ApplyDamage(nullptr, 1000, nullptr);
  battle.Tick();
  EXPECT_FALSE(Power().HasSources());
  EXPECT_FALSE(Power().IsReady());
  EXPECT_EQ(Power().Progress(), FixedValue());
}

TEST_F(CombatPowerTest, EffectReducesCooldownByDeploymentCost) {
  const Ref<UnitInstance> carrier = Carrier(0);
  carrier->Template()->DeploymentCost = 4;
  const auto participant = battle.game->Combat->CreateNewCombatEffectParticipant(carrier.Get(), nullptr);
  CombatResultReducePowerCooldown(true, FixedValue(0.5f)).ReducePowerCooldown(*participant);
  EXPECT_EQ(battle.TicksUntil([&] { return Power().IsReady(); }), 240);
}

TEST_F(CombatPowerTest, NoSourceOptionControlsCooldownWithoutCarriers) {
  const auto passed = [&](NoSourceOption a_option) {
    cooldown->m_noSourceOption = a_option;
    const Ref<ICooldownHandler> handler = cooldown->CreateCooldownHandler();
    const Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, {0, 0, 0});
    handler->AddSource(*unit);
    for (int i = 0; i < 150; ++i) handler->LogicUpdate();
    handler->RemoveSource(*unit);
    for (int i = 0; i < 75; ++i) handler->LogicUpdate();
    return handler->Progress();
  };
  EXPECT_EQ(passed(NoSourceOption::Reset), FixedValue());
  EXPECT_EQ(passed(NoSourceOption::CountDown), FixedValue(0.25f));
  EXPECT_EQ(passed(NoSourceOption::Pause), FixedValue(0.5f));
}

TEST_F(CombatPowerTest, CountsUnitsSpawnedByCarriers) {
  cooldown->m_cooldownType = CooldownType::SpawnCount;
  cooldown->m_cooldownValue = 2;
  const Ref<UnitInstance> carrier = Carrier(0);
  const Ref<UnitInstance> first = battle.Spawn(1, Side::Attacker, {20, 0, 0});
  carrier->AddSpawnedInstance(first);
  EXPECT_FALSE(Power().IsReady());
  carrier->AddSpawnedInstance(battle.Spawn(1, Side::Attacker, {30, 0, 0}));
  EXPECT_TRUE(Power().IsReady());
  first->ApplyDamage(nullptr, 1000, nullptr);
  EXPECT_FALSE(Power().IsReady());
}

TEST_F(CombatPowerTest, TargetCapLimitsCarriersThatUsePower) {
  kind->m_powerType = TargetType::Attatched;
  std::vector<Ref<UnitInstance>> carriers;
  for (int32_t i = 0; i < 4; ++i) carriers.push_back(Carrier(20 * i));
  carriers[0]->ApplyDamage(nullptr, 1000, nullptr);
  const auto hit = [&](int32_t a_cap) {
    kind->m_targetCap = a_cap;
    for (const Ref<UnitInstance>& unit : carriers) unit->HP = unit->HP > 0 ? 120 : 0;
    Powers().ReplayActivatePower(c_power, {0, 0, 0});
    battle.Ticks(2);
    return std::ranges::count_if(carriers, [](const auto& a_unit) { return a_unit->HP == 110; });
  };
  EXPECT_EQ(hit(2), 2);
  EXPECT_EQ(carriers[3]->HP, 120);
  EXPECT_EQ(hit(-1), 3);
}

TEST_F(CombatPowerTest, PreviewDoesNotChangeBattle) {
  Carrier(0);
  Carrier(20);
  const int32_t before = battle.game->Combat->GetNextCombatEffectID();
  for (const int32_t cap : {0, -1}) {
    kind->m_targetCap = cap;
    Power().PreviewPower(*battle.game->Combat, New<TargetPositionData>(FixedVector3::ZERO));
    EXPECT_EQ(Power().TargetIndicators(*battle.game->Combat).size(), 1u);
  }
  EXPECT_EQ(battle.game->Combat->GetNextCombatEffectID(), before + 1);
}

TEST_F(CombatPowerTest, ResetCooldownLastsUntilNextUse) {
  Carrier(0);
  battle.Tick();
  CombatPower& power = Power();
  ResResetCombatPowerCooldown reset;
  const Ref<CombatEffectParticipant> used = battle.game->Combat->CreateNewCombatEffectParticipant(&power);
  EXPECT_FALSE(reset.TestConditions(*battle.game->Combat->CreateNewCombatEffectParticipant()));
  ASSERT_TRUE(reset.TestConditions(*used));
  reset.RunResult(*used);
  EXPECT_TRUE(power.IsReady());
  Powers().ReplayActivatePower(c_power, {0, 0, 0});
  battle.Tick();
  EXPECT_FALSE(power.IsReady());
}

TEST_F(CombatPowerTest, CooldownRestartsWithEachUse) {
  Carrier(0);
  CombatPower& power = Power();
  const auto updates = [&] {
    int32_t count = 0;
    while (!power.IsReady()) {
      power.LogicUpdate();
      ++count;
    }
    return count;
  };
  const auto use = [&] { Powers().ReplayActivatePower(c_power, {0, 0, 0}); };
  EXPECT_EQ(updates(), 300);
  use();
  EXPECT_EQ(updates(), 300);
  use();
  const Ref<CombatEffectParticipant> used = battle.game->Combat->CreateNewCombatEffectParticipant(&power);
  ResResetCombatPowerCooldown().RunResult(*used);
  EXPECT_EQ(updates(), 1);
  // A cooldown that was made longer also ends.
  use();
  const auto slower = New<PowerCooldownPercentModification>(FixedValue(0.5f));
  power.AddPowerModification(slower);
  EXPECT_EQ(updates(), 450);
  power.ClearPowerModifications();  // they refer to the power (reference cycle)
}

TEST_F(CombatPowerTest, ModificationsAddUp) {
  ResModifyCombatPower stronger(New<PowerDamageModification>(10), c_power);
  const Ref<CombatEffectParticipant> participant = battle.game->Combat->CreateNewCombatEffectParticipant();
  EXPECT_FALSE(stronger.TestConditions(*participant));  // the power is not registered yet
  CombatPower& power = Power();
  EXPECT_TRUE(stronger.TestConditions(*participant));
  stronger.RunResult(*participant);
  stronger.RunResult(*participant);
  EXPECT_EQ(power.AbilityPowerModifier().ModifyBaseValue(5), 25);
  power.ClearPowerModifications();
  EXPECT_EQ(power.AbilityPowerModifier().ModifyBaseValue(5), 5);
}

}  // namespace qorv
