// A player's way from his town over the maps into a fight and home again, by fingers alone.
#include <filesystem>

#include "client/town/TownClientManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/sound/Playlists.h"
#include "server/Journey.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/GridData.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PvPData.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/ranks/RankLeaderboardUI.h"

namespace qorv {
namespace {

// The content with a new player whose fighters have that level, and a rival who lives in the first point's town.
std::string ContentWithLevel(int32_t a_level) {
  namespace fs = std::filesystem;
  const std::string folder = Folders::Cache() + "/content";
  fs::create_directories(folder + "/players");
  for (const fs::directory_entry& entry : fs::directory_iterator("content")) {
    const fs::path link = folder / entry.path().filename();
    if (!fs::exists(link)) fs::create_symlink(fs::absolute(entry.path()), link);
  }
  std::string player = Files::Read("content/players/New.json");
  for (size_t at = 0; (at = player.find("\"LVL\": 1,", at)) != std::string::npos; ++at) {
    player.replace(at, 9, "\"LVL\": " + std::to_string(a_level) + ",");
  }
  Files::Replace(folder + "/players/New.json", player);
  std::string rival = Files::Read("content/players/Rival.json");
  rival.replace(rival.find("\"picture\": \"Rival\""), 18, "\"picture\": \"Hamlet\"");
  Files::Replace(folder + "/players/Rival.json", rival);
  return folder;
}

std::string Digits(std::string a_text) {
  std::erase_if(a_text, [](char a_sign) { return a_sign < '0' || a_sign > '9'; });
  return a_text;
}

struct MapJourneyTest : Journey {
  explicit MapJourneyTest(const LocalServer::Options& a_server = {.players = {"New"}}) : Journey(a_server) {}

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static TestScreen Buttons() { return TestScreen(TownHUDUI::Instance()); }
  static std::string Music() {
    const PlaylistController* music = PlaylistController::Find("PlaylistController_Idle");
    return music && music->Current() ? music->Current()->name : "";
  }
  static void OpenRegion() {
    Buttons().Press("Attack");
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
    ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
    Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
    ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  }
  // The first point of the region, up to the beginning of the fight.
  void Attack() {
    Tap(Node(1).Owner().FindChild("Touch")->Position());
    BeginFight();
    ASSERT_TRUE(combat.LastPOI());
  }
  void BeginFight() {
    Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
    fight = TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>());
    fight.Press("Scouting/Attack");
    Wait([&] { return !combat.InCombat(); });
    ASSERT_TRUE(combat.InCombat());
  }
  // Sends whoever there is energy for, until the fight is over.
  void Fight() {
    const BattleSquadPanel& army = *fight.Get<CombatHUDUI>()->GetBattleSquadPanel();
    const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();  // behind the town
    BringIntoView(place);
    int sent = 0;
    for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) {
      const Ref<BattleSquadEntry> next = army.Entries()[sent % 2];
      if (fight.Get<CombatHUDUI>()->CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
        if (army.Selected() != next) TestScreen(next.Get()).Press("Card");
        const FixedValue before = combat.Goo;
        Tap(place);
        sent += combat.Goo < before ? 1 : 0;
      }
      TestGameServer::Step(1.0f / 30);
    }
  }

  static POINode& Node(int32_t a_point) { return *Map().CurrentRegion()->RegionMap()->GetPOINode(a_point); }

  const CombatManager& combat = *QorvSimClient::Game()->Combat;
  const TestScreen screens{&MainUICanvas::Instance()->Owner()};
  TestScreen fight{static_cast<SceneObject*>(nullptr)};
};
struct StrongPlayerTest : MapJourneyTest {
  StrongPlayerTest() : MapJourneyTest({.players = {"New"}, .content = ContentWithLevel(8)}) {}
};
struct AttackOnRivalTest : MapJourneyTest {
  AttackOnRivalTest() : MapJourneyTest({.players = {"New", "Rival"}, .content = ContentWithLevel(8)}) {}
};

}  // namespace

TEST_F(MapJourneyTest, AfterALostFightTheMapIsThereAndLeadsHome) {
  OpenRegion();
  EXPECT_EQ(Music(), "Explore_Map");
  Attack();
  fight.Press("Battle/End");
  TestGameServer::Pass(2);
  screens.Press("QorvPlatformMessageBox(Clone)/Go");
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
  EXPECT_FALSE(TownClientManager::Instance()->IsLoadingTown());
}

TEST_F(MapJourneyTest, WhoIsLoadedAnewWhileTheMapOpensFindsHimselfAtHome) {
  for (const bool isResync : {true, false}) {
    OpenRegion();
    SeenScreen::PressBack();
    TestGameServer::Frames([] { return !LoadingScreen::IsShown(); });
    QorvSimClient& client = *QorvSimClient::Instance();
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, isResync, isResync);
    Wait([&] { return client.ReconnectingPlayer; });
    EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
    EXPECT_FALSE(Map().LoadingMap);
    EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  }
  OpenRegion();
}

TEST_F(StrongPlayerTest, AWonFightOpensTheNextPoints) {
  OpenRegion();
  EXPECT_FALSE(Node(3).POIData()->IsUnlocked());
  Attack();
  Fight();
  ASSERT_GE(combat.StarsAwarded, 2);
  TestGameServer::Pass(12);
  EXPECT_TRUE(screens.IsShown("CombatSummaryUI(Clone)/Victory"));

  // Summary and safes go on at each tap.
  for (int taps = 0; !Map().MapIsOpen() && taps < 60; ++taps) {
    TestGameServer::Pass(1.5f);
    TapPixel({568, 130});
  }
  Wait([] { return !Map().MapIsOpen(); });
  TestGameServer::Pass(5);  // the coins have landed
  ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  EXPECT_GE(Node(1).POIData()->HighestRewardCollected(), 2);
  EXPECT_TRUE(Node(2).POIData()->IsUnlocked());
  EXPECT_TRUE(Node(3).POIData()->IsUnlocked());
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::TP}) {
    const ResourceBarPanel& bar = *ResourceHUD::Instance()->GetResourceBar(type);
    EXPECT_EQ(bar.CurrentTextValue(), PlayerData::Current()->Info->GetResourceBalance(type));
  }
}

TEST_F(AttackOnRivalTest, AVictoryRaisesRankAndScore) {
  const PvPData& standing = *PlayerData::Current()->PvP;
  const int32_t rating = standing.DisplayELO();
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(Map().WorldMapObject()->GetRegion(0)->Owner().Position());
  TestGameServer::Pass(2);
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

  EXPECT_EQ(Digits(screens.Text("Trophies/Amount")), std::to_string(risen));
  screens.Press("Buttons/Defence");
  TestGameServer::Pass(3);
  screens.Press("DefenseRewardsUI(Clone)/Window/Pages/Crates/Averages/Boards");
  TestGameServer::Pass(10);
  const auto* board = MainUICanvas::Instance()->Owner().GetInChildren<RankLeaderboardUI>();
  ASSERT_TRUE(board);
  EXPECT_EQ(Digits(TestScreen(board).Text("GuildMemberEntry(Clone)/Score")), std::to_string(risen));
}

}  // namespace qorv
