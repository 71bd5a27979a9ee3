/*
 * Times status effects on units from two sides: the update of the effects that units hold in each
 * tick, and the reading of a move speed that effects modify. The first adds effects to the units'
 * own containers, while the second attaches modifiers directly to the speed and runs no ticks.
 */
#include <benchmark/benchmark.h>

#include "simulation/effects/status/ModifierEffects.h"
#include "simulation/effects/status/ProtectionEffects.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

// 200 units with 3 status effects each.
void ThousandTicksOfStatusEffects(benchmark::State& a_state) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  std::vector<Ref<UnitInstance>> units;
  for (int32_t i = 0; i < 200; ++i) {
    const Ref<UnitInstance> unit = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {i % 20 * 12, 0, i / 20});
    unit->StatusEffects()->Add(New<SlowMoveSpeed>(unit, 0, 0.25f));
    unit->StatusEffects()->Add(New<ModifyPercentWeaponDamage>(unit, 0, 0.5f));
    unit->StatusEffects()->Add(New<AvoidanceGeneral>(unit, 0));
    units.push_back(unit);
  }
  for (auto _ : a_state) {
    for (int32_t tick = 0; tick < 1000; ++tick) {
      // One iteration makes 200,000 calls, 1000 for each unit, on effects that were added once
      // before the loop.
      for (const Ref<UnitInstance>& unit : units) unit->StatusEffects()->UpdateTick();
    }
  }
}
BENCHMARK(ThousandTicksOfStatusEffects)->Unit(benchmark::kMillisecond);

void MillionReadsOfAMoveSpeed(benchmark::State& a_state) {
  TestBattle battle;
  battle.AddUnitKind(1);
  battle.Load();
  const Ref<UnitInstance> unit = battle.Spawn(1, TargetableInstance::BattleSide::Attacker, {0, 0, 0});
  const auto slow = New<SlowMoveSpeed>(unit, 0, 0.25f);
  const auto boost = New<ModifyMoveSpeedFlat>(unit, 0, 0.5f);
  // Two rounds attach each effect twice, which gives the speed two scalar and two flat modifiers.
  // They are built from raw pointers, while slow and boost hold the effects until the function
  // ends.
  for (int i = 0; i < 2; ++i) {
    unit->MoveSpeedModifier().AddScalarModifier(ModifierOf<&SlowMoveSpeed::ModifyBaseValue>(slow.Get()));
    unit->MoveSpeedModifier().AddModifier(ModifierOf<&ModifyMoveSpeedFlat::ModifyBaseValue>(boost.Get()));
  }
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 1000000; ++i) benchmark::DoNotOptimize(unit->WalkSpeed());
  }
}
BENCHMARK(MillionReadsOfAMoveSpeed)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
