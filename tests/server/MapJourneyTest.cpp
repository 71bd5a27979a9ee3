// The player's way from his town to the maps, into a fight and back.
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "client/world/Meteors.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/device/Network.h"
#include "engine/sound/Playlists.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/CSRActions.h"
#include "platform/pools/PrefillHelper.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "tests/server/Journey.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/ranks/ConfirmPvPBrochureUI.h"
#include "ui/ranks/RankLeaderboardUI.h"
#include "ui/ranks/RankVictoryPointView.h"
#include "ui/safes/MeteorResetPopup.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

std::string Digits(std::string a_text) {
  std::erase_if(a_text, [](char a_sign) { return a_sign < '0' || a_sign > '9'; });
  return a_text;
}

constexpr int32_t c_meteorPause = 9 * 3600;  // seconds; after this time, new meteors are due

struct MapJourneyTest : Journey {
  explicit MapJourneyTest(const LocalServer::Options& a_server = {.players = {"Trained"}}) : Journey(a_server) {}

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static TestScreen Buttons() { return TestScreen(TownHUDUI::Instance()); }
  static std::string Music() {
    const PlaylistController* music = PlaylistController::Find("PlaylistController_Idle");
    return music && music->Current() ? music->Current()->name : "";
  }
  // Fetches all meteors, and waits until the server has stored this.
  static void FetchMeteors() {
    for (const Ref<MapPOIData>& point : Meteors::Active()) {
      Game().Player->UpdatePeriodicPOICompletionState(*point->Template(), true);
    }
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(1);
    ASSERT_TRUE(Meteors::Active().empty());
  }
  static void OpenRegion() {
    Buttons().Press("Attack");
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
    ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
    Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
    ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  }
  // Each tap continues in the summary and the safes.
  static void TapThroughResults() {
    for (int taps = 0; !Map().MapIsOpen() && taps < 60; ++taps) {
      TestGameServer::Pass(1.5f);
      TapPixel({568, 130});
    }
    Wait([] { return !Map().MapIsOpen(); });
  }
  void GiveUp() const {
    Seen<CombatHUDUI>().Press("Battle/End");
    TestGameServer::Pass(2);
    screens.Press("QorvPlatformMessageBox(Clone)/Go");
  }
  static void ReloadPlayer(bool a_isResync) {
    QorvSimClient& client = QorvSimClient::Get();
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, a_isResync, a_isResync);
    Wait([&] { return client.ReconnectingPlayer; });
  }
  // Starts a reload in the background, as after a purchase: nothing covers the game until the response arrives.
  void AskForPlayer() const {
    server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
    TestGameServer::SetSilent("LoadPlayerData", true);
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
  }
  void LetPlayerCome() const {
    server.Release("LoadPlayerData");
    TestGameServer::SetSilent("LoadPlayerData", false);
  }
  // Attacks the first point of the region, up to the start of the fight.
  void Attack() {
    Tap(Node(1).Owner().FindChild("Touch")->Position());
    BeginFight();
    ASSERT_TRUE(combat.LastPOI());
  }

  static POINode& Node(int32_t a_point) { return *Map().CurrentRegion()->RegionMap()->GetPOINode(a_point); }

  const CombatManager& combat = *Current::Combat();
  const TestScreen screens{&MainUICanvas::Instance()->Owner()};
};
struct StrongPlayerTest : MapJourneyTest {
  StrongPlayerTest() : MapJourneyTest({.players = {"Trained"}, .content = ContentWith({StrongArmy()})}) {}
};
// The town can reach its next level, at which there is room for a second meteor.
struct GrowingTownMapTest : MapJourneyTest {
  GrowingTownMapTest()
      : MapJourneyTest({.players = {"Trained"},
                        .content = ContentWith({{"Trained", R"("Version": 1,)",
                                                 R"("Version": 1, "m_XP": {"m_level": 2, "m_points": 3000},)"}})}) {}
};
struct FreePlacesTest : StrongPlayerTest, testing::WithParamInterface<int32_t> {};
struct AttackOnRivalTest : MapJourneyTest {
  explicit AttackOnRivalTest(
      const std::vector<Edit>& a_edits = {StrongArmy(), {"Rival", "\"picture\": \"Rival\"", "\"picture\": \"Hamlet\""}})
      : MapJourneyTest({.players = {"Trained", "Rival"}, .content = ContentWith(a_edits)}) {}
  static void OpenBrochure() {
    Tap(Map().WorldMapObject()->GetRegion(0)->Owner().Position());
    TestGameServer::Pass(2);
  }
  void ScoutFromBrochure() const {
    screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
    Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  }
  // Gives up the duel before the attack, and returns to the town.
  void ReturnFromDuel() const {
    Seen<CombatHUDUI>().Press("Scouting/Leave/Retreat");
    TestGameServer::Pass(2);
    screens.Press("QorvPlatformMessageBox(Clone)/Go");
    TestGameServer::Pass(3);
    screens.Press("PVPMessageUI(Clone)/Window/Foot/Send");
    TapThroughResults();
    EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
    SeenScreen::PressBack();  // closes the tips after a defeat
    TestGameServer::Pass(1);
    Buttons().Press("Buttons/Home");
    Wait([] { return Map().MapIsOpen(); });
  }
};
// The opponent's town has a landscape of its own, which must be loaded first.
struct DistantRivalTest : AttackOnRivalTest {
  DistantRivalTest()
      : AttackOnRivalTest({StrongArmy(), {"Rival", "\"Version\": 1,", "\"Version\": 1, \"Environment\": 1,"}}) {}
};

}  // namespace

