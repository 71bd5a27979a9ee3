// The client against the local server: from loading the game scene to a loaded player, with pauses and reloads.
#include <gtest/gtest.h>

#include <algorithm>

#include "assets/AssetFactory.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/device/OS.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginDetails.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "storage/LocalData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {
namespace {

// The clock does not advance while requests are pending.
struct ClientStartTest : testing::Test {
  const DateTime now = Clock::Utc();  // the server uses the real time
  TestClock clock;
  LocalServer server;
  std::string told;

  ClientStartTest() {
    clock.SetUtc(now);
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
  }

  template <class Test>
  static void Frames(Test a_waits) {
    TestGameServer::Frames(a_waits);
  }
  static QorvPlatformMessageBox* Box() {
    return MainUICanvas::HasInstance() ? MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>()
                                       : nullptr;
  }
  static bool IsSendingActions() {
    const ServerActionManager& actions = ServerActionManager::Get();
    return actions.IsWaitingOnBatch() || !actions.WaitingActions().empty();
  }
  static std::string RefusedLoad() { return R"({"status":1,"statusMessage":"","result":"InvalidArmy"})"; }

  static void LoadScene() {
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    Frames([] { return !QorvSimClient::Instance(); });
  }
  void StartClient() {
    LoadScene();
    for (const char* name : {"first ", "second "}) {
      QorvSimClient::CallWhenStartupComplete(
          [this, name] { told += name + std::string(QorvSimClient::HasInstance() ? "late " : ""); });
    }
    Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
    ASSERT_TRUE(QorvSimClient::HasInstance() && Current::Player());
  }
};

}  // namespace

TEST_F(ClientStartTest, LoadsPlayerAndSendsActionsOnPause) {
  StartClient();
  QorvSimClient& client = QorvSimClient::Get();
  EXPECT_EQ(told, "first second ");
  QorvSimClient::CallWhenStartupComplete([this] { told += "at once"; });
  EXPECT_EQ(told, "first second at once");
  EXPECT_EQ(Current::Player()->Data, client.PlayerDataContainer);
  EXPECT_TRUE(client.LocalDataContainer->TownCreated);
  EXPECT_EQ(client.LocalDataContainer->HandleID.ToString(), QorvUserManager::LocalPlayerHandleID());

  // Pausing sends all waiting actions.
  Frames(&IsSendingActions);
  const size_t batches = server.Log("done ServerActionProcess/ProcessBatch").size();
  for (int i = 0; i < 2; ++i) ServerActionManager::SendAction(New<MarkTutorialCompleteAction>());
  FrameLoop::SetPaused(true);
  Frames(&IsSendingActions);
  EXPECT_EQ(server.Log("done ServerActionProcess/ProcessBatch").size(), batches + 1);
  FrameLoop::SetPaused(false);

  const Ref<PlayerData> before = client.PlayerDataContainer;
  client.ReconnectingPlayer = true;
  client.ReloadPlayerData(false, false, false);
  Frames([&client] { return client.ReconnectingPlayer; });
  ASSERT_NE(client.PlayerDataContainer, before);
  const ServerActionManager& actions = ServerActionManager::Get();
  const size_t earlier = actions.WaitingActions().size();
  client.PlayerDataContainer->Info->Army->OnListUpdated.Raise({});
  EXPECT_EQ(actions.WaitingActions().size(), earlier + 1);
}

TEST_F(ClientStartTest, SavesLocalDataOnPauseWithoutServer) {
  StartClient();
  const Ref<LocalData> record = QorvSimClient::Get().LocalDataContainer;
  server.Disturb({.call = "ProcessBatch", .times = 99});
  for (const int32_t launches : {4711, 4712}) {
    record->LaunchGameCount = launches;
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    const std::string folder = OS::GetStableFilesDirectory();
    const std::vector<std::string> files = Files::List(folder);
    EXPECT_TRUE(std::ranges::any_of(files, [&](const std::string& a_name) {
      const std::string text = a_name.ends_with("-LocalData.json") ? Files::Read(folder + "/" + a_name) : "";
      return text.find(std::to_string(launches)) != std::string::npos;
    })) << launches;
  }
}

