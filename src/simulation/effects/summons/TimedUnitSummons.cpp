/*
 * Summons units by counting ticks. PeriodicUnitSummon spawns at a steady interval, while
 * ReinforceUnitSummon alternates between waiting and spawning a wave of up to m_maxActiveUnits.
 * Both ask CanSpawnUnit with the owner's engaged target before they call SpawnUnit. Their times
 * are numbers of UpdateTick calls, and OnActive has to set the starting values first. The two
 * states of ReinforceUnitSummon share m_deltaTickCount, so it is reset at every change of state.
 */
#include "simulation/effects/summons/TimedUnitSummons.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ReinforceUnitSummon::SummonState) {
  type.In<ReinforceUnitSummon>();
  QORV_MEMBERS(ReinforceUnitSummon::SummonState, Waiting, Spawning);
}
QORV_DESCRIBE(PeriodicUnitSummon) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_summonInterval);
}
QORV_DESCRIBE(ReinforceUnitSummon) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_reinforceDelay, m_summonInterval, m_intervalCap, m_stateEffectID);
}

// --- PeriodicUnitSummon ---

PeriodicUnitSummon::PeriodicUnitSummon(Ref<TargetableInstance> a_target, int32_t a_summonId, int32_t a_unitLevel,
                                       int32_t a_maxActiveUnits, int32_t a_summonInterval, int32_t a_abilityEffectID,
                                       EffectList a_abilityEffects, bool a_requiresInRange)
    : UnitSummonEffect(std::move(a_target), 0, a_summonId, a_unitLevel, a_maxActiveUnits, a_abilityEffectID,
                       std::move(a_abilityEffects), true, a_requiresInRange),
      m_summonInterval(a_summonInterval) {}

// Copies the configuration but not the running timer, which OnActive sets.
Ref<StatusEffect> PeriodicUnitSummon::Clone() const {
  return New<PeriodicUnitSummon>(m_target, m_summonID, m_unitLevel, m_maxActiveUnits, m_summonInterval,
                                 m_abilityEffectID, LoadedAbilityEffects(), m_requiresTargetInRange);
}

void PeriodicUnitSummon::OnActive() {
  // Starts with a full interval: with a value of 5, the first unit can appear in the fifth tick.
  m_timeUntilNextSpawn = m_summonInterval;
}
void PeriodicUnitSummon::OnInactive() {
  // Puts the next spawn out of reach while the effect is inactive.
  m_timeUntilNextSpawn = INT32_MAX;
}

void PeriodicUnitSummon::UpdateTick() {
  // The timer stops at 0, so a spawn that is not possible stays due. With an interval of 3 and
  // spawning blocked until tick 7, the unit appears in tick 7 and the next is due in tick 10.
  if (m_timeUntilNextSpawn > 0) --m_timeUntilNextSpawn;
  if (CanSpawnUnit(m_target->EngagedTarget.Get()) && m_timeUntilNextSpawn < 1) {
    SpawnUnit(EntryPosition());
    m_timeUntilNextSpawn = m_summonInterval;
  }
}

int32_t PeriodicUnitSummon::MaxSummonedUnits() const {
  // Without a limit on active units, the number of spawns that fit in a battle is the maximum.
  return m_maxActiveUnits > 0 ? m_maxActiveUnits : LifetimeSpawnCount();
}
int32_t PeriodicUnitSummon::LifetimeSpawnCount() const {
  return SpawnsInBattle(m_summonInterval);
}
Ref<UIDisplayData> PeriodicUnitSummon::CreateDisplayData() const {
  return New<SummonDisplayData>(m_summonID, m_unitLevel, static_cast<float>(m_summonInterval), m_maxActiveUnits);
}
void PeriodicUnitSummon::GetSummonIDs(std::vector<int32_t>& a_list) const {
  if (m_summonID > 0) a_list.push_back(m_summonID);
}

// --- ReinforceUnitSummon ---

