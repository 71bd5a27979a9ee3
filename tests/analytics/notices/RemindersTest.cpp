#include <gmock/gmock.h>

#include "analytics/links/DeepLinkDataManager.h"
#include "analytics/links/DeepLinkSettings.h"
#include "analytics/notices/PNNotificationTime.h"
#include "analytics/notices/QVClientPN.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "analytics/notices/QorvPushNotificationManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/start/QorvSimClient.h"
#include "engine/device/Device.h"
#include "engine/device/NativeStandIns.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/events/QorvEventData.h"
#include "tests/support/Authored.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = NotificationType;

// Records the id of a deep link that was opened.
class NotedResult final : public ServerShared::Result {
  QORV_TYPE(NotedResult, ServerShared::Result)
 public:
  static inline std::string id;
  bool RunResult(ServerShared::EventParticipant& a_part) override {
    const auto* data = a_part.GetDataByType<IdData>();
    id = data ? data->m_id : "none";
    return true;
  }
};
QORV_DESCRIBE(NotedResult) {}

Ref<ServerShared::RequirementList> RequiredLevel(int32_t a_least) {
  return Authored<ServerShared::RequirementList>(R"({"m_requirements": [{"type": "ReqPlayerLevel", "PlayerLevel": )" +
                                                 std::to_string(a_least) + "}]}");
}

class EventsAreReady final : TownScreensPort {
  bool ReadyForEvents() const override { return true; }
  const Installation m_installed{*this};
};

struct RemindersTest : testing::Test {
  TestGame game{"Trained"};
  PlayerInfoData& info = *game.Player().Info;
  QorvPushNotificationDataManager& data = CoreManager::Ensure<QorvPushNotificationDataManager>();
  PushNotificationSettingsTemplate* settings = nullptr;

  RemindersTest() {
    data.Manifest = New<QorvPushNotificationDataManager::QorvPushNotificationDataManifest>();
    settings = data.Manifest->SettingsTemplate.Get();
    settings->m_secondsBeforeFirstDelivery = 60;
    settings->m_secondsBetweenDelivery = 3600;
    settings->m_deliveryWindowStartTime = 9;
    settings->m_deliveryWindowEndTime = 21;
    settings->m_hoursBeforeSnoozePNs = 72;
    QorvPushNotificationManager::Get().Register(false);
    game.Settle();
  }
  void Add(Type a_type, int32_t a_priority, int32_t a_parameter = 0, const std::string& a_category = "All") {
    data.Manifest->LocalNotificationMessageData.push_back(
        New<PNMessageTemplate>(a_type, std::vector<std::string>{a_category}, a_priority, nullptr, a_parameter, 0));
  }
  void SetHour(int a_hour, int a_minute = 0) {
    game.clock.SetUtc(DateTime(2026, 5, 4, a_hour, a_minute, 0, DateTimeKind::Utc));
  }
  SafeData& AddSafe() {
    info.Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(11), 1));
    return *info.Locksmith->GetSafe(info.Locksmith->SafeCount() - 1);
  }
  // Returns "id seconds" for each notification that is scheduled on the device.
  static std::vector<std::string> Waiting() {
    std::vector<std::string> found;
    for (const auto& notice : NotificationStandIn::Instance().Notices()) {
      found.push_back(std::to_string(notice.id) + " " + std::to_string(std::lround(notice.due - Clock::Real())));
    }
    return found;
  }
  static std::vector<std::string> Leave() {
    FrameLoop::SetFocus(true);
    FrameLoop::SetFocus(false);
    return Waiting();
  }
};

TEST_F(RemindersTest, DelaysNotificationsUntilMorning) {
  SetHour(20, 30);
  Add(Type::Inactivity, 2, 47);
  Add(Type::SafeReady, 1);
  AddSafe().UnlockTimer = New<SyncedTimer>(TimeSpan::FromSeconds(1800));
  EXPECT_THAT(Leave(), ElementsAre("1 45060", "0 169200"));
  FrameLoop::SetFocus(true);
  EXPECT_THAT(Waiting(), IsEmpty());
  settings->m_hoursBeforeSnoozePNs = 24;
  EXPECT_THAT(Leave(), ElementsAre("1 45060"));
  settings->m_secondsBetweenDelivery = 0;
  EXPECT_THAT(Leave(), IsEmpty());
}

