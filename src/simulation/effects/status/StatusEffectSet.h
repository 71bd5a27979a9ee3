// The status effects of one instance, or of the battle: at most one of each exact class, so SlowAttack and its base
// class may sit side by side. The order in which they are stepped is part of the battle: a new class takes the place
// that was vacated last, or else the end.
//
// An effect refers to its target and source, which may hold this very set. Whoever takes an instance out of the world
// calls ClearStatusEffects or gives it a new set; that lets them go.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class StatusEffectSet : public Object {
  QORV_TYPE(StatusEffectSet, Object)
 public:
  StatusEffectSet() = default;
  explicit StatusEffectSet(TargetableInstance* a_parent) : Parent(a_parent) {}

  TargetableInstance* Parent = nullptr;  // none for units and for the battle's own set

  int32_t Count() const { return static_cast<int32_t>(m_keyCache.size()); }

  // Switches the effect on, or joins it with the present one of its class.
  void Add(Ref<StatusEffect> a_effect);
  void Remove(const TypeInfo& a_effectType);
  void Remove(const StatusEffect& a_effect) { Remove(a_effect.Type()); }
  template <class T>
  void Remove() {
    Remove(T::StaticType());
  }

  template <class T>
  T& Get() const {
    return *TryGet<T>();
  }
  template <class T>
  Ref<T> TryGet() const {
    return Ref<T>(static_cast<T*>(TryGet(T::StaticType())));
  }
  StatusEffect* TryGet(const TypeInfo& a_effectType) const;
  template <class T>
  bool Contains() const {
    return TryGet(T::StaticType()) != nullptr;
  }

  // Once per tick. Effects may add to and remove from the set meanwhile; one that removes itself makes the next one
  // miss its step.
  void UpdateTick();
  void ClearStatusEffects();
  // Switches what can be stunned off, or on again.
  void SetStunState(bool a_stunState);
  void ToggleEffects();

  // In the order of their places.
  template <class Visit>
  void ForEach(Visit a_visit) const {
    for (size_t i = 0; i < m_set.size(); ++i) {
      if (const Ref<StatusEffect> effect = m_set[i]) a_visit(*effect);
    }
  }

 private:
  int32_t FindSlot(const TypeInfo& a_effectType) const;
  void RebuildKeyCache();
  void OnAfterDeserialize();

  std::vector<Ref<StatusEffect>> m_set;  // by place; none where one is vacant
  std::vector<int32_t> m_vacated;
  std::vector<const TypeInfo*> m_keyCache;
};

}  // namespace qorv
