#include "simulation/effects/status/PropertyModifier.h"

#include <algorithm>

namespace qorv {

template <class T>
T PropertyModifier<T>::ModifyBaseValue(T a_baseValue) const {
  T value = a_baseValue;
  const size_t count = m_modifiers.size();
  for (size_t i = 0; i < count; ++i) {
    if (m_modifiers[i]) value = m_modifiers[i](value);
  }
  return value;
}

template <class T>
void PropertyModifier<T>::RemoveModifier(const PropertyModifierDelegate<T>& a_modifier) {
  const auto found = std::find(m_modifiers.begin(), m_modifiers.end(), a_modifier);
  if (found != m_modifiers.end()) m_modifiers.erase(found);
}

int32_t ScalableIntPropertyModifier::ModifyBaseValue(int32_t a_baseValue) const {
  const FixedValue added = FixedValue(static_cast<float>(a_baseValue)) * ComputeScalar();
  return PropertyModifier::ModifyBaseValue(FixedValue::Wrap(int64_t{a_baseValue} + added.ToInt()));
}

FixedValue ScalableFixedValuePropertyModifier::ModifyBaseValue(FixedValue a_baseValue) const {
  return PropertyModifier::ModifyBaseValue(a_baseValue + a_baseValue * ComputeScalar());
}

template <class T>
PrioritizedPropertyModifier<T>::PrioritizedPropertyModifier(int a_numPriorityLevels) {
  if (a_numPriorityLevels < 2) {
    throw std::invalid_argument("PrioritizedPropertyModifier initialized with invalid number of priority levels");
  }
  m_priorityBuckets.resize(static_cast<size_t>(a_numPriorityLevels));
}

template <class T>
void PrioritizedPropertyModifier<T>::Check(int a_priority) const {
  if (a_priority < 0 || static_cast<size_t>(a_priority) >= m_priorityBuckets.size()) {
    throw IndexOutOfRange("Trying it access invalid priority level on PrioritizedPropertyModifier");
  }
}

template <class T>
PropertyModifier<T>& PrioritizedPropertyModifier<T>::GetModifierAtPriority(int a_priority) {
  Check(a_priority);
  return m_priorityBuckets[static_cast<size_t>(a_priority)];
}

template <class T>
T PrioritizedPropertyModifier<T>::GetModifierAtPriority(int a_priority, T a_baseValue) const {
  Check(a_priority);
  return m_priorityBuckets[static_cast<size_t>(a_priority)].ModifyBaseValue(a_baseValue);
}

template <class T>
void PrioritizedPropertyModifier<T>::Reset() {
  for (PropertyModifier<T>& bucket : m_priorityBuckets) bucket.ResetProperty();
}

template <class T>
T PrioritizedPropertyModifier<T>::ApplyModifiers(T a_baseValue) const {
  for (const PropertyModifier<T>& bucket : m_priorityBuckets) a_baseValue = bucket.ModifyBaseValue(a_baseValue);
  return a_baseValue;
}

template class PropertyModifier<int32_t>;
template class PropertyModifier<FixedValue>;
template class PrioritizedPropertyModifier<int32_t>;
template class PrioritizedPropertyModifier<FixedValue>;

}  // namespace qorv
