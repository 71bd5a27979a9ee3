/*
 * Connects effects to the properties they change: damage, area radius, hit points, move speed,
 * attack cooldown and the energy recharge rate of a battle. Except for the recharge rate, Register
 * is the link: it adds a modifier if its argument is true and removes it if false, so both
 * directions must name the same property. The HP effects also change the current HP on activation.
 * Where Plus is defined here, it decides whether an effect that meets another of its kind stays,
 * is replaced or grows.
 */
#include "simulation/effects/status/ModifierEffects.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_PLAIN(ModifyAreaRadius)
QORV_DESCRIBE_PLAIN(ModifyWeaponDamage)
QORV_DESCRIBE_PLAIN(ModifyDamagePercent)
QORV_DESCRIBE_PLAIN(ModifyPercentWeaponDamage)
QORV_DESCRIBE_PLAIN(ModifyAlliedPercentWeaponDamage)
QORV_DESCRIBE_PLAIN(ModifyHP)
QORV_DESCRIBE_PLAIN(ModifyHPPercent)
QORV_DESCRIBE_PLAIN(ModifyPercentHP)
QORV_DESCRIBE_PLAIN(ModifyMoveSpeedFlat)
QORV_DESCRIBE_PLAIN(ModifyMoveSpeedPercent)
QORV_DESCRIBE_PLAIN(SlowMoveSpeed)
QORV_DESCRIBE_PLAIN(ModifyAttackCooldownFlat)
QORV_DESCRIBE_PLAIN(ModifyPercentAttackCooldown)
QORV_DESCRIBE_PLAIN(SlowAttack)
QORV_DESCRIBE_PLAIN(StackingPercentDamage)
QORV_DESCRIBE(ModifyGooRechargeRate) {
  // This effect does not derive from PropertyModifierEffect, so it holds and describes its own
  // modifier.
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifier);
}

// --- Areas and damage ---

void ModifyAreaRadius::Register(bool a_adds) {
  AddOrRemoveFlat(m_target->AreaRangeModifier(), a_adds);
}
void ModifyAreaRadius::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<AreaRadiusModifierDisplayData>(m_modifier.ToFloat());
}

void ModifyWeaponDamage::Register(bool a_adds) {
  AddOrRemoveFlat(m_target->DamageModifier(), a_adds);
}
void ModifyWeaponDamage::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<WeaponDamageModifierDisplayData>(m_modifier);
}

void ModifyDamagePercent::Register(bool a_adds) {
  // Scalars and flat amounts meet in the same damage modifier. With a base of 100, a fraction of
  // 0.25 here and a flat 10 from ModifyWeaponDamage, the damage is 100 + 25 + 10 = 135.
  AddOrRemoveScalar(m_target->DamageModifier(), a_adds);
}
void ModifyDamagePercent::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<TowerDamageModifierDisplayData>(m_modifier.ToInt());
}

void ModifyPercentWeaponDamage::Register(bool a_adds) {
  AddOrRemoveScalar(m_target->DamageModifier(), a_adds);
}
void ModifyPercentWeaponDamage::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<WeaponDamagePercentModifierDisplayData>(m_modifier);
}
Ref<StatusEffect> ModifyPercentWeaponDamage::Plus(StatusEffect& a_oper) {
  auto& other = SameEffect<ModifyPercentWeaponDamage>(a_oper);
  // A weaker newcomer changes nothing: with 0.2 running, 0.1 is dropped without a new tint or more
  // time, 0.3 takes over, and another 0.2 restarts the duration. The comparison is signed, so of
  // two reductions the milder one stays.
  if (m_modifier > other.m_modifier) return Ref<StatusEffect>(this);
  StartTintCurve();
  if (other.m_modifier > m_modifier) return ReplaceWith(Ref<StatusEffect>(&other));
  m_elapsed = 0;
  return Ref<StatusEffect>(this);
}

