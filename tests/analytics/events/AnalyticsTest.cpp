#include "analytics/events/Analytics.h"

#include <gmock/gmock.h>

#include "analytics/events/BackupFile.h"
#include "analytics/events/Event.h"
#include "analytics/events/FirstRun.h"
#include "analytics/events/QorvLoadTimeHelper.h"
#include "analytics/events/Queue.h"
#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/frame/MainThread.h"
#include "engine/net/Url.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "services/login/LoginIDs.h"
#include "services/login/PrivacyPolicy.h"
#include "storage/BackupLines.h"
#include "tests/support/NewProcess.h"
#include "ui/flow/StartProgress.h"

namespace qorv {
namespace {

using Platform::BackupFile;
using Platform::Queue;
using testing::ElementsAre;

// The logging service accepts all events, the next event of the account has the number 31, and no launch is logged.
struct AnalyticsTest : testing::Test {
  TestClock clock;
  TestGameServer server;

  AnalyticsTest() {
    Content::SetFolder("content");
    Device::Facts().countryCode = "DE";
    Preferences::Set(FirstRun::FIRST_RUN, "1.2");
    server.cid = "C1";
    LoginIDs::SetCID("C1");
    Files::Replace(SequenceFile(), R"({"m_sequence":31})");
    ClientConfig::Instance();
    TestGameServer::Frames([] { return !ClientConfig::Instance()->IsInitialized(); });
  }

  static std::string SequenceFile() { return JsonCacheFiles::Path(Queue::PREFIX, "C1"); }
  static void Log(int32_t a_crystal) { Analytics::Get().LogEvent("ARTIFACTACQUIRED", {a_crystal}); }

