// The progress notifications, which appear as banners over the town.
#include "engine/screen/ScreenRect.h"
#include "tests/server/EventJourney.h"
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

}  // namespace
}  // namespace qorv
