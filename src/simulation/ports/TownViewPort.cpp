#include "simulation/ports/TownViewPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TownMode) {
  QORV_MEMBERS(TownMode, Home, SupplyRun, PvP, Friend, GuildMate);
}

}  // namespace qorv
