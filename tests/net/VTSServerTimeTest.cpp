#include "net/VTSServerTime.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <cmath>
#include <utility>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "net/QVWWW.h"
#include "net/Reachability.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {
namespace {

struct LoggedIn : LoginPort {
  bool HasLoggedIn() const override { return true; }
  const Installation installation{*this};
};

TEST(VTSServerTime, RequestsTheTimeAgainAfterReconnecting) {
  const TestClock device;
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
  const VTSServerTime& clock = VTSServerTime::Get();
  server.Pass(60);
  EXPECT_FALSE(clock.UpdatingServerTime());
  isThere = true;
  Reachability::Check([](ReachabilityStatus) {});
  server.Pass(2);
  EXPECT_TRUE(clock.TimeUpdatedAtLeastOnce());
}

// While the device is suspended, no frames run and no pause is reported.
TEST(VTSServerTime, IncludesSuspensionsAndPauses) {
  TestClock device;
  TestGameServer server;
  server.Reply("GetServerTime", R"({"status":0,"statusMessage":"","result":{"UTCNow":"2026-03-05T00:00:00Z"}})");
  QVWWW::Instance();
  const LoggedIn login;
  const VTSServerTime& clock = VTSServerTime::Get();
  server.Frames([&] { return !clock.TimeUpdatedAtLeastOnce(); });
  auto passed = [&, last = clock.GetServerTime()]() mutable {
    return std::lround((clock.GetServerTime() - std::exchange(last, clock.GetServerTime())).TotalSeconds());
  };
  device.Pass(40);
  FrameLoop::Step(0);
  EXPECT_EQ(passed(), 40);
  FrameLoop::SetPaused(true);
  FrameLoop::Step(1);
  device.Pass(3600);
  FrameLoop::SetPaused(false);
  FrameLoop::Step(0);
  EXPECT_EQ(passed(), 3601);
  EXPECT_TRUE(clock.UpdatingServerTime());
}

TEST(VTSServerTime, DiscardsAResponseFromBeforeASuspension) {
  TestClock device;
  TestGameServer server;
  std::atomic<int> hour = 0, requests = 0;
  server.Reply("GetServerTime", [&](const Listener::Request&) {
    ++requests;
    const std::string time = fmt::format("2026-03-05T0{}:00:00Z", hour.load());
    return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                           .body = R"({"status":0,"statusMessage":"","result":{"UTCNow":")" + time + "\"}}"};
  });
  QVWWW::Instance();
  const LoggedIn login;
  const VTSServerTime& clock = VTSServerTime::Get();
  server.Frames([&] { return !clock.TimeUpdatedAtLeastOnce(); });
  device.Pass(VTSServerTime::REFRESH_TIME);
  while (requests < 2) FrameLoop::Step(0);
  ::usleep(200000);  // the response arrives, even on a busy machine, but no frame reads it
  device.Pass(3600);
  hour = 2;  // without a new request, the client's clock would show 1:00
  server.Pass(1);
  EXPECT_EQ(clock.GetServerTime().Hour(), 2);
}

}  // namespace
}  // namespace qorv
