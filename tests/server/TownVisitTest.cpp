// Visiting the towns of other players.
#include <algorithm>

#include "client/start/QorvMatchmaker.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "driver/game/HomeState.h"
#include "engine/screen/Button.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/PvPData.h"
#include "tests/server/EventJourney.h"
#include "tests/server/Restarts.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {
namespace {

struct TownVisitTest : EventJourney {
  static TestScreen Bar() { return TestScreen(WorldRegionTownNameHUDUI::Instance()); }
  static TownMode Mode() { return TownClientManager::Get().TownMode(); }
  static bool IsHome() { return Mode() == TownMode::Home && Game().CurrentTown == Game().PlayerTown; }

  static void Find(const std::string& a_name, const std::function<void(IAuthUser&)>& a_onFound) {
    InterfaceRef<IPlatformUserProfile> found;
    QorvUserManager::Get().FindUserByName(a_name, [&found](const PlatformUsers& a_users) {
      ASSERT_FALSE(a_users.empty());
      found = a_users.front();
    });
    TestGameServer::Frames([&found] { return !found; });
    a_onFound(*As<IAuthUser>(found.Holder()));
    TestGameServer::Pass(2);
  }
  static void Visit(const std::string& a_name) {
    Find(a_name, [](IAuthUser& a_user) { WorldRegionTownNameHUDUI::Get().VisitFriendTownClicked(&a_user, false); });
  }
  static void ExpectToSeeRival() {
    Wait([] { return IsHome(); });
    EXPECT_EQ(Mode(), TownMode::Friend);
    EXPECT_EQ(Game().CurrentTown->DisplayName(), "Rival");
    EXPECT_EQ(Bar().Text("Star/Level"), std::to_string(Game().CurrentTown->Data->XP->Level()));
    EXPECT_FALSE(TownClientManager::Get().Renderer()->DeploymentZonesVisible());
  }
  static void GoHome() {
    TestScreen(TownHUDUI::Instance()).Press("Buttons/Home");
    TestGameServer::Pass(2);
    Wait([] { return !IsHome(); });
    EXPECT_TRUE(IsHome());
  }
  // Closes all screens with the back key.
  static void GoBack() {
    for (int screens = 0; screens < 6 && !HomeState::Blocker().empty(); ++screens) {
      SeenScreen::PressBack();
      TestGameServer::Pass(5);
    }
  }
  static std::string HiddenButtons() {
    std::string names;
    for (const char* button :
         {"Arsenal", "Shop", "Options", "Friends", "Newspaper", "Missions", "Defence", "Locksmith", "Chat"}) {
      if (!TestScreen(TownHUDUI::Instance()).IsShown(button)) names += std::string(button) + " ";
    }
    return names;
  }
  static void ExpectOwnTown() {
    EXPECT_TRUE(IsHome());
    EXPECT_EQ(HiddenButtons(), "");
    EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Attack"));
    EXPECT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Buttons/Home"));
    EXPECT_TRUE(Bar().Find("Trophies")->Get<Button>()->Interactive());
    EXPECT_TRUE(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->Owner().Shown());
  }
  // Opens the defence log in a visited town, as a notification does.
  static TestScreen OpenLogWhileVisiting() {
    Visit("Rival");
    ExpectToSeeRival();
    QorvSimClient::Get().ProcessDeepLinkURL("game://defense");
    TestGameServer::Pass(3);
    const TestScreen log = Seen<DefenseRewardsUI>();
    log.Press("Tabs/Attacks");
    TestGameServer::Pass(2);
    return log;
  }
};

}  // namespace

TEST_F(TownVisitTest, ShowsTownAndReturnsHome) {
  Visit("Rival");
  ExpectToSeeRival();
  TestGameServer::Pass(2);
  const auto stars = [] {
    return std::ranges::count_if(MainUICanvas::Instance()->Owner().GetAllInChildren<InWorld_Healthbar>(),
                                 [](const InWorld_Healthbar* a_star) { return a_star->Owner().Shown(); });
  };
  const auto objectives = std::ranges::count_if(
      Game().CurrentTown->Buildings(), [](const Ref<BuildingInstance>& a_one) { return a_one->Data->StarBuilding(); });
  EXPECT_EQ(stars(), objectives);
  Drag({500, 300}, {650, 360});
  for (const Vector2 pixel : {Vector2(568, 320), Vector2(400, 250), Vector2(700, 400)}) TapPixel(pixel);
  GoHome();
  EXPECT_GT(WinFirstFight(), 0);
}

