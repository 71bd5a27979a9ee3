// The cinematics of the last point of the first region: the intro before its fight and the outro between the fight and
// its summary.
#include <set>

#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/Playlists.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/POIData.h"
#include "tests/server/Journey.h"
#include "tests/server/Restarts.h"
#include "tutorial/waiting/BattleWaits.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/CinematicDialogWindow.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

struct CinematicJourneyTest : Journey {
  static constexpr int32_t c_point = 84;

  // Returns an edit of the player's record that marks the earlier points as won.
  static Edit HasWon() {
    std::string points;
    for (const char* point : {"1", "2", "3", "5", "6", "7"}) {
      points += std::string(R"({"TID": )") + point + R"(, "FLG": 1, "RWD": 3}, )";
    }
    return {"Trained", R"({"TID": 1, "FLG": 1, "POI": []})",
            R"({"TID": 1, "FLG": 1, "POI": [)" + points + R"({"TID": 84, "FLG": 1}]})"};
  }
  CinematicJourneyTest()
      : Journey({.players = {"Trained", "Rival"}, .content = ContentWith({StrongArmy(), HasWon()})}) {
    BuildingInstance::DebugDamageFactor = 10;
  }

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static void OpenRegion() {
    TestScreen(TownHUDUI::Instance()).Press("Attack");
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
    Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  }
  static void Attack() {
    const POINode* node = Map().CurrentRegion()->RegionMap()->GetPOINode(c_point);
    ASSERT_TRUE(node && node->POIData()->IsUnlocked());
    const Vector3 place = node->Owner().FindChild("Touch")->Position();
    Tap(place);
    TestGameServer::Frames([] { return Game().Combat->CurrentStage != CombatManager::Stage::PreCombat; });
  }
  static bool IsPlaying() { return !Scenes::All<QorvCinematicsStage>().empty(); }
  static void WaitForCinematic() {
    TestGameServer::Frames([] { return !IsPlaying(); });
    ASSERT_TRUE(IsPlaying());
  }
  static void WaitForBubble() {
    WaitForCinematic();
    TestGameServer::Frames([] { return !CinematicDialogWindow::Current(); });
    ASSERT_TRUE(CinematicDialogWindow::Current());
  }
  // Reloads the player, either visibly after a lost connection or in the background. Afterwards the player must be at
  // home, without any remains of the fight.
  void ReloadPlayer(bool a_isLost) const {
    QorvSimClient& client = QorvSimClient::Get();
    const Ref<PlayerData> before = client.PlayerDataContainer;
    client.ReconnectingPlayer = a_isLost;
    client.ReloadPlayerData(false, a_isLost, a_isLost);
    Wait([&] { return client.PlayerDataContainer == before || client.ReconnectingPlayer; });
    TestGameServer::Pass(5);
    ASSERT_FALSE(IsPlaying() || CinematicDialogWindow::Current());
    EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::OutOfCombat);
    EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<CinematicHUDUI>());
    EXPECT_TRUE(QorvSimCamera::Instance()->Enabled());
    EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Attack"));
  }
  // Taps until the cinematic is over. Returns the number of speech bubbles.
  static size_t TapThrough() {
    std::set<uint32_t> bubbles;
    for (int taps = 0; taps < 60 && MainUICanvas::Instance()->Owner().GetInChildren<CinematicHUDUI>(); ++taps) {
      TestGameServer::Pass(1.25f);
      const CinematicDialogWindow* bubble = CinematicDialogWindow::Current();
      if (!bubble) continue;
      bubbles.insert(bubble->Id());
      TapPixel({568, 250});
    }
    return bubbles.size();
  }

  void SkipIntroAndWin() const {
    OpenRegion();
    Attack();
    WaitForCinematic();
    TestGameServer::Pass(1);
    Seen<CinematicHUDUI>().Press("Skip");
    TestGameServer::Pass(4);
    BeginFight();
    Fight(-14, 0);
    EXPECT_GT(combat.StarsAwarded, 0);
  }
  // Returns true if taps lead from here to the map or to the player's town.
  bool ReturnsToMapOrTown() const {
    const auto isThere = [this] {
      const bool isHome = !TownClientManager::Get().ViewingRemoteTown() && !Map().MapIsOpen();
      return combat.CurrentStage == CombatManager::Stage::OutOfCombat && (Map().MapIsOpen() || isHome);
    };
    for (int taps = 0; !isThere() && taps < 60; ++taps) {
      TestGameServer::Pass(1.5f);
      TapPixel({568, taps % 2 == 0 ? 130.0f : 430.0f});
    }
    return isThere() && !IsPlaying();
  }

  // Everything that a cinematic changes and must restore.
  struct View {
    float angle;
    float scale;
    bool moves;
    bool shines;
    bool isHudSeen;
    bool operator==(const View&) const = default;
  };
  static View CurrentView() {
    const QorvSimCamera& camera = *QorvSimCamera::Instance();
    const auto* hud = MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
    return {Camera::Main() ? Camera::Main()->fieldOfView : 0, camera.Owner().LocalScale().x, camera.Enabled(),
            TownClientManager::Get().SceneLight()->Enabled(), hud && hud->Owner().LocalScale().x > 0.5f};
  }

  const CombatManager& combat = *Current::Combat();
};

}  // namespace

