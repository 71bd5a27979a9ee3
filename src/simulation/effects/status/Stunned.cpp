/*
 * Stops its target through StunStart when it becomes active and lets it go through StunEnd when it
 * becomes inactive. The duration is the one given at construction, or is computed by a
 * ValueProvider in UpdateValuesWithContext. Counting the ticks and removing the effect are left to
 * StatusEffect.
 */
#include "simulation/effects/status/Stunned.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(Stunned) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_scalableDuration);
}

Stunned::Stunned() = default;
Stunned::Stunned(Ref<TargetableInstance> a_target, int32_t a_duration, Ref<ValueProvider> a_scalableDuration)
    : StatusEffect(std::move(a_target), a_duration), m_scalableDuration(std::move(a_scalableDuration)) {}
Stunned::~Stunned() = default;

Ref<StatusEffect> Stunned::Clone() const {
  return New<Stunned>(m_target, m_duration, m_scalableDuration);
}

void Stunned::UpdateValuesWithContext(CombatEffectParticipant& a_part) {
  StatusEffect::UpdateValuesWithContext(a_part);
  // Without a provider, or if it rejects the participant's data, the duration set earlier stays.
  if (m_scalableDuration && m_scalableDuration->ValidateData(a_part)) {
    m_duration = m_scalableDuration->EvaluateValue(a_part);
  }
}

AvoidanceFlags Stunned::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}

Ref<StatusEffect> Stunned::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<Stunned>(a_oper);
  // The full durations are compared, not the time left. A stun of 30 ticks with 20 elapsed, joined
  // by one of 15, becomes a new stun of 30 ticks from zero. With equal durations, the source and
  // provider of this effect stay.
  const Stunned& longer = other.m_duration > m_duration ? other : *this;
  auto joined = New<Stunned>(TargetOf(other), longer.m_duration, longer.m_scalableDuration);
  joined->m_source = longer.m_source;
  if (m_active) joined->SetActive(true);
  return joined;
}

void Stunned::OnActive() {
  m_target->StunStart();
}
void Stunned::OnInactive() {
  m_target->StunEnd();
}

void Stunned::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<StunnedDisplayData>(static_cast<float>(m_duration));
  if (m_scalableDuration && m_scalableDuration->ValueTypeInfo() == ValueProvider::ValueType::Scalable) {
    a_displayData.Add<ScalableStunDisplayData>(m_scalableDuration->BaseValue(), m_scalableDuration->ScaleValue(),
                                               m_scalableDuration->CapValue());
  }
}

int32_t Stunned::GetScalableAmount() const {
  return m_scalableDuration ? m_scalableDuration->GetLevels() : 0;
}

}  // namespace qorv
