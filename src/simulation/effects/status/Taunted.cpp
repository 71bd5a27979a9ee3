/*
 * Holds a list of taunters for one target, each with its own time. The first UpdateTick creates
 * the slots, each tick counts them down and clears them, and Plus enters further taunters through
 * FindPlaceFor. The effect removes itself in a tick that leaves no slot taken, and does not use
 * the elapsed time of StatusEffect.
 */
#include "simulation/effects/status/Taunted.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(Taunted) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_canRetarget);
}

Taunted::Taunted() = default;
Taunted::Taunted(Ref<TargetableInstance> a_target, int32_t a_duration, bool a_canRetarget)
    : StatusEffect(std::move(a_target), a_duration), m_canRetarget(a_canRetarget) {}
Taunted::~Taunted() = default;

Ref<StatusEffect> Taunted::Clone() const {
  auto clone = New<Taunted>(m_target, m_duration, m_canRetarget);
  // The first tick removes an effect without a source, so the clone needs it.
  clone->m_source = m_source;
  return clone;
}

AvoidanceFlags Taunted::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}

TargetableInstance* Taunted::GetTargetAtIndex(int32_t a_index) const {
  return a_index >= 0 && a_index < GetSourceCount() ? TauntSources[static_cast<size_t>(a_index)].Source.Get() : nullptr;
}

void Taunted::ForceClearTargetAtIndex(int32_t a_index) {
  if (a_index >= 0 && a_index < GetSourceCount()) TauntSources[static_cast<size_t>(a_index)] = {};
}

bool Taunted::CanTaunt(const TargetableInstance* a_source) const {
  return a_source && a_source->ValidTarget() && a_source->CanBeTargeted(TargetableInstance::TargetingFlags::Direct);
}

void Taunted::UpdateTick() {
  if (TauntSources.empty()) {
    const int32_t places = m_source ? m_target->GetMaxTargetCount() : 0;
    if (places < 1) return RemoveFromTarget();
    TauntSources.resize(static_cast<size_t>(places));
    const int32_t place = m_target->GetIndexOfTarget(m_source.Get());
    // The slot matches the index of the taunter among the target's own targets. With 3 slots,
    // index 2 takes slot 2, and an index outside 0 to 2 takes slot 0.
    TauntSources[place >= 0 && place < places ? static_cast<size_t>(place) : 0] = {m_source, m_duration};
  }
  bool isTaunted = false;
  for (TauntSourceEntry& entry : TauntSources) {
    if (!entry.Source) continue;
    // A duration below 1 has no time limit. Otherwise, a duration of 30 reaches 0 in the 30th
    // tick, and the 31st clears the slot. A taunter that fails CanTaunt is cleared at once.
    const bool stays = CanTaunt(entry.Source.Get()) && (m_duration < 1 || --entry.TimeLeft >= 0);
    if (!stays) entry = {};
    isTaunted = isTaunted || stays;
  }
  if (!isTaunted) RemoveFromTarget();
}

Ref<StatusEffect> Taunted::Plus(StatusEffect& a_oper) {
  TargetableInstance* source = SameEffect<Taunted>(a_oper).m_source.Get();
  if (!TauntSources.empty() && CanTaunt(source)) {
    const int32_t place = FindPlaceFor(*source);
    if (place >= 0) TauntSources[static_cast<size_t>(place)] = {Ref<TargetableInstance>(source), m_duration};
  }
  return Ref<StatusEffect>(this);
}

int32_t Taunted::FindPlaceFor(TargetableInstance& a_source) const {
  const int32_t count = GetSourceCount();
  int32_t firstFree = -1;
  for (int32_t i = 0; i < count; ++i) {
    const TargetableInstance* taunter = GetTargetAtIndex(i);
    // A taunter that already has a slot keeps it, and Plus starts its time again.
    if (taunter == &a_source) return i;
    if (!taunter && firstFree < 0) firstFree = i;
  }
  const int32_t own = m_target->GetIndexOfTarget(&a_source);
  if (own >= 0 && own < count && !GetTargetAtIndex(own)) return own;
  if (firstFree >= 0 || !m_canRetarget) return firstFree;

  int32_t farthest = -1;
  // All slots are taken here, so each taunter exists. A squared distance is never negative, so the
  // first taunter always replaces this start value.
  FixedValue farthestDistance = FixedValue::NEGONE;
  for (int32_t i = 0; i < count; ++i) {
    const FixedValue distance = FixedVector3::SqrDistance(GetTargetAtIndex(i)->Position(), m_target->Position());
    if (distance > farthestDistance) {
      farthest = i;
      farthestDistance = distance;
    }
  }
  // With taunters at squared distances 4 and 25, a new one at 9 takes the slot of the second, and
  // one at 25 gets none.
  return FixedVector3::SqrDistance(a_source.Position(), m_target->Position()) < farthestDistance ? farthest : -1;
}

void Taunted::OnActive() {
  m_target->TauntStart();
}
void Taunted::OnInactive() {
  m_target->TauntEnd();
}
void Taunted::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<TauntDisplayData>();
}

}  // namespace qorv
