#include "simulation/effects/CombatEffectContainer.h"

#include "simulation/effects/CombatEffect.h"

namespace qorv {

CombatEffectContainer::~CombatEffectContainer() = default;

void CombatEffectContainer::AddEffect(Ref<CombatEffect> a_effect) {
  m_newEffects.push_back(std::move(a_effect));
}

void CombatEffectContainer::LogicUpdate() {
  m_effectContainer.insert(m_effectContainer.end(), m_newEffects.rbegin(), m_newEffects.rend());
  m_newEffects.clear();

  // An effect may end the battle, which clears the container during this loop.
  for (size_t i = m_effectContainer.size(); i-- > 0;) {
    if (i >= m_effectContainer.size()) continue;
    const Ref<CombatEffect> effect = m_effectContainer[i];
    effect->Update();
    if (!effect->CanBeDestroyed()) continue;
    effect->OnDestroy();
    if (i < m_effectContainer.size() && m_effectContainer[i] == effect) {
      m_effectContainer.erase(m_effectContainer.begin() + static_cast<ptrdiff_t>(i));
    }
  }
}

void CombatEffectContainer::DestroyEffects() {
  const std::vector<Ref<CombatEffect>> running = std::move(m_effectContainer);
  m_effectContainer.clear();
  for (size_t i = running.size(); i-- > 0;) {
    running[i]->DestroyEarly();
    running[i]->OnDestroy();
  }
  m_newEffects.clear();
}

void CombatEffectContainer::DestroyEffects(const std::vector<Ref<CombatEffect>>& a_effects) {
  for (size_t i = a_effects.size(); i-- > 0;) a_effects[i]->DestroyEarly();
}

std::vector<Ref<CombatEffect>> CombatEffectContainer::FindEffectInstances(
    const std::function<bool(CombatEffect&)>& a_predicate) const {
  std::vector<Ref<CombatEffect>> found;
  for (const Ref<CombatEffect>& effect : m_effectContainer) {
    if (a_predicate(*effect)) found.push_back(effect);
  }
  return found;
}

}  // namespace qorv
