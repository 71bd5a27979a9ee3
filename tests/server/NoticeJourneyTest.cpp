// The progress notifications, which appear as banners over the town, and the device's notifications of live events.
#include "analytics/links/DeepLinkDataManager.h"
#include "analytics/notices/QVClientPN.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/json/Json.h"
#include "tests/server/EventJourney.h"
#include "ui/base/UIManager.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/ProgressNotificationUI.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {
namespace {

using NoticeJourneyTest = EventJourney;

TEST_F(NoticeJourneyTest, ShowsBannerForEachNewEvent) {
  StartEvents({"Harvest", "Purse"});
  ProgressNotificationManager::Get().QueueEventStartingNotification();
  const auto banner = [] { return MainUICanvas::Instance()->Owner().GetInChildren<ProgressNotificationUI>(); };
  const auto nextTitle = [&] {
    TestGameServer::Frames([&] { return !banner(); });
    TestGameServer::Pass(0.5f);
    return banner() ? TestScreen(&banner()->Owner()).Text("Text") : "";
  };
  const std::string first = nextTitle();
  TestGameServer::Frames([&] { return banner() != nullptr; });
  const std::string second = nextTitle();
  EXPECT_NE(first, second);
  for (const std::string& title : {first, second}) EXPECT_EQ(title.find(", "), title.npos) << title;

  ASSERT_TRUE(banner());
  const float top = banner()->Owner().FindChild("View")->Rect()->Corners()[2].y;
  EXPECT_LT(top, Seen<ResourceHUD>().Find("Dust/Lifted/Plate")->Rect()->Corners()[0].y);
}

TEST_F(NoticeJourneyTest, OpensEventsWhenAnnouncedOneHasBegun) {
  const PNMessageTemplate& begun =
      *QorvPushNotificationDataManager::Get().GetNotificationDataTemplate(NotificationType::EventStart);
  const std::string link =
      DeepLinkDataManager::Get().GetDeepLinkDataTemplate(begun.m_deepLinkID)->GenerateDeepLinkPN(begun);
  AdvanceServer(48 * c_hour);  // the announcement ends when the event begins
  Sync();
  QVClientPN::Get().HandleNotification(Json::Object({{"additionalData", link}}).ToText());
  Wait([] { return !UIManager::Get().IsOpen<ActiveEventsUI>(); });
  EXPECT_TRUE(UIManager::Get().IsOpen<ActiveEventsUI>());
}

}  // namespace
}  // namespace qorv
