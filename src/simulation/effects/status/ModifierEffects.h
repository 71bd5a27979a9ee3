// The status effects that change one property of their target. A "Percent" is a fraction of the base value; it is added
// before the flat amounts, which are in the unit of the property.
#pragma once

#include "simulation/effects/status/PropertyModifierEffect.h"

namespace qorv {

// The radius of the areas that the target hits.
class ModifyAreaRadius : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyAreaRadius, PropertyModifierEffect<FixedValue>)
 public:
  ModifyAreaRadius() = default;
  ModifyAreaRadius(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// The damage that the target deals.
class ModifyWeaponDamage : public PropertyModifierEffect<int32_t> {
  QORV_TYPE(ModifyWeaponDamage, PropertyModifierEffect<int32_t>)
 public:
  ModifyWeaponDamage() = default;
  ModifyWeaponDamage(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyDamagePercent : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyDamagePercent, PropertyModifierEffect<FixedValue>)
 public:
  ModifyDamagePercent() = default;
  ModifyDamagePercent(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// The larger one stays; an equal one renews the time.
class ModifyPercentWeaponDamage : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentWeaponDamage, PropertyModifierEffect<FixedValue>)
 public:
  ModifyPercentWeaponDamage() = default;
  ModifyPercentWeaponDamage(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// May sit beside its base class.
class ModifyAlliedPercentWeaponDamage : public ModifyPercentWeaponDamage {
  QORV_TYPE(ModifyAlliedPercentWeaponDamage, ModifyPercentWeaponDamage)
 public:
  ModifyAlliedPercentWeaponDamage() = default;
  using ModifyPercentWeaponDamage::ModifyPercentWeaponDamage;
};

// The maximum HP. When one of these ends, the current HP stays as it is.
class ModifyHP : public PropertyModifierEffect<int32_t> {
  QORV_TYPE(ModifyHP, PropertyModifierEffect<int32_t>)
 public:
  ModifyHP() = default;
  ModifyHP(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void OnActive() override;  // raises the current HP once, too
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyHPPercent : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyHPPercent, PropertyModifierEffect<FixedValue>)
 public:
  ModifyHPPercent() = default;
  ModifyHPPercent(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void OnActive() override;  // raises the current HP once, too
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyPercentHP : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentHP, PropertyModifierEffect<FixedValue>)
 public:
  ModifyPercentHP() = default;
  ModifyPercentHP(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void OnActive() override;  // raises the current HP once, too
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// The speed of units.
class ModifyMoveSpeedFlat : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyMoveSpeedFlat, PropertyModifierEffect<FixedValue>)
 public:
  ModifyMoveSpeedFlat() = default;
  ModifyMoveSpeedFlat(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
  bool IsSourceCloned() const override { return true; }
};

class ModifyMoveSpeedPercent : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyMoveSpeedPercent, PropertyModifierEffect<FixedValue>)
 public:
  ModifyMoveSpeedPercent() = default;
  ModifyMoveSpeedPercent(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
  bool IsSourceCloned() const override { return true; }
};

// Takes its fraction away.
class SlowMoveSpeed : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(SlowMoveSpeed, PropertyModifierEffect<FixedValue>)
 public:
  SlowMoveSpeed() = default;
  SlowMoveSpeed(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  FixedValue ModifyBaseValue(FixedValue a_baseValue) override { return a_baseValue - m_modifier; }
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return false; }
  bool IsSourceCloned() const override { return true; }
};

// The seconds between the attacks of units.
class ModifyAttackCooldownFlat : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyAttackCooldownFlat, PropertyModifierEffect<FixedValue>)
 public:
  ModifyAttackCooldownFlat() = default;
  ModifyAttackCooldownFlat(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
};

// The time between the attacks of units and towers.
class ModifyPercentAttackCooldown : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentAttackCooldown, PropertyModifierEffect<FixedValue>)
 public:
  ModifyPercentAttackCooldown() = default;
  ModifyPercentAttackCooldown(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), a_duration, a_modifier) {}

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
  bool IsSourceCloned() const override { return true; }
};

// May sit beside its base class.
class SlowAttack : public ModifyPercentAttackCooldown {
  QORV_TYPE(SlowAttack, ModifyPercentAttackCooldown)
 public:
  SlowAttack() = default;
  using ModifyPercentAttackCooldown::ModifyPercentAttackCooldown;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
};

// Counts once more each time it is applied.
class StackingPercentDamage : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(StackingPercentDamage, PropertyModifierEffect<FixedValue>)
 public:
  StackingPercentDamage() = default;
  StackingPercentDamage(Ref<TargetableInstance> a_target, FixedValue a_modifier)
      : PropertyModifierEffect(std::move(a_target), 0, a_modifier) {}

  Ref<StatusEffect> Clone() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  FixedValue ModifyBaseValue(FixedValue a_baseValue) override { return a_baseValue + m_modifier * m_count; }
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;

 private:
  FixedValue m_count = FixedValue::ONE;
};

// The rate at which the energy of the battle comes back. It sits in the battle's own set.
class ModifyGooRechargeRate : public CombatManagerStatusEffect {
  QORV_TYPE(ModifyGooRechargeRate, CombatManagerStatusEffect)
 public:
  ModifyGooRechargeRate() = default;
  ModifyGooRechargeRate(Ref<TargetableInstance> a_target, int32_t a_duration, FixedValue a_modifier,
                        CombatManager* a_combat)
      : CombatManagerStatusEffect(std::move(a_target), a_duration, a_combat), m_modifier(a_modifier) {}

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}
  FixedValue ModifyBaseValue(FixedValue a_baseValue) { return a_baseValue * m_modifier; }

 private:
  FixedValue m_modifier;
};

}  // namespace qorv
