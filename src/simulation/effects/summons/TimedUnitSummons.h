// Status effects that summon units at intervals: one unit at a time, or whole waves.
#pragma once

#include "simulation/effects/summons/UnitSummonEffect.h"

namespace qorv {

// Summons a unit every few ticks. If it cannot summon when a unit is due, it retries in every tick.
class PeriodicUnitSummon : public UnitSummonEffect {
  QORV_TYPE(PeriodicUnitSummon, UnitSummonEffect)
 public:
  PeriodicUnitSummon() = default;
  PeriodicUnitSummon(Ref<TargetableInstance> a_target, int32_t a_summonId, int32_t a_unitLevel,
                     int32_t a_maxActiveUnits, int32_t a_summonInterval, int32_t a_abilityEffectID,
                     EffectList a_abilityEffects, bool a_requiresInRange);

  Ref<StatusEffect> Clone() const override;
  void UpdateTick() override;
  void OnActive() override;
  void OnInactive() override;
  int32_t MaxSummonedUnits() const override;
  int32_t LifetimeSpawnCount() const override;
  Ref<UIDisplayData> CreateDisplayData() const override;
  void GetSummonIDs(std::vector<int32_t>& a_list) const override;

 private:
  int32_t m_summonInterval = 0;  // ticks
  int32_t m_timeUntilNextSpawn = 0;
};

// Waits, summons a wave one unit at a time, and waits again when all of them have died. Starts with waiting.
class ReinforceUnitSummon : public UnitSummonEffect {
  QORV_TYPE(ReinforceUnitSummon, UnitSummonEffect)
 public:
  enum class SummonState : int32_t { Waiting, Spawning };

  ReinforceUnitSummon() = default;
  ReinforceUnitSummon(Ref<TargetableInstance> a_target, int32_t a_summonId, int32_t a_unitLevel,
                      int32_t a_maxActiveUnits, int32_t a_reinforceDelay, int32_t a_summonInterval,
                      int32_t a_abilityEffectID, int32_t a_intervalCap, int32_t a_stateEffectID,
                      EffectList a_abilityEffects, bool a_requiresInRange);

  Ref<StatusEffect> Clone() const override;
  void UpdateTick() override;
  void OnActive() override;
  void OnInactive() override;
  int32_t LifetimeSpawnCount() const override;
  Ref<UIDisplayData> CreateDisplayData() const override;
  void GetSummonIDs(std::vector<int32_t>& a_list) const override;

  int32_t IntervalCap() const { return m_intervalCap; }
  int32_t GetBaseStateEffectID() const { return m_stateEffectID; }
  const EffectList& StateEffects(int32_t a_stage) { return m_stages.Effects(m_stateEffectID, a_stage); }
  const EffectList& GetStateEffectsForPreload(int32_t a_stage) {
    return m_stages.EffectsForPreload(m_stateEffectID, a_stage);
  }

 private:
  void UpdateWaiting();
  void UpdateSpawning();
  int32_t DueStage() const;

  int32_t m_reinforceDelay = 0;  // ticks between waves
  int32_t m_summonInterval = 0;  // ticks between the units of a wave
  int32_t m_intervalCap = 0;     // highest stage
  int32_t m_stateEffectID = 0;
  int32_t m_currentStage = 0;
  SummonStages m_stages;
  SummonState m_summonState = SummonState::Spawning;
  int32_t m_deltaTickCount = 0;
  int32_t m_spawnCount = 0;  // units summoned in the current wave
};

QORV_ENUM(ReinforceUnitSummon::SummonState)

}  // namespace qorv