void StackingPercentDamage::Register(bool a_adds) {
  AddOrRemoveScalar(m_target->DamageModifier(), a_adds);
}
void StackingPercentDamage::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<StackingWeaponDamagePercentModifierDisplayData>(m_modifier);
}
Ref<StatusEffect> StackingPercentDamage::Clone() const {
  Ref<StatusEffect> clone = PropertyModifierEffect::Clone();
  // The count is not a constructor argument, so it is copied by hand. Otherwise a clone would fall
  // back to a single stack. The cast relies on the base Clone creating an object of this class.
  static_cast<StackingPercentDamage&>(*clone).m_count = m_count;
  return clone;
}
Ref<StatusEffect> StackingPercentDamage::Plus(StatusEffect& a_oper) {
  SameEffect<StackingPercentDamage>(a_oper);
  // The newcomer adds one stack, whatever its own modifier or count is. With a modifier of 0.1,
  // the third application makes the count 3 and ModifyBaseValue adds 0.3. Nothing is registered
  // again, because ModifyBaseValue reads the current count when it is called.
  m_count += FixedValue::ONE;
  StartTintCurve();
  return Ref<StatusEffect>(this);
}

// --- Hit points ---

namespace {

// A negative boost leaves at least 1 HP, because a death at this point would not be processed.
void RaiseHP(TargetableInstance& a_target, int32_t a_amount) {
  // A target with 0 HP is left alone, so a boost cannot revive it. The sum is formed in 64 bits,
  // where two 32-bit values cannot overflow. With 30 HP and an amount of -50, the result is 1.
  if (a_target.HP > 0) a_target.HP = std::max(FixedValue::Wrap(int64_t{a_target.HP} + a_amount), 1);
}

}  // namespace

void ModifyHP::Register(bool a_adds) {
  AddOrRemoveFlat(m_target->MaxHPModifier(), a_adds);
}
void ModifyHP::OnActive() {
  PropertyModifierEffect::OnActive();
  RaiseHP(*m_target, m_modifier);
}
void ModifyHP::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<HPModifierDisplayData>(m_modifier);
}

void ModifyHPPercent::Register(bool a_adds) {
  AddOrRemoveScalar(m_target->MaxHPModifier(), a_adds);
}
void ModifyHPPercent::OnActive() {
  PropertyModifierEffect::OnActive();
  // The fraction is taken from the current HP, not from the maximum: a modifier of 0.25 gives a
  // target with 400 HP another 100, however high its maximum is. The HP passes through a float
  // here, which holds whole numbers exactly up to 16777216. ModifyPercentHP does not take this
  // detour, so the two can differ above that.
  RaiseHP(*m_target, (m_modifier * FixedValue(static_cast<float>(m_target->HP))).ToInt());
}
void ModifyHPPercent::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<HealthPercentModifierDisplayData>(m_modifier.ToInt());
}

void ModifyPercentHP::Register(bool a_adds) {
  AddOrRemoveScalar(m_target->MaxHPModifier(), a_adds);
}
void ModifyPercentHP::OnActive() {
  PropertyModifierEffect::OnActive();
  RaiseHP(*m_target, (FixedValue(m_target->HP) * m_modifier).ToInt());
}
void ModifyPercentHP::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<HPPercentModifierDisplayData>(m_modifier);
}

// --- Speed ---

void ModifyMoveSpeedFlat::Register(bool a_adds) {
  if (auto unit = As<UnitInstance>(m_target)) AddOrRemoveFlat(unit->MoveSpeedModifier(), a_adds);
}
Ref<StatusEffect> ModifyMoveSpeedFlat::Plus(StatusEffect& a_oper) {
  return KeepLarger(a_oper);
}
void ModifyMoveSpeedFlat::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<SlowMovespeedDisplayData>(m_modifier.ToFloat());
}

void ModifyMoveSpeedPercent::Register(bool a_adds) {
  if (auto unit = As<UnitInstance>(m_target)) AddOrRemoveScalar(unit->MoveSpeedModifier(), a_adds);
}
AvoidanceFlags ModifyMoveSpeedPercent::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}
Ref<StatusEffect> ModifyMoveSpeedPercent::Plus(StatusEffect& a_oper) {
  // Runs before KeepLarger, while this effect still has its own modifier to compare. An equal
  // newcomer also restarts the tint, a smaller one does not.
  if (IsTinting() && SameEffect<ModifyMoveSpeedPercent>(a_oper).m_modifier >= m_modifier) StartTintCurve();
  return KeepLarger(a_oper);
}

