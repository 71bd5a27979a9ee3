// All effects of a battle, stepped once per tick. The order is part of the battle: first those that joined in this
// tick, in the order in which they were added; then the earlier ones, the newest tick's first.
#pragma once

#include <functional>
#include <vector>

#include "foundation/Ref.h"
#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

class CombatEffect;

class CombatEffectContainer : public Object, public GameLogicProcessManager::IProcess {
 public:
  ~CombatEffectContainer() override;

  // It joins at the container's next step.
  void AddEffect(Ref<CombatEffect> a_effect);
  void LogicUpdate() override;

  // All running ones at once. Those that did not join yet are forgotten.
  void DestroyEffects();
  // They leave at the container's next step.
  void DestroyEffects(const std::vector<Ref<CombatEffect>>& a_effects);

  // Among the running ones.
  std::vector<Ref<CombatEffect>> FindEffectInstances(const std::function<bool(CombatEffect&)>& a_predicate) const;

 private:
  std::vector<Ref<CombatEffect>> m_effectContainer;
  std::vector<Ref<CombatEffect>> m_newEffects;
};

}  // namespace qorv