TEST_F(RemindersTest, SendsHighestPriorityAfterIdleTime) {
  SetHour(12);
  settings->m_secondsBetweenDelivery = 7200;
  Add(Type::NoSafeUnlocking, 1, 1800);
  Add(Type::Inactivity, 2, 1);
  AddSafe();
  EXPECT_THAT(Leave(), ElementsAre("2 1800", "0 9000"));
  data.GetNotificationDataTemplate(Type::Inactivity)->m_priority = 0;
  EXPECT_THAT(Leave(), ElementsAre("0 3600", "2 10800"));
}

// The player leaves at 18:00. At night, notifications wait until 9:00.
TEST_F(RemindersTest, SendsNoWarningAfterEndOfEvent) {
  const EventsAreReady town;
  SetHour(18);
  Add(Type::Inactivity, 1);
  Add(Type::EventGracePeriodEnd, 1, 11);
  struct Case {
    int32_t inactivity;  // hours
    int end;             // minutes
    std::vector<std::string> sent;
  };
  const Case cases[] = {
      {1, 14 * 60 + 30, {"0 3600"}},             // the event closes at 8:30
      {1, 15 * 60 + 30, {"0 3600", "8 54060"}},  // at 9:30
      {4, 16 * 60, {"0 54060"}},                 // at 10:00, when the second notification can be sent
  };
  for (const Case& c : cases) {
    data.GetNotificationDataTemplate(Type::Inactivity)->m_triggerParam = c.inactivity;
    const DateTime now = TimeUtility::Server();
    game.Player().QorvEventData->m_events = {
        New<QorvEventInstance>(*New<QorvEventTemplate>(), now - TimeSpan::FromHours(9), now - TimeSpan::FromHours(1),
                               now + TimeSpan::FromMinutes(c.end), "")};
    EXPECT_EQ(Leave(), c.sent) << c.end;
  }
}

TEST_F(RemindersTest, SkipsDisabledCategories) {
  SetHour(12);
  Add(Type::Inactivity, 1, 2, "Town");
  Add(Type::NoSafeUnlocking, 1, 60, "Safes");
  AddSafe();
  info.PNFilters = {"Town"};
  EXPECT_THAT(Leave(), ElementsAre("2 60"));
  data.GetNotificationDataTemplate(Type::Inactivity)->m_adjectives.emplace_back("Safes");
  EXPECT_EQ(Leave().size(), 2U) << "one of its categories is on";
  QorvPushNotificationManager::Get().Unregister();
  FrameLoop::SetFocus(true);
  EXPECT_EQ(Waiting().size(), 2U) << "nobody takes them back";
}

TEST_F(RemindersTest, SkipsNotificationsWhoseRequirementsAreNotMet) {
  SetHour(12);
  Add(Type::Inactivity, 1, 2);
  PNMessageTemplate& message = *data.GetNotificationDataTemplate(Type::Inactivity);
  message.m_requirements = RequiredLevel(99);
  EXPECT_THAT(Leave(), IsEmpty());
  message.m_requirements = RequiredLevel(1);
  EXPECT_THAT(Leave(), ElementsAre("0 7200"));
}

TEST_F(RemindersTest, ComputesTimesFromSafeSlots) {
  const PNNoSafeUnlockingTime idle(600);
  const PNSafeReadyTime ready;
  EXPECT_EQ(idle.GetTime(), -1);
  AddSafe().UnlockTimer = New<SyncedTimer>(TimeUtility::Server() - TimeSpan::FromHours(2), TimeSpan::FromHours(1));
  EXPECT_EQ(idle.GetTime(), -1) << "one is unlocked";
  SafeData& safe = AddSafe();
  EXPECT_EQ(idle.GetTime(), 600);
  EXPECT_EQ(ready.GetTime(), -1);
  safe.UnlockTimer = New<SyncedTimer>(TimeSpan::FromSeconds(90));
  EXPECT_EQ(idle.GetTime(), -1);
  EXPECT_EQ(ready.GetTime(), 90);
}

