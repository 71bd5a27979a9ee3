// Combines the modifiers of a unit's crystals for one category and one property. Percentages are added up separately
// from flat amounts.
#pragma once

#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/effects/status/PropertyModifier.h"

namespace qorv {

class CombatPower;
class TargetableInstance;

// Implemented by screens that show base and modified values.
class CrystalModificationView {
 public:
  virtual ~CrystalModificationView() = default;
  // a_flat works in the integer type of the property, while a_scalar uses FixedValue here too, so
  // that percentages keep their fractions.
  virtual void AddIntPropertyModifier(Enums::CrystalModifierType a_type, PropertyModifierDelegate<int32_t> a_flat,
                                      PropertyModifierDelegate<FixedValue> a_scalar) = 0;
  virtual void AddFixedValuePropertyModifier(Enums::CrystalModifierType a_type,
                                             PropertyModifierDelegate<FixedValue> a_flat,
                                             PropertyModifierDelegate<FixedValue> a_scalar) = 0;
};

// The delegates that other objects receive hold a reference to this object.
class CrystalPropertyModification : public Object {
  QORV_TYPE(CrystalPropertyModification, Object)
 public:
  // The caller must pass the value type of the modifiers that will be added, because this choice
  // fixes which properties the ApplyTo methods can reach.
  static Ref<CrystalPropertyModification> Create(Enums::CrystalPropertyValueType a_valueType);

  // Registers a delegate to a_modifier and not its amount, which is read when the property is
  // evaluated.
  void AddPropertyModifier(CrystalPropertyModifier& a_modifier);
  // Each percentage is added to a_scalar instead of being multiplied with it. With modifiers of
  // 0.25 and 0.5, a scalar of 1 becomes 1.75 and not 1.875.
  FixedValue ModifyPropertyScalar(FixedValue a_scalar) { return m_scalarModifier.ModifyBaseValue(a_scalar); }

  // A null a_power is allowed and has no effect.
  virtual void ApplyToCombatPower(CombatPower* a_power, Enums::CrystalModifierType a_type) = 0;
  virtual void ApplyToInstance(TargetableInstance& a_instance, Enums::CrystalModifierType a_type) = 0;
  virtual void ApplyToContainerView(CrystalModificationView& a_view, Enums::CrystalModifierType a_type) = 0;

 protected:
  // Receives only modifiers with the Flat operator; AddPropertyModifier puts the others into
  // m_scalarModifier.
  virtual void InitializeBaseModifier(CrystalPropertyModifier& a_modifier) = 0;

 private:
  PropertyModifier<FixedValue> m_scalarModifier;
};

class CrystalIntPropertyModification final : public CrystalPropertyModification {
  QORV_TYPE(CrystalIntPropertyModification, CrystalPropertyModification)
 public:
  // Adds the flat amounts only; receivers get the scalar through a separate delegate. With flat
  // modifiers of 5 and 7, a base of 100 becomes 112.
  int32_t ModifyProperty(int32_t a_baseValue) { return m_baseModifier.ModifyBaseValue(a_baseValue); }
  void ApplyToCombatPower(CombatPower* a_power, Enums::CrystalModifierType a_type) override;
  void ApplyToInstance(TargetableInstance& a_instance, Enums::CrystalModifierType a_type) override;
  void ApplyToContainerView(CrystalModificationView& a_view, Enums::CrystalModifierType a_type) override;

 private:
  void InitializeBaseModifier(CrystalPropertyModifier& a_modifier) override;
  PropertyModifier<int32_t> m_baseModifier;
};

class CrystalFixedValuePropertyModification final : public CrystalPropertyModification {
  QORV_TYPE(CrystalFixedValuePropertyModification, CrystalPropertyModification)
 public:
  // Works like the integer variant but keeps fractions: with a flat modifier of 0.5, a base of 2
  // becomes 2.5.
  FixedValue ModifyProperty(FixedValue a_baseValue) { return m_baseModifier.ModifyBaseValue(a_baseValue); }
  void ApplyToCombatPower(CombatPower* a_power, Enums::CrystalModifierType a_type) override;
  void ApplyToInstance(TargetableInstance& a_instance, Enums::CrystalModifierType a_type) override;
  void ApplyToContainerView(CrystalModificationView& a_view, Enums::CrystalModifierType a_type) override;

 private:
  void InitializeBaseModifier(CrystalPropertyModifier& a_modifier) override;
  PropertyModifier<FixedValue> m_baseModifier;
};

}  // namespace qorv
