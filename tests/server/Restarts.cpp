#include "tests/server/Restarts.h"

#include "tests/support/NewProcess.h"

namespace qorv {

Restarts::Restarts(const LocalServer::Options& a_server) : server(a_server) {}

void Restarts::Play(const std::function<void()>& a_run) const {
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::StartClient();
    a_run();
  });
}

}  // namespace qorv
