// Increases the damage of its target over time, in stages. The increase is faster if the target attacks faster, and
// pauses during a stun. Applying the effect again resets it. When the effect ends, the target keeps the damage that was
// reached.
#pragma once

#include "simulation/effects/status/PropertyModifierEffect.h"

namespace qorv {

class PeriodicModifyDamage : public PropertyModifierEffect<int32_t> {
  QORV_TYPE(PeriodicModifyDamage, PropertyModifierEffect<int32_t>)
 public:
  PeriodicModifyDamage() = default;
  PeriodicModifyDamage(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_modifier,
                       int32_t a_modifierInterval, int32_t a_intervalCap);

  int32_t IntervalCap() const { return m_intervalCap; }

  Ref<StatusEffect> Clone() const override;
  bool Stunable() const override { return true; }
  void UpdateTick() override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override {}
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}
  int32_t ModifyBaseValue(int32_t a_baseValue) override;

 protected:
  void Register(bool a_adds) override;

 private:
  int32_t ModifyPresentationID(int32_t a_id) { return a_id + 1; }
  int32_t DueStage() const;
  void UpdateStage();
  void ShowStage(int32_t a_stage);

  int32_t m_modifierInterval = 0;  // ticks per stage
  int32_t m_intervalCap = 0;       // highest stage
  int32_t m_stage = 0;
  bool m_modifierApplied = false;
  FixedValue m_progress;  // elapsed ticks, scaled by the attack speed
};

}  // namespace qorv
