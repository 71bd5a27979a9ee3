/*
 * Checks how the number of power sources prolongs a periodic effect. PulsesFrom builds a battle of
 * its own for each count, plays the effect on a target and returns the ticks in which the target
 * lost health.
 */
#include <gtest/gtest.h>

#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

// Returns the ticks in which an effect hits. It lasts 60 ticks, and pulses every 30 ticks for up to two additional
// sources.
static std::vector<int32_t> PulsesFrom(int32_t a_sources) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  battle.StartCombat();
  const Ref<UnitInstance> source = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
  const Ref<UnitInstance> target = battle.Spawn(1, TargetableInstance::BattleSide::Defender, {50, 0, 0});
  // Stopped units do not act on their own, so lost health can only come from the effect.
  source->IsLogicStopped = target->IsLogicStopped = true;

  const Ref<CombatEffectParticipant> participant =
      battle.game->Combat->CreateNewCombatEffectParticipant(target.Get(), source.Get());
  // The count includes the first source; only those beyond it are additional.
  participant->AddCombatEffectData(New<PowerSourcesEventData>(a_sources));
  const auto info = New<CombatScalablePeriodicEffectInfo>(0, 60, 0, 30, 2, CombatResultTargetSelector::Primary);
  CombatEffectsHelper::PlayCombatResultEffect(*participant, TestBattle::Damage(1)->GetResults(1), *info, -1);

  std::vector<int32_t> pulses;
  // 300 ticks reach far beyond the last pulse expected in tick 120, so a surplus one would be
  // noticed.
  for (int32_t tick = 1, hp = target->HP; tick <= 300; ++tick) {
    battle.Tick();
    if (target->HP < hp) pulses.push_back(tick);
    hp = target->HP;
  }
  return pulses;
}

TEST(ScalablePeriodicEffect, PulsesOnceMorePerAdditionalSource) {
  EXPECT_EQ(PulsesFrom(1), std::vector<int32_t>{60});
  EXPECT_EQ(PulsesFrom(2), (std::vector<int32_t>{60, 90}));
  // Three additional sources are cut to the limit of two, which gives 60 + 2 * 30 = 120 for the
  // last pulse. The first pulse comes at the end of the 60 ticks, not after 30.
  EXPECT_EQ(PulsesFrom(4), (std::vector<int32_t>{60, 90, 120}));
}

}  // namespace qorv
