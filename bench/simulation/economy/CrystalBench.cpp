#include <benchmark/benchmark.h>

#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalSetResultHandler.h"
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {
namespace {

// 1000 attacks within one tick, observed by ten crystal sets. Half of the sets belong to the attacker and have no
// effect, so that the cost of effects is not measured.
void AttacksWithTenSets(benchmark::State& a_state) {
  TestCrystals crystals;
  TestFight fight;
  fight.Load();
  fight.StartCombat();
  const auto attacker = fight.Spawn(1, TestFight::Side::Attacker, {0, 0, 0});
  std::vector<Ref<CrystalSetResultHandler>> handlers;
  for (int32_t i = 1; i <= 10; ++i) {
    crystals.Set(i, TestCrystals::Trigger::OnAttack, FixedValue(), 1);
    handlers.push_back(New<CrystalSetResultHandler>(CrystalSetManager::Find(i), i % 2 == 0 ? 1 : 2));
    handlers.back()->SetPieceCount = 2;
    handlers.back()->Initialize(fight.Combat());
  }
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 1000; ++i) fight.Combat().NotifyInstanceAttack(attacker.Get(), attacker.Get());
  }
  for (const auto& handler : handlers) handler->CleanUp(fight.Combat());
}
BENCHMARK(AttacksWithTenSets)->Unit(benchmark::kMicrosecond);

// The setup at the start of a fight for an army of 15 kinds of units, each with five crystals of three secondary
// modifiers.
void CreateModifiersOfArmy(benchmark::State& a_state) {
  using Category = TestCrystals::Category;
  using Kind = TestCrystals::Type;
  TestCrystals crystals;
  crystals.Modifier("Damage", Category::Instance, Kind::Damage, TestCrystals::Operator::Percent, FixedValue(1));
  crystals.Modifier("Health", Category::Instance, Kind::Health, TestCrystals::Operator::Flat, FixedValue(1));
  crystals.Modifier("Radius", Category::CombatPower, Kind::AreaRange, TestCrystals::Operator::Flat, FixedValue(1));
  crystals.Set(1, TestCrystals::Trigger::OnAttack, FixedValue(1), 1);
  CrystalSlotData slots(Enums::FACTION::GENERIC);
  for (int32_t slot = 1; slot <= 5; ++slot) {
    const auto crystal = TestCrystals::Crystal(slot, "Damage", 1, Enums::RARITY::EPIC);
    crystal->AttributeData->SecondaryModifierNames = {"Health", "Radius", "Damage"};
    crystal->Level = 3;
    TestCrystals::Wear(slots, {crystal});
  }
  for (auto _ : a_state) {
    for (int32_t unit = 1; unit <= 15; ++unit) benchmark::DoNotOptimize(slots.GetModificationContainer(unit));
  }
}
BENCHMARK(CreateModifiersOfArmy)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
