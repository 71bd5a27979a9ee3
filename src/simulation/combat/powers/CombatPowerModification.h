// Changes the damage, area or cooldown of a combat power until the battle ends or RemoveModification is called. The
// results in CombatPowerResults.h apply these modifications.
#pragma once

#include "foundation/math/FixedValue.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class CombatEffectParticipant;
class CombatPower;
class GameInstance;

class CombatPowerModification : public Object {
  QORV_TYPE(CombatPowerModification, Object)
 public:
  virtual Ref<CombatPowerModification> Clone() const = 0;  // the copy is not applied
  virtual void OnApply() {}
  virtual void OnRemove() {}

  void ApplyModification(CombatPower* a_power);
  void RemoveModification();

 protected:
  CombatPowerModification() = default;
  Ref<CombatPower> m_modifiedPower;  // null while the modification is not applied
};

// Adds a value to the property.
template <class T>
class PropertyCombatPowerModification : public CombatPowerModification {
 public:
  T Modifier() const { return m_modifier; }
  T ApplyModifier(T a_value) { return a_value + m_modifier; }

 protected:
  PropertyCombatPowerModification() = default;
  explicit PropertyCombatPowerModification(T a_modifier) : m_modifier(a_modifier) {}

  T m_modifier{};
};

class PowerAreaSizeModification final : public PropertyCombatPowerModification<FixedValue> {
  QORV_TYPE(PowerAreaSizeModification, CombatPowerModification)
 public:
  using PropertyCombatPowerModification::PropertyCombatPowerModification;
  PowerAreaSizeModification() = default;
  explicit PowerAreaSizeModification(FixedValue a_radius) : PropertyCombatPowerModification(a_radius) {}
  Ref<CombatPowerModification> Clone() const override { return New<PowerAreaSizeModification>(m_modifier); }
  void OnApply() override;
  void OnRemove() override;
};

class PowerDamageModification final : public PropertyCombatPowerModification<int32_t> {
  QORV_TYPE(PowerDamageModification, CombatPowerModification)
 public:
  PowerDamageModification() = default;
  explicit PowerDamageModification(int32_t a_damage) : PropertyCombatPowerModification(a_damage) {}
  Ref<CombatPowerModification> Clone() const override { return New<PowerDamageModification>(m_modifier); }
  void OnApply() override;
  void OnRemove() override;
};

// Changes the cooldown by a fraction. The fractions of several modifications are added up.
class PowerCooldownPercentModification : public PropertyCombatPowerModification<FixedValue> {
  QORV_TYPE(PowerCooldownPercentModification, CombatPowerModification)
 public:
  PowerCooldownPercentModification() = default;
  explicit PowerCooldownPercentModification(FixedValue a_fraction) : PropertyCombatPowerModification(a_fraction) {}
  Ref<CombatPowerModification> Clone() const override { return New<PowerCooldownPercentModification>(m_modifier); }
  void OnApply() override;
  void OnRemove() override;
};

// Removes the cooldown of the power until it is used again.
class InternalIgnoreCooldown final : public PowerCooldownPercentModification {
  QORV_TYPE(InternalIgnoreCooldown, PowerCooldownPercentModification)
 public:
  explicit InternalIgnoreCooldown(GameInstance* a_game)
      : PowerCooldownPercentModification(FixedValue::NEGONE), m_gameInstance(a_game) {}
  Ref<CombatPowerModification> Clone() const override { return New<InternalIgnoreCooldown>(m_gameInstance); }
  void OnApply() override;
  void OnRemove() override;

 private:
  void OnCombatPowerUsed(CombatEffectParticipant& a_participant);

  GameInstance* m_gameInstance;
};

}  // namespace qorv
