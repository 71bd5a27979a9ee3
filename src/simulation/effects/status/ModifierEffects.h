// Status effects that change one property of their target. Classes with "Percent" in their names add a fraction of the
// base value. Fractions are added before flat amounts, which are in the unit of the property.
#pragma once

#include "simulation/effects/status/PropertyModifierEffect.h"

namespace qorv {

// Changes the radius of the areas that the target hits.
class ModifyAreaRadius : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyAreaRadius, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// Changes the damage that the target deals.
class ModifyWeaponDamage : public PropertyModifierEffect<int32_t> {
  QORV_TYPE(ModifyWeaponDamage, PropertyModifierEffect<int32_t>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyDamagePercent : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyDamagePercent, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// The larger modifier stays. If both are equal, the duration restarts.
class ModifyPercentWeaponDamage : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentWeaponDamage, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// Can be active together with its base class.
class ModifyAlliedPercentWeaponDamage : public ModifyPercentWeaponDamage {
  QORV_TYPE(ModifyAlliedPercentWeaponDamage, ModifyPercentWeaponDamage)
 public:
  using ModifyPercentWeaponDamage::ModifyPercentWeaponDamage;
};

// Changes the maximum HP. When the effect ends, the current HP stays unchanged.
class ModifyHP : public PropertyModifierEffect<int32_t> {
  QORV_TYPE(ModifyHP, PropertyModifierEffect<int32_t>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void OnActive() override;  // also increases the current HP once
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyHPPercent : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyHPPercent, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void OnActive() override;  // also increases the current HP once
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

class ModifyPercentHP : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentHP, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void OnActive() override;  // also increases the current HP once
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
};

// Changes the speed of units.
class ModifyMoveSpeedFlat : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyMoveSpeedFlat, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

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
  using PropertyModifierEffect::PropertyModifierEffect;

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
  bool IsSourceCloned() const override { return true; }
};

// Subtracts its fraction.
class SlowMoveSpeed : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(SlowMoveSpeed, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  FixedValue ModifyBaseValue(FixedValue a_baseValue) override { return a_baseValue - m_modifier; }
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return false; }
  bool IsSourceCloned() const override { return true; }
};

// Changes the seconds between the attacks of units.
class ModifyAttackCooldownFlat : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyAttackCooldownFlat, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
};

// Changes the time between the attacks of units and towers.
class ModifyPercentAttackCooldown : public PropertyModifierEffect<FixedValue> {
  QORV_TYPE(ModifyPercentAttackCooldown, PropertyModifierEffect<FixedValue>)
 public:
  using PropertyModifierEffect::PropertyModifierEffect;

  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 protected:
  void Register(bool a_adds) override;
  bool IsTinting() const override { return IsOnUnit(); }
  bool IsSourceCloned() const override { return true; }
};

// Can be active together with its base class.
class SlowAttack : public ModifyPercentAttackCooldown {
  QORV_TYPE(SlowAttack, ModifyPercentAttackCooldown)
 public:
  using ModifyPercentAttackCooldown::ModifyPercentAttackCooldown;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
};

// Grows each time it is applied.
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

// Changes the recharge rate of the energy in a battle. Belongs to the status effects of the battle itself.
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