TEST_F(CinematicJourneyTest, PlaysIntroFightAndOutroByTaps) {
  OpenRegion();
  Attack();
  WaitForCinematic();
  EXPECT_GE(TapThrough(), 3u);
  TestGameServer::Pass(4);
  EXPECT_FALSE(IsPlaying());
  EXPECT_EQ(CurrentView(), (View{CurrentView().angle, 1, true, true, true}));
  EXPECT_NEAR(CurrentView().angle, 20, 0.1f);

  BeginFight();
  Fight(-14, 0);
  ASSERT_GT(combat.StarsAwarded, 0);
  WaitForCinematic();
  EXPECT_GE(TapThrough(), 3u);
  TestGameServer::Frames([] { return !MainUICanvas::Instance()->Owner().GetInChildren<CombatSummaryUI>(); });
  TestGameServer::Pass(8);
  EXPECT_FALSE(IsPlaying()) << "must be released behind the summary";
  for (int taps = 0; !Map().MapIsOpen() && taps < 60; ++taps) {
    TestGameServer::Pass(1.5f);
    TapPixel({568, 130});
  }
  Wait([] { return !Map().MapIsOpen(); });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
}

TEST_F(CinematicJourneyTest, SkipsAtAnyTime) {
  OpenRegion();
  Attack();
  WaitForCinematic();
  const auto music = [] { return PlaylistController::Find("PlaylistController_Idle")->Current()->name; };
  CinematicsStage& stage = *Scenes::All<QorvCinematicsStage>().front();
  stage.PlayMusic("Explore_Map");
  EXPECT_EQ(music(), "Explore_Map");
  stage.StopMusic();
  EXPECT_EQ(music(), "Explore_Idle");
  TestGameServer::Pass(1);
  Seen<CinematicHUDUI>().Press("Skip");
  TestGameServer::Pass(4);
  const View sight = CurrentView();
  EXPECT_EQ(sight, (View{sight.angle, 1, true, true, true}));
  // Skips the intro repeatedly, a little later each time. Some taps may already have advanced it.
  CombatManager& fight = *Current::Combat();
  for (int moment = 0; moment < 50; ++moment) {
    SCOPED_TRACE(moment);
    const auto onComplete = [&fight](CinematicResponse a_response) { fight.OnIntroCinematicComplete(a_response); };
    fight.PlayCinematic(fight.LastPOIData()->m_introCinematic, *fight.LastPOIData(), onComplete, false, false);
    for (int step = 0; step < moment; ++step) {
      TestGameServer::Pass(0.25f);
      if (CinematicDialogWindow* bubble = CinematicDialogWindow::Current()) bubble->OnContinueButton();
    }
    fight.SkipCurrentCinematic();
    TestGameServer::Pass(3);
    ASSERT_FALSE(IsPlaying() || CinematicDialogWindow::Current());
    ASSERT_EQ(CurrentView(), sight);
  }
}

