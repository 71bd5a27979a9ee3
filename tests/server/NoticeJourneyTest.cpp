// The banners that tell of progress, over the town as it stands.
#include "engine/screen/ScreenRect.h"
#include "server/EventJourney.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/ProgressNotificationUI.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {
namespace {

using NoticeJourneyTest = EventJourney;

TEST_F(NoticeJourneyTest, EventsThatBeganAreToldTogether) {
  Begin({"Harvest", "Purse"});
  ProgressNotificationManager::Instance()->QueueEventStartingNotification();
  const auto banner = [] { return MainUICanvas::Instance()->Owner().GetInChildren<ProgressNotificationUI>(); };
  TestGameServer::Frames([&] { return !banner(); });
  TestGameServer::Pass(0.5f);
  ASSERT_TRUE(banner());
  const std::string text = TestScreen(&banner()->Owner()).Text("Text");
  EXPECT_NE(text.find(", "), text.npos) << text;

  const float top = banner()->Owner().FindChild("View")->Rect()->Corners()[2].y;
  EXPECT_LT(top, Seen<ResourceHUD>().Find("Dust/Lifted/Plate")->Rect()->Corners()[0].y);
}

}  // namespace
}  // namespace qorv
