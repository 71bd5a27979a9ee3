// Damages its target every few ticks. The last hit can still happen in the tick in which the effect ends.
#pragma once

#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class DamageOverTime : public StatusEffect {
  QORV_TYPE(DamageOverTime, StatusEffect)
 public:
  DamageOverTime() = default;
  DamageOverTime(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_damagePerTick, int32_t a_tickDuration);

  Ref<StatusEffect> Clone() const override;
  // Modifiers of the source apply to the total damage, not to each hit.
  void UpdateValuesWithContext(CombatEffectParticipant& a_part) override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  // Keeps the effect with the longer duration and restarts it.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override { m_ticks = 0; }
  void OnInactive() override {}
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 private:
  int32_t m_damagePerTick = 0;  // per hit
  int32_t m_tickDuration = 0;   // ticks between hits
  int32_t m_ticks = 0;          // ticks since the last hit
};

}  // namespace qorv
