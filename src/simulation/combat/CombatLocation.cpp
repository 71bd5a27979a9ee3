#include "simulation/combat/CombatLocation.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Location::LOCATIONTYPE) {
  QORV_MEMBERS(Location::LOCATIONTYPE, NONE, PVPTOWNS, SUPPLYRUN, QUEST, OWNTOWN, TUTORIAL, REPLAY, EVENT);
}

}  // namespace qorv