  // Returns "TYPE value number" for each event of a request.
  std::vector<std::string> Sent(size_t a_request) {
    const auto asked = server.Asked("logFlexEventBatch");
    if (a_request >= asked.size()) return {"no request"};
    const std::string& body = asked[a_request].body;
    const size_t start = body.find("data=") + 5;
    const Json data = Json::Parse(UnescapeUrl(body.substr(start, body.find('&', start) - start)));
    std::vector<std::string> events;
    for (const Json& event : data["events"].Items()) {
      EXPECT_TRUE(event["timestamp"].IsText());
      events.push_back(*event["eventType"].AsText() + " " + event["eventData"].Members()[0].value.ToText() + " " +
                       event["clientSequence"].ToText());
    }
    return events;
  }
  size_t Requests() { return server.Asked("logFlexEventBatch").size(); }
  static std::string Backup() {
    const std::string path = BackupFile::BackupFilePath();
    return Files::Exists(path) ? Files::Read(path) : "";
  }
};

TEST_F(AnalyticsTest, ResendsFailedEventsBetweenMarkers) {
  server.Reply("logFlexEventBatch", "", "500 Internal Server Error");
  server.Reply("logFlexEventBatch", R"({"status":0})");
  Log(7);
  Analytics::Get().Init();
  TestGameServer::Frames([] { return Backup().empty(); });
  EXPECT_THAT(Backup(), testing::MatchesRegex("v4;[0-9]+;ARTIFACTACQUIRED;31;[{]\"artifact_id\":7[}]\n"));

  Network::SetKind(NetworkKind::None);
  TestGameServer::Pass(20);
  Network::SetKind(NetworkKind::Local);
  Log(8);
  TestGameServer::Pass(70);
  ASSERT_EQ(Requests(), 2U);
  EXPECT_THAT(Sent(1), ElementsAre("OFFLINETRANSITION 0 31", "ARTIFACTACQUIRED 7 31", "OFFLINETRANSITION 1 31",
                                   "ARTIFACTACQUIRED 8 32"));
  EXPECT_EQ(Backup(), "");
  EXPECT_EQ(Files::Read(SequenceFile()), R"({"m_sequence":35})") << "each marker has drawn a number, too";
  const std::string target = server.Asked("logFlexEventBatch")[0].target;
  EXPECT_TRUE(target.ends_with("/LoggerService/logFlexEventBatch?region=DE")) << target;
}

TEST_F(AnalyticsTest, SendsBatchesOneAfterAnother) {
  std::atomic<bool> isFirst = true;
  server.Reply("logFlexEventBatch", [&](const Listener::Request&) -> Listener::Reply {
    if (isFirst.exchange(false)) {
      MainThread::Post([] {
        for (int i = 30; i < 60; ++i) Log(i);
      });
    }
    return {.headers = "Content-Type: application/json\r\n", .body = R"({"status":0})"};
  });
  for (int i = 0; i < 30; ++i) Log(i);
  Analytics::Get().Init();
  TestGameServer::Pass(50);
  ASSERT_EQ(Requests(), 2U);
  EXPECT_EQ(Sent(0).size(), 25U);
  EXPECT_EQ(Sent(0).back(), "ARTIFACTACQUIRED 24 55");
  EXPECT_EQ(Sent(1).size(), 5U);
  EXPECT_EQ(Sent(1).back(), "ARTIFACTACQUIRED 29 60");
  TestGameServer::Pass(15);
  ASSERT_EQ(Requests(), 4U);
  EXPECT_EQ(Sent(2).front(), "ARTIFACTACQUIRED 30 61");
  EXPECT_EQ(Sent(3).back(), "ARTIFACTACQUIRED 59 90");
}

TEST_F(AnalyticsTest, DiscardsRefusedBatch) {
  server.Reply("logFlexEventBatch", R"({"status":5})");
  Log(1);
  Analytics::Get().Init();
  TestGameServer::Frames([this] { return Requests() == 0; });
  Log(2);
  TestGameServer::Pass(65);
  EXPECT_EQ(Requests(), 2U);
  EXPECT_THAT(Sent(1), ElementsAre("ARTIFACTACQUIRED 2 32"));
  EXPECT_EQ(Backup(), "");
}

TEST_F(AnalyticsTest, ReportsLoadTimeOncePerStart) {
  QorvLoadTimeHelper::Instance();
  StartProgress::OnStartupBegin.Raise();
  StartProgress::OnStartupComplete.Raise();
  StartProgress::OnStartupComplete.Raise();  // the player visits another town
  Analytics::Get().Shutdown();
  const auto kept = BackupFile::Load();
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->size(), 1U);
}

TEST_F(AnalyticsTest, DropsEventsWhileConsentIsWithdrawn) {
  Files::Replace(Folders::Data() + "/PrivacyPolicySettings.txt", "\n\nDE:1\n");
  PrivacyPolicy::Get();
  PrivacyPolicy::OptIn();
  Analytics::Get().Init();
  PrivacyPolicy::OptOut();
  Log(7);
  TestGameServer::Pass(70);
  EXPECT_EQ(Requests(), 0U);
  PrivacyPolicy::OptIn();
  Log(8);
  TestGameServer::Pass(70);
  EXPECT_THAT(Sent(0), ElementsAre("ARTIFACTACQUIRED 8 31"));
}

TEST_F(AnalyticsTest, SavesUnansweredEventsOnShutdown) {
  server.Reply("logFlexEventBatch", "", TestGameServer::c_late);
  for (int i = 0; i < 30; ++i) Log(i);
  Analytics::Get().Init();
  TestGameServer::Frames([this] { return Requests() == 0; });
  Log(30);
  Analytics::Get().Shutdown();
  Log(31);
  const auto kept = BackupFile::Load();
  ASSERT_TRUE(kept);
  ASSERT_EQ(kept->size(), 31U);
  EXPECT_EQ(kept->front().m_sequenceId, 31);
  EXPECT_EQ(kept->back().m_jsonData.ToText(), R"({"artifact_id":30})");
  EXPECT_EQ(Files::Read(SequenceFile()), R"({"m_sequence":62})");
}

TEST_F(AnalyticsTest, NumbersEventsWithoutSequenceFile) {
  Files::Delete(SequenceFile());
  Files::MakeFolders(SequenceFile());  // a folder, so that the file cannot be written
  Log(1);
  Log(2);
  Analytics::Get().Shutdown();
  const auto kept = BackupFile::Load();
  ASSERT_EQ(kept->size(), 2U);
  EXPECT_EQ(kept->at(0).m_sequenceId, 1);
  EXPECT_EQ(kept->at(1).m_sequenceId, 2);
}

TEST_F(AnalyticsTest, LimitsSizeOfBackupFile) {
  const std::string full(BackupLines::MAX_FILE_SIZE - 50, ' ');
  Files::Replace(BackupFile::BackupFilePath(), full);
  Log(1);
  Analytics::Get().Shutdown();
  EXPECT_EQ(Backup().size(), full.size());
}

TEST(AnalyticsLines, ReadsLinesOfOlderVersions) {
  const TestClock clock;
  const auto read = [](const char* a_line) -> std::string {
    const std::optional<Platform::Event> event =
        Platform::Event::FromString(a_line, Platform::Event::Source::BackupFile);
    return event ? event->ToString() : "none";
  };
  const std::pair<const char*, const char*> cases[] = {
      {R"(v4;15;SAFE;31;{"a":"x;y"})", R"(v4;15;SAFE;31;{"a":"x;y"})"},
      {R"(v4;15;SAFE;many;{"a":1})", R"(v4;15;SAFE;0;{"a":1})"},
      {R"(v3;15;SAFE;{"a":1})", R"(v4;15;SAFE;0;{"a":1})"},
      {R"(15;SAFE;{"SAFE":{"a":1},"b":2})", R"(v4;15;SAFE;0;{"a":1})"},
      {R"(15;SAFE;{"b":2})", R"(v4;15;SAFE;0;{})"},
      {R"({"event_type":"SAFE","a":1})", R"(v4;1577836800000;SAFE;0;{"a":1})"},
      {R"({"a":1})", "none"},
      {R"(v4;15;SAFE;31)", "none"},
      {R"(v4;15;SAFE;31;{"a")", "none"},
      {R"(v5;15;SAFE;31;{"a":1})", "none"},
      {"", "none"},
  };
  for (const auto& [line, expected] : cases) EXPECT_EQ(read(line), expected) << line;
}

TEST(FirstRun, ReturnsSameTypeDuringRun) {
  using Type = FirstRun::FirstRunType;
  const std::pair<const char*, Type> cases[] = {
      {"", Type::FirstLaunchAfterInstall}, {"1.0", Type::FirstLaunchAfterUpdate}, {"1.1", Type::NotFirstLaunch}};
  for (const auto& [before, expected] : cases) {
    InNewProcess([&, before = before, expected = expected] {
      if (*before) Preferences::Set(FirstRun::FIRST_RUN, before);
      EXPECT_EQ(FirstRun::GetLaunchType("1.1"), expected);
      EXPECT_EQ(FirstRun::GetLaunchType("1.1"), expected);
      EXPECT_EQ(Preferences::Get(FirstRun::FIRST_RUN, ""), "1.1");
    });
  }
}

}  // namespace
}  // namespace qorv