TEST_F(MapJourneyTest, ReturnsToMapAfterLostFight) {
  OpenRegion();
  EXPECT_EQ(Music(), "Explore_Map");
  Attack();
  GiveUp();
  TestGameServer::Pass(10);
  screens.Press("CombatSummaryUI(Clone)/Leave");
  Wait([] { return !Map().MapIsOpen(); });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);

  SeenScreen::PressBack();  // closes the tips after a defeat
  TestGameServer::Pass(1);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  SeenScreen::PressBack();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Buttons().Press("Buttons/Home");
  Wait([] { return Map().MapIsOpen(); });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_EQ(Music(), "Explore_Idle");
  EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  EXPECT_FALSE(TownClientManager::Get().IsLoadingTown());
}

TEST_F(MapJourneyTest, DeselectsUnusedPowerAfterFight) {
  OpenRegion();
  Attack();
  const auto power = New<CombatPower>(New<CombatPowerTemplate>(), 1);
  InputManager::Get().OnPowerSelected(power.Get());
  GiveUp();
  TestGameServer::Pass(10);
  screens.Press("CombatSummaryUI(Clone)/Leave");
  Wait([] { return !Map().MapIsOpen(); });
  SeenScreen::PressBack();  // closes the tips after a defeat
  TestGameServer::Pass(1);
  SeenScreen::PressBack();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  TestGameServer::Pass(5);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
}

TEST_F(MapJourneyTest, ReturnsHomeIfReloadedWhileMapOpens) {
  for (const bool isResync : {true, false}) {
    OpenRegion();
    SeenScreen::PressBack();
    TestGameServer::Frames([] { return !LoadingScreen::IsShown(); });
    ReloadPlayer(isResync);
    EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
    EXPECT_FALSE(Map().LoadingMap);
    EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  }
  OpenRegion();
}

TEST_F(MapJourneyTest, OpensMapIfReloadHidesLoadingScreen) {
  AskForPlayer();
  Buttons().Press("Attack");
  EXPECT_FALSE(LoadingScreen::IsHidden() || LoadingScreen::IsShown());
  LetPlayerCome();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
}

