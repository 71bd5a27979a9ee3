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
  const auto text = [&] { return TestScreen(&banner()->Owner()).Text("Text"); };
  const std::string first = text();
  EXPECT_NE(first.find(", "), first.npos) << first;

  const float top = banner()->Owner().FindChild("View")->Rect()->Corners()[2].y;
  EXPECT_LT(top, Seen<ResourceHUD>().Find("Dust/Lifted/Plate")->Rect()->Corners()[0].y);

  TestScreen(TownHUDUI::Instance()).Press("Side/Newspaper");
  TestGameServer::Pass(8);
  EXPECT_FALSE(banner()) << "it would hang half hidden under the window";
  Seen<NewspaperUI>().Press("Close");
  TestGameServer::Frames([&] { return !banner(); });
  TestGameServer::Pass(0.5f);
  ASSERT_TRUE(banner()) << "it comes again";
  EXPECT_EQ(text(), first);
  TestGameServer::Pass(10);
  EXPECT_FALSE(banner());
}

}  // namespace
}  // namespace qorv
