// Protects a building in battle as long as a building stands that is linked to it. For example, a tower protects its
// support buildings. Protected buildings cannot be damaged or targeted, and are immune to status effects
// (AvoidanceFlags::All).
#pragma once

namespace qorv {

class TargetableInstance;

struct CombatProtection {
  static void Protect(TargetableInstance& a_target, TargetableInstance& a_protector);
  // Removes the protection, independently of which building has added it.
  static void Unprotect(TargetableInstance& a_target);
};

}  // namespace qorv