TEST_F(MapJourneyTest, ShowsReloadedPlayerOnMapThatIsOpening) {
  OpenRegion();
  SeenScreen::PressBack();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  AskForPlayer();
  Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  TestGameServer::Step(0.05f);
  EXPECT_FALSE(LoadingScreen::IsHidden() || LoadingScreen::IsShown());
  LetPlayerCome();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  ASSERT_TRUE(Map().CurrentRegion());
  EXPECT_EQ(Map().CurrentRegion()->Data(), Game().Player->Map->GetRegion(1));
}

TEST_F(MapJourneyTest, ReturnsHomeWhenBackgroundReloadEnds) {
  const std::vector<std::function<bool()>> moments{
      [] { return !LoadingScreen::IsHidden(); },
      [] { return LoadingScreen::IsShown(); },
      [&] { return combat.CurrentStage == CombatManager::Stage::PreCombat; },
      [&] {
        if (combat.CurrentStage != CombatManager::Stage::PreCombat) return false;
        TestGameServer::Pass(1);
        Seen<CombatHUDUI>().Press("Scouting/Attack");
        TestGameServer::Pass(2);
        return true;  // the declaration of the attack is pending
      },
  };
  for (size_t i = 0; i < moments.size(); ++i) {
    SCOPED_TRACE(i);
    OpenRegion();
    const Ref<PlayerData> before(PlayerData::Current());
    AskForPlayer();
    Tap(Node(1).Owner().FindChild("Touch")->Position());
    TestGameServer::Frames([&] { return !moments[i](); });
    LetPlayerCome();
    TestGameServer::Frames([&] { return PlayerData::Current() == before; });
    TestGameServer::Pass(5);
    EXPECT_TRUE(LoadingScreen::IsHidden());
    EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
    EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::OutOfCombat);
    EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
    ASSERT_TRUE(Buttons().IsShown("Attack"));
  }
}

TEST_F(MapJourneyTest, DelaysReloadUntilFightIsOver) {
  OpenRegion();
  Attack();
  QorvSimClient& client = QorvSimClient::Get();
  const Ref<PlayerData> before = client.PlayerDataContainer;
  client.ReloadWhenIdle();
  TestGameServer::Pass(3);
  EXPECT_TRUE(combat.InCombat());
  GiveUp();
  TestGameServer::Pass(10);
  EXPECT_EQ(client.PlayerDataContainer, before);
  screens.Press("CombatSummaryUI(Clone)/Leave");
  Wait([&] { return client.PlayerDataContainer == before; });
  EXPECT_NE(client.PlayerDataContainer, before);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_TRUE(LoadingScreen::IsHidden());
}

TEST_F(MapJourneyTest, ChangesMusicWhenTownHallIsDestroyed) {
  OpenRegion();
  Attack();
  const PlaylistController& tension = *PlaylistController::Find("PlaylistController_Tension");
  TestGameServer::Pass(3);
  EXPECT_EQ(tension.volume, 0);
  BuildingInstance* hall = Game().CurrentTown->GetBuildingByIdentifier(BuildingTemplate::TOWN_HALL_IDENTIFIER);
  ASSERT_TRUE(hall);
  hall->HP = hall->MaxHP() / 3;
  TestGameServer::Pass(3);
  EXPECT_EQ(tension.volume, 1);
}

TEST_F(MapJourneyTest, AllowsNewAttackIfReloadedAfterLostFight) {
  constexpr const char* c_summary = "CombatSummaryUI(Clone)";
  const std::string leave = std::string(c_summary) + "/Leave";
  for (const bool hasLeft : {false, true}) {
    OpenRegion();
    Attack();
    GiveUp();
    if (!hasLeft) ReloadPlayer(true);
    TestGameServer::Frames([&] { return !screens.IsShown(c_summary); });
    TestGameServer::Pass(4);
    screens.IsShown(leave) ? screens.Press(leave)
                           : TapPixel({568, 130});  // some summaries have no button and close with a tap anywhere
    if (hasLeft) ReloadPlayer(true);
    TestGameServer::Pass(10);
    if (!hasLeft) SeenScreen::PressBack();  // closes the tips after a defeat
    TestGameServer::Pass(2);
    EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
    EXPECT_TRUE(Buttons().IsShown("Attack"));
  }
}

