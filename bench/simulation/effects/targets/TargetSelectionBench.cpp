/*
 * Times the search for targets within a circle and counts its allocations. One shared block
 * describes the selection, and 500 participants supply the differing centres. PreviewTargets
 * leaves its result in the participant as TargetSelectionData, which is read back after the loop
 * to report how many targets were found.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

// The target selections of one busy tick: 500 circles among 200 units and 300 buildings.
void TickOfCircleSelections(benchmark::State& a_state) {
  using Side = TargetableInstance::BattleSide;
  TestBattle battle(64, 64);
  battle.AddUnitKind(1);
  for (int32_t i = 0; i < 300; ++i) battle.Record(TestTown::House1, {i % 20 * 3 - 30, i / 20 * 3 - 20});
  battle.Load();
  // The defenders stand 30 apart, with x from -300 to 270 and z from -150 to 120. The source below
  // is an attacker, which makes them the enemies that the filter asks for.
  for (int32_t i = 0; i < 200; ++i) battle.Spawn(1, Side::Defender, {i % 20 * 30 - 300, 0, i / 20 * 30 - 150});
  const Ref<UnitInstance> source = battle.Spawn(1, Side::Attacker, {0, 0, 0});

  const auto block = New<TargetSelectCombatResultData>();
  block->m_selectType = CombatTargetSelectType::Circle;
  block->m_targetType = Enums::EffectTargetFilter::Enemies;
  block->m_radius = FixedValue(33);
  block->m_targetRequirements = New<CombatTargetSelectRequirements>(
      EMovementType::Ground, true, Enums::BuildingType::None, std::vector<int32_t>{}, false);
  std::vector<Ref<CombatEffectParticipant>> participants;
  for (int32_t i = 0; i < 500; ++i) {
    participants.push_back(battle.game->Combat->CreateNewCombatEffectParticipant(nullptr, source.Get()));
    // The centres form 20 rows of 25 over much the same area as the units: x runs from -300 to 276
    // in steps of 24, z from -150 to 135 in steps of 15.
    participants.back()->AddCombatEffectData(
        New<TargetPositionData>(FixedVector3(i % 25 * 24 - 300, 0, i / 25 * 15 - 150)));
  }
  size_t found = 0;
  const size_t before = Allocations();
  for (auto _ : a_state) {
    for (const Ref<CombatEffectParticipant>& participant : participants) block->PreviewTargets(*participant);
  }
  // Taken before the results are read, so that only the loop is counted. The counter is then
  // divided by the number of iterations.
  const double allocations = static_cast<double>(Allocations() - before);
  a_state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
  for (const Ref<CombatEffectParticipant>& participant : participants) {
    // Sums what the last iteration left in the participants, so the figure does not grow with the
    // number of iterations.
    found += participant->GetDataByType<TargetSelectionData>()->m_selectedTargets.size();
  }
  a_state.counters["targets"] = static_cast<double>(found);
}
BENCHMARK(TickOfCircleSelections)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
