// The banners that tell of progress, over the town as it stands.
#include "engine/screen/ScreenRect.h"
#include "server/EventJourney.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/ProgressNotificationUI.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {
namespace {

using NoticeJourneyTest = EventJourney;

TEST_F(NoticeJourneyTest, EventsThatBeganAreToldTogetherAndWaitBehindAWindow) {
  Begin({"Harvest", "Purse"});
  ProgressNotificationManager::Instance()->QueueEventStartingNotification();
  const auto banner = [] { return MainUICanvas::Instance()->Owner().GetInChildren<ProgressNotificationUI>(); };
  TestGameServer::Frames([&] { return !banner(); });
  TestGameServer::Pass(0.5f);
  ASSERT_TRUE(banner());
  const Ref<ProgressNotificationUI> notice = banner();
  const std::string text = TestScreen(&notice->Owner()).Text("Text");
  EXPECT_NE(text.find(", "), text.npos) << text;

  const float top = notice->Owner().FindChild("View")->Rect()->Corners()[2].y;
  EXPECT_LT(top, Seen<ResourceHUD>().Find("Dust/Lifted/Plate")->Rect()->Corners()[0].y);

  TestScreen(TownHUDUI::Instance()).Press("Side/Newspaper");
  TestGameServer::Pass(8);
  EXPECT_TRUE(notice);
  Seen<NewspaperUI>().Press("Close");
  TestGameServer::Pass(1);
  EXPECT_TRUE(notice);
  TestGameServer::Pass(8);
  EXPECT_FALSE(notice);
  EXPECT_FALSE(banner());
}

}  // namespace
}  // namespace qorv
