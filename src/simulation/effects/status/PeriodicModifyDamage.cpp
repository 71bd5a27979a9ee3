#include "simulation/effects/status/PeriodicModifyDamage.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(PeriodicModifyDamage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifierInterval, m_intervalCap);
}

PeriodicModifyDamage::PeriodicModifyDamage(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_modifier,
                                           int32_t a_modifierInterval, int32_t a_intervalCap)
    : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier),
      m_modifierInterval(a_modifierInterval),
      m_intervalCap(a_intervalCap) {}

Ref<StatusEffect> PeriodicModifyDamage::Clone() const {
  auto clone = New<PeriodicModifyDamage>(m_target, m_duration, m_modifier, m_modifierInterval, m_intervalCap);
  clone->m_elapsed = m_elapsed;
  clone->m_stage = m_stage;
  clone->m_progress = m_progress;
  return clone;
}

void PeriodicModifyDamage::Register(bool a_adds) {
  AddOrRemoveFlat(m_target->DamageModifier(), a_adds);
}

int32_t PeriodicModifyDamage::ModifyBaseValue(int32_t a_baseValue) {
  return FixedValue::Wrap(a_baseValue + int64_t{m_modifier} * m_stage);
}

void PeriodicModifyDamage::OnActive() {
  if (!m_modifierApplied) {
    Register(true);
    m_modifierApplied = true;
  }
  UpdateStage();
}

void PeriodicModifyDamage::UpdateTick() {
  const FixedValue base(static_cast<float>(m_target->GetBaseAttackCooldownInTicks()));
  const FixedValue modified(static_cast<float>(std::max(m_target->GetModifiedAttackCooldownInTicks(), 1)));
  m_progress += FixedValue::ONE * (base / modified);
  m_elapsed = m_progress.ToInt();
  if (Expired()) RemoveFromTarget();
  UpdateStage();
}

int32_t PeriodicModifyDamage::DueStage() const {
  if (m_modifierInterval == 0 && m_intervalCap >= 0) return m_intervalCap;
  if (m_intervalCap < 0 && m_modifierInterval < 1) return 0;
  return std::min(m_elapsed / m_modifierInterval, m_intervalCap);
}

void PeriodicModifyDamage::UpdateStage() {
  const int32_t due = DueStage();
  if (due <= m_stage) return;
  for (int32_t stage = m_stage; stage < due; ++stage) {
    m_target->PresentationIDModifier().AddModifier(ModifierOf<&PeriodicModifyDamage::ModifyPresentationID>(this));
  }
  ShowStage(due);
}

void PeriodicModifyDamage::ShowStage(int32_t a_stage) {
  m_stage = a_stage;
  ShowTowerStage(m_target.Get(), a_stage);
}

Ref<StatusEffect> PeriodicModifyDamage::Plus(StatusEffect& a_oper) {
  SameEffect<PeriodicModifyDamage>(a_oper);
  for (int32_t stage = 0; stage < m_stage; ++stage) {
    m_target->PresentationIDModifier().RemoveModifier(ModifierOf<&PeriodicModifyDamage::ModifyPresentationID>(this));
  }
  ShowStage(0);
  m_elapsed = 0;
  m_progress = FixedValue::ZERO;
  return Ref<StatusEffect>(this);
}

}  // namespace qorv
