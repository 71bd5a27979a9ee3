/*
 * Deals damage at a fixed interval while the effect is ticked. Modifiers of the source are worked
 * into the damage per hit beforehand, UpdateTick counts up to the next hit, and merging two
 * effects builds a new one with its own count.
 */
#include "simulation/effects/status/DamageOverTime.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(DamageOverTime) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_damagePerTick, m_tickDuration);
}

DamageOverTime::DamageOverTime(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_damagePerTick,
                               int32_t a_tickDuration)
    : StatusEffect(std::move(a_target), a_duration), m_damagePerTick(a_damagePerTick), m_tickDuration(a_tickDuration) {}

Ref<StatusEffect> DamageOverTime::Clone() const {
  return New<DamageOverTime>(m_target, m_duration, m_damagePerTick, m_tickDuration);
}

void DamageOverTime::UpdateValuesWithContext(CombatEffectParticipant& a_part) {
  StatusEffect::UpdateValuesWithContext(a_part);
  if (const auto* modification = a_part.GetDataByType<CombatResultModificationData>()) {
    // The total is modified and then split again, and the division drops the remainder. With a
    // duration of 100, 30 ticks between hits and 10 damage, there are 3 hits and a total of 30. If
    // that is modified to 44, each hit deals 14. The lower bounds of 1 prevent a division by zero.
    const int32_t hits = std::max(m_duration / std::max(m_tickDuration, 1), 1);
    m_damagePerTick = modification->GetModifiedDamage(FixedValue::Wrap(int64_t{hits} * m_damagePerTick)) / hits;
  }
}

AvoidanceFlags DamageOverTime::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}

void DamageOverTime::UpdateTick() {
  StatusEffect::UpdateTick();
  // With an interval of 30 the hit falls on the 30th tick, with 0 or 1 on each tick.
  if (++m_ticks >= m_tickDuration) {
    m_target->ApplyDamage(m_source.Get(), m_damagePerTick, m_participant.Get());
    m_ticks = 0;
  }
}

Ref<StatusEffect> DamageOverTime::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<DamageOverTime>(a_oper);
  // Equal durations keep the values of this effect. The values are taken as a set, so a shorter
  // effect is dropped even if its hits are stronger.
  const DamageOverTime& longer = other.m_duration > m_duration ? other : *this;
  auto joined = New<DamageOverTime>(TargetOf(other), longer.m_duration, longer.m_damagePerTick, longer.m_tickDuration);
  joined->m_source = longer.m_source;
  if (m_active) joined->SetActive(true);
  return joined;
}

void DamageOverTime::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<DoTDisplayData>(m_damagePerTick, m_tickDuration, m_duration);
}

}  // namespace qorv
