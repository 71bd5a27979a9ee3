#include "simulation/effects/status/BuildingShield.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingShield) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_maxHP, m_respawnTime);
}

BuildingShield::BuildingShield() = default;
BuildingShield::BuildingShield(Ref<BuildingInstance> a_target, Ref<TargetableInstance> a_source, int32_t a_maxHP,
                               int32_t a_respawnTime, int32_t a_duration)
    : StatusEffect(a_target, a_duration),
      m_buildingTarget(std::move(a_target)),
      m_maxHP(a_maxHP),
      m_hp(a_maxHP),
      m_respawnTime(a_respawnTime) {
  m_source = std::move(a_source);
}
BuildingShield::~BuildingShield() = default;

Ref<StatusEffect> BuildingShield::Clone() const {
  return New<BuildingShield>(m_buildingTarget, m_source, m_maxHP, m_respawnTime, m_duration);
}

AvoidanceFlags BuildingShield::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}

void BuildingShield::OnActive() {
  if (!m_buildingTarget) m_buildingTarget = As<BuildingInstance>(m_target);
  if (!m_buildingTarget) return;  // only buildings can have this shield
  m_buildingTarget->OnShieldApplied();
  m_buildingTarget->AddShield(this);
}

void BuildingShield::OnInactive() {
  if (!m_buildingTarget) return;
  m_buildingTarget->OnShieldRemoved();
  m_buildingTarget->RemoveShield(this);
}

void BuildingShield::RefreshView() {
  if (!m_buildingTarget) return;
  m_hp > 0 && !m_stunned ? m_buildingTarget->View().ShowShield() : m_buildingTarget->View().HideShield();
}

int32_t BuildingShield::AbsorbDamage(int32_t a_damage) {
  if (m_stunned) return a_damage;
  m_hp -= a_damage;
  m_buildingTarget->View().OnShieldDamageApplied(static_cast<float>(m_hp) / static_cast<float>(std::max(m_maxHP, 1)));
  if (m_hp > 0) return 0;
  const int32_t left = -m_hp;
  m_hp = 0;
  RefreshView();
  if (m_respawnTime < 1) RemoveFromTarget();
  m_respawnCounter = 0;
  return left;
}

void BuildingShield::UpdateTick() {
  const bool isStunned = IsStunned(m_source.Get());
  if (isStunned != m_stunned) {
    m_stunned = isStunned;
    RefreshView();
  }
  if (!m_source || m_source->HP == 0) {
    RemoveFromTarget();
  } else if (m_hp == 0 && ++m_respawnCounter == m_respawnTime) {
    m_hp = m_maxHP;
    RefreshView();
  }
  StatusEffect::UpdateTick();
}

Ref<StatusEffect> BuildingShield::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<BuildingShield>(a_oper);
  auto joined =
      New<BuildingShield>(m_buildingTarget ? m_buildingTarget : other.m_buildingTarget,
                          m_source ? m_source : other.m_source, std::max(m_maxHP, other.m_maxHP),
                          std::max(m_respawnTime, other.m_respawnTime), std::max(m_duration, other.m_duration));
  joined->m_target = TargetOf(other);
  return ReplaceWith(joined);
}

}  // namespace qorv
