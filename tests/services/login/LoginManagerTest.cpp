// Tests how LoginManager handles the results of logins.
#include "services/login/QorvLoginManager.h"

#include <gmock/gmock.h>

#include "analytics/marketing/MonetizationData.h"
#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/view/Sprite.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "tests/services/login/ScriptedProviders.h"

namespace qorv {
namespace {

struct LoginManagerTest : testing::Test {
  LoginManagerTest() {
    Content::SetFolder("content");
    server.Reply("ping", R"({"status":0})");
    server.Reply("getAvatarImageList", R"({"status":0})");
  }
  // Returns "login" or "reset" for each login request. "reset" creates a new account.
  std::string Asked() {
    // Each word ends with a space, so two requests read "login reset " and none gives an empty
    // string.
    std::string resets;
    for (const Listener::Request& request : server.Asked("loginV2")) {
      resets += request.body.find("&reset=true&") == std::string::npos ? "login " : "reset ";
    }
    return resets;
  }
  // The player id is "h" followed by the cid, so "new" gives "hnew" and a test can tell from the
  // user's id which reply was used.
  void ReplyWith(const std::string& a_cid, bool a_isFirst) {
    server.Reply("loginV2", R"({"status":0,"cid":")" + a_cid + R"(","profileId":"p","playerId":"h)" + a_cid +
                                R"(","firstLogin":)" + (a_isFirst ? "true}" : "false}"));
  }
  static QorvLoginManager& Start() {
    QorvLoginManager& manager = *QorvLoginManager::Instance();
    // HasLoggedIn also becomes true when the start ends without a connection, so waiting for it
    // does not hang offline. It does not prove that the player is online.
    TestGameServer::Frames([&] { return !manager.HasLoggedIn(); });
    return manager;
  }

  TestClock clock;
  TestGameServer server;
};

}  // namespace

TEST_F(LoginManagerTest, CreatesNewAccountAfterReinstallation) {
  // The service recognizes the device and returns an account that is not new, while nothing is
  // stored here. The manager then sends a second login with reset, which the second reply answers.
  ReplyWith("old", false);
  ReplyWith("new", true);
  EXPECT_TRUE(Start().HasLoggedIn());
  EXPECT_EQ(Asked(), "login reset ");
  EXPECT_EQ(LoginIDs::CID(), "new");
  EXPECT_EQ(LoginClient::Get().LocalUser().id(), "hnew");
}

TEST_F(LoginManagerTest, KeepsAccountIfDataFolderExists) {
  // Must come before Start, where the decision is made. The same reply as in the test above then
  // leads to no reset.
  LoginManager::SetNewInstall(false);  // the stored account id was lost or cannot be read
  ReplyWith("old", false);
  EXPECT_TRUE(Start().HasLoggedIn());
  EXPECT_EQ(LoginIDs::CID(), "old");
}

TEST_F(LoginManagerTest, KeepsAccountOfPayingPlayer) {
  // The reply lacks firstLogin, but paidUser keeps the manager from asking for a new account,
  // which would cost the player the purchases.
  server.Reply("loginV2", R"({"status":0,"cid":"old","playerId":"h","monetization":{"paidUser":1}})");
  EXPECT_TRUE(Start().HasLoggedIn());
  EXPECT_EQ(Asked(), "login ");
  // A paidUser that is not a number must not clear the mark already stored for the account.
  LoginIDs::SetAll(Json::Parse(R"({"monetization":{"paidUser":"?"}})"));
  EXPECT_TRUE(MonetizationData::GetFromCID("old")->PaidUser());
}

TEST_F(LoginManagerTest, CreatesNewAccountAtNextStartAfterReset) {
  // RESET in place of a cid makes the next start ask for a new account in its first request. No
  // second one follows, even though the reply says firstLogin is false.
  LoginIDs::SetCID(LoginIDs::RESET);
  ReplyWith("new", false);
  EXPECT_FALSE(Start().FirstLoginAfterInstall());
  EXPECT_EQ(Asked(), "reset ");
}

TEST_F(LoginManagerTest, SignsInOnceConnected) {
  Network::SetKind(NetworkKind::None);
  ReplyWith("c", true);
  QorvLoginManager& manager = Start();
  EXPECT_TRUE(manager.HasLoggedIn());
  EXPECT_EQ(Asked(), "");
  // Without a connection the start ends with no request sent and no player handle.
  EXPECT_FALSE(LoginClient::Get().LocalUser().playerHandle());

  int32_t told = 0;
  for (const bool isConnected : {false, true}) {
    if (isConnected) Network::SetKind(NetworkKind::Local);
    manager.AttemptOnline([&told] { ++told; });
    TestGameServer::Frames([&] { return told == 0; });
    // Runs on after the first call so that a second, unwanted call would be counted as well.
    TestGameServer::Pass(5);
    // Also sets the count back to 0, which the wait in the next round relies on.
    EXPECT_EQ(std::exchange(told, 0), 1);
    EXPECT_EQ(LoginClient::Get().GetLoginState() == LoginResult::LR_OK, isConnected);
  }
  EXPECT_EQ(Asked(), "login ");
  manager.AttemptOnline([&told] { ++told; });
  // Already signed in, so the callback runs inside the call, before any frame.
  EXPECT_EQ(told, 1);
}

