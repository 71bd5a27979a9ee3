/*
 * Checks a log reactor that posts severe lines as web forms, one per frame, and keeps temporary
 * log levels in a JSON file. The fixture acts as the transaction port itself and records the
 * posted bodies, so the tests log something, advance the clock and count the posts. Time is fixed
 * at the start, because both the message text and the expiry of levels depend on it.
 */
#include "platform/logging/LogNetworkReactor.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/device/Network.h"
#include "engine/net/WebForm.h"
#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Logger.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/JsonCache.h"

namespace qorv {
namespace {

struct LogNetworkReactorTest : testing::Test, TransactionPort {
  TestClock clock;
  std::vector<std::string> posts;
  std::string lastAddress;

  LogNetworkReactorTest() {
    clock.SetUtc(DateTime(2026, 3, 7, 17, 0, 0, DateTimeKind::Utc));
    Network::SetKind(NetworkKind::Local);
    Runnable::Instance();
    if (Ref<log::Reactor> device = Logger::FindReactor("LogDebug")) device->Deactivate();
  }

  std::string ContactID() override { return "42"; }
  Ref<Request> RequestContentsWithTransaction(const std::string& a_url, const std::string& a_contactId,
                                              const WebForm& a_postData) override {
    // Reports completion at once, so that no line has to wait for the answer to an earlier one.
    struct Done : Request {
      bool isDone() const override { return true; }
    };
    EXPECT_EQ(a_contactId, "42");
    lastAddress = a_url;
    posts.push_back(a_postData.Body());
    return New<Done>();
  }

  static Ref<LogNetworkReactor> Install() {
    auto sink = New<LogNetworkReactor>("https://log/", "app", "1.2", "LogNetwork", LogLevel::Critical);
    EXPECT_TRUE(Logger::InstallReactor(sink));
    return sink;
  }
  // Declared last, so it is destroyed first: the port is withdrawn while posts and lastAddress
  // still exist.
  const TransactionPort::Installation transactionPort{*this};
};

TEST_F(LogNetworkReactorTest, SendsOneSevereLinePerFrame) {
  Ref<LogNetworkReactor> sink = Install();
  LogSubSystem& channel = LogSubSystem::Create("Town");
  // All ten lines are queued within one frame. The line break in the text must arrive as a space.
  for (int i = 0; i < 10; ++i) log::Final(channel.Critical() + "a\nb " + i);
  log::Final(channel.Error() + "not severe");
  // Lines on the channel named like the reactor are not posted, even at this level, so its own
  // messages cannot cause further posts.
  log::Final(LogSubSystem::Create("LogNetwork").Abort() + "its own");
  for (size_t frame = 1; frame <= 10; ++frame) {
    clock.Frames(1);
    EXPECT_EQ(posts.size(), frame);
  }
  // If the two excluded lines had been queued, they would appear now as posts 11 and 12.
  clock.Frames(3);
  EXPECT_EQ(posts.size(), 10u);
  EXPECT_EQ(lastAddress, "https://log/logOpsEvent");
  // Index 3 holds the line with i = 3, so the order is kept. In form encoding, + is a space, %5B
  // and %5D are brackets, %2F a slash and %3A a colon.
  EXPECT_EQ(posts[3],
            "cid=42&appId=app&appVersion=1.2&message=%5BCRIT%5D+%5Bapp+1.2%5D+%5B03%2F07%2F26+17%3A00%3A00%5D+%5B42%5D+"
            "%5BTown%5D+%5BCRIT%5D+Town%3A+a+b+3");

  // Uninstalling the sink sends the remaining lines immediately.
  log::Final(channel.Critical() + "last");
  EXPECT_TRUE(Logger::UninstallReactor("LogNetwork"));
  EXPECT_EQ(posts.size(), 11u);
  EXPECT_FALSE(Logger::UninstallReactor("LogNetwork"));
}

TEST_F(LogNetworkReactorTest, StoresMailedLevelsUntilTheyExpire) {
  using Levels = JsonCache<std::vector<LogNetworkReactor::PersistedLogLevel>>;
  const std::string file = Levels::FileFromCID("PersistedLogLevel", "42");
  LogSubSystem& map = LogSubSystem::Create("WorldMap");

  Ref<LogNetworkReactor> sink = Install();
  EXPECT_TRUE(sink->AddPersistedLogLevel(
      Json::Parse(R"({"SubSystem":"WorldMap","LogLevel":"Status","ExpireTime":"2026-03-07 18:00"})")));
  // The first entry has no expiry time, and the second expired at 16:59, one minute before the
  // clock's 17:00. Both are refused and do not reach the file.
  EXPECT_FALSE(sink->AddPersistedLogLevel(Json::Parse(R"({"LogLevel":"status"})")));
  EXPECT_FALSE(sink->AddPersistedLogLevel(Json::Parse(R"({"ExpireTime":"2026-03-07 16:59"})")));
  // Status is below the reactor's Critical limit, so this line passes only because of the stored
  // level for WorldMap.
  log::Final(map.Status() + "seen");
  clock.Frames(2);
  EXPECT_EQ(posts.size(), 1u);
  EXPECT_EQ(Files::Read(file), R"([{"ExpireTime":"2026-03-07 18:00","LogLevel":"Status","SubSystem":"WorldMap"}])");

  Logger::UninstallReactor("LogNetwork");
  clock.SetUtc(DateTime(2026, 3, 7, 18, 1, 0, DateTimeKind::Utc));
  // The new reactor finds the stored entry one minute past its expiry. It drops the entry,
  // rewrites the file as an empty list and leaves the count of posts at 1.
  Install();
  log::Final(map.Status() + "unseen");
  clock.Frames(2);
  EXPECT_EQ(posts.size(), 1u);
  EXPECT_EQ(Files::Read(file), "[]");
}

TEST_F(LogNetworkReactorTest, IgnoresUnreadableLevels) {
  using Levels = JsonCache<std::vector<LogNetworkReactor::PersistedLogLevel>>;
  Files::MakeFolders(Levels::FileFromCID("PersistedLogLevel", "42"));  // creates a folder with the name of the file
  Ref<LogNetworkReactor> sink = Install();
  log::Final(LogSubSystem::Create("Town").Critical() + "seen");
  clock.Frames(1);
  EXPECT_EQ(posts.size(), 1u);
}

}  // namespace
}  // namespace qorv
