// The account of a town: it is restored at each start, and switching it also switches the town.
#include "assets/patching/AssetFactoryPatcher.h"
#include "client/start/QorvMatchmaker.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "driver/game/HomeState.h"
#include "driver/screens/ScreenEvents.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/storage/Preferences.h"
#include "engine/view/Sprite.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/QorvLoginManager.h"
#include "services/login/providers/DesktopAccounts.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "storage/LocalData.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/Purchasing.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "tests/server/FormerAccount.h"
#include "tests/server/Journey.h"
#include "tests/services/login/providers/FacebookDouble.h"
#include "tests/support/NewProcess.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/login/QorvLoginButton.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

// Runs each start of the program in its own process. The device's files and the server remain.
struct RestartTest : testing::Test {
  template <class Play>
  void Run(Play a_play) {
    InNewProcess([&] {
      TestClock clock;
      clock.SetUtc(now);
      Journey::LoadGame();
      if (isLoginLate) {
        TestGameServer::SetSilent("loginV2", true);
        TestGameServer::Pass(10);
        server.Release("loginV2");
        TestGameServer::SetSilent("loginV2", false);
      }
      Journey::WaitForTown();
      a_play();
      ServerActionManager& actions = ServerActionManager::Get();
      FrameLoop::SetPaused(true);
      TestGameServer::Frames([&] { return !actions.WaitingActions().empty() || actions.IsWaitingOnBatch(); });
    });
  }
  static std::string Town() {
    const GameInstance& game = Journey::Game();
    return game.PlayerTown->Data->TownName + " " + std::to_string(game.Player->GoldBalance()) + " " +
           QorvUserManager::LocalPlayerHandleID();
  }
  static std::string Note() { return Folders::Files() + "/note"; }
  void ExpectTheSameTown() {
    Run([] { EXPECT_EQ(Town(), Files::Read(Note())); });
  }
  static void NameTown(const std::string& a_name) {
    const auto action = New<CommitTownNameAction>();
    action->m_name = a_name;
    Journey::Game().PlayerTown->Data->TownName = a_name;
    ServerActionManager::SendAction(action);
  }

  const DateTime now = Clock::Utc();
  bool isLoginLate = false;
  LocalServer server{{.players = {"Trained"}, .content = Journey::ContentWith({Journey::StrongArmy()})}};
};

struct SignInJourneyTest : Journey {
  // From the next sign-in on, this device uses the given account.
  void LinkDeviceTo(const std::string& a_cid) const {
    const std::string service = "/mobile/rest/external/AuthService/";
    const Json link =
        Json::Parse(server.SendRequest(service + "prepareAccountLink", "cid=" + a_cid + "&codeLength=16"));
    server.SendRequest(service + "createAccountLink",
                       "cid=" + LoginIDs::CID() + "&code=" + link["code"].AsText().value_or(""));
  }
  // Creates another account with its own town. Returns its contact id.
  std::string CreateOtherPlayer() const {
    const std::string reply =
        server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other");
    const std::string cid = Json::Parse(reply)["cid"].AsText().value_or("");
    server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + cid);
    return cid;
  }
  static void LoginAgain() {
    LoginClient::Get().Login(true, false);
    Wait([] { return LoginClient::Get().IsLoggingIn() || QorvSimClient::Get().ReconnectingPlayer; });
    TestGameServer::Pass(5);
  }
  int32_t GoldOnServer(const std::string& a_handle) const {
    return server.Record(a_handle)["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt().value_or(0);
  }
};

// Another device plays with Anna's account.
struct LinkedJourneyTest : SignInJourneyTest {
  LinkedJourneyTest() {
    const Json other = Ask("loginV2", "authenticator=ANONYMOUS&deviceId=other");
    otherHandle = other["playerId"].AsText().value_or("");
    otherCid = other["cid"].AsText().value_or("");
    Ask("addAuthenticator", "cid=" + otherCid + "&authenticator=GOOGLE&authenticatorCredentials=" +
                                Listener::Encode(R"({"accountId":"anna|1"})"));
    server.Give(otherHandle, "GOLD", 77);
    server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  }
  Json Ask(const std::string& a_call, const std::string& a_fields) const {
    return Json::Parse(server.SendRequest("/mobile/rest/external/AuthService/" + a_call, a_fields));
  }
  // Links the account, as the button of the options screen does. The question appears above the loading overlay.
  static LoginResult Link(const char* a_account) {
    std::optional<LoginResult> result;
    LoadingOverlay::Push("LOGIN");
    ClientSocial::Active()->AddAccount(AuthenProvider::AP_GOOGLE_PLAY, false,
                                       [&result](LoginResult a_result) { result = a_result; });
    AnswerBox(a_account);
    TestGameServer::Frames([&result] { return !result; });
    LoadingOverlay::Pop("LOGIN");
    return *result;
  }
  static void AnswerBox(const char* a_button) {
    Wait([] { return !MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>(); });
    Seen<QorvPlatformMessageBox>().Press(a_button);
  }
  static constexpr const char* c_anna = "Buttons/Go";
  static constexpr const char* c_ben = "Buttons/Other";
  static void WaitForLogin() {
    Wait([] { return LoginClient::Get().IsLoggingIn() || QorvSimClient::Get().ReconnectingPlayer; });
    TestGameServer::Pass(5);
  }

