// Operations that calculate the current value of a property from its base value, for boosts and slows of units, towers,
// powers and single hits. Nothing is cached: each read applies all active operations.
//
//   m_damageModifier.AddScalarModifier(ModifierOf<&Self::ModifyBaseValue>(this));
//   const int damage = m_damageModifier.ModifyBaseValue(baseDamage);
//
// An entry keeps its owner alive and calls it on each read. A shot in flight has copies of the shooter's entries, and
// some owners never remove theirs.
#pragma once

#include <vector>

#include "foundation/Recycled.h"
#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

// Two delegates are equal if both their owners and operations are. RemoveModifier uses this to find an entry.
template <class T>
class PropertyModifierDelegate {
 public:
  using Operation = T (*)(Object& a_owner, T a_value);

  PropertyModifierDelegate() = default;
  PropertyModifierDelegate(Object* a_owner, Operation a_operation) : m_owner(a_owner), m_operation(a_operation) {}

  explicit operator bool() const { return m_operation != nullptr; }
  T operator()(T a_value) const { return m_operation(*m_owner.Peek(), a_value); }
  bool operator==(const PropertyModifierDelegate& a_other) const {
    return m_owner.Identity() == a_other.m_owner.Identity() && m_operation == a_other.m_operation;
  }

 private:
  Ref<Object> m_owner;
  Operation m_operation = nullptr;
};

template <auto Method>
struct ModifierMethod;
template <class C, class T, T (C::*Method)(T)>
struct ModifierMethod<Method> {
  using Value = T;
  static T Call(Object& a_owner, T a_value) { return (static_cast<C&>(a_owner).*Method)(a_value); }
};
template <class C, class T, T (C::*Method)(T) const>
struct ModifierMethod<Method> {
  using Value = T;
  static T Call(Object& a_owner, T a_value) { return (static_cast<const C&>(a_owner).*Method)(a_value); }
};

template <auto Method>
auto ModifierOf(Object* a_owner) {
  return PropertyModifierDelegate<typename ModifierMethod<Method>::Value>(a_owner, &ModifierMethod<Method>::Call);
}

// The operations in the order in which they were added.
template <class T>
class PropertyModifier : public Object, public Recycled {
 public:
  PropertyModifier() = default;
  PropertyModifier(const PropertyModifier&) = default;
  PropertyModifier& operator=(const PropertyModifier&) = delete;

  virtual T ModifyBaseValue(T a_baseValue) const;
  virtual void ResetProperty() { m_modifiers.clear(); }

  // An operation that was added twice is applied twice. RemoveModifier only removes the first one.
  void AddModifier(PropertyModifierDelegate<T> a_modifier) { m_modifiers.push_back(std::move(a_modifier)); }
  void RemoveModifier(const PropertyModifierDelegate<T>& a_modifier);

 private:
  std::vector<PropertyModifierDelegate<T>> m_modifiers;
};

// Adds fractions of the base value first, then applies the other operations to the sum.
template <class T>
class ScalablePropertyModifier : public PropertyModifier<T> {
 public:
  void ResetProperty() override {
    PropertyModifier<T>::ResetProperty();
    m_scalarModifier.ResetProperty();
  }

  void AddScalarModifier(PropertyModifierDelegate<FixedValue> a_modifier) {
    m_scalarModifier.AddModifier(std::move(a_modifier));
  }
  void RemoveScalarModifier(const PropertyModifierDelegate<FixedValue>& a_modifier) {
    m_scalarModifier.RemoveModifier(a_modifier);
  }
  FixedValue ComputeScalar() const { return m_scalarModifier.ModifyBaseValue(FixedValue::ZERO); }

 private:
  PropertyModifier<FixedValue> m_scalarModifier;
};

class ScalableIntPropertyModifier : public ScalablePropertyModifier<int32_t> {
 public:
  int32_t ModifyBaseValue(int32_t a_baseValue) const override;  // the added part is rounded down: 10 minus 25 % is 7
};

class ScalableFixedValuePropertyModifier : public ScalablePropertyModifier<FixedValue> {
 public:
  FixedValue ModifyBaseValue(FixedValue a_baseValue) const override;
};

// Applies several modifiers one after the other, by priority.
template <class T>
class PrioritizedPropertyModifier : public Object {
 public:
  explicit PrioritizedPropertyModifier(int a_numPriorityLevels);  // throws if there are fewer than 2

  // Throw if the priority does not exist.
  PropertyModifier<T>& GetModifierAtPriority(int a_priority);
  T GetModifierAtPriority(int a_priority, T a_baseValue) const;

  void Reset();
  T ApplyModifiers(T a_baseValue) const;

 private:
  void Check(int a_priority) const;

  std::vector<PropertyModifier<T>> m_priorityBuckets;
};

extern template class PropertyModifier<int32_t>;
extern template class PropertyModifier<FixedValue>;
extern template class PrioritizedPropertyModifier<int32_t>;
extern template class PrioritizedPropertyModifier<FixedValue>;

}  // namespace qorv
