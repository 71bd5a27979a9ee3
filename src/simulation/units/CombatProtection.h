// The buildings that belong to a tower cannot be hit, aimed at or harmed for a whole battle, as long as the tower
// stands.
#pragma once

namespace qorv {

class TargetableInstance;

struct CombatProtection {
  static void Protect(TargetableInstance& a_target, TargetableInstance& a_protector);
  // Whoever protects it.
  static void Unprotect(TargetableInstance& a_target);
};

}  // namespace qorv