TEST_F(CinematicJourneyTest, ReturnsHomeAfterReconnecting) {
  OpenRegion();
  Tap(Map().CurrentRegion()->RegionMap()->GetPOINode(c_point)->Owner().FindChild("Touch")->Position());
  ReloadPlayer(true);
  OpenRegion();
  Attack();
  WaitForBubble();
  ReloadPlayer(true);
}

TEST_F(CinematicJourneyTest, EndsWhenPlayerIsReloadedInBackground) {
  OpenRegion();
  Attack();
  WaitForBubble();
  ReloadPlayer(false);
  OpenRegion();
  Attack();
  TestGameServer::Pass(4);
  BeginFight();
  Fight(-14, 0);
  WaitForBubble();
  ReloadPlayer(false);
}

TEST_F(CinematicJourneyTest, DelaysOutroUntilResultArrives) {
  server.Disturb({.call = "RegisterPvEBattle", .what = Fault::Hold});
  TestGameServer::SetSilent("RegisterPvEBattle", true);
  SkipIntroAndWin();
  TestGameServer::Pass(5);
  EXPECT_FALSE(IsPlaying());
  EXPECT_TRUE(LoadingPopupUI::Instance());
  server.Release("RegisterPvEBattle");
  TestGameServer::SetSilent("RegisterPvEBattle", false);
  WaitForCinematic();
  EXPECT_FALSE(LoadingPopupUI::Instance());
  TapThrough();
  EXPECT_TRUE(ReturnsToMapOrTown());
}

TEST_F(CinematicJourneyTest, ShowsButtonsOfReplayAfterOutro) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  SkipIntroAndWin();
  WaitForCinematic();
  TapThrough();
  ASSERT_TRUE(ReturnsToMapOrTown());
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(5);
  Seen<DefenseRewardsUI>().Press("Buttons/Watch");
  Wait([&] { return !combat.InCombat(); });
  Seen<CombatHUDUI>().Press("Battle/End");
}

TEST_F(CinematicJourneyTest, ContinuesAfterRefusedResult) {
  server.Disturb({.call = "RegisterPvEBattle", .what = Fault::Refuse, .code = 1, .text = "BadParameters"});
  SkipIntroAndWin();
  EXPECT_TRUE(ReturnsToMapOrTown());
  ExpectSameOn(server);  // without stars and mission progress
}

TEST_F(CinematicJourneyTest, StartsFightIfCinematicCannotLoad) {
  CombatCinematicCompleteAction lesson;  // completes when the cinematic ends
  lesson.Start();
  int errors = 0;
  CinematicStage::CinematicCompleteEvent.Add(nullptr, [&](CinematicResponse a_response) {
    errors += a_response == CinematicResponse::CINEMATIC_ERROR ? 1 : 0;
  });
  struct NoStage final : CinematicPort {
    bool IsAvailable(int32_t a_assetID) const override { return a_assetID > 0; }
  } none;
  const CinematicPort::Installation installed(none);
  OpenRegion();
  Attack();
  TestGameServer::Pass(6);
  EXPECT_EQ(errors, 1);
  EXPECT_EQ(lesson.CheckResult(nullptr), StatefulAction::Succeeded);
  BeginFight();
  CinematicStage::CinematicCompleteEvent.Clear();
}

struct InterruptedCinematicTest : Restarts {
  InterruptedCinematicTest()
      : Restarts({.players = {"Trained"},
                  .content = Journey::ContentWith({Journey::StrongArmy(), CinematicJourneyTest::HasWon()})}) {}
};

// The program ends during the intro.
TEST_F(InterruptedCinematicTest, RepeatsIntroAfterRestart) {
  for (int run = 0; run < 2; ++run) {
    Play([] {
      CinematicJourneyTest::OpenRegion();
      CinematicJourneyTest::Attack();
      CinematicJourneyTest::WaitForCinematic();
      TestGameServer::Frames([] { return !CinematicDialogWindow::Current(); });
      EXPECT_TRUE(CinematicDialogWindow::Current());
      _exit(testing::Test::HasFailure() ? 1 : 0);
    });
  }
}

}  // namespace qorv
