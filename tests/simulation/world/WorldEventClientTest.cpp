#include "simulation/world/events/WorldEventClient.h"
#include "tests/simulation/world/TestEvents.h"

#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "net/QVWWW.h"
#include "simulation/world/events/QorvEventRequestManager.h"
#include "simulation/world/events/WorldEventLifetimeControllerTemplate.h"
#include "tests/simulation/world/TestWorldEvents.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* c_upload = "RequestUploadWorldEventTaskProgress";

struct WorldEventClientTest : testing::Test, TestWorldEvents {
  TestGameServer server;
  // For each list: whether it arrived, the number of events, the number of uploaded scores.
  std::vector<std::string> heard;

  WorldEventClientTest() {
    server.cid = "C";
    server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
    server.Reply(c_upload, R"({"status":0,"statusMessage":"","result":null})");
    QVWWW::Instance();
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  }
  ~WorldEventClientTest() override { Client().Stop(); }

  static WorldEventClient& Client() { return WorldEventClient::Get(); }
  void Init() {
    Client().Init([this](bool a_success, const auto* a_events, const auto* a_scores) {
      heard.push_back(fmt::format("{} {} {}", a_success, a_events ? std::to_string(a_events->size()) : "none",
                                  a_scores ? std::to_string(a_scores->size()) : "none"));
    });
  }
  void WaitForList(size_t a_number) {
    server.Frames([&] { return heard.size() < a_number; });
  }
  // Lets time pass, then runs the game for a while.
  void Pass(double a_seconds) {
    clock.Pass(a_seconds);
    for (int i = 0; i < 30; ++i) server.Step(0);
  }
  Ref<LeaderboardInstanceData> Score(int32_t a_component) const {
    return New<LeaderboardInstanceData>(QorvEventInstanceIdentifier(c_event, QorvTime(Now())), a_component);
  }
};

}  // namespace

TEST_F(WorldEventClientTest, ReadsListAgainWhenWindowCloses) {
  server.Reply("listEvents", List(Event("Race", Window(0, 1, "A") + "," + Window(2, 1, "B"), -5) + "," +
                                  Event("Hunt", Window(0, 1), 30)));
  server.Reply("listEvents", "", "500 Internal Server Error");
  server.Reply("listEvents", R"({"status":4})");
  const DateTime end = Now() + Hours(1);
  Init();
  WaitForList(1);
  ASSERT_EQ(Client().GetLeaderboard("Race", end)->Id(), "A");  // the first of two windows with the same end
  Pass(30);
  EXPECT_EQ(heard.size(), 1u);
  Pass(1);
  WaitForList(2);
  EXPECT_TRUE(Client().GetLeaderboard("Race", end));  // the leaderboards of the last list stay
  Pass(599);
  EXPECT_EQ(heard.size(), 2u);
  Client().Pause();
  Pass(10);
  EXPECT_EQ(heard.size(), 2u);
  Client().Resume();
  WaitForList(3);
  EXPECT_FALSE(Client().HasLeaderboards());
  EXPECT_THAT(heard, ElementsAre("true 2 none", "false none none", "true 0 none"));
  Client().Stop();
  Pass(2000);
  EXPECT_EQ(server.Asked("listEvents").size(), 3u);
}

TEST_F(WorldEventClientTest, StopClearsLeaderboards) {
  server.Reply("listEvents", List(Event("Race", Window(0, 1, "A"), 30)));
  Init();
  WaitForList(1);
  ASSERT_TRUE(Client().HasLeaderboards());
  Client().Stop();
  EXPECT_FALSE(Client().HasLeaderboards());
}

TEST_F(WorldEventClientTest, UploadsScoresOfOneFrameTogether) {
  server.Reply("listEvents", List(""));
  Init();
  WaitForList(1);
  for (const int32_t component : {1, 2, 1, 3}) Client().ReportNewTaskProgress(Score(component));
  WaitForList(2);
  ASSERT_EQ(server.Asked(c_upload).size(), 1u);
  EXPECT_THAT(UnescapeUrl(server.Asked(c_upload)[0].body), HasSubstr(R"("ComponentID":3)"));
  Pass(5);
  EXPECT_THAT(heard, ElementsAre("true 0 none", "true 0 3"));
}

TEST_F(WorldEventClientTest, DroppedUploadsDoNotBlockLaterOnes) {
  server.Reply("listEvents", List(""));
  Init();
  WaitForList(1);
  ServerActionManager::AuthenticationPending = true;
  Client().ReportNewTaskProgress(Score(1));
  WaitForList(2);
  ServerActionManager::AuthenticationPending = false;
  Client().ReportNewTaskProgress(Score(2));
  WaitForList(3);
  EXPECT_EQ(server.Asked(c_upload).size(), 1u);

  Client().ReportNewTaskProgress(Score(3));
  Client().Stop();
  Client().ReportNewTaskProgress(Score(4));
  Pass(5);
  EXPECT_EQ(server.Asked(c_upload).size(), 1u);
  Init();
  server.Frames([&] { return heard.back() != "true 0 2"; });
  EXPECT_EQ(server.Asked(c_upload).size(), 2u);
}

TEST_F(WorldEventClientTest, OpeningWindowStartsLiveEvent) {
  const auto controller = New<WorldEventLifetimeControllerTemplate>();
  controller->TemplateID = 1;
  controller->m_qorvEventIDList.m_entries = {New<QorvEventSelector>()};
  controller->m_qorvEventIDList.m_entries[0]->m_data = c_event;
  controller->m_worldEventMap.resize(1);
  controller->m_worldEventMap[0].m_entries = {New<WorldEventSelector>()};
  controller->m_worldEventMap[0].m_entries[0]->m_data = "Race";
  kind->m_lifetimeControllerData->m_controllerType = QorvEventTemplate::LifetimeControllerType::WORLDEVENT;
  kind->m_lifetimeControllerData->m_controllerTemplateID = 1;
  manager->Manifest->m_worldEventLifetimeControllers.m_lifetimeControllerTempates = {controller};
  manager->Manifest->OnPostLoad();

  const auto reply = New<EventSyncResponse>();
  reply->EventData = New<QorvEventData>();
  reply->EventData->m_events = {
      New<QorvEventInstance>(*kind, QorvTime(Now()), QorvTime(Now() + Hours(1)), QorvTime(Now() + Hours(2)), "Race")};
  server.Reply("listEvents", List(Event("Race", Window(0, 1, "A"))));
  server.Reply("SyncEventData",
               R"({"status":0,"statusMessage":"","result":)" + QVServiceClient::ToJson(Value(reply)) + "}");
  const auto requests = New<QorvEventRequestManager>();
  requests->StartAllQorvEventSyncListeners(player);
  server.Frames([&] { return player->QorvEventData->m_events.empty(); });
  ASSERT_EQ(server.Asked("SyncEventData").size(), 1u);
  EXPECT_THAT(server.Asked("SyncEventData")[0].body, HasSubstr("a_updateWorldEvents=True"));
  Pass(700);
  EXPECT_EQ(server.Asked("SyncEventData").size(), 1u);
  requests->CancelAllQorvEventSyncListeners();
}

}  // namespace qorv
