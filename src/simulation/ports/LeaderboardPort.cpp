#include "simulation/ports/LeaderboardPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventLeaderboard) {}

LeaderboardPort& LeaderboardPort::None() {
  static LeaderboardPort none;
  return none;
}

}  // namespace qorv
