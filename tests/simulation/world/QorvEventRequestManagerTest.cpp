#include "simulation/world/events/QorvEventRequestManager.h"
#include "tests/simulation/world/TestEvents.h"

#include <gmock/gmock.h>

#include "net/server_actions/MapActions.h"
#include "platform/tasks/Runnable.h"
#include "simulation/ports/TutorialPort.h"
#include "tests/simulation/world/TestWorldEvents.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using ActiveStatus = QorvEventLeaderboardComponentInstance::ActiveStatus;

constexpr const char* c_sync = "QorvEventsAPI/SyncEventData";
constexpr const char* c_daily = "QorvEventsAPI/RequestDailySync";

// Mission events start the live events 5, 6 and 7.
struct EventRequestManagerTest : testing::Test, TestWorldEvents {
  Ref<QorvEventRequestManager> requests = New<QorvEventRequestManager>();

  EventRequestManagerTest() {
    kind->m_lifetimeControllerData->m_controllerType = QorvEventTemplate::LifetimeControllerType::MISSIONEVENT;
    for (const int32_t id : {6, 7}) {
      const auto other = New<QorvEventTemplate>();
      other->m_templateID = id;
      other->m_lifetimeControllerData = kind->m_lifetimeControllerData;
      manager->Manifest->m_eventTemplates.push_back(other);
    }
    manager->Manifest->OnPostLoad();
  }
  ~EventRequestManagerTest() override { requests->CancelAllQorvEventSyncListeners(); }

  void Start() { requests->StartAllQorvEventSyncListeners(player); }
  // Lets time pass, then runs the game for two frames.
  void Pass(TimeSpan a_time) {
    Wait(a_time);
    clock.Frames(2, 0);
  }
  Ref<QorvEventInstance> Instance(int32_t a_kind, double a_end, double a_graceEnd) const {
    return New<QorvEventInstance>(*QorvEventManager::FindEvent(a_kind), QorvTime(Now()), QorvTime(Now() + Hours(a_end)),
                                  QorvTime(Now() + Hours(a_graceEnd)), "");
  }
  static void AnswerSync(const Ref<QorvEventData>& a_record, const std::string& a_worldEvents = "") {
    const auto response = New<EventSyncResponse>();
    response->EventData = a_record;
    response->WorldEventJson = a_worldEvents;
    TestServer::Answer(c_sync, QVServiceClient::ToJson(Value(response)));
  }
  static bool AsksForWorldEvents() { return *TestServer::Find(c_sync)->Params()[0].second.Get<bool>(); }
  void EventLeaderboardStatus(const std::string&, const std::string& a_leaderboard, int32_t a_state, int64_t a_score,
                              int32_t a_rank) override {
    analytics.push_back(fmt::format("{} {} {} {}", a_leaderboard, a_state, a_score, a_rank));
  }
};

}  // namespace

TEST_F(EventRequestManagerTest, CombinesRequestsOfOneFrame) {
  for (const int32_t id : {5, 6, 7}) player->QorvEventData->m_events.push_back(Instance(id, 1, 2));
  Start();
  Pass(Hours(2));
  EXPECT_EQ(TestServer::Count(c_sync), 0u);  // at its exact end time, an event is not over yet
  requests->RegisterWorldEventSyncRequest();
  Pass(TimeSpan::FromSeconds(1));
  ASSERT_EQ(TestServer::Count(c_sync), 1u);
  EXPECT_TRUE(AsksForWorldEvents());
  requests->RegisterMissionEventSyncRequest();  // waits for the reply to the first sync
  Pass(TimeSpan::FromSeconds(1));
  ASSERT_EQ(TestServer::Count(c_sync), 1u);
  TestServer::Refuse(c_sync);
  EXPECT_EQ(player->QorvEventData->m_events.size(), 3u);
  Pass(TimeSpan::FromSeconds(1));
  ASSERT_EQ(TestServer::Count(c_sync), 1u);
  EXPECT_FALSE(AsksForWorldEvents());
  TestServer::Refuse(c_sync);
  Pass(Hours(1));
  EXPECT_EQ(TestServer::Count(c_sync), 0u);  // a failed sync is not repeated
}

TEST_F(EventRequestManagerTest, CombatDelaysSync) {
  player->QorvEventData->m_events = {Instance(5, 1, 2), Instance(6, 1, 3)};
  Start();
  requests->PauseEventRequests();
  Pass(Hours(2.1));
  Pass(Hours(1));
  EXPECT_EQ(TestServer::Count(c_sync), 0u);
  requests->ResumeEventRequests();
  Pass(TimeSpan());
  EXPECT_EQ(TestServer::Count(c_sync), 1u);
}

