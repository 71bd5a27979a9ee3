#include "simulation/units/TargetableInstance.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/ports/EffectViewPort.h"

namespace qorv {

QORV_DESCRIBE_ENUM(EMovementType) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(EMovementType, None, Ground, Air);
}
QORV_DESCRIBE_ENUM(TargetableInstance::BattleSide) {
  QORV_MEMBERS(TargetableInstance::BattleSide, Attacker, Defender);
}
QORV_DESCRIBE_ENUM(TargetableInstance::TargetingFlags) {
  QORV_MEMBERS(TargetableInstance::TargetingFlags, None, All, Direct, AOE);
}
QORV_DESCRIBE(TargetableInstance) {
  type.Namespace("QorvSim.Common");
}

TargetableInstance::TargetableInstance() {
  m_shields.reserve(10);
}
TargetableInstance::~TargetableInstance() = default;

FixedValue TargetableInstance::RangeSquared() const {
  return Range() * Range();
}
FixedValue TargetableInstance::DistanceFromPoint(FixedVector3 a_point) const {
  return (a_point - Position()).Magnitude();
}
FixedValue TargetableInstance::SqrDistanceFromPoint(FixedVector3 a_point) const {
  return (a_point - Position()).SqrMagnitude();
}

std::string TargetableInstance::GetTemplateIdentifier() const {
  return (Side() == BattleSide::Attacker ? "Attacker" : "Defender") + std::to_string(TemplateID());
}

const TargetableInstance::Boosts TargetableInstance::c_noBoosts;

void TargetableInstance::ResetModifiers() {
  if (!m_boosts) return;
  m_boosts->maxHP.ResetProperty();
  m_boosts->damage.ResetProperty();
  m_boosts->areaRange.ResetProperty();
  m_boosts->maxRange.ResetProperty();
  m_boosts->presentationID.ResetProperty();
}
TargetableInstance::Boosts& TargetableInstance::Boosted() {
  if (!m_boosts) m_boosts = std::make_unique<Boosts>();
  return *m_boosts;
}

void TargetableInstance::Reset() {
  ResetModifiers();
  m_range.reset();
  m_spawnedInstances.clear();
  ReleaseReferences();
  ClearImmunities();
  m_positionProvider = nullptr;
  if (m_floatTextHelper) m_floatTextHelper->Reset();
}

void TargetableInstance::ReleaseReferences() {
  ClearAllDamageReservations();
  m_shields.clear();
}

void TargetableInstance::ClearImmunities() {
  IsInvulnerable = false;
  m_avoidanceFlags = AvoidanceFlags::None;
  m_ignoreTargetingFlags = TargetingFlags::None;
}

void TargetableInstance::ClearModifiedProperties() {
  ResetModifiers();
  CacheRange();
}

int32_t TargetableInstance::MaxHP() const {
  return m_boosts ? m_boosts->maxHP.ModifyBaseValue(BaseMaxHP()) : BaseMaxHP();
}
int32_t TargetableInstance::GetModifiedDamage(int32_t a_base) const {
  return m_boosts ? m_boosts->damage.ModifyBaseValue(a_base) : a_base;
}
FixedValue TargetableInstance::GetModifiedAreaRange(FixedValue a_base) const {
  return m_boosts ? m_boosts->areaRange.ModifyBaseValue(a_base) : a_base;
}
FixedValue TargetableInstance::GetModifiedMaxRange(FixedValue a_base) const {
  return m_boosts ? m_boosts->maxRange.ModifyBaseValue(a_base) : a_base;
}

FixedValue TargetableInstance::Range() const {
  if (!m_range) CacheRange();
  return *m_range;
}
void TargetableInstance::CacheRange() const {
  m_range = GetModifiedMaxRange(BaseRange());
}

void TargetableInstance::AddHPModifier(const PropertyModifierDelegate<int32_t>& a_modifier) {
  MaxHPModifier().AddModifier(a_modifier);
}
void TargetableInstance::RemoveHPModifier(const PropertyModifierDelegate<int32_t>& a_modifier) {
  MaxHPModifier().RemoveModifier(a_modifier);
}
void TargetableInstance::AddMaxRangeFlatModifier(const PropertyModifierDelegate<FixedValue>& a_modifier) {
  MaxRangeModifier().AddModifier(a_modifier);
  CacheRange();
}
void TargetableInstance::AddMaxRangeScalarModifier(const PropertyModifierDelegate<FixedValue>& a_modifier) {
  MaxRangeModifier().AddScalarModifier(a_modifier);
  CacheRange();
}
void TargetableInstance::RemoveMaxRangeFlatModifier(const PropertyModifierDelegate<FixedValue>& a_modifier) {
  MaxRangeModifier().RemoveModifier(a_modifier);
  CacheRange();
}
void TargetableInstance::RemoveMaxRangeStalarModifier(const PropertyModifierDelegate<FixedValue>& a_modifier) {
  MaxRangeModifier().RemoveScalarModifier(a_modifier);
  CacheRange();
}

const TargetableInstance::Reservation* TargetableInstance::FindReservation(const TargetableInstance* a_source) const {
  const auto found = std::find_if(m_damageReservations.begin(), m_damageReservations.end(),
                                  [a_source](const Reservation& a_entry) { return a_entry.source.Peek() == a_source; });
  return found == m_damageReservations.end() ? nullptr : &*found;
}