TEST_F(MapJourneyTest, OpensMapAfterRefusedBatch) {
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .code = 1, .text = "BadParameters"});
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
}

TEST_F(MapJourneyTest, BlocksTapsUntilNewMeteorsArrive) {
  constexpr int32_t c_crater = 4;
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Game().Player->UpdatePeriodicPOICompletionState(*WorldMapManager::Get().GetPOITemplate(c_crater), true);
  const std::string call = "ForceResetPeriodicPOIController";
  server.Disturb({.call = call, .what = Fault::Hold});
  TestGameServer::SetSilent(call, true);
  Buttons().Press("Side/Meteors");
  TestGameServer::Pass(2);
  Seen<MeteorResetPopup>().Press("Now");
  TestGameServer::Pass(2);
  EXPECT_TRUE(LoadingPopupUI::Instance());
  EXPECT_NE(Buttons().SeenScreen::Press("Side/Meteors"), "");
  server.Release(call);
  TestGameServer::SetSilent(call, false);
  TestGameServer::Pass(2);
  EXPECT_FALSE(LoadingPopupUI::Instance());
}

TEST_F(MapJourneyTest, ChargesNothingForMeteorsThatAreDue) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  FetchMeteors();
  const int32_t gems = PlayerData::Current()->Info->GetResourceBalance(Enums::RTYPE::TP);
  Buttons().Press("Side/Meteors");
  TestGameServer::Pass(2);
  server.Forward(c_meteorPause);
  Seen<MeteorResetPopup>().Press("Now");
  TestGameServer::Pass(5);
  EXPECT_EQ(PlayerData::Current()->Info->GetResourceBalance(Enums::RTYPE::TP), gems);
  ASSERT_FALSE(Meteors::Active().empty());
  EXPECT_TRUE(Meteors::Active()[0]->WorldPeriodicPOIViewed()) << "it must fall on the open map";
  ExpectSameOn(server);
}

TEST_F(GrowingTownMapTest, ReceivesMeteorOfNewLevelAtOnce) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  TestGameServer::Pass(1);
  ASSERT_EQ(Meteors::Active().size(), 1U);
  ASSERT_TRUE(PlayerData::Current()->Town->XP->LevelUp());
  TestGameServer::Pass(2);
  EXPECT_EQ(Meteors::Active().size(), 2U) << "otherwise, the player pays for it in the window for new meteors";
}

constexpr float c_syncInterval = 46;  // seconds until the client knows the server's new time

TEST_F(MapJourneyTest, MeteorsThatAreDueArriveInTownButNotInFight) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  FetchMeteors();
  server.Forward(c_meteorPause);
  Game().Combat->CurrentStage = CombatManager::Stage::PreCombat;
  TestGameServer::Pass(c_syncInterval + 5);
  EXPECT_TRUE(Meteors::Active().empty());
  Game().Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  TestGameServer::Pass(3);
  EXPECT_FALSE(Meteors::Active().empty());
}

// Otherwise, an error would interrupt the player.
TEST_F(MapJourneyTest, MeteorsThatAreDueWaitForConnection) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  FetchMeteors();
  Game().Combat->CurrentStage = CombatManager::Stage::PreCombat;
  server.Forward(c_meteorPause);
  TestGameServer::Pass(c_syncInterval + 5);
  Network::SetKind(NetworkKind::None);
  TestGameServer::Pass(6);  // until the client has noticed it
  Game().Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  TestGameServer::Pass(3);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
  Network::SetKind(NetworkKind::Local);
  Wait([] { return Meteors::Active().empty(); });
  EXPECT_FALSE(Meteors::Active().empty());
}

TEST_F(MapJourneyTest, MeteorsThatAreDueFallOnOpenMap) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  FetchMeteors();
  server.Forward(c_meteorPause);
  TestGameServer::Pass(c_syncInterval + 5);
  ASSERT_FALSE(Meteors::Active().empty());
  EXPECT_TRUE(Meteors::Active()[0]->WorldPeriodicPOIViewed());
}