TEST_F(ClientStartTest, RetriesFailedReloadOnRequest) {
  StartClient();
  QorvSimClient& client = QorvSimClient::Get();
  const std::string noTown = R"({"status":0,"statusMessage":"","result":"{\"Obj\":{}}"})";
  for (const std::string& reply : {RefusedLoad(), noTown}) {
    const Ref<PlayerData> before = client.PlayerDataContainer;
    server.Disturb({.call = "LoadPlayerData", .what = Fault::Text, .text = reply});
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, false, false);
    Frames([&client] { return client.ReconnectingPlayer; });
    EXPECT_EQ(client.PlayerDataContainer, before);
    TestGameServer::Pass(1);  // until the box is open
    ASSERT_TRUE(Box());
    TestScreen(Box()).Press("Go");
    Frames([&] { return client.PlayerDataContainer == before; });
    EXPECT_NE(client.PlayerDataContainer, before);
  }
}

TEST_F(ClientStartTest, ReloadsOnRequestAfterLongOutage) {
  StartClient();
  QorvSimClient& client = QorvSimClient::Get();
  const Ref<PlayerData> before = client.PlayerDataContainer;
  const auto closeBoxes = [](float a_seconds) {
    for (int taps = 0; taps < 5 && Box(); ++taps) {
      TestScreen(Box()).Press("Go");
      TestGameServer::Pass(a_seconds);
    }
  };
  Frames(&IsSendingActions);
  server.Kill();
  TestGameServer::Pass(700);  // from then on, the connection is checked every 5 minutes
  closeBoxes(1);              // of other requests
  ASSERT_FALSE(ServerActionManager::Get().IsWaitingOnBatch());  // its own question would check the connection
  client.ReconnectingPlayer = true;
  client.ReloadPlayerData(false, false, false);
  Frames([] { return !Box(); });
  server.Start();
  closeBoxes(5);
  EXPECT_NE(client.PlayerDataContainer, before);
  EXPECT_FALSE(Box());
}

struct DamagedPlayerTest : ClientStartTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Replies, DamagedPlayerTest,
                         testing::Values(R"({"status":1,"statusMessage":"","result":"InvalidArmy"})",
                                         R"({"status":0,"statusMessage":"","result":""})",
                                         R"({"status":0,"statusMessage":"","result":"{}"})",
                                         R"({"status":0,"statusMessage":"","result":"{\"Obj\":{\"Info\":{\"Ar"})"));

TEST_P(DamagedPlayerTest, DoesNotStartGame) {
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Text, .text = GetParam()});
  LoadScene();
  Frames([] { return !Box(); });
  ASSERT_TRUE(Box());
  EXPECT_FALSE(QorvSimClient::Get().GameInitialized);
  TestScreen(Box()).Press("Go");
  const std::vector<DeviceAction> actions = Device::Actions();
  EXPECT_TRUE(std::ranges::any_of(actions, [](const auto& a) { return a.kind == DeviceAction::Quit; }));
}

TEST_F(ClientStartTest, KeepsErrorMessageAfterContactingSupport) {
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Text, .text = RefusedLoad()});
  LoadScene();
  Frames([] { return !Box(); });
  ASSERT_TRUE(Box());
  TestScreen(Box()).Press("Other");
  TestGameServer::Pass(2);
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("TopWebPageUI/Close");
  TestGameServer::Pass(1);
  ASSERT_TRUE(Box());
  EXPECT_FALSE(Current::Player());
  TestScreen(Box()).Press("Go");
  EXPECT_TRUE(std::ranges::any_of(Device::Actions(), [](const auto& a) { return a.kind == DeviceAction::Quit; }));
}

TEST_F(ClientStartTest, ReportsFailedSupportPageAboveErrorMessage) {
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Text, .text = RefusedLoad()});
  server.Disturb({.call = "ticket.html", .what = Fault::Code, .code = 404});
  LoadScene();
  Frames([] { return !Box(); });
  TestScreen(Box()).Press("Other");
  TestGameServer::Pass(2);
  const auto boxes = MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>();
  ASSERT_EQ(boxes.size(), 2U);
  EXPECT_TRUE(TestScreen(boxes[0]).Text("Message").starts_with("Your town could not be loaded"));
  EXPECT_TRUE(TestScreen(boxes[1]).Text("Message").starts_with("The page on which you can write to us"));
}

TEST_F(ClientStartTest, ReportsUnreadableConfiguration) {
  Files::Replace(Folders::Data() + "/ClientConfig.xml", "<Configuration>");
  LoadScene();
  Frames([] { return !Box(); });
  ASSERT_TRUE(Box());
  TestScreen(Box()).Press("Go");
  EXPECT_EQ(Device::Actions().back().kind, DeviceAction::Quit);
}