TEST_F(TownVisitTest, HidesOwnTrophiesAndLevelUp) {
  Game().PlayerTown->Data->XP->AddTownXpPoints(100, 0);
  TestGameServer::Pass(3);
  EXPECT_TRUE(Bar().IsShown("Town/Shine"));
  Visit("Rival");
  ExpectToSeeRival();
  TestGameServer::Pass(2);
  const std::string trophies = Bar().Text("Trophies/Amount");
  Game().Player->Data->PvP->Shared->ELO += 77;
  WorldRegionTownNameHUDUI::Get().UpdateElo(nullptr, nullptr);
  WorldRegionTownNameHUDUI::Get().TownNameplate()->UpdateLevelUpButton();
  EXPECT_EQ(Bar().Text("Trophies/Amount"), trophies);
  EXPECT_FALSE(Bar().IsShown("Town/Shine"));
  GoHome();
  TestGameServer::Pass(2);
  EXPECT_NE(Bar().Text("Trophies/Amount"), trophies);
  EXPECT_TRUE(Bar().IsShown("Town/Shine"));
}

TEST_F(TownVisitTest, ReturnsHomeIfTownCannotBeLoaded) {
  const std::string call = "GetSpecificPvPTarget";
  server.Disturb({.call = call, .what = Fault::Delay, .seconds = 0.5});
  Visit("Rival");
  ExpectToSeeRival();
  GoHome();
  for (const Fault& fault :
       {Fault{.call = call, .what = Fault::Text, .text = "{}"}, Fault{.call = call, .what = Fault::Refuse, .code = 1},
        Fault{.call = call, .what = Fault::Ignore}}) {
    server.Disturb(fault);
    TestGameServer::SetSilent(call, fault.what == Fault::Ignore);
    Visit("Rival");
    TestGameServer::Frames([] { return QorvMatchmaker::LoadingPVPTown; });
    TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    EXPECT_TRUE(IsHome());
    EXPECT_FALSE(TownClientManager::Get().IsLoadingTown());
    const TestScreen box = Seen<QorvPlatformMessageBox>();
    EXPECT_EQ(box.Text("Title"), "No way there");
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
  TestGameServer::SetSilent(call, false);
  Visit("Rival");
  ExpectToSeeRival();
  GoHome();
}

// The reload hides the loading screen, so the player may already be doing something else when the town arrives.
TEST_F(TownVisitTest, StaysHomeIfReloadedBeforeTownArrives) {
  const std::string call = "GetSpecificPvPTarget";
  server.Disturb({.call = call, .what = Fault::Hold});
  TestGameServer::SetSilent(call, true);
  Visit("Rival");
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
  EXPECT_TRUE(QorvMatchmaker::LoadingPVPTown);
  LoadingScreen::Show();
  server.Release(call);
  TestGameServer::SetSilent(call, false);
  TestGameServer::Pass(3);
  EXPECT_TRUE(LoadingScreen::IsShown());
  LoadingScreen::Hide();
  TestGameServer::Pass(2);
  EXPECT_TRUE(IsHome());
  EXPECT_FALSE(QorvMatchmaker::LoadingPVPTown);
  Visit("Rival");
  ExpectToSeeRival();
}

TEST_F(TownVisitTest, RestoresButtonsWhenOpeningMap) {
  Visit("Rival");
  ExpectToSeeRival();
  EXPECT_NE(HiddenButtons(), "");
  TownHUDUI::Get().MapButtonClicked();  // notifications can open the map directly
  TestGameServer::Pass(5);
  EXPECT_EQ(HiddenButtons(), "");
  EXPECT_EQ(Bar().Text("World/Level/Star/Number"), std::to_string(Game().PlayerTown->Data->XP->Level()));
  GoHome();
  TestGameServer::Pass(2);
  ExpectOwnTown();
}

// The banner of a completed mission, which also appears in visited towns, opens the missions.
TEST_F(TownVisitTest, RestoresButtonsOnMapOfMission) {
  Visit("Rival");
  ExpectToSeeRival();
  TownHUDUI::Get().OpenDailyMissionsPanel();
  TestGameServer::Pass(3);
  Seen<MissionsUI>().Press("Region/Go");
  Wait([] { return !Screens::IsMapOpen(); });
  TestGameServer::Pass(3);
  EXPECT_EQ(HiddenButtons(), "");
}

TEST_F(TownVisitTest, RestoresButtonsAfterReplayAndRevenge) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  const TestScreen all(&MainUICanvas::Instance()->Owner());
  struct Way {
    const char* start;
    const char* end;
  };
  for (const Way& way : {Way{"Buttons/Watch", "Battle/End"}, Way{"Buttons/Revenge", "Scouting/Leave"}}) {
    SCOPED_TRACE(way.start);
    OpenLogWhileVisiting().Press(way.start);
    Wait([&] { return !all.IsShown(way.end); });
    all.Press(way.end);
    TestGameServer::Pass(1);
    Seen<QorvPlatformMessageBox>().Press("Go");
    TestGameServer::Pass(5);
    GoBack();
    ExpectOwnTown();
  }
}

