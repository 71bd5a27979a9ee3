#include "ui/login/PrivacyPolicyView.h"

#include <gtest/gtest.h>

#include "client/input/InputManager.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "services/login/PrivacyPolicy.h"
#include "tests/support/LogLines.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/PlainMessageBox.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/login/ConsentStart.h"

namespace qorv {
namespace {

bool HasQuit() {
  return std::ranges::any_of(Device::Actions(), [](const auto& a) { return a.kind == DeviceAction::Quit; });
}
TestScreen Root(const char* a_name) {
  return TestScreen(SeenScreen(Scenes::Find(a_name)));
}

struct ConsentStartTest : testing::Test {
  TestClock clock;
  // Starts an empty scene instead of the game.
  void Begin() {
    Device::Facts().countryCode = "DE";
    ConsentStart::LoadScene("PatchingScene");
    TestClock::Frames(30, 0.05f);
  }
};

}  // namespace

TEST(PrivacyPolicyViewTest, WithdrawingConsentRequiresConfirmation) {
  TestGame game;
  const TestScreen canvas(&game.Canvas());
  Device::Facts().countryCode = "DE";
  PrivacyPolicy::OptIn();
  const Ref<PrivacyPolicyView> view = PrivacyPolicyView::OpenOptOut();
  ASSERT_TRUE(view);
  game.Settle();
  EXPECT_TRUE(game.Input().IsUIWithFocus());
  const TestScreen screen(view.Get());
  screen.Press("Withdraw");
  game.Settle();
  canvas.Press("Buttons/Go");
  EXPECT_TRUE(Preferences::Has("PrivacyPolicyOptIn"));
  game.Settle();
  screen.Press("Withdraw");
  game.Settle();
  canvas.Press("Buttons/Other");
  EXPECT_FALSE(Preferences::Has("PrivacyPolicyOptIn"));
  game.Settle();
  const TestScreen end(canvas.Get<QorvPlatformMessageBox>());
  EXPECT_FALSE(end.IsShown("Buttons/Go"));
  EXPECT_FALSE(end.IsShown("Close"));
}

TEST_F(ConsentStartTest, StartsGameAfterConsent) {
  Begin();
  ASSERT_TRUE(Root("Screen").IsShown("Policy/Window"));
  Root("Screen").Press("Accept");
  EXPECT_EQ(Preferences::Get("PrivacyPolicyOptIn", ""), "DE=1");
  TestClock::Frames(2);
  EXPECT_EQ(Scenes::LoadedNames(), std::vector<std::string>{"PatchingScene"});
}

TEST_F(ConsentStartTest, QuitsAfterDeclining) {
  Begin();
  Root("Screen").Press("Decline");
  TestClock::Frames(10, 0.05f);
  EXPECT_FALSE(HasQuit());
  Root("MessageBox(Clone)").Press("OK");
  EXPECT_TRUE(HasQuit());
  EXPECT_FALSE(Preferences::Has("PrivacyPolicyOptIn"));
}

TEST_F(ConsentStartTest, DoesNotStartWithoutPolicySettings) {
  LogLines log;
  FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/none", "", Folders::Application()};
  Folders::Set(paths);
  Files::MakeFolders(Folders::Data());
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  Begin();
  EXPECT_FALSE(Root("Screen").IsShown("Policy/Window"));
  EXPECT_EQ(log.Count("There are no settings of the privacy policy"), 2U);
  Root("MessageBox(Clone)").Press("OK");
  EXPECT_TRUE(HasQuit());
}

}  // namespace qorv
