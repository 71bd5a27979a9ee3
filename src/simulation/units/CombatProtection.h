// Protects the linked buildings of a tower in battle. As long as the tower stands, they cannot be damaged, targeted, or
// affected by harmful status effects.
#pragma once

namespace qorv {

class TargetableInstance;

struct CombatProtection {
  static void Protect(TargetableInstance& a_target, TargetableInstance& a_protector);
  // Removes the protection, independently of which building has added it.
  static void Unprotect(TargetableInstance& a_target);
};

}  // namespace qorv
