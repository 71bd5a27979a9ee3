#include "simulation/ports/LeaderboardPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventLeaderboard) {}

static LeaderboardPort s_absent;
static LeaderboardPort* s_installed = &s_absent;

LeaderboardPort& LeaderboardPort::Installed() {
  return *s_installed;
}
void LeaderboardPort::Install(LeaderboardPort* a_port) {
  s_installed = a_port ? a_port : &s_absent;
}

}  // namespace qorv