TEST_F(MapJourneyTest, WindowsOfTownShowMeteorsThatAreDue) {
  const WorldMapClientManager::IgnoreUnlockRequirements isOpen;  // the points with the meteors
  const auto openLater = [&](const char* a_button) {
    FetchMeteors();
    server.Forward(c_meteorPause);
    TestGameServer::Pass(c_syncInterval);
    Buttons().Press(a_button);
    TestGameServer::Pass(3);
    EXPECT_FALSE(Meteors::Active().empty()) << a_button;
  };
  openLater("Side/Newspaper");
  EXPECT_FALSE(Seen<NewspaperUI>().IsShown("Towns/Clear"));
  Seen<NewspaperUI>().Press("Close");
  TestGameServer::Pass(2);
  openLater("Side/Meteors");
  EXPECT_FALSE(Seen<MeteorResetPopup>().IsShown("Now"));
  EXPECT_NE(Seen<MeteorResetPopup>().Text("Next/Time"), "0s");
}

TEST_F(StrongPlayerTest, UnlocksNextPointsAfterVictory) {
  OpenRegion();
  EXPECT_FALSE(Node(3).POIData()->IsUnlocked());
  Attack();
  Fight();
  ASSERT_GE(combat.StarsAwarded, 2);
  TestGameServer::Pass(12);
  EXPECT_TRUE(screens.IsShown("CombatSummaryUI(Clone)/Victory"));

  TapThroughResults();
  TestGameServer::Pass(5);  // the flying coins have arrived
  ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  EXPECT_GE(Node(1).POIData()->HighestRewardCollected(), 2);
  EXPECT_TRUE(Node(3).POIData()->IsUnlocked());
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::TP}) {
    const ResourceBarPanel& bar = *ResourceHUD::Get().GetResourceBar(type);
    EXPECT_EQ(bar.CurrentTextValue(), PlayerData::Current()->Info->GetResourceBalance(type));
  }

  // The server must have counted the same number of stars.
  const auto won = [] { return PlayerMissionData::GetNonDailyMissionInstance(151)->Progress(); };
  const int32_t counted = won();
  EXPECT_GT(counted, 0);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(2);
  EXPECT_EQ(won(), counted);
}

TEST_F(StrongPlayerTest, KeepsBestResultAfterWorseFight) {
  OpenRegion();
  for (const int32_t stars : {3, 1}) {
    Attack();
    Fight(14, 3, stars);
    EXPECT_EQ(combat.StarsAwarded, stars);
    if (combat.InCombat()) GiveUp();
    TestGameServer::Pass(12);
    TapThroughResults();
    EXPECT_EQ(Node(1).POIData()->HighestRewardCollected(), 3);
    ExpectSameOn(server);
  }
}

// The last free place is kept for the safe of the next duel.
TEST_P(FreePlacesTest, OpensSafesAtOnceInsteadOfTakingLastPlace) {
  constexpr int32_t c_silver = 12;
  const PlayerInfoData& info = *PlayerData::Current()->Info;
  while (info.Locksmith->SafeCount() < info.Locksmith->MaxCapacity() - GetParam()) {
    const auto action = New<CSRAddSafeAction>();
    action->m_safeID = c_silver;
    ServerActionManager::SendAction(action);
    info.Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(c_silver), 1));
  }
  const int32_t gold = info.GetResourceBalance(Enums::RTYPE::GOLD);
  OpenRegion();
  Attack();
  Fight();
  ASSERT_EQ(combat.StarsAwarded, 3);
  TestGameServer::Pass(12);
  EXPECT_FALSE(screens.IsShown("QorvPlatformMessageBox(Clone)"));
  std::set<std::string> names;
  for (int taps = 0; !Map().MapIsOpen() && taps < 60; ++taps) {
    TestGameServer::Pass(1.5f);
    TapPixel({568, 130});
    if (SafeOpenUI::IsOpen()) names.insert(screens.Text("SafeOpenUI(Clone)/Title/Name"));
  }
  EXPECT_EQ(names.size(), 3);  // one safe for each star
  EXPECT_GT(PlayerData::Current()->Info->GetResourceBalance(Enums::RTYPE::GOLD), gold);
  const Locksmith& locksmith = *PlayerData::Current()->Info->Locksmith;
  EXPECT_EQ(locksmith.MaxCapacity() - locksmith.SafeCount(), GetParam());
  ExpectSameOn(server);
}
INSTANTIATE_TEST_SUITE_P(Places, FreePlacesTest, testing::Values(0, 1));