  std::string otherHandle;
  std::string otherCid;
};

}  // namespace

TEST_F(RestartTest, RestoresTown) {
  Run([] {
    NameTown("Linden");
    TestScreen(TownHUDUI::Instance()).Press("Attack");
    WorldMapClientManager& map = *WorldMapClientManager::Instance();
    Journey::Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
    TestFingers::Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
    Journey::Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
    TestFingers::Tap(map.CurrentRegion()->RegionMap()->GetPOINode(1)->Owner().FindChild("Touch")->Position());
    Journey::Win();
    Files::Replace(Note(), Town());
  });
  EXPECT_TRUE(Files::Read(Note()).starts_with("Linden "));
  ExpectTheSameTown();
  server.Disturb({.call = "loginV2", .what = Fault::Hold});
  isLoginLate = true;
  ExpectTheSameTown();
}

TEST_F(RestartTest, RestoresTownOfOtherAccount) {
  const std::string service = "/mobile/rest/external/AuthService/";
  const Json other = Json::Parse(server.SendRequest(service + "loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string cid = other["cid"].AsText().value_or("");
  server.SendRequest(service + "addAuthenticator", "cid=" + cid + "&authenticator=GOOGLE&authenticatorCredentials=" +
                                                       Listener::Encode(R"({"accountId":"anna|1"})"));
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + cid);
  Run([] {
    DesktopAccounts::SetSignedIn(AuthenProvider::AP_GOOGLE_PLAY, "anna");
    bool isOver = false;
    ClientSocial::Active()->AddAccount(AuthenProvider::AP_GOOGLE_PLAY, false,
                                       [&isOver](LoginResult) { isOver = true; });
    TestGameServer::Frames([&isOver] { return !isOver; });
    LoginClient::Get().Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
    Journey::Wait([] { return !MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>(); });
    Journey::Seen<QorvPlatformMessageBox>().Press("Go");
    Journey::Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
    TestGameServer::Pass(5);
    Files::Replace(Note(), Town());
  });
  EXPECT_TRUE(Files::Read(Note()).ends_with(other["playerId"].AsText().value_or("none")));
  ExpectTheSameTown();
}

// The player signs in after the town was requested and before the game begins.
TEST_F(RestartTest, LoadsTownOfLateSignIn) {
  const std::string service = "/mobile/rest/external/AuthService/";
  const Json other = Json::Parse(server.SendRequest(service + "loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string cid = other["cid"].AsText().value_or("");
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + cid);
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::LoadGame();
    TestGameServer::SetSilent("LoadPlayerData", true);
    TestGameServer::Pass(10);
    const Json link = Json::Parse(server.SendRequest(service + "prepareAccountLink", "cid=" + cid + "&codeLength=16"));
    server.SendRequest(service + "createAccountLink",
                       "cid=" + LoginIDs::CID() + "&code=" + link["code"].AsText().value_or(""));
    LoginClient::Get().Login(true, false);
    TestGameServer::Pass(10);
    EXPECT_FALSE(QorvSimClient::Get().GameInitialized);
    EXPECT_EQ(LoginIDs::CID(), cid);
    server.Release("LoadPlayerData");
    TestGameServer::SetSilent("LoadPlayerData", false);
    Journey::WaitForTown();
    TestGameServer::Pass(10);
    EXPECT_EQ(QorvSimClient::Get().LocalDataContainer->HandleID.ToString(), QorvUserManager::LocalPlayerHandleID());
    EXPECT_TRUE(LoadingScreen::IsHidden());
  });
}

