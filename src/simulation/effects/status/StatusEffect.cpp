/*
 * Carries a condition from its activation to its removal. SetActive switches it on and off and
 * calls the hooks of the subclass, while UpdateTick counts time and takes the effect out of its
 * set when it has run out. When a second effect of the same class arrives, Plus decides which
 * object stays. A target must be set before activation.
 */
#include "simulation/effects/status/StatusEffect.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(StatusEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_duration);
}
QORV_DESCRIBE(ScalableStatusEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_magnitude);
}
QORV_DESCRIBE(CombatManagerStatusEffect) {
  type.Namespace("QorvSim.Common");
}

StatusEffect::StatusEffect() = default;
StatusEffect::StatusEffect(Ref<TargetableInstance> a_target, int32_t a_duration)
    : m_duration(a_duration), m_target(std::move(a_target)) {}
StatusEffect::~StatusEffect() = default;

TargetableInstance* StatusEffect::Target() const {
  return m_target.Peek();
}
TargetableInstance* StatusEffect::Source() const {
  return m_source.Peek();
}
CombatEffectParticipant* StatusEffect::Participant() const {
  return m_participant.Peek();
}
void StatusEffect::SetTarget(Ref<TargetableInstance> a_target) {
  m_target = std::move(a_target);
}
void StatusEffect::SetSource(Ref<TargetableInstance> a_source) {
  m_source = std::move(a_source);
}
void StatusEffect::SetCurveData(Ref<CombatEffectTintCurveData> a_curveData) {
  m_curveData = std::move(a_curveData);
}

void StatusEffect::SetActive(bool a_active) {
  if (!m_target) throw MissingObject("Status effect can not be set active as it has no target");
  // An unchanged state returns here, so a nested call with the same value from inside a hook does
  // nothing.
  if (m_active == a_active) return;
  m_active = a_active;
  if (a_active) {
    OnActive();
  } else {
    OnInactive();
  }
}

void StatusEffect::UpdateValuesWithContext(CombatEffectParticipant& a_part) {
  m_participant = Ref<CombatEffectParticipant>(&a_part);
}

void StatusEffect::UpdateTick() {
  ++m_elapsed;
  // Removal drops the reference held by the set, so the caller must hold its own during this call,
  // as StatusEffectSet::UpdateTick does.
  if (Expired()) RemoveFromTarget();
}

Ref<StatusEffect> StatusEffect::Plus(StatusEffect&) {
  return Ref<StatusEffect>(this);
}

Ref<StatusEffect> StatusEffect::ReplaceWith(Ref<StatusEffect> a_other) {
  const bool wasActive = m_active;
  // The old effect undoes its change before the new one makes its own. If this effect was
  // inactive, for example during a stun, neither hook runs and a_other keeps its state.
  if (wasActive) SetActive(false);
  if (wasActive) a_other->SetActive(true);
  return a_other;
}

const Ref<TargetableInstance>& StatusEffect::TargetOf(const StatusEffect& a_oper) const {
  return m_target ? m_target : a_oper.m_target;
}

Ref<StatusEffect> StatusEffect::MakeOfThisClass() const {
  // Type() gives the class of the actual object. Fields added by a subclass are not copied here
  // and must be set by its Clone.
  Ref<StatusEffect> made = Cast<StatusEffect>(Type().Create());
  made->m_target = m_target;
  made->m_duration = m_duration;
  return made;
}

void StatusEffect::RemoveFromTarget() {
  m_target->StatusEffects()->Remove(*this);
}

void StatusEffect::StartTintCurve() {
  if (m_curveData && m_target) m_target->StartTintCurve(m_curveData->m_curveName);
}

void StatusEffect::StopTintCurve() {
  if (m_curveData && m_target) m_target->StopTintCurve(m_curveData->m_curveName);
}

bool StatusEffect::IsStunned(const TargetableInstance* a_instance) {
  return a_instance && a_instance->StatusEffects() && a_instance->StatusEffects()->Contains<Stunned>();
}

Ref<StatusEffect> ScalableStatusEffect::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<ScalableStatusEffect>(a_oper);
  Ref<StatusEffect> kept(this);
  if (other.m_magnitude > m_magnitude) {
    kept = Ref<StatusEffect>(&other);
  } else if (!(other.m_magnitude < m_magnitude)) {
    // With equal magnitudes, the longer duration wins and starts from zero: at magnitude 5, a new
    // effect of 50 ticks joining one of 30 gives a clone with 50.
    kept = (other.m_duration > m_duration ? other : *this).Clone();
    kept->SetTarget(TargetOf(other));
  }
  // Sets the flag without SetActive, so no hook runs here.
  static_cast<ScalableStatusEffect&>(*kept).m_active = m_active;
  return kept;
}

CombatManagerStatusEffect::CombatManagerStatusEffect() = default;
CombatManagerStatusEffect::CombatManagerStatusEffect(Ref<TargetableInstance> a_target, int32_t a_duration,
                                                     CombatManager* a_combat)
    : StatusEffect(std::move(a_target), a_duration), m_combat(a_combat) {}

void CombatManagerStatusEffect::UpdateTick() {
  ++m_elapsed;
  // This effect belongs to the set of the combat manager, so it is not removed through its target
  // as in RemoveFromTarget.
  if (Expired() && m_combat) m_combat->CombatStatusEffects().Remove(*this);
}

}  // namespace qorv