// The reload has destroyed the map that was open last.
TEST_F(AttackOnRivalTest, ReturnsFromDuelAfterReloadOnMap) {
  OpenRegion();
  ReloadPlayer(true);
  WorldRegionTownNameHUDUI::Get().PvPButtonClicked();  // as the safes' panel does
  TestGameServer::Pass(2);
  ScoutFromBrochure();
  ReturnFromDuel();
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
}

// The reload closes the map, but not the page that leads to the duel.
TEST_F(AttackOnRivalTest, ShowsNewspaperAfterDuel) {
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  OpenBrochure();
  PlayerData::Current()->Info->SetNewspaperLastSeen(TimeUtility::Server() - TimeSpan::FromDays(1));
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(2);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(5);
  ScoutFromBrochure();
  EXPECT_FALSE(Seen<NewspaperUI>().IsOpen());
  ReturnFromDuel();
  EXPECT_TRUE(Seen<NewspaperUI>().IsOpen());
}

TEST_F(AttackOnRivalTest, ShowsTownButtonsIfReloadedAtReplayEnd) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  OpenRegion();
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(3);
  Seen<DefenseRewardsUI>().Press("Buttons/Watch");
  Wait([&] { return !combat.InCombat(); });
  GiveUp();
  QorvSimClient::Get().ReconnectingPlayer = true;
  ServerActionManager::ForceRestart();
  Wait([] { return Game().CurrentTown != Game().PlayerTown; });
  TestGameServer::Pass(5);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  if (Seen<DefenseRewardsUI>().IsOpen()) SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_TRUE(Buttons().IsShown("Attack"));
}

TEST_F(AttackOnRivalTest, ReturnsToMapIfReplayCannotStart) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(3);
  Game().PlayerTown->PendingResults.at(0)->m_replayData = New<BattleRecording>();  // without a town and an army
  const int32_t seed = Game().Random->Seed;
  Seen<DefenseRewardsUI>().Press("Buttons/Watch");
  TestGameServer::Pass(5);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
  EXPECT_FALSE(combat.ForceReturnToTown);  // would also apply to the next fight
  EXPECT_EQ(Game().Random->Seed, seed);
}

TEST_F(AttackOnRivalTest, StaysHomeIfReloadedBeforeDuelSearch) {
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  OpenBrochure();
  AskForPlayer();
  const Ref<PlayerData> before(PlayerData::Current());
  screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
  EXPECT_FALSE(LoadingScreen::IsShown());
  LetPlayerCome();
  TestGameServer::Frames([&] { return PlayerData::Current() == before; });
  TestGameServer::Pass(5);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::OutOfCombat);
  EXPECT_EQ(TownClientManager::Get().TownMode(), TownMode::Home);
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
}

TEST_F(DistantRivalTest, StaysHomeIfReloadedWhileOpponentLoads) {
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  OpenBrochure();
  PrefillHelper::DelayAsyncCacheAndPrefill(true);
  screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
  TestGameServer::Frames([] { return Game().CurrentTown == Game().PlayerTown; });
  EXPECT_TRUE(TownClientManager::Get().IsLoadingTown());
  ReloadPlayer(false);
  PrefillHelper::DelayAsyncCacheAndPrefill(false);
  TestGameServer::Pass(5);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::OutOfCombat);
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
}

