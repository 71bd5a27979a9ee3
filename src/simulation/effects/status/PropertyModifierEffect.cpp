#include "simulation/effects/status/PropertyModifierEffect.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

template <class T>
const TypeInfo& PropertyModifierEffect<T>::StaticType() {
  static const TypeInfo& type = TypeBuilder<Self>::MakeGeneric("PropertyModifierEffect", {&TypeOf<T>});
  return type;
}

template <class T>
void PropertyModifierEffect<T>::DescribeType(TypeBuilder<PropertyModifierEffect<T>>& type) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifier);
}

template <class T>
Ref<StatusEffect> PropertyModifierEffect<T>::Clone() const {
  auto clone = NewOfThisClass<PropertyModifierEffect>();
  clone->m_modifier = m_modifier;
  if (IsSourceCloned()) clone->m_source = m_source;
  return clone;
}

template <class T>
AvoidanceFlags PropertyModifierEffect<T>::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

template <class T>
bool PropertyModifierEffect<T>::IsOnUnit() const {
  return static_cast<bool>(As<UnitInstance>(m_target));
}

template <class T>
void PropertyModifierEffect<T>::OnActive() {
  Register(true);
  if (IsTinting()) StartTintCurve();
}

template <class T>
void PropertyModifierEffect<T>::OnInactive() {
  Register(false);
  if (IsTinting()) StopTintCurve();
}

template <class T>
Ref<StatusEffect> PropertyModifierEffect<T>::KeepLarger(StatusEffect& a_oper) {
  auto& other = SameEffect<PropertyModifierEffect>(a_oper);
  if (other.m_modifier > m_modifier) return ReplaceWith(Ref<StatusEffect>(&other));
  if (other.m_modifier == m_modifier) {
    if (!IsTimed() || !other.IsTimed()) {
      m_duration = 0;
    } else if (TimeLeft() < other.TimeLeft()) {
      m_duration = other.m_duration;
      m_elapsed = other.m_elapsed;
    }
  }
  return Ref<StatusEffect>(this);
}

template class PropertyModifierEffect<int32_t>;
template class PropertyModifierEffect<FixedValue>;

}  // namespace qorv
