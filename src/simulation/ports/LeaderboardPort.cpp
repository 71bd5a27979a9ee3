#include "simulation/ports/LeaderboardPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventLeaderboard) {}

}  // namespace qorv