void TargetableInstance::EraseDamageFromTarget(TargetableInstance* a_source) {
  const Reservation* reservation = FindReservation(a_source);
  if (reservation && reservation->hp > 0) m_totalReservedDamage -= reservation->hp;
}

void TargetableInstance::ReserveDamage(TargetableInstance* a_source, int32_t a_hp) {
  ReleaseDamage(a_source);
  m_damageReservations.push_back({a_source, a_hp});
  m_totalReservedDamage += a_hp;
}

void TargetableInstance::ReleaseDamage(TargetableInstance* a_source) {
  EraseDamageFromTarget(a_source);
  std::erase_if(m_damageReservations,
                [a_source](const Reservation& a_entry) { return a_entry.source.Peek() == a_source; });
}

void TargetableInstance::ClearAllDamageReservations() {
  m_damageReservations.clear();
  m_totalReservedDamage = 0;
}

bool TargetableInstance::HasReservedDamage(const TargetableInstance* a_attacker) const {
  const Reservation* reservation = FindReservation(a_attacker);
  return reservation && reservation->hp > 0;
}

void TargetableInstance::AddSpawnedInstance(Ref<TargetableInstance> a_child) {
  m_spawnedInstances.push_back(a_child);
  a_child->OnInstanceDied.Add(this, &TargetableInstance::OnSpawnedInstanceDied);
  OnChildSpawned.Raise(a_child.Get());
}

void TargetableInstance::OnSpawnedInstanceDied(TargetableInstance* a_child) {
  a_child->OnInstanceDied.Remove(this, &TargetableInstance::OnSpawnedInstanceDied);
  const auto found = std::find(m_spawnedInstances.begin(), m_spawnedInstances.end(), a_child);
  if (found != m_spawnedInstances.end()) m_spawnedInstances.erase(found);
}

void TargetableInstance::ClearSpawnedInstances() {
  for (const Ref<TargetableInstance>& child : m_spawnedInstances) {
    child->OnInstanceDied.Remove(this, &TargetableInstance::OnSpawnedInstanceDied);
  }
  m_spawnedInstances.clear();
}

void TargetableInstance::HasDied() {
  OnInstanceDied.Raise(this);
  ClearModifiedProperties();
}

void TargetableInstance::AddShield(InterfaceRef<IShield> a_shield) {
  m_shields.push_back(std::move(a_shield));
}
void TargetableInstance::RemoveShield(const InterfaceRef<IShield>& a_shield) {
  const auto found = std::find(m_shields.begin(), m_shields.end(), a_shield);
  if (found != m_shields.end()) m_shields.erase(found);
}

void TargetableInstance::ApplyDamage(TargetableInstance* a_source, int32_t a_damage,
                                     CombatEffectParticipant* /*a_participant*/, bool a_replay) {
  if (!a_replay && IsInvulnerable) return;

  int32_t remaining = a_damage;
  for (size_t i = m_shields.size(); i-- > 0;) {
    if (i >= m_shields.size()) continue;  // a used-up shield may have removed others
    const InterfaceRef<IShield> shield = m_shields[i];
    if (shield->HP() < 1) continue;
    remaining = shield->AbsorbDamage(remaining);
    if (remaining < 1) break;
  }

  if (CombatManager::s_floatingTextEnabled) {
    if (FloatTextHelper* helper = GetFloatTextHelper()) {
      std::string text = std::to_string(remaining);
      if (remaining < a_damage) {
        text += FloatTextHelper::WrapStringInColor("(" + std::to_string(a_damage - remaining) + ")", Color(0, 1, 1));
      }
      helper->CreateTextAtChatNode(text, a_damage);
    }
  }
  if (remaining >= 1) CommitFinalDamage(a_source, remaining, a_replay);
}

bool TargetableInstance::IsAvoiding(AvoidanceFlags a_flags) const {
  if (a_flags == AvoidanceFlags::None) return false;
  return (m_avoidanceFlags & (a_flags | AvoidanceFlags::All)) != AvoidanceFlags::None;
}

void TargetableInstance::AddIgnoreTargetingFlag(TargetingFlags a_flags) {
  m_ignoreTargetingFlags = m_ignoreTargetingFlags | a_flags;
}
void TargetableInstance::RemoveIgnoreTargetingFlag(TargetingFlags a_flags) {
  m_ignoreTargetingFlags =
      static_cast<TargetingFlags>(static_cast<int32_t>(m_ignoreTargetingFlags) & ~static_cast<int32_t>(a_flags));
}
bool TargetableInstance::CanBeTargeted(TargetingFlags a_flags) const {
  return a_flags == TargetingFlags::None || !HasAny(GetIgnoreTargetingFlags(), a_flags | TargetingFlags::All);
}

PositionProvider* TargetableInstance::DefaultPositionProvider() {
  if (!m_positionProvider) m_positionProvider = EffectViewPort::Get().NewPositionProvider(*this);
  if (m_positionProvider) m_positionProvider->RefreshStartPosition();
  return m_positionProvider.Get();
}

FloatTextHelper* TargetableInstance::GetFloatTextHelper() {
  if (!m_floatTextHelper) m_floatTextHelper = EffectViewPort::Get().NewFloatTextHelper();
  if (m_floatTextHelper && !m_floatTextHelper->IsInitialized()) m_floatTextHelper->Initialize(*this);
  return m_floatTextHelper.Get();
}

}  // namespace qorv