// The server may refuse the attack. The player then returns to the map instead of his town.
TEST_F(TownVisitTest, RestoresButtonsAfterRefusedRevenge) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  const TestScreen all(&MainUICanvas::Instance()->Owner());
  OpenLogWhileVisiting().Press("Buttons/Revenge");
  Wait([&] { return !all.IsShown("Scouting/Attack"); });
  server.Disturb({.call = "DeclarePvPAttack", .what = Fault::Refuse, .code = 1});
  all.Press("Scouting/Attack");
  TestGameServer::Pass(2);
  Seen<QorvPlatformMessageBox>().Press("Go");
  Wait([] { return !Screens::IsMapOpen(); });
  EXPECT_EQ(HiddenButtons(), "");
  GoBack();
  ExpectOwnTown();
}

TEST_F(TownVisitTest, RestoresButtonsAfterMapOfEvent) {
  StartEvents({"Squatters"});
  Visit("Rival");
  ExpectToSeeRival();
  Screens::Inspection()->OpenEvents(0);  // as a notification does
  WaitUntilIdle();
  Seen<ActiveEventsUI>().Press("Rows/Squatters");
  WaitUntilIdle();
  EXPECT_TRUE(Screens::IsMapOpen());
  GoBack();
  ExpectOwnTown();
}

TEST_F(TownVisitTest, TestsDefenceOfOwnTown) {
  OpenLogWhileVisiting().Press("Foot/Test");
  TestGameServer::Pass(5);
  EXPECT_TRUE(IsHome());
}

struct TownVisitRestartTest : Restarts {
  TownVisitRestartTest() : Restarts({.content = Journey::ContentWith({Journey::StrongArmy()})}) {}
};

// The server drops an unreported fight only when the player prepares another one.
TEST_F(TownVisitRestartTest, CountsUnreportedFightAfterVisit) {
  const std::string report = "RegisterPvPBattle";
  Play([&] {
    TownVisitTest::Find("Baron", [](IAuthUser& a_user) {
      QorvMatchmaker::StartPvPWithSpecificTarget(New<PvPTarget>(a_user.playerHandle()->id()));
    });
    Journey::BeginFight();
    server.Disturb({.call = report, .what = Fault::Code, .code = 500});
    Journey::Fight();
    TestGameServer::Pass(0.5f);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  EXPECT_EQ(server.Log("done AttackLedger/" + report).size(), 0U);
  Play([] {
    TestGameServer::Pass(20);  // the late result of the duel reloads the player, which leads home
    TownVisitTest::Visit("Rival");
    TownVisitTest::ExpectToSeeRival();
    TownVisitTest::GoHome();
    TestGameServer::Pass(30);
  });
  EXPECT_EQ(server.Log("done AttackLedger/" + report).size(), 1U);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
