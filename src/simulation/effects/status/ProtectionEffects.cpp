#include "simulation/effects/status/ProtectionEffects.h"

#include <algorithm>

#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE_PLAIN(ProtectionEffect)
QORV_DESCRIBE_PLAIN(Invulnerable)
QORV_DESCRIBE_PLAIN(AvoidanceAll)
QORV_DESCRIBE_PLAIN(AvoidanceGeneral)
QORV_DESCRIBE_PLAIN(IgnoreTargetingEffect)
QORV_DESCRIBE_PLAIN(IgnoreTargetingAll)
QORV_DESCRIBE_PLAIN(IgnoreTargetingDirect)
QORV_DESCRIBE_PLAIN(IgnoreTargetingAOE)

ProtectionEffect::ProtectionEffect() = default;
ProtectionEffect::ProtectionEffect(Ref<TargetableInstance> a_target, int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration) {}
ProtectionEffect::ProtectionEffect(Ref<TargetableInstance> a_target, Ref<TargetableInstance> a_source,
                                   int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration) {
  m_source = std::move(a_source);
}

Ref<StatusEffect> ProtectionEffect::Clone() const {
  auto clone = NewOfThisClass<ProtectionEffect>();
  clone->m_source = m_source;
  return clone;
}

AvoidanceFlags ProtectionEffect::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

// Copies the active state instead of activating the new effect, because the protection is already in force.
Ref<StatusEffect> ProtectionEffect::JoinedFor(const StatusEffect& a_oper, int32_t a_duration) const {
  auto joined = NewOfThisClass<ProtectionEffect>();
  joined->m_target = TargetOf(a_oper);
  joined->m_duration = a_duration;
  joined->m_active = m_active;
  return joined;
}

Ref<StatusEffect> ProtectionEffect::Plus(StatusEffect& a_oper) {
  return JoinedFor(a_oper, std::max(m_duration, SameEffect<ProtectionEffect>(a_oper).m_duration));
}

Ref<StatusEffect> IgnoreTargetingEffect::Plus(StatusEffect& a_oper) {
  const auto& other = SameEffect<IgnoreTargetingEffect>(a_oper);
  if (IsTimed() && other.IsTimed()) return JoinedFor(other, std::max(m_duration, other.m_duration));
  m_duration = 0;
  return Ref<StatusEffect>(this);
}

void Invulnerable::OnActive() {
  m_target->IsInvulnerable = true;
}
void Invulnerable::OnInactive() {
  m_target->IsInvulnerable = false;
}
void AvoidanceAll::OnActive() {
  m_target->AddAvoidanceFlags(AvoidanceFlags::All);
}
void AvoidanceAll::OnInactive() {
  m_target->RemoveAvoidanceFlags(AvoidanceFlags::All);
}
void AvoidanceGeneral::OnActive() {
  m_target->AddAvoidanceFlags(AvoidanceFlags::General);
}
void AvoidanceGeneral::OnInactive() {
  m_target->RemoveAvoidanceFlags(AvoidanceFlags::General);
}
void IgnoreTargetingAll::OnActive() {
  m_target->AddIgnoreTargetingFlag(TargetableInstance::TargetingFlags::All);
}
void IgnoreTargetingAll::OnInactive() {
  m_target->RemoveIgnoreTargetingFlag(TargetableInstance::TargetingFlags::All);
}
void IgnoreTargetingDirect::OnActive() {
  m_target->AddIgnoreTargetingFlag(TargetableInstance::TargetingFlags::Direct);
}
void IgnoreTargetingDirect::OnInactive() {
  m_target->RemoveIgnoreTargetingFlag(TargetableInstance::TargetingFlags::Direct);
}
void IgnoreTargetingAOE::OnActive() {
  m_target->AddIgnoreTargetingFlag(TargetableInstance::TargetingFlags::AOE);
}
void IgnoreTargetingAOE::OnInactive() {
  m_target->RemoveIgnoreTargetingFlag(TargetableInstance::TargetingFlags::AOE);
}

}  // namespace qorv
