// Pauses a unit or building, and deactivates those of its status effects that can be stunned.
#pragma once

#include "simulation/effects/results/CombatResultInterfaces.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class ValueProvider;

class Stunned : public StatusEffect, public IScalablePower {
  QORV_TYPE(Stunned, StatusEffect)
 public:
  Stunned();
  Stunned(Ref<TargetableInstance> a_target, int32_t a_duration, Ref<ValueProvider> a_scalableDuration = nullptr);
  ~Stunned() override;

  Ref<StatusEffect> Clone() const override;
  void UpdateValuesWithContext(CombatEffectParticipant& a_part) override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  // The longer of both durations applies, starting now.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
  int32_t GetScalableAmount() const override;
  const Ref<ValueProvider>& ScalableDuration() const { return m_scalableDuration; }

 private:
  Ref<ValueProvider> m_scalableDuration;  // null, or defines the duration by the number of power sources
};

}  // namespace qorv
