// Calculates the values of a unit with its crystals, for screens outside of fights:
//
//   CrystalModificationContainerView view;
//   view.SetBaseIntValue(500, Enums::CrystalModifierType::Health);                       // must come first
//   crystals->ApplyToContainerView(view, Enums::CrystalModifierCategory::Instance);
//   view.GetIntModifiedValue(Enums::CrystalModifierType::Health);                        // returns 569
#pragma once

#include <map>

#include "simulation/economy/crystals/CrystalPropertyModification.h"

namespace qorv {

class CrystalModificationContainerView final : public CrystalModificationView {
 public:
  // Further calls for the same type are ignored.
  void SetBaseIntValue(int32_t a_baseValue, Enums::CrystalModifierType a_type);
  void SetBaseFixedValue(FixedValue a_baseValue, Enums::CrystalModifierType a_type);

  // Ignored if there is no base value of this type.
  void AddIntPropertyModifier(Enums::CrystalModifierType a_type, PropertyModifierDelegate<int32_t> a_baseModifier,
                              PropertyModifierDelegate<FixedValue> a_scalarModifier) override;
  void AddFixedValuePropertyModifier(Enums::CrystalModifierType a_type,
                                     PropertyModifierDelegate<FixedValue> a_baseModifier,
                                     PropertyModifierDelegate<FixedValue> a_scalarModifier) override;

  // Each returns 0 if there is no base value of this type.
  int32_t GetIntModifiedValue(Enums::CrystalModifierType a_type) const;
  int32_t GetIntDifference(Enums::CrystalModifierType a_type) const;
  FixedValue GetFixedModifiedValue(Enums::CrystalModifierType a_type) const;
  FixedValue GetFixedValueDifference(Enums::CrystalModifierType a_type) const;

 private:
  template <class T, class M>
  struct PropertyContainer {
    explicit PropertyContainer(T a_baseValue) : BaseValue(a_baseValue) {}
    T ModifiedValue() const { return Modifier.ModifyBaseValue(BaseValue); }

    T BaseValue;
    M Modifier;
  };
  using FixedValuePropertyContainer = PropertyContainer<FixedValue, ScalableFixedValuePropertyModifier>;
  using IntValuePropertyContainer = PropertyContainer<int32_t, ScalableIntPropertyModifier>;

  std::map<Enums::CrystalModifierType, FixedValuePropertyContainer> m_fixedValueModifiers;
  std::map<Enums::CrystalModifierType, IntValuePropertyContainer> m_intValueModifiers;
};

}  // namespace qorv
