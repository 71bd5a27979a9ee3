// All effects of a battle, updated once per tick. The order of updates is part of recorded battles: first the effects
// added since the last update, in the order in which they were added, then the older ones, starting with those of the
// most recent update.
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

  // The effect runs from the next LogicUpdate on, which may be in the current tick.
  void AddEffect(Ref<CombatEffect> a_effect);
  void LogicUpdate() override;

  // Ends all running effects immediately. Discards effects that were added since the last update.
  void DestroyEffects();
  // Ends these effects in the next update.
  void DestroyEffects(const std::vector<Ref<CombatEffect>>& a_effects);

  // Searches the running effects.
  std::vector<Ref<CombatEffect>> FindEffectInstances(const std::function<bool(CombatEffect&)>& a_predicate) const;

 private:
  std::vector<Ref<CombatEffect>> m_effectContainer;
  std::vector<Ref<CombatEffect>> m_newEffects;
};

}  // namespace qorv
