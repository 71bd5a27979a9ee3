// Compares lists of supported versions with a client of version 1.8a.
#include <gtest/gtest.h>

#include "assets/patching/AssetFactoryPatcher.h"
#include "driver/TestClock.h"
#include "net/ClientConfig.h"
#include "net/ClientVersionCheck.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/LogLines.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

struct CheckClientVersionTest : testing::Test {
  LogLines log;
  TestContentServer server;

  CheckClientVersionTest() {
    ClientConfig::Instance();
    bool isReached = false;
    Reachability::Check([&](ReachabilityStatus) { isReached = true; });
    server.Frames([&] { return !isReached; });
  }
  // Returns the arguments of the delegate as text, such as "checked, out of date".
  std::string Check(bool a_forces = false) {
    std::string answer;
    const RoutineHandle check =
        Runnable::Run(AssetFactoryPatcher::CheckClientVersion(a_forces, [&](bool a_versionChecked, bool a_outOfDate) {
          answer += std::string(a_versionChecked ? "checked" : "not checked") + (a_outOfDate ? ", out of date" : "");
        }));
    server.Frames([&] { return check.Running(); });
    return answer;
  }
};

TEST_F(CheckClientVersionTest, ReadsVersionList) {
  struct Case {
    const char* list;
    const char* answer;
    const char* release;  // expected release of AssetFactory::WebVersion
  };
  const Case cases[] = {
      {"1.7A r9\r\n1.8a r12\r\n", "checked", "r12"},
      {"1.8A/r13\n1.8A r14\x1a", "checked", "r13"},
      {"1.8 r1\n1.8AB r2", "checked, out of date", "r13"},
      {"\r\n \r\n", "not checked, out of date", "r13"},
      {"1.8a r0", "checked", ""},
      {"<html>\n2 hours of free internet\n</html>", "not checked, out of date", ""},  // sign-in page of a network
  };
  for (const Case& expected : cases) {
    server.Put("/versions.txt", expected.list);
    EXPECT_EQ(Check(), expected.answer) << expected.list;
    EXPECT_EQ(AssetFactory::WebVersion().Release(), expected.release) << expected.list;
    // Wait for the connection check, which would otherwise count as failed when the clock advances.
    server.Frames([] { return !WebRequest::UnfinishedUrls().empty(); });
    server.clock.Pass(601);
  }
}

TEST_F(CheckClientVersionTest, CachesResultForTenMinutes) {
  EXPECT_EQ(Check(), "not checked");  // a missing list is not cached
  server.Put("/versions.txt", "1.9A");
  EXPECT_EQ(Check(), "checked, out of date");
  server.Forget();
  server.clock.Pass(590);
  EXPECT_EQ(Check(true), "checked, out of date");
  EXPECT_TRUE(server.Asked("versions.txt").empty());
  EXPECT_TRUE(Device::Actions().empty());
  server.clock.Pass(20);
  EXPECT_EQ(Check(true), "checked, out of date");
  EXPECT_EQ(Device::Actions().back().kind, DeviceAction::Quit);
}

TEST_F(CheckClientVersionTest, ReportsOutdatedContentRelease) {
  server.Put("/versions.txt", "1.8a r12");
  ClientVersion("1.8a", "r9").SetLocalRelease();
  const auto check = New<ClientVersionCheck>();
  check->Run();
  server.Frames([&] { return !check->IsDone(); });
  EXPECT_TRUE(check->IsSuccessful());
  EXPECT_FALSE(check->ClientOutOfDate());
  EXPECT_TRUE(check->DataOutOfDate());
}

}  // namespace
}  // namespace qorv
