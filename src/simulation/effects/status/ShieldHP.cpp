#include "simulation/effects/status/ShieldHP.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ShieldScaleMethod) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(ShieldScaleMethod, None, SourceGooCost);
}

[[maybe_unused]] static LogSubSystem& s_shieldLog = LogSubSystem::Create("ShieldHP", LogLevel::All);

QORV_DESCRIBE(ShieldHP) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_shieldFXID, m_baseHPPercent, m_scaleMethod);
}

ShieldHP::ShieldHP() = default;
ShieldHP::ShieldHP(Ref<TargetableInstance> a_target, int32_t a_fxID, std::vector<Ref<PresentationEffectInfo>> a_fx,
                   FixedValue a_baseHPPercent, ShieldScaleMethod a_scaleMethod, int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration),
      m_shieldFXID(a_fxID),
      m_shieldFX(std::move(a_fx)),
      m_shieldFXCached(!m_shieldFX.empty()),
      m_baseHPPercent(a_baseHPPercent),
      m_scaleMethod(a_scaleMethod) {}
ShieldHP::~ShieldHP() = default;

Ref<StatusEffect> ShieldHP::Clone() const {
  auto clone = New<ShieldHP>(m_target, m_shieldFXID, m_shieldFX, m_baseHPPercent, m_scaleMethod, m_duration);
  clone->m_source = m_source;
  return clone;
}

AvoidanceFlags ShieldHP::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}

int32_t ShieldHP::ComputeSize() const {
  FixedValue fraction = m_baseHPPercent;
  const auto unit = As<UnitInstance>(m_source);
  if (m_scaleMethod == ShieldScaleMethod::SourceGooCost && unit) {
    fraction = m_baseHPPercent * FixedValue(unit->Template()->DeploymentCost);
  }
  return (FixedValue(m_target->BaseMaxHP()) * fraction).ToInt();
}

const std::vector<Ref<PresentationEffectInfo>>& ShieldHP::ShieldFX() {
  if (!m_shieldFXCached) {
    DelayedEffectManager::Find(m_shieldFXID, m_shieldFX);
    CombatEffectsHelper::PreloadEffect(m_shieldFX);
    m_shieldFXCached = true;
  }
  return m_shieldFX;
}

void ShieldHP::OnActive() {
  if (m_absorbAmount == -1) m_absorbAmount = m_maxAbsorbAmount = ComputeSize();
  m_target->AddShield(this);
  if (auto unit = As<UnitInstance>(m_target)) {
    unit->View().OnShieldApplied();
    ShowPercent();
    StartTintCurve();
  }
  m_presentationEffects = CombatEffectsHelper::PlayPresentationEffects(m_target.Get(), m_target.Get(), ShieldFX());
}

void ShieldHP::OnInactive() {
  if (!m_presentationEffects.empty()) m_target->Game->Combat->m_combatEffects->DestroyEffects(m_presentationEffects);
  m_presentationEffects.clear();
  if (auto unit = As<UnitInstance>(m_target)) {
    unit->View().OnShieldRemoved();
    unit->View().SetShieldPercent(0);
  }
  StopTintCurve();
  m_target->RemoveShield(this);
}

void ShieldHP::ShowPercent() {
  if (auto unit = As<UnitInstance>(m_target)) {
    const int32_t full = std::max(m_maxAbsorbAmount, 1);
    unit->View().SetShieldPercent(static_cast<float>(m_absorbAmount) / static_cast<float>(full));
  }
}

int32_t ShieldHP::AbsorbDamage(int32_t a_damage) {
  m_absorbAmount -= a_damage;
  if (m_absorbAmount >= 1) {
    ShowPercent();
    return 0;
  }
  const int32_t left = -m_absorbAmount;
  RemoveFromTarget();
  return left;
}

Ref<StatusEffect> ShieldHP::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<ShieldHP>(a_oper);
  if (!other.m_target) other.m_target = m_target;
  const int32_t size = ComputeSize();
  const int32_t otherSize = other.ComputeSize();
  if (otherSize > size) return ReplaceWith(Ref<StatusEffect>(&other));
  if (otherSize == size) m_elapsed = 0;
  StartTintCurve();
  return Ref<StatusEffect>(this);
}

void ShieldHP::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<HPPercentShieldDisplayData>(m_baseHPPercent);
}

}  // namespace qorv