// Begins with a fight of an earlier run that was not sent yet, while another town is shown.
TEST_F(ClientStartTest, ShowsOpponentsTownAndReturnsHomeOnReload) {
  StartClient();
  QorvSimClient& client = QorvSimClient::Get();
  const auto unsent = New<BattleRecordPvP>();
  unsent->m_guid = "3a6c5a2e-8ee2-4b4c-9f0b-0f4f3ad9a001";
  client.LocalDataContainer->SetLastActivePvPBattle(unsent);
  QorvMatchmaker::GetPvPTargetTown();
  EXPECT_TRUE(QorvMatchmaker::LoadingPVPTown);
  GameInstance& game = *Current::Game();
  Frames([&game] { return game.Combat->CurrentStage != CombatManager::Stage::PreCombat; });
  ASSERT_EQ(game.Combat->CurrentStage, CombatManager::Stage::PreCombat);
  EXPECT_FALSE(QorvMatchmaker::LoadingPVPTown);
  EXPECT_EQ(server.Log("done Matchmaker/GetRandomPvPTarget").size(), 1U);
  EXPECT_FALSE(server.Log("refused").empty());  // the record of a fight without units

  const PvPTarget& target = *game.Combat->DefendingPlayer;
  const Location& location = game.Combat->LastCombatLocation();
  EXPECT_EQ(location.ELO, target.m_elo + 1000 * target.m_pvpBand);
  EXPECT_EQ(location.Name, game.CurrentTown->Data->TownName);
  EXPECT_EQ(client.LocalDataContainer->LastActivePvPBattle()->m_defender, game.Combat->DefendingPlayer);

  game.Combat->SetStage(CombatManager::Stage::CombatUnderWay);
  client.ReconnectingPlayer = true;
  client.ReloadPlayerData(false, true, true);
  EXPECT_EQ(game.Combat->CurrentStage, CombatManager::Stage::OutOfCombat);
  Frames([&] { return client.ReconnectingPlayer || game.CurrentTown != game.PlayerTown; });
  EXPECT_FALSE(client.ReconnectingPlayer);
  EXPECT_EQ(game.CurrentTown, game.PlayerTown);
  EXPECT_TRUE(game.CurrentTown);
}

// The server has not answered the previous fight, finds no opponent, or sends a damaged town.
constexpr const char* c_searches[] = {
    nullptr, R"("{}")", R"("{\"Obj\":{\"$type\":\"PvPTargetData, QVClient\",\"m_pvpTown\":{},\"m_targetInfo\":{}}}")"};
struct FailedSearchTest : ClientStartTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(AnsweredBy, FailedSearchTest, testing::ValuesIn(c_searches));

TEST_P(FailedSearchTest, ReturnsToMap) {
  StartClient();
  if (const char* result = GetParam()) {
    server.Disturb({.call = "GetRandomPvPTarget",
                    .what = Fault::Text,
                    .text = std::string(R"({"status":0,"statusMessage":"","result":)") + result + "}"});
  } else {
    QorvSimClient::Get().LocalDataContainer->SetLastActivePvPBattle(New<BattleRecordPvP>());
    Current::Combat()->WaitingOnPvPBattleResponse = true;
  }
  QorvMatchmaker::GetPvPTargetTown();
  Frames([] { return !Box(); });
  ASSERT_TRUE(Box());
  EXPECT_FALSE(QorvMatchmaker::LoadingPVPTown);
  EXPECT_FALSE(LoadingScreen::IsShown());
  EXPECT_TRUE(WorldMapClientManager::Instance()->MapIsOpen());
  EXPECT_EQ(Current::Town(), Current::PlayerTown());
  EXPECT_TRUE(server.Log("done Matchmaker/GetRandomPvPTarget").empty());
}

TEST_F(ClientStartTest, TriesSignInThreeTimesWithoutAccount) {
  server.Disturb({.call = "loginV2", .what = Fault::Text, .times = 99, .text = "{}"});
  // Each retry also tries the previous account.
  std::vector<double> logins;
  LoginClient::Get().OnLogin().Add(nullptr, [&](const LoginDetails&) {
    if (logins.empty() || Clock::Real() - logins.back() > 1) logins.push_back(Clock::Real());
  });
  LoadScene();
  Frames([] { return !Box(); });
  ASSERT_TRUE(Box());
  ASSERT_EQ(logins.size(), 3U);  // including the sign-in at the start of the program
  EXPECT_NEAR(logins[1] - logins[0], 4, 0.5);
  EXPECT_NEAR(logins[2] - logins[1], 4, 0.5);
}

}  // namespace qorv