ReinforceUnitSummon::ReinforceUnitSummon(Ref<TargetableInstance> a_target, int32_t a_summonId, int32_t a_unitLevel,
                                         int32_t a_maxActiveUnits, int32_t a_reinforceDelay, int32_t a_summonInterval,
                                         int32_t a_abilityEffectID, int32_t a_intervalCap, int32_t a_stateEffectID,
                                         EffectList a_abilityEffects, bool a_requiresInRange)
    : UnitSummonEffect(std::move(a_target), 0, a_summonId, a_unitLevel, a_maxActiveUnits, a_abilityEffectID,
                       std::move(a_abilityEffects), true, a_requiresInRange),
      m_reinforceDelay(a_reinforceDelay),
      m_summonInterval(a_summonInterval),
      m_intervalCap(a_intervalCap),
      m_stateEffectID(a_stateEffectID) {}

Ref<StatusEffect> ReinforceUnitSummon::Clone() const {
  return New<ReinforceUnitSummon>(m_target, m_summonID, m_unitLevel, m_maxActiveUnits, m_reinforceDelay,
                                  m_summonInterval, m_abilityEffectID, m_intervalCap, m_stateEffectID,
                                  LoadedAbilityEffects(), m_requiresTargetInRange);
}

// Treats the current wave as complete, so that the effect starts with waiting.
void ReinforceUnitSummon::OnActive() {
  m_spawnCount = m_maxActiveUnits;
}
void ReinforceUnitSummon::OnInactive() {
  m_stages.Stop(*m_target);
}

void ReinforceUnitSummon::UpdateTick() {
  if (!m_active) return;
  m_summonState == SummonState::Waiting ? UpdateWaiting() : UpdateSpawning();
  // Worked out after the state update, so a change of state shows in the same tick. The comparison
  // keeps the same stage from being started again in every tick.
  const int32_t stage = DueStage();
  if (stage != m_currentStage) {
    m_stages.Show(*m_target, m_stateEffectID, stage);
    m_currentStage = stage;
  }
}

void ReinforceUnitSummon::UpdateWaiting() {
  // With a delay of 10, the tenth tick switches to spawning. The first unit then takes another
  // m_summonInterval ticks.
  if (++m_deltaTickCount < m_reinforceDelay) return;
  m_summonState = SummonState::Spawning;
  m_deltaTickCount = 0;
  m_spawnCount = 0;
}

void ReinforceUnitSummon::UpdateSpawning() {
  // Ticks count only while a spawn is possible, so an interruption pauses the interval as long as
  // summoned units remain. With an interval of 2 and a maximum of 3, units appear in the second,
  // fourth and sixth tick of spawning.
  if (CanSpawnUnit(m_target->EngagedTarget.Get()) && m_spawnCount < m_maxActiveUnits) {
    if (++m_deltaTickCount < m_summonInterval) return;
    SpawnUnit(EntryPosition());
    m_deltaTickCount = 0;
    ++m_spawnCount;
  } else if (SpawnCount() == 0) {
    m_summonState = SummonState::Waiting;
    m_deltaTickCount = 0;
  }
}

int32_t ReinforceUnitSummon::DueStage() const {
  // The highest stage stays on while the wave is spawning, and stage 0 returns once it is full.
  if (m_summonState == SummonState::Spawning) return m_spawnCount == m_maxActiveUnits ? 0 : m_intervalCap;
  const int32_t stages = m_intervalCap + 1;
  // Splits the delay evenly over the stages, including stage 0. A delay of 12 with a cap of 3
  // gives 12 / 4 = 3 ticks each: ticks 0 to 2 are stage 0 and ticks 9 to 11 stage 3. A delay of 14
  // leaves a remainder, which the minimum below keeps in stage 3.
  const int32_t length = stages == 0 ? 0 : m_reinforceDelay / stages;
  // A delay shorter than the number of stages gives a length of 0. It is replaced by 1, so the
  // stage rises with each tick.
  return std::min(m_deltaTickCount / (length == 0 ? 1 : length), m_intervalCap);
}

int32_t ReinforceUnitSummon::LifetimeSpawnCount() const {
  // Goes by the interval within a wave and leaves out the waiting between waves.
  return SpawnsInBattle(m_summonInterval);
}
Ref<UIDisplayData> ReinforceUnitSummon::CreateDisplayData() const {
  // The time displayed is the delay between waves, not the interval between units.
  return New<SummonDisplayData>(m_summonID, m_unitLevel, static_cast<float>(m_reinforceDelay), m_maxActiveUnits);
}
void ReinforceUnitSummon::GetSummonIDs(std::vector<int32_t>& a_list) const {
  if (m_summonID > 0) a_list.push_back(m_summonID);
}

}  // namespace qorv
