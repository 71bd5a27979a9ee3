// The sign-in screens that exist only for use by content, in the running game.
#include "engine/content/TreeFile.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/login/LoginClient.h"
#include "services/login/providers/DesktopAccounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "tests/server/Journey.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/login/AccountsDialog.h"
#include "ui/login/LoginDialog.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct SignInScreensTest : Journey {
  static SceneObject& Open(const std::string& a_text) {
    const Ref<SceneObject> tree = ReadTree(Json::Parse(a_text), "Tree");
    SceneObject& opened = *SceneObject::Clone(*tree);
    opened.SetParent(&MainUICanvas::Instance()->Owner(), Keep::Local);
    TestGameServer::Pass(0.5f);
    return opened;
  }
  // Returns the .tree text of an entry for the provider.
  static std::string Entry(const std::string& a_provider) {
    std::string entry = R"({"name": "P", "rect": {"size": [300, 60]}, "parts": [
        {"type": "LoginDialog", "m_loginButton": "#P/Sign/QorvLoginButton", "m_message": "#P/Who/LocalizedText",
         "m_buttonLabel": "#P/Sign/Word/LocalizedText", "m_icon": "#P/Face/TexturePicture",
         "m_defaultMessage": {"m_localizationSection": "Login", "m_localizationKey": "CodeHint"},
         "m_loginCaption": {"m_localizationSection": "Buttons", "m_localizationKey": "Yes"},
         "m_logoutCaption": {"m_localizationSection": "Buttons", "m_localizationKey": "No"},
         "m_userName": {"m_localizationSection": "Server", "m_localizationKey": "Operations"}}],
      "children": [
        {"name": "Face", "rect": {"size": [10, 10]}, "parts": [{"type": "TexturePicture"}]},
        {"name": "Who", "rect": {"size": [10, 10]}, "parts": [{"type": "LocalizedText"}]},
        {"name": "Sign", "rect": {"size": [10, 10]},
         "parts": [{"type": "QorvLoginButton", "m_providerID": "P"}],
         "children": [{"name": "Word", "parts": [{"type": "LocalizedText"}]}]}]})";
    for (size_t at = 0; (at = entry.find("\"P\"", at)) != std::string::npos;) entry.replace(at + 1, 1, a_provider);
    for (size_t at = 0; (at = entry.find("#P/", at)) != std::string::npos;) entry.replace(at + 1, 1, a_provider);
    return entry;
  }
};

}  // namespace

TEST_F(SignInScreensTest, ClosesAccountListAfterSignIn) {
  SceneObject& list = Open(R"({"name": "List", "parts": [{"type": "AccountsDialog", "m_accounts": [
      "#AP_FACEBOOK/LoginDialog", "#AP_GAME_CENTER/LoginDialog"]}], "children": [)" +
                           Entry("AP_FACEBOOK") + "," + Entry("AP_GAME_CENTER") + "]}");
  const Ref<AccountsDialog> dialog = list.Get<AccountsDialog>();
  const TestScreen screen(dialog.Get());
  EXPECT_TRUE(dialog->HasValidAccountList());
  EXPECT_TRUE(screen.IsShown("AP_FACEBOOK"));
  EXPECT_FALSE(screen.IsShown("AP_GAME_CENTER"));  // not available on this device
  EXPECT_EQ(screen.Text("AP_FACEBOOK/Sign/Word"), "Yes");
  EXPECT_EQ(screen.Text("AP_FACEBOOK/Who"), "Code");

  int closed = 0;
  dialog->OnClose = [&closed] { ++closed; };
  dialog->EnableCloseOnLogin();
  DesktopAccounts::SetSignedIn(AuthenProvider::AP_FACEBOOK, "anna");
  screen.Find("AP_FACEBOOK/Sign")->Get<QorvLoginButton>()->OnClick();
  TestGameServer::Pass(5);
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(dialog);
  const auto isMeant = [](const auto& a_action) { return As<ConnectToFacebookAction>(a_action) != nullptr; };
  EXPECT_GT(std::ranges::count_if(ServerActionManager::Get().WaitingActions(), isMeant), 0);

  const TestScreen again(
      Open(R"({"name": "Again", "children": [)" + Entry("AP_FACEBOOK") + "]}").GetInChildren<LoginDialog>());
  EXPECT_EQ(again.Text("Sign/Word"), "No");
  EXPECT_TRUE(again.Find("Face")->Get<TexturePicture>()->GetTexture());
  const TestScreen skip(Open(R"({"name": "Skip", "parts": [{"type": "LocalizedText"},
      {"type": "SkipAuthenticationButton", "m_label": "#/LocalizedText",
       "m_authenticatedLabelText": {"m_localizationSection": "Buttons", "m_localizationKey": "Yes"},
       "m_anonymousLabelText": {"m_localizationSection": "Buttons", "m_localizationKey": "No"}}]})")
                            .Get<Label>());
  EXPECT_EQ(skip.Text(""), "Yes");
}

TEST_F(SignInScreensTest, DelaysUpdateNoticeWhileSafeIsOpen) {
  const auto isTold = [] {
    return MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>() != nullptr;
  };
  SafeOpenUI::OpenSafePreview(SafePrefabType::WOODEN);
  TestGameServer::Pass(1);
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, 5)};
  SafeOpenUI::OpenSafeOpen(rewards, SafeManager::Find(11), nullptr, SafePrefabType::WOODEN, -1);
  QVWWW::ClientOutOfDateEvent.Raise();
  TestGameServer::Pass(1);
  EXPECT_FALSE(isTold());
  SafeOpenUI::CloseSafeOpen();
  TestGameServer::Pass(1);
  EXPECT_TRUE(isTold());
}

// The notice must not be delayed: the rewards may never arrive.
TEST_F(SignInScreensTest, ShowsUpdateNoticeWhileSafeWaitsForServer) {
  SafeOpenUI::OpenSafePreview(SafePrefabType::WOODEN);
  TestGameServer::Pass(1);
  QVWWW::ClientOutOfDateEvent.Raise();
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
}

}  // namespace qorv
