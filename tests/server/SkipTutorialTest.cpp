// The console command that skips a new player's first session.
#include <gmock/gmock.h>

#include "driver/game/TutorialPlayer.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/support/NewProcess.h"
#include "tutorial/TutorialManager.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

void StartAsNewcomer() {
  Journey::LoadGame();
  TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
  TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
  TestGameServer::Pass(2);
}
std::string TownName() {
  return Journey::Game().PlayerTown->DisplayName();
}
void NameTown() {
  TutorialPlayer player;
  player.name = "Oaks";
  for (int things = 0; things < 20 && TownName().empty(); ++things) player.Act();
  EXPECT_EQ(TownName(), "Oaks");
  TestGameServer::Pass(10);
}
void ExpectAllIsOpen(const LocalServer& a_server) {
  EXPECT_EQ(TutorialPlayer::CurrentStep(), "");
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  for (const char* shown : {"TownHUDUI/Attack", "TownHUDUI/Arsenal", "ResourceHUD/Gold/Lifted/Plate/Add"}) {
    EXPECT_TRUE(screens.IsShown(shown)) << shown;
  }
  const ServerActionManager& actions = ServerActionManager::Get();
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Frames([&] { return actions.IsWaitingOnBatch() || !actions.WaitingActions().empty(); });
  const Json record = a_server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Town"]["TownName"].AsText(), "Oaks");
  EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(),
            ConsoleJourney::Info().GetResourceBalance(Enums::RTYPE::GOLD));
  EXPECT_THAT(a_server.Log("refused"), testing::IsEmpty());
  EXPECT_THAT(a_server.Log("failed"), testing::IsEmpty());
}

struct SkipTutorialTest : testing::Test, ConsoleFile {
  const DateTime now = Clock::Utc();
};

}  // namespace

TEST_F(SkipTutorialTest, AsksOnlyForTownName) {
  constexpr int32_t c_runner = 5;
  const std::string units = R"("AllCitizens": [)";
  const Journey::Edit runner{"New", units, units + R"({"TID": 5, "LVL": 1, "TOK": 9, "FLG": 1}, )"};
  const LocalServer server({.players = {"New"}, .content = Journey::ContentWith({runner})});
  TestClock clock;
  clock.SetUtc(now);
  StartAsNewcomer();
  ConsoleJourney::Type("SkipTutorial");
  NameTown();
  EXPECT_EQ(Journey::Game().PlayerTown->Data->GetCitizenDataByID(c_runner)->Level(), 2);
  ExpectAllIsOpen(server);
}

// The other account's town already has a name, which the command would otherwise wait for.
TEST_F(SkipTutorialTest, StopsWhenAccountChanges) {
  const LocalServer server({.players = {"New"}});
  TestClock clock;
  clock.SetUtc(now);
  StartAsNewcomer();
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  ConsoleJourney::Type("SkipTutorial");
  Journey::Wait(
      [] { return !TutorialManager::Instance()->ActiveTutorial(); });  // until the player is asked for the name
  const auto ask = [&server](const std::string& a_call, const std::string& a_fields) {
    return Json::Parse(server.SendRequest("/mobile/rest/external/AuthService/" + a_call, a_fields));
  };
  const std::string other = ask("loginV2", "authenticator=ANONYMOUS&deviceId=other")["cid"].AsText().value_or("");
  const std::string code = ask("prepareAccountLink", "cid=" + other + "&codeLength=16")["code"].AsText().value_or("");
  ask("createAccountLink", "cid=" + LoginIDs::CID() + "&code=" + code);
  LoginClient::Get().Login(true, false);
  Journey::Wait([] { return LoginClient::Get().IsLoggingIn() || QorvSimClient::Get().ReconnectingPlayer; });
  TestGameServer::Pass(5);
  ASSERT_NE(QorvUserManager::LocalPlayerHandleID(), own);
  const PvPData& standing = *Journey::Game().Player->Data->PvP;
  const int32_t points = standing.VictoryPoints;
  Journey::Game().PlayerTown->Data->TownName = "Oaks";
  TestGameServer::Pass(5);
  EXPECT_EQ(standing.VictoryPoints, points);
}

TEST_F(SkipTutorialTest, AsksForNameAfterRestart) {
  const LocalServer server({.players = {"New"}});
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    StartAsNewcomer();
    const auto batches = [&] { return server.Log("done ServerActionProcess/ProcessBatch").size(); };
    const size_t before = batches();
    server.Disturb({.call = "ProcessBatch", .what = Fault::Hold});
    ConsoleJourney::Run("SkipTutorial");
    TestGameServer::FramesWithoutWaiting([&] { return batches() == before; });
    for (int i = 0; i < 20; ++i) FrameLoop::Step(0.1f);
    EXPECT_TRUE(LoadingScreen::IsShown());
  });
  server.Release("ProcessBatch");
  TestClock clock;
  clock.SetUtc(now);
  StartAsNewcomer();
  NameTown();
  ExpectAllIsOpen(server);
}

}  // namespace qorv