TEST_F(RestartTest, CreatesOneTownAfterLostResponse) {
  server.Disturb({.call = "loginV2", .what = Fault::LoseResponse});
  Run([] {
    NameTown("Linden");
    Files::Replace(Note(), Town());
  });
  EXPECT_TRUE(Files::Read(Note()).starts_with("Linden "));
  ExpectTheSameTown();
}

TEST_F(RestartTest, ShowsOwnPortraitAfterStartWithoutConnection) {
  Run([] { const FormerAccount account; });  // chooses a portrait
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::LoadGame();
    Network::SetKind(NetworkKind::None);
    TestGameServer::Pass(8);
    Network::SetKind(NetworkKind::Local);
    Journey::WaitForTown();
    const Ref<Sprite> portrait = QorvUserManager::LocalPlayerAvatarSprite();
    ASSERT_TRUE(portrait);
    EXPECT_NE(portrait->Picture(), QorvUserManager::Get().DefaultProfileIcon());
  });
}

TEST_F(SignInJourneyTest, KeepsTownsOfTwoAccounts) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const std::string ownCid = LoginIDs::CID();
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string otherHandle = other["playerId"].AsText().value_or("");
  const std::string otherCid = other["cid"].AsText().value_or("");
  server.Give(otherHandle, "GOLD", 77);
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  const int32_t gold = Game().Player->GoldBalance();

  LinkDeviceTo(otherCid);
  server.Disturb({.call = "loginV2", .what = Fault::Text, .text = "{}"});
  LoginAgain();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  LoginAgain();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), otherHandle);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 77);
  LinkDeviceTo(ownCid);
  LoginAgain();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_EQ(Game().Player->GoldBalance(), gold);
  EXPECT_EQ(GoldOnServer(own), gold);
  EXPECT_EQ(GoldOnServer(otherHandle), gold + 77);
}

TEST_F(SignInJourneyTest, ShowsTownThatArrivesDuringSignIn) {
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
  server.Disturb({.call = "loginV2", .what = Fault::Hold});
  for (const char* call : {"LoadPlayerData", "loginV2"}) TestGameServer::SetSilent(call, true);
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
  LoginClient::Get().Login(true, false);
  TestGameServer::Pass(3);
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), "");
  for (const char* call : {"LoadPlayerData", "loginV2"}) {
    server.Release(call);
    TestGameServer::SetSilent(call, false);
    TestGameServer::Pass(10);
    EXPECT_TRUE(LoadingScreen::IsHidden()) << call;
  }
}

TEST_F(SignInJourneyTest, IgnoresLateTownOfPreviousAccount) {
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string otherHandle = other["playerId"].AsText().value_or("");
  const std::string otherCid = other["cid"].AsText().value_or("");
  server.Give(otherHandle, "GOLD", 77);
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  const int32_t gold = Game().Player->GoldBalance();
  QorvSimClient& client = QorvSimClient::Get();

  server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
  TestGameServer::SetSilent("LoadPlayerData", true);
  client.ReconnectingPlayer = true;  // so that the request is sent at once
  client.ReloadPlayerData(false, true, false);
  TestGameServer::Pass(1);
  LinkDeviceTo(otherCid);
  LoginClient::Get().Login(true, false);
  TestGameServer::Frames([&] { return Game().Player->GoldBalance() != gold + 77; });
  server.Release("LoadPlayerData");
  TestGameServer::SetSilent("LoadPlayerData", false);
  TestGameServer::Pass(10);
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), otherHandle);
  EXPECT_EQ(client.LocalDataContainer->HandleID.ToString(), otherHandle);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 77);
  EXPECT_TRUE(LoadingScreen::IsHidden());
}

TEST_F(SignInJourneyTest, DeliversPendingGoodsAfterReturningToAccount) {
  const std::string ownCid = LoginIDs::CID();
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string otherCid = other["cid"].AsText().value_or("");
  server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", "ContactID=" + otherCid);
  const auto gems = [] { return Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP); };
  Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
  const int32_t before = gems();
  server.Disturb({.call = "RqCRC", .what = Fault::Ignore});
  TestGameServer::SetSilent("RqCRC", true);
  Purchasing::Purchase("tp_small", [](const Purchasing::Response&) {});
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  TestGameServer::Frames([] { return TransactionReceiptDB::Get().GetOwed().empty(); });
  TestGameServer::Pass(1);
  for (const std::string& cid : {otherCid, ownCid}) {
    LinkDeviceTo(cid);
    LoginAgain();
    TestGameServer::Pass(10);
    EXPECT_EQ(LoginIDs::CID(), cid);
  }
  EXPECT_EQ(gems(), before + 100);
  EXPECT_TRUE(TransactionReceiptDB::Get().GetOwed().empty());
}

