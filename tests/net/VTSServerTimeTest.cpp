#include "net/VTSServerTime.h"

#include <gtest/gtest.h>

#include <atomic>

#include "net/QVWWW.h"
#include "net/Reachability.h"
#include "simulation/ports/LoginPort.h"
#include "support/TestGameServer.h"

namespace qorv {
namespace {

struct LoggedIn : LoginPort {
  bool HasLoggedIn() const override { return true; }
  const Installation installation{*this};
};

TEST(VTSServerTime, RequestsTheTimeAgainAfterReconnecting) {
  TestGameServer server;
  std::atomic<bool> isThere = false;
  server.Reply("qvncsi.txt", [&](const Listener::Request&) {
    return Listener::Reply{.body = isThere ? Reachability::c_marker : "gone"};
  });
  server.Reply("GetServerTime", R"({"status":0,"statusMessage":"","result":{"UTCNow":"2026-03-05T00:00:00Z"}})");
  QVWWW::Instance();
  server.Pass(20);
  ASSERT_FALSE(IsFullConnection(Reachability::CurrentStatus()));
  const LoggedIn login;
  const VTSServerTime& clock = *VTSServerTime::Instance();
  server.Pass(60);
  EXPECT_FALSE(clock.UpdatingServerTime());
  isThere = true;
  Reachability::Check([](ReachabilityStatus) {});
  server.Pass(60);
  EXPECT_TRUE(clock.TimeUpdatedAtLeastOnce());
}

}  // namespace
}  // namespace qorv
