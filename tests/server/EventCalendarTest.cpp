// The schedule of live events, requested from the server as the client does.
#include <gtest/gtest.h>

#include "driver/servers/LocalServer.h"

namespace qorv {

static Json Ask(const LocalServer& a_server, const std::string& a_call) {
  return Json::Parse(a_server.SendRequest("/mobile/rest/external/" + a_call, ""));
}

TEST(EventCalendarTest, AlwaysHasRunningEndedAndAnnouncedEvents) {
  const LocalServer server;
  constexpr int32_t c_step = 7 * 3600 + 11;
  for (int32_t passed = 0; passed < 15 * 24 * 3600; passed += c_step) {
    const double now = std::stod(Ask(server, "AuthService/getTime")["result"].AsText().value_or("0"));
    int32_t running = 0, inGrace = 0, announced = 0, ranked = 0;
    const Json list = Ask(server, "WorldEventService/listEvents");
    for (const Json& event : list["events"].Items()) {
      const Json& first = event["activeWindows"][0];
      const std::string name = event["name"].AsText().value_or("");
      if (now < first["startTime"].AsNumber().value_or(0)) {
        EXPECT_GT(event["nextWindowOpens"].AsInt(), 0) << name;
        continue;
      }
      EXPECT_GT(event["currentWindowCloses"].AsInt(), 0) << name;
      const bool isOver = now > first["endTime"].AsNumber().value_or(0);
      const bool isTeaser = name.ends_with("Soon");
      running += !isOver && !isTeaser;
      inGrace += isOver;
      announced += !isOver && isTeaser;
      ranked += first["leaderboard"]["ranks"].Items().size() > 3;
    }
    EXPECT_GE(running, 3);
    EXPECT_GE(inGrace, 1);
    EXPECT_EQ(announced, 1);
    EXPECT_EQ(ranked, 1);
    server.Forward(c_step);
  }
}

}  // namespace qorv
