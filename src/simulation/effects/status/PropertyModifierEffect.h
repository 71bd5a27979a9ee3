// Base class of the status effects that change one property of their target while they are active (ModifierEffects.h).
// Each of them adds an operation to the modifier of that property, and removes it when the effect ends.
#pragma once

#include <concepts>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/status/PropertyModifier.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

// T is the type of the amount: FixedValue for fractions, seconds and distances, int32_t for hit points and damage.
template <class T>
class PropertyModifierEffect : public StatusEffect {
  QORV_TYPE(PropertyModifierEffect, StatusEffect)
 public:
  PropertyModifierEffect() = default;
  PropertyModifierEffect(Ref<TargetableInstance> a_target, int32_t a_duration, T a_modifier)
      : StatusEffect(std::move(a_target), a_duration), m_modifier(a_modifier) {}

  T Modifier() const { return m_modifier; }
  virtual T ModifyBaseValue(T a_baseValue) {
    if constexpr (std::same_as<T, int32_t>) {
      return FixedValue::Wrap(int64_t{a_baseValue} + m_modifier);
    } else {
      return a_baseValue + m_modifier;
    }
  }

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void OnActive() override;
  void OnInactive() override;

 protected:
  // Adds the operation to the target's property, or removes it.
  virtual void Register(bool a_adds) = 0;
  virtual bool IsTinting() const { return true; }
  bool IsOnUnit() const;
  virtual bool IsSourceCloned() const { return false; }

  template <class M>
  void AddOrRemoveFlat(M& a_modifier, bool a_adds) {
    const auto operation = ModifierOf<&PropertyModifierEffect::ModifyBaseValue>(this);
    a_adds ? a_modifier.AddModifier(operation) : a_modifier.RemoveModifier(operation);
  }
  template <class M>
  void AddOrRemoveScalar(M& a_modifier, bool a_adds) {
    const auto operation = ModifierOf<&PropertyModifierEffect::ModifyBaseValue>(this);
    a_adds ? a_modifier.AddScalarModifier(operation) : a_modifier.RemoveScalarModifier(operation);
  }
  // For Plus: keeps the larger amount. If both are equal, keeps the one that lasts longer.
  Ref<StatusEffect> KeepLarger(StatusEffect& a_oper);

  T m_modifier{};
};

extern template class PropertyModifierEffect<int32_t>;
extern template class PropertyModifierEffect<FixedValue>;

}  // namespace qorv
