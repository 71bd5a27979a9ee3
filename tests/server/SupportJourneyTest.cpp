// The support page, opened from the options, with a server that works and one that fails.
#include "console/CustomerSupportManager.h"
#include "engine/device/Device.h"
#include "engine/screen/Button.h"
#include "net/QVWWW.h"
#include "tests/server/Journey.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/options/OptionsView.h"
#include "ui/web/WebPageUI.h"

namespace qorv {
namespace {

struct SupportJourneyTest : Journey {
  static bool PageIsOpen() { return UIManager::Get().IsOpen<WebPageUI>(); }
  static TestScreen Page() { return Seen<WebPageUI>(); }
  static TestScreen Options() { return Seen<OptionsView>(); }

  void OpenOptions() {
    TestScreen(&MainUICanvas::Instance()->Owner()).Press("Side/Options");
    TestGameServer::Pass(2);
  }
  static void ExpectAllButtonsWork() {
    for (const char* name : {"Contact", "FAQ", "Support", "News", "Privacy", "Credits"}) {
      EXPECT_TRUE(Options().Find(name)->Get<Button>()->Enabled()) << name;
    }
  }
};

}  // namespace

TEST_F(SupportJourneyTest, OpensFollowsLinksAndCloses) {
  OpenOptions();
  for (int time = 0; time < 2; ++time) {
    Options().Press("Support");
    EXPECT_FALSE(Options().Find("FAQ")->Get<Button>()->Enabled());
    TestGameServer::Pass(2);
    ASSERT_TRUE(PageIsOpen());
    EXPECT_EQ(Page().Text("Title"), "Support");
    EXPECT_EQ(Page().Text("Content/Text"),
              "Nobody reads tickets here. Your game keeps a log, Client.log; ./run --help says where it is.");
    Page().Press("Content/Link(Clone)");
    TestGameServer::Pass(2);
    EXPECT_EQ(Page().Text("Title"), "Questions");
    time == 0 ? Page().Press("Close") : SeenScreen::PressBack();
    TestGameServer::Pass(1);
    EXPECT_FALSE(PageIsOpen());
    ExpectAllButtonsWork();
  }
  Options().Press("FAQ");
  EXPECT_EQ(Device::Actions().back(), (DeviceAction{DeviceAction::OpenLink, server.Address() + "/questions.html"}));
  Options().Press("Contact");
  EXPECT_EQ(Device::Actions().back(), (DeviceAction{DeviceAction::OpenLink, server.Address() + "/ticket.html"}));
}

// An error page, or a page that never arrives, must not be shown.
TEST_F(SupportJourneyTest, ReturnsToOptionsIfPageFails) {
  OpenOptions();
  std::vector<std::string> told;
  CustomerSupportManager::Get().SetCallbacks([&] { told.push_back("error"); },
                                             [&](bool a_withError) { told.push_back(a_withError ? "bad" : "ok"); });
  server.Disturb({.call = "ticket.html", .what = Fault::Code, .times = 2, .code = 404, .text = "Not here."});
  Options().Press("Support");
  TestGameServer::Pass(2);
  EXPECT_FALSE(PageIsOpen());
  EXPECT_EQ(told, (std::vector<std::string>{"bad", "error"}));
  ExpectAllButtonsWork();
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().Text("Message").starts_with("The page on which you can write to us"));
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(1);

  told.clear();
  server.Disturb({.call = "ticket.html", .what = Fault::Ignore, .times = 2});
  Options().Press("Support");
  for (int i = 0; i < 49; ++i) FrameLoop::Step(0.1f);
  EXPECT_TRUE(told.empty());
  for (int i = 0; i < 4; ++i) FrameLoop::Step(0.1f);
  EXPECT_EQ(told, (std::vector<std::string>{"bad", "error"}));
  EXPECT_FALSE(PageIsOpen());
  ExpectAllButtonsWork();
}

// Behind the page, the loading screen and a message without buttons stay open.
TEST_F(SupportJourneyTest, HelpsBannedPlayers) {
  QVWWW::DeviceBannedEvent.Raise();
  TestGameServer::Pass(1);
  for (int time = 0; time < 2; ++time) {
    TestScreen(&MainUICanvas::Instance()->Owner()).Press("MessageBoxButton_Green");
    TestGameServer::Pass(2);
    ASSERT_TRUE(PageIsOpen());
    Page().Press("Close");
    TestGameServer::Pass(1);
    EXPECT_FALSE(PageIsOpen());
  }
}

TEST_F(SupportJourneyTest, ReopensAfterAllScreensWereClosed) {
  ASSERT_TRUE(CustomerSupportManager::Get().CreateSupportTicket());
  EXPECT_FALSE(CustomerSupportManager::Get().CreateSupportTicket());
  TestGameServer::Pass(2);
  ASSERT_TRUE(PageIsOpen());
  UIManager::Get().ClearUIs(UIManager::MAX_PRIORITY, true);
  TestGameServer::Pass(1);
  EXPECT_FALSE(PageIsOpen());
  EXPECT_TRUE(CustomerSupportManager::Get().CreateSupportTicket());
}

}  // namespace qorv