TEST_F(EventRequestManagerTest, SyncReplacesDataAndWatchesNewEvents) {
  player->QorvEventData->m_events = {Instance(5, 1, 2)};
  Start();
  requests->RegisterMissionEventSyncRequest();
  Pass(TimeSpan());
  const auto record = New<QorvEventData>();
  record->m_events = {Instance(5, 2, 5), Instance(6, -2, -1), Instance(7, 1, 1)};
  record->m_events[2]->m_templateId = 99;  // not in the content
  record->m_dailyResetTime = QorvTime(Now() + Hours(3));
  AnswerSync(record, List(Event("Race", Window(0, 1, "Board"))));
  ASSERT_EQ(player->QorvEventData->m_events.size(), 3u);
  EXPECT_TRUE(WorldEventClient::Get().GetLeaderboard("Race", Now() + Hours(1)));
  Pass(Hours(2.5));
  EXPECT_EQ(TestServer::Count(c_sync), 0u);  // the newer instance has replaced the previous one
  EXPECT_EQ(TestServer::Count(c_daily), 0u);
  Pass(Hours(1));
  EXPECT_EQ(TestServer::Count(c_daily), 1u);
  Pass(Hours(2));
  EXPECT_EQ(TestServer::Count(c_sync), 1u);
  TestServer::Answer(c_sync, R"({"EventData":null,"WorldEventJson":"x"})");
  EXPECT_EQ(player->QorvEventData->m_events.size(), 3u);
}

TEST_F(EventRequestManagerTest, IgnoresOldRepliesAfterRestart) {
  Start();
  requests->RegisterMissionEventSyncRequest();
  requests->CSRRequestForceEventActive(5, 60, 60);
  Pass(TimeSpan());
  Start();
  const auto record = New<QorvEventData>();
  record->m_events = {Instance(5, 1, 2)};
  requests->RegisterWorldEventSyncRequest();
  Pass(TimeSpan());
  ASSERT_EQ(TestServer::Count(c_sync), 2u);
  AnswerSync(record);
  TestServer::Answer("QorvEventsAPI/CSRRequestForceEventActive", QVServiceClient::ToJson(Value(record->m_events[0])));
  EXPECT_THAT(player->QorvEventData->m_events, IsEmpty());
  requests->RegisterWorldEventSyncRequest();
  Pass(TimeSpan());
  ASSERT_EQ(TestServer::Count(c_sync), 1u);  // the newer request is still pending
  AnswerSync(record);
  EXPECT_EQ(player->QorvEventData->m_events.size(), 1u);

  requests->CancelAllQorvEventSyncListeners();
  requests->RegisterMissionEventSyncRequest();
  Pass(Hours(3));
  EXPECT_EQ(Runnable::TrackedCount(QorvEventRequestManager::c_delayedSyncRequest), 0);
}

TEST_F(EventRequestManagerTest, DroppedSyncDoesNotBlockNextOne) {
  Start();
  ServerActionManager::AuthenticationPending = true;
  requests->RegisterMissionEventSyncRequest();
  Pass(TimeSpan());
  ServerActionManager::AuthenticationPending = false;
  requests->RegisterMissionEventSyncRequest();
  Pass(TimeSpan());
  EXPECT_EQ(TestServer::Count(c_sync), 1u);
}

TEST_F(EventRequestManagerTest, RepeatsDailyResetRequestUntilAnswered) {
  player->QorvEventData->m_dailyResetTime = QorvTime(Now() - Hours(1));
  Start();
  Pass(TimeSpan());
  ASSERT_EQ(TestServer::Count(c_daily), 1u);
  const auto retries = [&] {
    Pass(TimeSpan::FromSeconds(29));
    EXPECT_EQ(TestServer::Count(c_daily), 0u);
    Pass(TimeSpan::FromSeconds(1));
    ASSERT_EQ(TestServer::Count(c_daily), 1u);
  };
  TestServer::Refuse(c_daily);
  clock.Frames(1, 0);
  retries();
  TestServer::Answer(c_daily, "null");
  clock.Frames(1, 0);
  retries();
  TestServer::Answer(c_daily, QVServiceClient::ToJson(Value(QorvTime(Now() - Hours(1)))));  // already over
  clock.Frames(1, 0);
  retries();
  const QorvTime next(Now() + Hours(24));
  TestServer::Answer(c_daily, QVServiceClient::ToJson(Value(next)));
  clock.Frames(1, 0);
  EXPECT_EQ(player->QorvEventData->m_dailyResetTime, next);
  Pass(Hours(24));
  EXPECT_EQ(TestServer::Count(c_daily), 0u);
  Pass(TimeSpan::FromSeconds(1));
  EXPECT_EQ(TestServer::Count(c_daily), 1u);
}

