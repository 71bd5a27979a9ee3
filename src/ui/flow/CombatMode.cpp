#include "ui/flow/CombatMode.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatMode) {
  QORV_MEMBERS(CombatMode, SUPPLYRUN, PVP_ATTACKER, REPLAY, OWN_TOWN, TUTORIAL);
}

}  // namespace qorv