TEST_F(AttackOnRivalTest, RewardsCheatedFightsOnlyAtPoints) {
  const auto record = [&] { return server.Record(QorvUserManager::LocalPlayerHandleID()); };
  BuildingInstance::DebugDamageFactor = 2;
  OpenRegion();
  Attack();
  Fight();
  ASSERT_GE(combat.StarsAwarded, 2);
  TestGameServer::Pass(12);
  const Json region = record()["MapData"]["RegionsData"][0];
  EXPECT_TRUE(std::ranges::any_of(region["POI"].Items(),
                                  [&](const Json& a_point) { return a_point["RWD"].AsInt() == combat.StarsAwarded; }));
  EXPECT_EQ(server.Log("fight rejected"), std::vector<std::string>());

  TapThroughResults();
  SeenScreen::PressBack();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  OpenBrochure();
  screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
  BeginFight();
  Fight();
  ASSERT_GE(combat.StarsAwarded, 2);
  TestGameServer::Pass(12);
  EXPECT_EQ(record()["PvP"]["Shared"]["ELO"].AsInt(), 1000);
  EXPECT_EQ(server.Log("fight rejected").size(), 1U);
}

TEST_F(StrongPlayerTest, HidesResourceBarsBelowTwoBoxesInFight) {
  OpenFirstPoint();
  BeginFight();
  for (int boxes = 1; boxes <= 2; ++boxes) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Mail", "Expired"));
    TestGameServer::Pass(1);
    EXPECT_FALSE(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->Owner().Shown()) << boxes;
  }
}

TEST_F(AttackOnRivalTest, RaisesRankAndRatingAfterVictory) {
  const PvPData& standing = *PlayerData::Current()->PvP;
  const int32_t rating = standing.DisplayELO();
  const std::pair rank(standing.CurrentBandID(), standing.VictoryPoints);
  const int32_t safes = PlayerData::Current()->Info->Locksmith->SafeCount();
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  OpenBrochure();
  screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
  BeginFight();
  Fight();
  ASSERT_GE(combat.StarsAwarded, 2);
  TestGameServer::Pass(12);
  screens.Press("PVPMessageUI(Clone)/Window/Foot/Send");
  for (int taps = 0; combat.CurrentStage != CombatManager::Stage::OutOfCombat && taps < 60; ++taps) {
    TestGameServer::Pass(1.5f);
    TapPixel({568, 130});
  }
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  const int32_t risen = PlayerData::Current()->PvP->DisplayELO();
  EXPECT_GT(risen, rating);
  EXPECT_EQ(PlayerData::Current()->Info->Locksmith->SafeCount(), safes + 1)
      << "the safe that was shown before the fight";

  EXPECT_EQ(Digits(screens.Text("Trophies/Amount")), std::to_string(risen));
  screens.Press("Buttons/Defence");
  TestGameServer::Pass(3);
  screens.Press("DefenseRewardsUI(Clone)/Window/Pages/Crates/Averages/Boards");
  TestGameServer::Pass(10);
  const auto* board = MainUICanvas::Instance()->Owner().GetInChildren<RankLeaderboardUI>();
  ASSERT_TRUE(board);
  EXPECT_EQ(Digits(TestScreen(board).Text("GuildMemberEntry(Clone)/Score")), std::to_string(risen));

  for (int screen = 0; screen < 2; ++screen) {
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
  OpenBrochure();
  const TestScreen brochure = Seen<ConfirmPvPBrochureUI>();
  EXPECT_EQ(Digits(brochure.Text("Rating")), std::to_string(risen));
  const auto points = brochure.Top()->GetAllInChildren<RankVictoryPointView>();
  const std::pair newRank(PlayerData::Current()->PvP->CurrentBandID(), PlayerData::Current()->PvP->VictoryPoints);
  EXPECT_GT(newRank, rank);
  EXPECT_EQ(brochure.Text("Rank/Level"), std::to_string(newRank.first));
  EXPECT_EQ(std::ranges::count_if(points, &RankVictoryPointView::On), newRank.second);
}

}  // namespace qorv