// Until the server's time is loaded, the client uses the device's.
TEST_F(EventRequestManagerTest, RequestsDailyResetAfterFastClockIsCorrected) {
  const QorvTime next(Now() + Hours(8));
  player->QorvEventData->m_dailyResetTime = next;
  clock.SetUtc(clock.Utc() + Hours(24 * 365));
  SetServerTime();
  Start();
  Pass(TimeSpan());
  ASSERT_EQ(TestServer::Count(c_daily), 1u);
  TestServer::Answer(c_daily, QVServiceClient::ToJson(Value(next)));
  clock.Frames(1, 0);
  clock.SetUtc(clock.Utc() - Hours(24 * 365));
  SetServerTime();
  Pass(Hours(7));
  EXPECT_EQ(TestServer::Count(c_daily), 0u);
  Pass(Hours(1.1));
  EXPECT_EQ(TestServer::Count(c_daily), 1u);
}

TEST_F(EventRequestManagerTest, NoticesTimeThatPassedDuringSleep) {
  player->QorvEventData->m_dailyResetTime = QorvTime(Now() + Hours(8));
  player->QorvEventData->m_events = {Instance(5, 1, 2)};
  Start();
  clock.SetUtc(clock.Utc() + Hours(10));  // the device sleeps during this time
  SetServerTime();
  clock.Frames(2, 0);
  EXPECT_EQ(TestServer::Count(c_daily), 1u);
  EXPECT_EQ(TestServer::Count(c_sync), 1u);
}

TEST_F(EventRequestManagerTest, LastTutorialSyncsLatestPlayerTwice) {
  const int32_t last = TutorialPort::Get().FinalInitialTutorialID();
  Start();
  const auto old = std::exchange(requests, New<QorvEventRequestManager>());
  Start();
  Start();
  EXPECT_FALSE(old->IsStarted());
  TutorialPort::OnTutorialMarkedComplete.Raise(last - 1);
  EXPECT_EQ(TestServer::Count(c_sync), 0u);
  TutorialPort::OnTutorialMarkedComplete.Raise(last);
  TutorialPort::OnTutorialMarkedComplete.Raise(last);
  for (int i = 0; i < 2; ++i) {
    Pass(TimeSpan());
    ASSERT_EQ(TestServer::Count(c_sync), 1u);
    EXPECT_TRUE(AsksForWorldEvents());
    AnswerSync(New<QorvEventData>());
  }
  Pass(TimeSpan());
  EXPECT_EQ(TestServer::Count(c_sync), 0u);
}

TEST_F(EventRequestManagerTest, LateScoreAdvancesLeaderboardByTwoStates) {
  QorvEventInstance& event = Begin(Hours(1), Hours(2));
  event.m_sourceWorldEvent = "Race";
  WorldEventClient::Get().UpdateLeaderboards(Read(Event("Race", Window(0, 1, "Board"))));
  Start();
  const auto sync = [&] {
    requests->RegisterMissionEventSyncRequest();
    Pass(TimeSpan());
    AnswerSync(player->QorvEventData);
  };
  sync();
  EXPECT_EQ(Leaderboard().GetActiveStatus(), ActiveStatus::Joined);
  Wait(Hours(1));
  score = {40, 3};
  sync();
  EXPECT_THAT(analytics, ElementsAre("Board 0 40 3", "Board 2 40 3"));
  EXPECT_EQ(ActionCount<QorvEventIncrementLeaderboardActiveStatusAction>(), 2);
  EXPECT_EQ(Leaderboard().GetActiveStatus(), ActiveStatus::Ended);
  sync();
  EXPECT_EQ(analytics.size(), 2u);
}

TEST_F(EventRequestManagerTest, CustomerServiceMovesEventAndComponents) {
  QorvEventInstance& event = Begin(Hours(1), Hours(2));
  Start();
  const Ref<QorvEventInstance> changed = Instance(5, 3, 4);
  const std::string reply = QVServiceClient::ToJson(Value(changed));
  const std::string call = "QorvEventsAPI/CSRRequestModifyEventActiveTime";
  requests->CSRRequestModifyEventActiveTime(5, 180, 60);
  TestServer::Refuse(call);
  EXPECT_FALSE(event.IsCSROverrideActive());
  requests->CSRRequestModifyEventActiveTime(6, 180, 60);
  TestServer::Answer(call, reply);
  EXPECT_FALSE(event.IsCSROverrideActive());

  requests->CSRRequestModifyEventActiveTime(5, 180, 60);
  TestServer::Answer(call, reply);
  EXPECT_TRUE(event.IsCSROverrideActive());
  EXPECT_EQ(Market().m_instanceIdentifier->GMTActiveEndTime, changed->GMTActiveEndTime);
  EXPECT_NE(Leaderboard().m_instanceIdentifier->GMTActiveEndTime, changed->GMTActiveEndTime);
  Pass(Hours(3));
  EXPECT_EQ(TestServer::Count(c_sync), 0u);
  Pass(Hours(1.1));
  EXPECT_EQ(TestServer::Count(c_sync), 1u);
}

}  // namespace qorv
