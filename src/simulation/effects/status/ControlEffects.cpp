/*
 * Implements effects that change a setting while they are active and undo it when they end: closed
 * deployment zones in the current town, jumping over walls, a delayed callback and a ban on
 * pushing. The work happens in OnActive and OnInactive, and for the zones also in UpdateTick.
 * Settings are written straight to the unit or town, and ending writes a fixed value back, not the
 * earlier one. Unit settings are skipped if the target is not a unit.
 */
#include "simulation/effects/status/ControlEffects.h"

#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_PLAIN(SuppressDeployment)
QORV_DESCRIBE(WallJump) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_wallCount, m_jumpSpeed, m_jumpStartDuration, m_jumpEndDuration);
}
QORV_DESCRIBE_PLAIN(ChangePositionDelay)
QORV_DESCRIBE_PLAIN(UnitPushingDisabled)

// --- SuppressDeployment ---

SuppressDeployment::SuppressDeployment(Ref<TargetableInstance> a_target, int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration) {}

Ref<StatusEffect> SuppressDeployment::Clone() const {
  auto clone = New<SuppressDeployment>(m_target, m_duration);
  // The flag is copied because Suppress compares against it. A clone with the default false would
  // ignore Suppress(false) and leave the zones closed.
  clone->m_isSuppressing = m_isSuppressing;
  return clone;
}

AvoidanceFlags SuppressDeployment::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

void SuppressDeployment::UpdateTick() {
  // Runs before the base tick. If that tick ends the effect, Suppress(false) from OnInactive comes
  // last and the zones stay open.
  Suppress(!IsStunned(m_target.Get()));
  StatusEffect::UpdateTick();
}

void SuppressDeployment::Suppress(bool a_isSuppressing) {
  const TargetableInstance* owner = m_parentSet ? m_parentSet->Parent : nullptr;
  TownInstance* town = owner && owner->Game ? owner->Game->CurrentTown.Get() : nullptr;
  // Without a set, game or town nothing changes, not even the flag, so a later tick tries again.
  // An unchanged state also returns here, so the view is refreshed when a stun starts or ends and
  // not in each tick.
  if (!town || m_isSuppressing == a_isSuppressing) return;
  m_isSuppressing = a_isSuppressing;
  town->DeploymentZonesSuppressed = a_isSuppressing;
  TownViewPort::Get().HideDeploymentZones(false);
  TownViewPort::Get().ShowDeploymentZones();
}

void SuppressDeployment::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<SuppressDeploymentZoneData>();
}

// --- WallJump ---

WallJump::WallJump(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_wallCount, FixedValue a_jumpSpeed,
                   FixedValue a_jumpStartDuration, FixedValue a_jumpEndDuration)
    : StatusEffect(std::move(a_target), a_duration),
      m_wallCount(a_wallCount),
      m_jumpSpeed(a_jumpSpeed),
      m_jumpStartDuration(a_jumpStartDuration),
      m_jumpEndDuration(a_jumpEndDuration) {}

Ref<StatusEffect> WallJump::Clone() const {
  return New<WallJump>(m_target, m_duration, m_wallCount, m_jumpSpeed, m_jumpStartDuration, m_jumpEndDuration);
}

AvoidanceFlags WallJump::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

void WallJump::OnActive() {
  if (auto unit = As<UnitInstance>(m_target)) {
    unit->SetWallThreshold(m_wallCount);
    unit->WallJumpSpeed = m_jumpSpeed;
    unit->JumpStartDuration = m_jumpStartDuration;
    unit->JumpEndDuration = m_jumpEndDuration;
  }
}

void WallJump::OnInactive() {
  if (auto unit = As<UnitInstance>(m_target)) {
    unit->SetWallThreshold(0);
    unit->WallJumpSpeed = unit->JumpStartDuration = unit->JumpEndDuration = FixedValue::ZERO;
  }
}

// --- ChangePositionDelay ---

ChangePositionDelay::ChangePositionDelay(Ref<TargetableInstance> a_target, int32_t a_duration,
                                         std::function<void()> a_callback)
    : StatusEffect(std::move(a_target), a_duration), m_callback(std::move(a_callback)) {}

Ref<StatusEffect> ChangePositionDelay::Clone() const {
  return New<ChangePositionDelay>(m_target, m_duration, m_callback);
}

AvoidanceFlags ChangePositionDelay::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

Ref<StatusEffect> ChangePositionDelay::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<ChangePositionDelay>(a_oper);
  // The source is tested first because its ID is read next. If source 7 holds the lock, an
  // incoming effect from source 7 replaces this one, while one from source 9 or without a source
  // is dropped and this effect runs on unchanged.
  if (!other.m_source || m_target->ResultPrioritySourceID() != other.m_source->InstanceID()) {
    return Ref<StatusEffect>(this);
  }
  // Cleared before the replacement, because OnInactive of this effect would otherwise still call
  // it.
  m_callback = nullptr;
  return ReplaceWith(Ref<StatusEffect>(&other));
}

void ChangePositionDelay::OnInactive() {
  // Calling an empty std::function throws, and both Plus and the default constructor leave it
  // empty.
  if (m_callback) m_callback();
}

// --- UnitPushingDisabled ---

UnitPushingDisabled::UnitPushingDisabled(Ref<TargetableInstance> a_target, int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration) {}

Ref<StatusEffect> UnitPushingDisabled::Clone() const {
  return New<UnitPushingDisabled>(m_target, m_duration);
}

AvoidanceFlags UnitPushingDisabled::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

void UnitPushingDisabled::OnActive() {
  if (auto unit = As<UnitInstance>(m_target)) unit->SetCanPush(false);
}

void UnitPushingDisabled::OnInactive() {
  if (auto unit = As<UnitInstance>(m_target)) unit->SetCanPush(true);
}

}  // namespace qorv
