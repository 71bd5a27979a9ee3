// Decides when a combat power can be used in a battle: after a certain time, or when enough units have been spawned.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/TypeInfo.h"
#include "simulation/effects/status/PropertyModifier.h"

namespace qorv {

class CombatManager;
class TargetableInstance;

class ICooldownHandler : public Object {
  QORV_TYPE(ICooldownHandler, Object)
 public:
  using Sources = std::vector<Ref<TargetableInstance>>;
  using Modifier = PropertyModifierDelegate<FixedValue>;

  virtual void OnCombatStart(CombatManager& /*a_combat*/) {}
  virtual void LogicUpdate() {}
  virtual void AddSource(TargetableInstance& /*a_unit*/) { ++m_sourceCount; }
  virtual void RemoveSource(TargetableInstance& /*a_unit*/) { --m_sourceCount; }
  virtual void ClearSources(const Sources& a_units) = 0;
  virtual void OnCombatEnd(CombatManager& /*a_combat*/) {}
  virtual bool IsReady() const = 0;
  virtual void ResetHandler() {}            // called after each use
  virtual void EndCooldown() {}             // has no effect on handlers that count units
  virtual FixedValue Progress() const = 0;  // from 0 to 1

  // Modifiers only affect time-based cooldowns.
  virtual void AddPercentModifier(const Modifier& /*a_modifier*/) {}
  virtual void RemovePercentModifier(const Modifier& /*a_modifier*/) {}
  virtual void AddFlatModifier(const Modifier& /*a_modifier*/) {}
  virtual void RemoveFlatModifier(const Modifier& /*a_modifier*/) {}
  virtual void ClearModifiers() {}

 protected:
  static FixedValue ProgressFraction(int32_t a_reached, int32_t a_required);

  int32_t m_sourceCount = 0;
};

}  // namespace qorv