void SlowMoveSpeed::Register(bool a_adds) {
  // Added like a positive fraction, but ModifyBaseValue of this class subtracts it, so a modifier
  // of 0.3 slows the unit and a larger one slows it more.
  if (auto unit = As<UnitInstance>(m_target)) AddOrRemoveScalar(unit->MoveSpeedModifier(), a_adds);
}
AvoidanceFlags SlowMoveSpeed::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}
Ref<StatusEffect> SlowMoveSpeed::Plus(StatusEffect& a_oper) {
  return KeepLarger(a_oper);
}
void SlowMoveSpeed::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<SlowMovespeedDisplayData>(m_modifier.ToFloat());
}

// --- Cooldown ---

void ModifyAttackCooldownFlat::Register(bool a_adds) {
  if (auto unit = As<UnitInstance>(m_target)) {
    // Built the same way for adding and removing, from the same method and object. Together with
    // the equal priority, this lets the removal name the entry that was added.
    const auto operation = ModifierOf<&PropertyModifierEffect::ModifyBaseValue>(this);
    a_adds ? unit->AddAttackCooldownModifier(operation, UnitInstance::ModifierPriority::Flat)
           : unit->RemoveAttackCooldownModifier(operation, UnitInstance::ModifierPriority::Flat);
  }
}
void ModifyAttackCooldownFlat::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<SlowMovespeedDisplayData>(m_modifier.ToFloat());
}

void ModifyPercentAttackCooldown::Register(bool a_adds) {
  const auto operation = ModifierOf<&PropertyModifierEffect::ModifyBaseValue>(this);
  if (auto unit = As<UnitInstance>(m_target)) {
    a_adds ? unit->AddAttackCooldownModifier(operation, UnitInstance::ModifierPriority::Percentage)
           : unit->RemoveAttackCooldownModifier(operation, UnitInstance::ModifierPriority::Percentage);
  } else if (auto building = As<BuildingInstance>(m_target)) {
    // Buildings take the modifier through their data, and just defense towers have an attack
    // cooldown to change. For other buildings the effect stays without result.
    if (auto tower = As<BuildingDataDefenseTower>(building->Data)) {
      a_adds ? tower->AddAttackCooldownPercentModifier(operation)
             : tower->RemoveAttackCooldownPercentModifier(operation);
    }
  }
}
AvoidanceFlags ModifyPercentAttackCooldown::GetAvoidanceFlags() const {
  return AvoidanceFlags::General;
}
Ref<StatusEffect> ModifyPercentAttackCooldown::Plus(StatusEffect& a_oper) {
  return KeepLarger(a_oper);
}
void SlowAttack::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<SlowAttackDisplayData>(m_modifier.ToFloat());
}

// --- Energy ---

Ref<StatusEffect> ModifyGooRechargeRate::Clone() const {
  return New<ModifyGooRechargeRate>(m_target, m_duration, m_modifier, m_combat);
}
AvoidanceFlags ModifyGooRechargeRate::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}
void ModifyGooRechargeRate::OnActive() {
  // Outside a battle nothing is added. The modifier multiplies the rate, so 1.5 turns a rate of 2
  // into 3 and 1 changes nothing.
  if (m_combat && m_combat->InCombat()) {
    m_combat->GooRateModifier().AddModifier(ModifierOf<&ModifyGooRechargeRate::ModifyBaseValue>(this));
  }
}
void ModifyGooRechargeRate::OnInactive() {
  // The battle may have ended since OnActive, so InCombat is not tested here. With that test, the
  // modifier could stay behind and keep pointing to this effect.
  if (m_combat) m_combat->GooRateModifier().RemoveModifier(ModifierOf<&ModifyGooRechargeRate::ModifyBaseValue>(this));
}

}  // namespace qorv