TEST_F(SignInJourneyTest, DoesNotReportUnfinishedDuelOfPreviousAccount) {
  const std::string other = CreateOtherPlayer();
  const auto findOpponent = [] {
    QorvMatchmaker::GetPvPTargetTown();
    Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::PreCombat; });
  };
  findOpponent();
  BeginFight();
  LinkDeviceTo(other);
  LoginAgain();
  ASSERT_EQ(LoginIDs::CID(), other);
  findOpponent();
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
  EXPECT_EQ(server.Log("done AttackLedger/RegisterPvPBattle"), std::vector<std::string>());
}

TEST_F(SignInJourneyTest, ClosesScreensWhenAccountChanges) {
  const std::string own = LoginIDs::CID();
  const std::string other = CreateOtherPlayer();
  for (const char* button : {"Side/Friends", "Missions", "Buttons/Defence"}) {
    const std::string next = LoginIDs::CID() == own ? other : own;
    TestScreen(&MainUICanvas::Instance()->Owner()).Press(button);
    TestGameServer::Pass(2);
    ASSERT_NE(HomeState::Blocker(), "") << button;
    LinkDeviceTo(next);
    LoginAgain();
    EXPECT_EQ(HomeState::Blocker(), "") << button;
  }
}

TEST_F(SignInJourneyTest, EndsVisitWhenAccountChanges) {
  const std::string other = CreateOtherPlayer();
  QorvUserManager::Get().FindUserByName("Rival", [](const PlatformUsers& a_users) {
    WorldRegionTownNameHUDUI::Get().VisitFriendTownClicked(As<IAuthUser>(a_users.at(0).Holder()), false);
  });
  Wait([] { return Game().CurrentTown == Game().PlayerTown; });
  LinkDeviceTo(other);
  LoginAgain();
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
  EXPECT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Buttons/Home"));
}

TEST_F(LinkedJourneyTest, SwitchesToTownOfLinkedAccount) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const int32_t gold = Game().Player->GoldBalance();
  const auto takeOver = [](const char* a_answer) {
    EXPECT_EQ(Link(c_anna), LoginResult::LR_AUTHENTICATOR_IN_USE);
    LoginClient::Get().Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
    AnswerBox(a_answer);
    WaitForLogin();
  };
  takeOver("Stop");
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_EQ(Game().Player->GoldBalance(), gold);
  EXPECT_EQ(DesktopAccounts::SignedIn(AuthenProvider::AP_GOOGLE_PLAY), "");
  TownNameAndLevel& plate = *WorldRegionTownNameHUDUI::Get().TownNameplate();
  plate.SetRankPanelActive(false);  // as in the first session
  plate.SetELOPanelActive(false);
  takeOver("Go");
  const TestScreen bar(WorldRegionTownNameHUDUI::Instance());
  EXPECT_TRUE(bar.IsShown("Rating/Trophies"));
  EXPECT_TRUE(bar.IsShown("Rating/Rank"));
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), otherHandle);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 77);
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_GOOGLE_PLAY");
}

TEST_F(LinkedJourneyTest, HidesEventTimerAndBadgesOfPreviousAccount) {
  constexpr int32_t c_purse = 2;
  ScreenEvents::Start(*Game().Player->Data, c_purse);
  ScreenEvents::FillBars(*Game().Player->Data, 0.5f);
  QorvEventData::OnSynced.Raise();
  TownHUDUI::Get().ShowMapNotifcation(true);
  const TestScreen home(TownHUDUI::Instance());
  EXPECT_TRUE(home.IsShown("Shop/Event"));
  EXPECT_TRUE(home.IsShown("Battle/New"));
  EXPECT_TRUE(home.Find("Side/Events/New")->Active());
  Link(c_anna);
  LoginClient::Get().Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
  AnswerBox("Go");
  WaitForLogin();
  EXPECT_FALSE(home.IsShown("Shop/Event"));
  EXPECT_FALSE(home.IsShown("Battle/New"));
  EXPECT_FALSE(home.Find("Side/Events/New")->Active());
}

