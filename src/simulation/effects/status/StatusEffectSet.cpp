/*
 * Keeps status effects in numbered slots and runs them once per tick. Adding a new class or
 * removing one changes the slots and then rebuilds m_keyCache, the list of classes that UpdateTick
 * walks through. The hooks and Plus of an effect can change the same set, so Add and Remove look
 * up the slot again after such calls.
 */
#include "simulation/effects/status/StatusEffectSet.h"

#include "foundation/types/Describe.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(StatusEffectSet) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_set);
  type.Method("OnAfterDeserialize", &Self::OnAfterDeserialize).Private();
}

int32_t StatusEffectSet::FindSlot(const TypeInfo& a_effectType) const {
  for (size_t i = 0; i < m_set.size(); ++i) {
    // Compares type objects by address, so an effect of a derived class does not match its base
    // class.
    if (m_set[i].Identity() && &m_set[i].Peek()->Type() == &a_effectType) return static_cast<int32_t>(i);
  }
  return -1;
}

StatusEffect* StatusEffectSet::TryGet(const TypeInfo& a_effectType) const {
  const int32_t slot = FindSlot(a_effectType);
  return slot < 0 ? nullptr : m_set[static_cast<size_t>(slot)].Peek();
}

void StatusEffectSet::Add(Ref<StatusEffect> a_effect) {
  a_effect->SetParentSet(this);
  int32_t slot = FindSlot(a_effect->Type());
  if (slot >= 0) {
    const Ref<StatusEffect> stored = m_set[static_cast<size_t>(slot)];
    Ref<StatusEffect> kept = stored->Plus(*a_effect);
    kept->SetParentSet(this);
    slot = FindSlot(a_effect->Type());  // Plus may have changed the set
    if (slot >= 0) m_set[static_cast<size_t>(slot)] = std::move(kept);
    return;
  }
  if (m_vacated.empty()) {
    m_set.push_back(a_effect);
  } else {
    // Freed slots are reused from the back: if slot 1 and then slot 0 became free, the next new
    // class goes to 0 and the one after it to 1.
    m_set[static_cast<size_t>(m_vacated.back())] = a_effect;
    m_vacated.pop_back();
  }
  // The effect is already in its slot here, so its OnActive can find it in the set.
  a_effect->SetActive(true);
  RebuildKeyCache();
  if (Parent) Parent->OnStatusEffectAdded();
}

void StatusEffectSet::Remove(const TypeInfo& a_effectType) {
  int32_t slot = FindSlot(a_effectType);
  if (slot < 0) return;
  const Ref<StatusEffect> removed = m_set[static_cast<size_t>(slot)];
  removed->SetActive(false);
  slot = FindSlot(a_effectType);  // deactivating the effect may have cleared the set
  if (slot < 0) return;
  m_set[static_cast<size_t>(slot)] = nullptr;
  m_vacated.push_back(slot);
  RebuildKeyCache();
}

void StatusEffectSet::UpdateTick() {
  if (m_keyCache.empty()) return;
  const Ref<StatusEffectSet> self(this);
  for (size_t i = 0; i < m_keyCache.size(); ++i) {
    const Ref<StatusEffect> effect(TryGet(*m_keyCache[i]));
    // Inactive effects are passed over, so their time stands still during a stun.
    if (effect && effect->Active()) effect->UpdateTick();
  }
}

void StatusEffectSet::ClearStatusEffects() {
  ForEach([](StatusEffect& a_effect) { a_effect.SetActive(false); });
  // Clear the set before the effects are destroyed, because they may access it.
  const std::vector<Ref<StatusEffect>> cleared = std::move(m_set);
  m_set.clear();
  m_vacated.clear();
  m_keyCache.clear();
}

void StatusEffectSet::SetStunState(bool a_stunState) {
  ForEach([&](StatusEffect& a_effect) {
    // SetActive ignores a state that is already set, so a repeated call runs no hook twice.
    if (a_effect.Stunable()) a_effect.SetActive(!a_stunState);
  });
}

void StatusEffectSet::ToggleEffects() {
  ForEach([](StatusEffect& a_effect) {
    if (a_effect.Stunable()) a_effect.SetActive(!a_effect.Active());
  });
}

void StatusEffectSet::RebuildKeyCache() {
  m_keyCache.clear();
  for (const Ref<StatusEffect>& effect : m_set) {
    if (effect) m_keyCache.push_back(&effect->Type());
  }
}

// Only m_set is described as a field, so parent pointers, free slots and the key cache are derived
// from it again.
void StatusEffectSet::OnAfterDeserialize() {
  m_vacated.clear();
  for (size_t i = 0; i < m_set.size(); ++i) {
    if (m_set[i]) {
      m_set[i]->SetParentSet(this);
    } else {
      m_vacated.push_back(static_cast<int32_t>(i));
    }
  }
  RebuildKeyCache();
}

}  // namespace qorv