TEST_F(LoginManagerTest, LoadsMissingHandleOnceServerResponds) {
  Network::SetKind(NetworkKind::None);
  // The cid is known from an earlier session, but the handle is not. A successful ping then makes
  // the client load it with getMyAvatarInfo.
  LoginIDs::SetCID("c");
  server.Reply("getMyAvatarInfo", R"({"status":0,"playerId":"h"})");
  QorvLoginManager& manager = Start();
  Network::SetKind(NetworkKind::Local);
  TestGameServer::Pass(6);  // until the connection is noticed
  std::optional<ReachabilityStatus> told;
  manager.PingServer([&told](PingService&, ReachabilityStatus a_status) { told = a_status; });
  TestGameServer::Frames([&told] { return !told; });
  EXPECT_EQ(told, ReachabilityStatus::WiFi_Full);
  EXPECT_EQ(LoginClient::Get().LocalUser().id(), "h");
}

TEST_F(LoginManagerTest, KeepsAccountIfLoginIsCanceled) {
  ScriptedProviders providers;
  providers[AuthenProvider::AP_FACEBOOK].ends = ScriptedProviders::Ends::Canceled;
  server.Reply("loginV2", R"({"status":0,"cid":"c","playerId":"h","firstLogin":"true",)"
                          R"("authenticators":[{"authenticator":"2","accountId":"g1"}]})");
  Start();
  LoginClient& client = LoginClient::Get();
  std::vector<LoginResult> told;
  // Added after Start, so the list holds the results of the second login alone.
  client.OnLogin().Add(nullptr, [&told](const LoginDetails& a_details) { told.push_back(a_details.Result); });
  client.Login(true, false, {AuthenProvider::AP_FACEBOOK});
  TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
  TestGameServer::Pass(2);
  // The canceled login is reported first, then the return to the previous account. That return
  // needs no request, so the login of the start remains the only one.
  EXPECT_THAT(told, testing::ElementsAre(LoginResult::LR_CANCELED, LoginResult::LR_OK));
  EXPECT_EQ(Asked(), "login ");
  EXPECT_TRUE(client.IsLoggedIn(AuthenProvider::AP_GOOGLE_PLAY));
  EXPECT_EQ(client.LocalUser().id(), "h");
}

TEST_F(LoginManagerTest, KeepsAvatarAfterNameChange) {
  const std::string record = R"({"status":0,"cid":"c","playerId":"h","playerHandle":"Fox","firstLogin":"true",)"
                             R"("qvAvatarImageUrl":")" +
                             server.Address("fox.png") + "\"}";
  server.Reply("loginV2", record);
  server.Reply("setAvatarInfoV2", R"({"status":0})");
  // The record still has the old name and the same picture address, so the reload after the name
  // change brings back the same picture.
  server.Reply("getMyAvatarInfo", record);
  server.Reply("fox.png", [](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: image/png\r\n", .body = Texture::Make(16, 16)->ToPng()};
  });
  Start();
  QorvUserManager& users = QorvUserManager::Get();
  const auto hasPicture = [] {
    const Ref<Sprite> sprite = QorvUserManager::LocalPlayerAvatarSprite();
    // The width of 16 matches the picture that the server sends and tells it from a sprite without
    // a loaded picture.
    return sprite && sprite->Picture() && sprite->Picture()->Width() == 16;
  };
  users.LoadLocalPlayerAvatar(nullptr);
  TestGameServer::Pass(2);
  ASSERT_TRUE(hasPicture());
  // Stands for a view that still shows the sprite. Its picture must survive the reload, even if
  // the user manager has a new sprite by then.
  const Ref<Sprite> shown = QorvUserManager::LocalPlayerAvatarSprite();
  users.UpdateLocalPlayerHandle("Red Fox", "", nullptr, nullptr);
  TestGameServer::Pass(5);
  EXPECT_EQ(server.Asked("setAvatarInfoV2").size(), 1U);
  EXPECT_TRUE(hasPicture() && shown->Picture());
}

}  // namespace qorv