TEST_F(RemindersTest, ComputesTimesFromLiveEvents) {
  const EventsAreReady town;
  QorvEventData& events = *game.Player().QorvEventData;
  events.m_hasAccess = true;
  const DateTime now = TimeUtility::Server();
  const auto add = [&](int32_t a_id, int a_start, int a_end, int a_grace, bool a_isComing) {
    const auto event = New<QorvEventTemplate>();
    event->m_templateID = a_id;
    if (a_isComing) event->m_timerDisplayMode = QorvEventTemplate::TimerDisplayMode::ComingSoon;
    const auto at = [&](int a_hours) { return now + TimeSpan::FromHours(a_hours); };
    events.m_events.push_back(New<QorvEventInstance>(*event, at(a_start), at(a_end), at(a_grace), ""));
  };
  add(5, -1, 9, 10, true);
  add(6, -3, 2, 4, true);
  add(7, -9, -1, 8, false);
  add(8, -9, -2, 3, false);
  add(9, -5, 3, 7, false);
  add(10, -5, 6, 8, false);
  EXPECT_EQ(PNEventStartTime().GetTime(), 2 * 3600) << "the one that was there first";
  EXPECT_EQ(PNEventStartTime().GetDeepLinkData(), "5") << "the first of the list";
  EXPECT_EQ(PNEventGracePeriodStartTime(1).GetTime(), 2 * 3600) << "not when an announcement ends";
  EXPECT_EQ(PNEventGracePeriodStartTime(4).GetTime(), 2 * 3600) << "too late for the first one";
  EXPECT_EQ(PNEventGracePeriodStartTime(4).GetDeepLinkData(), "10") << "the one that ends";
  EXPECT_EQ(PNEventGracePeriodEndTime(1).GetTime(), 2 * 3600);
  EXPECT_EQ(PNEventGracePeriodEndTime(1).GetDeepLinkData(), "7");
}

TEST_F(RemindersTest, OpensDeepLinkOfTappedNotification) {
  const auto link = New<DeepLinkDataTemplate>();
  link->m_id = 3;
  link->m_deepLinkDestination = "town";
  auto& links = CoreManager::Ensure<DeepLinkDataManager>();
  links.Manifest = New<DeepLinkDataManager::DeepLinkDataManifest>();
  links.Manifest->DeepLinkData = {link};
  const auto places = New<DeepLinkSettings>();
  places->m_deepLinkClientData = {{3, "", New<ServerShared::ResultList>()}};
  const auto result = New<NotedResult>();
  result->m_ResultRequirements = RequiredLevel(1);
  places->m_deepLinkClientData[0].m_results->AddResult(result);
  QorvSimClient::StaticType().FindField("m_deepLinkSettings")->Set(&game.Client(), Value(places));
  QVClientPN::Get().CreateLocalNotification("Title", "Text", 60, 0, "town/17");
  ASSERT_TRUE(NotificationStandIn::Instance().Open(0));
  game.clock.Frames(3);
  EXPECT_EQ(NotedResult::id, "") << "the town is not there yet";
  game.Client().ReadyToShow = true;
  game.clock.Frames(3);
  EXPECT_EQ(NotedResult::id, "17");
}

TEST(QVClientPN, HandlesNotificationsImmediatelyWithoutPlugin) {
  const TestClock clock;
  Device::Facts().platform = DevicePlatform::LinuxPlayer;
  std::vector<std::string> heard;
  QVClientPN::Get().OnHandleNotification.Add(nullptr, [&](const PushNotificationArgs& a_args) {
    heard.push_back(a_args["message"].value_or("-") + a_args["additionalData"].value_or("-"));
  });
  QVClientPN::Get().CreateLocalNotification("Title", R"(A "safe")", 60, 1, "shop");
  QVClientPN::Get().CreateLocalNotification("Title", "Text", 60, 1, "");
  EXPECT_THAT(heard, ElementsAre(R"(A "safe"shop)", "Text-"));
  const PushNotificationArgs args(R"({"a":{"b":[3,{"c":true}]},"d":"x"})");
  const std::pair<const char*, std::optional<std::string>> cases[] = {
      {"a.b.0", "3"}, {"a.b.1.c", "True"}, {"a.b.x", {}}, {"a.b.7", {}}, {"a", {}}, {"d.more", "x"}, {"e", {}}};
  for (const auto& [path, expected] : cases) EXPECT_EQ(args[path], expected) << path;
}

}  // namespace
}  // namespace qorv
