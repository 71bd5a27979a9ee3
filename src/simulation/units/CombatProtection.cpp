#include "simulation/units/CombatProtection.h"

#include "simulation/effects/status/ProtectionEffects.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

void CombatProtection::Protect(TargetableInstance& a_target, TargetableInstance& a_protector) {
  constexpr int32_t c_untimed = 0;
  StatusEffectSet& effects = *a_target.StatusEffects();
  effects.Add(New<Invulnerable>(&a_target, &a_protector, c_untimed));
  effects.Add(New<IgnoreTargetingAll>(&a_target, &a_protector, c_untimed));
  effects.Add(New<AvoidanceAll>(&a_target, &a_protector, c_untimed));
}

void CombatProtection::Unprotect(TargetableInstance& a_target) {
  StatusEffectSet& effects = *a_target.StatusEffects();
  effects.Remove<Invulnerable>();
  effects.Remove<IgnoreTargetingAll>();
  effects.Remove<AvoidanceAll>();
}

}  // namespace qorv