TEST_F(LinkedJourneyTest, KeepsEditedTownWithItsAccount) {
  const size_t buildings = Game().PlayerTown->Buildings().size();
  QorvUICentralizer::Get().OpenBuildingMovePanel(false);
  TestGameServer::Pass(1);
  TownEditHUDUI& editor = *QorvUICentralizer::Get().TownEditHUD();
  editor.SetTowerTabActive(false);
  editor.OnRemoveAllConfirmed();
  EXPECT_LT(Game().PlayerTown->Buildings().size(), buildings);
  EXPECT_EQ(Link(c_anna), LoginResult::LR_AUTHENTICATOR_IN_USE);
  LoginClient::Get().Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
  AnswerBox("Go");
  WaitForLogin();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), otherHandle);
  EXPECT_EQ(Game().PlayerTown->Buildings().size(), buildings);
}

TEST_F(LinkedJourneyTest, FindsFriendsOfLinkedNetwork) {
  EXPECT_EQ(Link(c_ben), LoginResult::LR_OK);
  WaitForLogin();
  std::string found;
  const auto look = [&found] {
    LocalPlayerHandle& own = *LoginClient::Get().LocalUser().playerHandle();
    own.LoadUsersByRelationship(
        LocalPlayerHandle::Relationship::AccountFriend,
        [&found](const PlatformUsers& a_users) { found = a_users.empty() ? "" : a_users[0]->id(); },
        {AuthenProvider::AP_GOOGLE_PLAY});
  };
  for (int i = 0; i < 12 && found.empty(); ++i) {
    look();
    TestGameServer::Pass(5);
  }
  EXPECT_EQ(found, otherHandle);
}

// Both players have linked accounts.
TEST_F(LinkedJourneyTest, LoadsOtherDevicesTownByCode) {
  const int32_t gold = Game().Player->GoldBalance();
  EXPECT_EQ(Link(c_ben), LoginResult::LR_OK);
  WaitForLogin();
  const std::string code =
      Ask("prepareAccountLink", "cid=" + otherCid + "&codeLength=16")["code"].AsText().value_or("");
  std::optional<int32_t> error;
  const auto apply = [&] {
    LoginClient::Get().ApplyAccountLinkCode(code, [&error](int32_t a_status) { error = a_status; });
    TestGameServer::Pass(3);
    WaitForLogin();
  };
  apply();
  EXPECT_EQ(error, std::nullopt);
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), otherHandle);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 77);
  EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  apply();
  EXPECT_EQ(error, 1);
}

TEST_F(SignInJourneyTest, ReportsFacebookSignIn) {
  QorvLoginButton::HandleFacebookAchievement();
  const auto isMeant = [](const auto& a_action) { return As<ConnectToFacebookAction>(a_action) != nullptr; };
  EXPECT_EQ(std::ranges::count_if(ServerActionManager::Get().WaitingActions(), isMeant), 1);
}

TEST_F(SignInJourneyTest, SendsInvitationsOnlyIfSignedInToFacebook) {
  FacebookDouble facebook;
  const auto invite = [] { QorvSimClient::Get().SendFBAppRequest("Come", "Title", InviteFilter::NonUsers); };
  invite();
  EXPECT_TRUE(facebook.sent.empty());
  facebook.isLoggedIn = true;
  invite();
  ASSERT_EQ(facebook.sent.size(), 1U);
  EXPECT_EQ(facebook.sent[0].message + facebook.sent[0].filters.at(0), "Comeapp_non_users");
}

TEST_F(SignInJourneyTest, DelaysUpdateNoticeDuringPurchase) {
  constexpr int32_t c_purchase = 7;
  QorvLoginManager& login = *QorvLoginManager::Instance();
  const auto boxes = [] { return MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>().size(); };
  login.EnterVersionCriticalSection(c_purchase);
  for (int i = 0; i < 2; ++i) QVWWW::ClientOutOfDateEvent.Raise();
  TestGameServer::Pass(1);
  EXPECT_EQ(boxes(), 0U);
  EXPECT_TRUE(login.IsInDisconnectedState());
  login.ExitVersionCriticalSection(c_purchase);
  QVWWW::ClientOutOfDateEvent.Raise();
  TestGameServer::Pass(1);
  ASSERT_EQ(boxes(), 1U);
  Seen<QorvPlatformMessageBox>().Press("Go");
  const std::vector<DeviceAction> actions = Device::Actions();
  EXPECT_TRUE(std::ranges::any_of(actions, [](const auto& a) { return a.kind == DeviceAction::Quit; }));
}

}  // namespace qorv
