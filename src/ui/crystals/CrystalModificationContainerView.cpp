#include "ui/crystals/CrystalModificationContainerView.h"

namespace qorv {

using CrystalModifierType = Enums::CrystalModifierType;

void CrystalModificationContainerView::SetBaseIntValue(int32_t a_baseValue, CrystalModifierType a_type) {
  m_intValueModifiers.try_emplace(a_type, a_baseValue);
}
void CrystalModificationContainerView::SetBaseFixedValue(FixedValue a_baseValue, CrystalModifierType a_type) {
  m_fixedValueModifiers.try_emplace(a_type, a_baseValue);
}

template <class Map, class T>
static void AddTo(Map& a_modifiers, CrystalModifierType a_type, PropertyModifierDelegate<T> a_baseModifier,
                  PropertyModifierDelegate<FixedValue> a_scalarModifier) {
  const auto found = a_modifiers.find(a_type);
  if (found == a_modifiers.end()) return;
  if (a_baseModifier) found->second.Modifier.AddModifier(std::move(a_baseModifier));
  if (a_scalarModifier) found->second.Modifier.AddScalarModifier(std::move(a_scalarModifier));
}
void CrystalModificationContainerView::AddIntPropertyModifier(CrystalModifierType a_type,
                                                              PropertyModifierDelegate<int32_t> a_baseModifier,
                                                              PropertyModifierDelegate<FixedValue> a_scalarModifier) {
  AddTo(m_intValueModifiers, a_type, std::move(a_baseModifier), std::move(a_scalarModifier));
}
void CrystalModificationContainerView::AddFixedValuePropertyModifier(
    CrystalModifierType a_type, PropertyModifierDelegate<FixedValue> a_baseModifier,
    PropertyModifierDelegate<FixedValue> a_scalarModifier) {
  AddTo(m_fixedValueModifiers, a_type, std::move(a_baseModifier), std::move(a_scalarModifier));
}

int32_t CrystalModificationContainerView::GetIntModifiedValue(CrystalModifierType a_type) const {
  const auto found = m_intValueModifiers.find(a_type);
  return found == m_intValueModifiers.end() ? 0 : found->second.ModifiedValue();
}
int32_t CrystalModificationContainerView::GetIntDifference(CrystalModifierType a_type) const {
  const auto found = m_intValueModifiers.find(a_type);
  return found == m_intValueModifiers.end() ? 0 : found->second.ModifiedValue() - found->second.BaseValue;
}
FixedValue CrystalModificationContainerView::GetFixedModifiedValue(CrystalModifierType a_type) const {
  const auto found = m_fixedValueModifiers.find(a_type);
  return found == m_fixedValueModifiers.end() ? FixedValue::ZERO : found->second.ModifiedValue();
}
FixedValue CrystalModificationContainerView::GetFixedValueDifference(CrystalModifierType a_type) const {
  const auto found = m_fixedValueModifiers.find(a_type);
  return found == m_fixedValueModifiers.end() ? FixedValue::ZERO
                                              : found->second.ModifiedValue() - found->second.BaseValue;
}

}  // namespace qorv
