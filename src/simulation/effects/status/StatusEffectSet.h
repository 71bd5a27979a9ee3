// The status effects of an instance or of the battle. There is at most one effect of each exact class, so SlowAttack
// and its base class can be active together. The order of updates is part of recorded battles: a new class takes the
// slot that became free last, or is appended.
//
// An effect refers to its target and source, which may own this set (reference cycle). When an instance is removed from
// the world, call ClearStatusEffects or give it a new set.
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

  TargetableInstance* Parent = nullptr;  // null for the battle's own set, and for units except citizens

  int32_t Count() const { return static_cast<int32_t>(m_keyCache.size()); }

  // Activates the effect, or combines it with the existing effect of its class.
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

  // Call once per tick. Effects may be added and removed during the update. If an effect removes itself, the next one
  // is skipped in this tick.
  void UpdateTick();
  void ClearStatusEffects();
  // Deactivates all effects that can be stunned, or activates them again.
  void SetStunState(bool a_stunState);
  void ToggleEffects();

  // Visits the effects in the order of their slots.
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

  std::vector<Ref<StatusEffect>> m_set;  // by slot; null: free
  std::vector<int32_t> m_vacated;
  std::vector<const TypeInfo*> m_keyCache;
};

}  // namespace qorv
