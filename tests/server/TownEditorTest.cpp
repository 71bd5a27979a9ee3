// The town editor, up to the layout that the server stores.
#include <gmock/gmock.h>

#include <functional>
#include <utility>

#include "analytics/notices/QVClientPN.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/BuildingTints.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "console/commands/TownCommands.h"
#include "engine/device/Network.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "net/Account.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/ports/LoginIDsPort.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/TowerDataTemplate.h"
#include "storage/LocalData.h"
#include "tests/server/Journey.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorld_BuildingNameplate.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/BuildingSelectedUI.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

constexpr int32_t c_house = 1;
constexpr int32_t c_tower = 1101;
constexpr int32_t c_wall = 1301;

struct TownEditorTest : Journey {
  // The editor is not available at level 1.
  TownEditorTest()
      : Journey({.content = ContentWith({{"Trained", "\"Version\": 1,",
                                          "\"Version\": 1, \"m_XP\": {\"m_level\": 3, \"m_points\": 110},"}})}) {}
  TownInstance& town() { return *Current::PlayerTown(); }
  GridData& grid() { return *town().Data->Grid; }
  static TestScreen Editor() { return TestScreen(QorvUICentralizer::Get().TownEditHUD()); }
  static TestScreen Panel() { return TestScreen(QorvUICentralizer::Get().MoveConfirmPanel()); }
  static Vector2 PixelOfTile(IntVector2 a_tile) {
    return Pixel(GridData::GridToWorldCoordinatesCentered(a_tile).ToVector());
  }
  static Vector2 PixelOfCard(int32_t a_building) {
    for (const Ref<TownEditEntry>& card : QorvUICentralizer::Get().TownEditHUD()->Cards()) {
      if (!card->CardTemplate() || card->CardTemplate()->TemplateID != a_building) continue;
      const auto corners = card->Owner().Rect()->Corners();
      return ((corners[0] + corners[2]) * 0.5f).XY();
    }
    ADD_FAILURE() << "no card for " << a_building;
    return {};
  }

  void DragCard(int32_t a_building, IntVector2 a_tile, int32_t a_size = 1) {
    const float half = static_cast<float>(a_size) * TownClientManager::c_halfTileSize;
    const Vector2 corner = GridData::GenerateGridToWorldCoordinates(a_tile).ToVector();
    Drag(PixelOfCard(a_building), Pixel(Vector3(corner.x + half, 0, corner.y + half)));
    TestGameServer::Pass(1);
  }
  // Returns the free place for these tiles that is nearest to the town's centre and not covered by buttons.
  IntVector2 FindFree(const std::vector<IntVector2>& a_tiles) {
    QorvSimCamera::Instance()->ResetCameraToDefaults();  // the camera may have followed the last building
    const Rect seen(220, 230, 680, 380);
    const auto isFree = [&](IntVector2 a_at) {
      return std::ranges::all_of(a_tiles, [&](IntVector2 a_offset) {
        const auto* free = As<RoadTileOccupant>(grid().GetOccupant(a_at + a_offset));
        return free && seen.Contains(PixelOfTile(a_at + a_offset));
      });
    };
    const IntVector2 found = GridData::FindInSquares({0, 0}, isFree);
    EXPECT_TRUE(isFree(found)) << "No free area for " << a_tiles.size() << " tiles.";
    return found;
  }
  static std::vector<IntVector2> Area(int32_t a_width, int32_t a_height) {
    std::vector<IntVector2> tiles;
    for (int32_t i = 0; i < a_width * a_height; ++i) tiles.emplace_back(i % a_width, i / a_width);
    return tiles;
  }
  // Opens the editor on its tab for buildings.
  static void OpenBuildings() {
    TestScreen(TownHUDUI::Instance()).Press("Build");
    TestGameServer::Pass(1);
    Editor().Press("Footer/Head/Buildings/Other");
  }
  void AddHouse() {
    DragCard(c_house, FindFree(Area(1, 1)));
    Panel().Press("Accept");
    TestGameServer::Pass(1);
  }
  // Drags a wall from its card to the first tile, then extends it with the arrow next to it.
  void DrawWalls(IntVector2 a_from, int32_t a_length) {
    DragCard(c_wall, a_from);
    const Vector3 end = GridData::GridToWorldCoordinatesCentered(a_from + IntVector2(a_length, 0)).ToVector();
    Drag(PixelOfTile(a_from + IntVector2(2, 0)), Pixel(end + Vector3(8, 0, 0)));
    TestGameServer::Pass(1);
  }
  static void Pause() {
    FrameLoop::SetPaused(true);
    TestGameServer::Pass(1);
    FrameLoop::SetPaused(false);
  }
  // Loads the town on another device.
  void LoadOnTablet() {
    server.SendRequest("/Game/PlayerDataStore/LoadPlayerData",
                       "ContactID=" + LoginIDsPort::Get().CID() + "&ClientID=tablet");
  }
  // Reloads the player.
  void ReloadPlayer() {
    QorvSimClient& client = QorvSimClient::Get();
    client.ReconnectingPlayer = true;
    client.ReloadPlayerData(false, false, false);
    Wait([&] { return client.ReconnectingPlayer; });
  }

  // Edits the town, pauses the game while another device loads the town, and expects a message and no further changes.
  void ExpectReportAfterPause(int32_t a_seconds) {
    OpenBuildings();
    AddHouse();
    FrameLoop::SetPaused(true);
    TestGameServer::Pass(1);
    LoadOnTablet();
    const std::string stored = StoredTown();
    clock.Pass(a_seconds);
    FrameLoop::SetPaused(false);
    TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    TestGameServer::Pass(1);
    Seen<QorvPlatformMessageBox>().Press("Go");
    Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
    TestGameServer::Pass(3);
    EXPECT_FALSE(Editor().IsOpen());
    EXPECT_EQ(StoredTown(), stored);
  }

  std::string StoredTown() { return server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["Grid"].ToText(); }
  // Returns the town on the client in the same form.
  std::string ShownTown() {
    const auto layout = New<UpdateTownAction>();
    layout->m_grid = grid().PackWithout({});
    return Json::Parse(SerializerBridge::ToJson(Value(layout)))["Obj"]["m_grid"].ToText();
  }
  // Returns the number of range indicators in the town.
  static size_t CountRanges() {
    return TownClientManager::BuildingContainer->GetAllInChildren<RangeIndicatorTintBehaviour>().size();
  }
  std::vector<std::string> Layout() {
    std::vector<std::string> all;
    for (const Ref<BuildingTileOccupant>& building : grid().GetBuildings(true)) {
      all.push_back(building->ToString() + " " + std::to_string(building->BuildingInstance()->QuarterTurns()));
    }
    return all;
  }
};

// The layout was created for an older version of the town.
struct OldLayoutTest : Journey {
  OldLayoutTest() : Journey({.content = ContentWith({{"Trained", "\"Version\": 1,", "\"Version\": 0,"}})}) {}
};
struct LostResponsesTest : TownEditorTest, testing::WithParamInterface<int> {};

TEST_F(TownEditorTest, ResetsToLayoutBeforeEditing) {
  OpenBuildings();
  const std::vector<std::string> before = Layout();
  const IntVector2 house = FindFree(Area(1, 1));
  DragCard(c_house, house);
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  Pause();  // stores the house

  // A building that overlaps another one cannot be placed.
  DragCard(c_house, house);
  Editor().Press("Done");
  EXPECT_TRUE(Editor().IsOpen());
  Panel().Press("Cancel");
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout().size(), before.size() + 1);

  Editor().Press("Tools/Test");
  TestGameServer::Pass(4);
  EXPECT_FALSE(Editor().IsOpen());
  const TestScreen scouting(MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>());
  scouting.Press("Scouting/Leave");
  TestGameServer::Pass(4);
  ASSERT_TRUE(Editor().IsOpen());
  Editor().Press("Tools/Ranges");
  const size_t ranges = CountRanges();
  EXPECT_GT(ranges, 0u);
  Editor().Press("Tools/Reset");
  TestGameServer::Pass(1);
  TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>()).Press("Go");
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout(), before);
  EXPECT_EQ(CountRanges(), ranges);
  Editor().Press("Done");
  TestGameServer::Pass(2);
  EXPECT_EQ(StoredTown(), ShownTown());
}

TEST_F(TownEditorTest, DoubleTapOnCardAddsOneHouseButTwoWalls) {
  OpenBuildings();
  for (const auto& [kind, added] : {std::pair(c_house, 1U), {c_wall, 2U}}) {
    const size_t before = Layout().size();
    for (int i = 0; i < 2; ++i) TapPixel(PixelOfCard(kind));
    TestGameServer::Pass(1);
    EXPECT_EQ(Layout().size(), before + added) << kind;
  }
}

// The defence log can also start a test of the town's defence.
TEST_F(TownEditorTest, ResetsAfterTestStartedOutsideEditor) {
  const std::vector<std::string> before = Layout();
  WorldRegionTownNameHUDUI::Get().OwnTownAttackButtonClicked();
  TestGameServer::Pass(2);
  Seen<CombatHUDUI>().Press("Scouting/Leave");
  TestGameServer::Pass(4);
  ASSERT_TRUE(Editor().IsOpen());
  Editor().Press("Footer/Head/Buildings/Other");
  AddHouse();
  Editor().Press("Tools/Reset");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout(), before);
}

TEST_F(TownEditorTest, TestsDefenceInTownFromMap) {
  TownHUDUI::Get().MapButtonClicked();
  Wait([] { return !WorldMapClientManager::Instance()->MapIsOpen(); });
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Defence");
  TestGameServer::Pass(3);
  const TestScreen log = Seen<DefenseRewardsUI>();
  log.Press("Tabs/Attacks/Other");
  TestGameServer::Pass(2);
  log.Press("Test");
  TestGameServer::Pass(3);
  EXPECT_FALSE(WorldMapClientManager::Instance()->MapIsOpen());
  EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  Seen<CombatHUDUI>().Press("Scouting/Leave");
  TestGameServer::Pass(4);
  EXPECT_TRUE(Editor().IsOpen());
}

TEST_P(LostResponsesTest, DiscardsLayoutIfOtherDeviceHasLoadedTown) {
  const std::vector<std::string> before = Layout();
  const std::string stored = StoredTown();
  OpenBuildings();
  AddHouse();
  LoadOnTablet();
  ServerActionManager::SendAction(New<UpdateLastAccessTime>());
  ServerActionManager::PushActionsToVTSImmediately();
  server.Disturb({.call = "LoadPlayerData", .what = Fault::LoseResponse, .times = GetParam()});
  for (int box = 0; box <= GetParam(); ++box) {
    TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    TestGameServer::Pass(1);
    Seen<QorvPlatformMessageBox>().Press("Go");
    TestGameServer::Pass(1);
  }
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  TestGameServer::Pass(3);
  EXPECT_FALSE(Editor().IsOpen());
  EXPECT_EQ(Layout(), before);
  EXPECT_EQ(StoredTown(), stored);
}
INSTANTIATE_TEST_SUITE_P(, LostResponsesTest, testing::Values(0, 1));

// Otherwise, each start would open the editor.
TEST_F(OldLayoutTest, BecomesCurrentWhenStored) {
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(1);
  Seen<TownEditHUDUI>().Press("Done");
  TestGameServer::Pass(2);
  EXPECT_EQ(server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["Version"].AsInt(), 1);
  ExpectSameOn(server);
}

TEST_F(TownEditorTest, ReportsOtherDeviceBeforeEditing) {
  LoadOnTablet();
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
}

TEST_F(TownEditorTest, ReportsOtherDeviceAfterShortPause) {
  ExpectReportAfterPause(60);
}

// The client reloads the player after a long pause.
TEST_F(TownEditorTest, ReportsOtherDeviceAfterLongPause) {
  ExpectReportAfterPause(600);
}

TEST_F(TownEditorTest, ReportsOtherDeviceWhenConnectionReturns) {
  const auto connect = [](bool a_isConnected) {
    Network::SetKind(a_isConnected ? NetworkKind::Local : NetworkKind::None);
    TestGameServer::Frames([&] { return IsFullConnection(Reachability::CurrentStatus()) != a_isConnected; });
  };
  connect(false);
  LoadOnTablet();
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
  connect(true);
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
}

TEST_F(TownEditorTest, DoesNotInterruptEditIfConnectionIsLostDuringPause) {
  OpenBuildings();
  FrameLoop::SetPaused(true);
  TestGameServer::Pass(1);
  Network::SetKind(NetworkKind::None);
  FrameLoop::SetPaused(false);
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
}

TEST_F(TownEditorTest, StoresNoCopyOfHeldTower) {
  constexpr int32_t c_mortar = 1102;
  TowerDataTemplate& mortar = *BuildingManager::Get().FindTowerData(c_mortar);
  mortar.Function = "MultiDefenseTower";
  mortar.m_numCopies = 1;
  TownCommands::AddDefenseTower(c_mortar);
  town().SetTowerInSlot(1, c_mortar);
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  Pause();
  const std::string stored = StoredTown();
  const size_t count = Layout().size();
  const auto holdAndPause = [&] {
    FindFree(Area(1, 1));
    DragCard(c_mortar, {1, 2}, 2);  // onto the town hall
    EXPECT_EQ(grid().FindTowerCopies(c_mortar).size(), 2u);
    Pause();
    EXPECT_TRUE(Panel().IsOpen());
    EXPECT_EQ(StoredTown(), stored);
  };
  holdAndPause();
  Panel().Press("Cancel");
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout().size(), count);
  QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
  holdAndPause();  // without the held tower, the town would have no defence
}

TEST_F(TownEditorTest, StoresTownWithoutTowersOnlyAfterDone) {
  const std::string stored = StoredTown();
  const auto removeAll = [] { QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed(); };
  const auto removeEach = [&] {
    while (!grid().FindTowerCopies(c_tower).empty()) {
      PlacementManager::Get().RemoveBuilding(
          BuildingRenderBehavior::Of(grid().FindTowerCopies(c_tower).front()->BuildingInstance()));
    }
  };
  const auto replace = [&] { town().SetTowerInSlot(0, 1102); };
  for (const std::function<void()>& remove : {std::function<void()>(removeAll), {removeEach}, {replace}}) {
    TestScreen(TownHUDUI::Instance()).Press("Build");
    TestGameServer::Pass(1);
    remove();
    Editor().Press("Footer/Head/Buildings/Other");
    DrawWalls(FindFree(Area(5, 1)), 5);  // more than the removed towers
    Panel().Press("Accept");
    Pause();
    EXPECT_EQ(StoredTown(), stored);
    ReloadPlayer();
    EXPECT_EQ(ShownTown(), stored);
  }
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  removeAll();
  Editor().Press("Done");
  TestGameServer::Pass(2);
  EXPECT_NE(StoredTown(), stored);
  EXPECT_EQ(StoredTown(), ShownTown());
}

// A test of the defence closes the editor and opens it again.
TEST_F(TownEditorTest, RestoresLayoutIfReloadedAfterTestWithBuildingsRemoved) {
  const std::vector<std::string> before = Layout();
  OpenBuildings();
  QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
  Editor().Press("Tools/Test");
  TestGameServer::Pass(5);
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("Scouting/Leave");
  TestGameServer::Pass(5);
  ASSERT_TRUE(Editor().IsOpen());
  ReloadPlayer();
  EXPECT_EQ(Layout(), before);
}

TEST_F(TownEditorTest, ReloadsAfterErrorWhileClosing) {
  OpenBuildings();
  const Ref<CombatEffectContainer> effects = std::exchange(Game().Combat->m_combatEffects, nullptr);
  ReloadPlayer();
  Game().Combat->m_combatEffects = effects;
  EXPECT_FALSE(Editor().IsOpen());
}

TEST_F(TownEditorTest, ClosesWhenDoneInSpiteOfError) {
  OpenBuildings();
  const Ref<CombatEffectContainer> effects = std::exchange(Game().Combat->m_combatEffects, nullptr);
  Editor().Press("Done");
  Game().Combat->m_combatEffects = effects;
  TestGameServer::Pass(1);
  EXPECT_FALSE(Editor().IsOpen());
}

// The player is reloaded after a long absence, and after some responses of the server.
TEST_F(TownEditorTest, DelaysReloadUntilClosedAfterTest) {
  const size_t before = Layout().size();
  const auto loads = [&] { return server.CountRequests("LoadPlayerData"); };
  OpenBuildings();
  Game().Logic->SimulatePauseTime(600);
  QorvSimClient::Get().ReloadWhenIdle();
  AddHouse();
  const size_t loaded = loads();
  Editor().Press("Tools/Test");
  BeginFight();
  Seen<CombatHUDUI>().Press("Battle/End");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Go");
  Wait([] { return !Editor().IsOpen(); });
  ASSERT_TRUE(Editor().IsOpen());
  EXPECT_EQ(loads(), loaded);

  const std::vector<std::string> left = Layout();
  EXPECT_EQ(left.size(), before + 1);
  Editor().Press("Done");
  Wait([&] { return loads() == loaded || QorvSimClient::Get().ReconnectingPlayer; });
  EXPECT_EQ(Layout(), left);
}

TEST_F(TownEditorTest, DelaysScreenOfNotificationUntilClosed) {
  const auto map = [] { return WorldMapClientManager::Instance()->WorldMapState(); };
  OpenBuildings();
  QVClientPN::Get().HandleNotification(R"({"additionalData": "meteors"})");
  TestGameServer::Pass(5);
  EXPECT_EQ(map(), WORLDMAP_STATE::CLOSED);
  Editor().Press("Done");
  Wait([&] { return map() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_EQ(map(), WORLDMAP_STATE::OPEN_WORLD);
}

TEST_F(TownEditorTest, ClosesBuildingButtonsWithEditor) {
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  TapPixel(PixelOfCard(c_tower));  // the buttons of the selected tower appear after a moment
  Editor().Press("Done");
  TestGameServer::Pass(1);
  EXPECT_FALSE(Editor().IsOpen());
  EXPECT_FALSE(Panel().IsOpen());
}

// The reload happens in the background, as after a purchase.
TEST_F(TownEditorTest, KeepsChangesMadeDuringReload) {
  const Ref<PlayerData> before(PlayerData::Current());
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
  TestGameServer::SetSilent("LoadPlayerData", true);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  OpenBuildings();
  AddHouse();
  const std::vector<std::string> left = Layout();
  server.Release("LoadPlayerData");
  TestGameServer::SetSilent("LoadPlayerData", false);
  TestGameServer::Frames([&] { return PlayerData::Current() == before; });
  TestGameServer::Pass(1);
  EXPECT_FALSE(Editor().IsOpen());
  EXPECT_EQ(Layout(), left);
}

// If a card is placed while another building is held, a wall could turn into a gate that is still being dragged.
TEST_F(TownEditorTest, ReturnsHeldBuildingBeforePlacingCard) {
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  const std::vector<std::string> before = Layout();
  std::vector<Vector2> stars;
  for (const Ref<BuildingInstance>& building : town().Buildings()) {
    if (building->Data->StarBuilding()) stars.push_back(Pixel(building->Position().ToVector()));
  }
  ASSERT_GT(stars.size(), 1u);
  TapPixel(stars[0]);
  TestGameServer::Pass(1);
  Drag(stars[0], stars.back());
  ASSERT_TRUE(InputManager::Get().SelectedObject());

  const Vector2 card = PixelOfCard(c_tower);
  Input::FingerDown(1, card);
  TestGameServer::Step(0.05f);
  Input::FingerMove(1, card + Vector2(0, 40));
  TestGameServer::Step(0.05f);
  EXPECT_FALSE(InputManager::Get().SelectedObject());
  EXPECT_EQ(Layout(), before);
}

TEST_F(TownEditorTest, BuildingPlacedDuringDragStaysInPlace) {
  OpenBuildings();
  const auto move = [](Vector2 a_to) {
    Input::FingerMove(2, a_to);
    TestGameServer::Pass(0.3f);
  };
  const Vector2 card = PixelOfCard(c_house);
  const Vector2 free = PixelOfTile(FindFree(Area(1, 1)));
  Input::FingerDown(2, card);
  move(card + Vector2(0, 40));
  move(free);
  const Ref<SceneObject> house = InputManager::Get().SelectedObject();
  ASSERT_TRUE(house);
  Panel().Press("Accept");  // with another finger
  const Vector3 place = house->Position();
  const std::vector<std::string> layout = Layout();
  move(free + Vector2(60, 0));
  EXPECT_EQ(house->Position(), place);
  Input::FingerUp(2, free + Vector2(60, 0));
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout(), layout);
}

TEST_F(TownEditorTest, DraggingCardWithoutPointsLeavesCamera) {
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  BuildingManager::Get().FindTowerData(c_tower)->m_placementCost = 1000;
  for (const Ref<TownEditEntry>& card : QorvUICentralizer::Get().TownEditHUD()->Cards()) card->UpdatePurchasePossible();
  const Vector2 card = PixelOfCard(c_tower), hall = PixelOfTile({0, 0});
  Drag(card, card + Vector2(0, 250));
  EXPECT_EQ(PixelOfTile({0, 0}), hall);
  EXPECT_FALSE(InputManager::Get().SelectedObject());
  const Vector2 ground(480, 350);
  Drag(ground, ground + Vector2(100, 0));
  EXPECT_NE(PixelOfTile({0, 0}), hall) << "the next drag moves the camera again";
}

TEST_F(TownEditorTest, MovesPreselectedRow) {
  const auto isInRow = [&](IntVector2 a_tile) {
    return grid().IsWall(a_tile) && grid().IsWall(a_tile + IntVector2(1, 0));
  };
  const IntVector2 wall = GridData::FindInSquares({0, 0}, isInRow);
  BringIntoView(GridData::GridToWorldCoordinatesCentered(wall).ToVector());
  TapPixel(PixelOfTile(wall));
  TestGameServer::Pass(1);
  Seen<BuildingSelectedUI>().Press("Row");
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  const std::vector<std::string> before = Layout();
  const SceneObject* held = InputManager::Get().SelectedObject();
  ASSERT_TRUE(held);
  const Vector2 at = Pixel(held->Position());
  Drag(at, at + Vector2(40, 60));
  EXPECT_NE(Pixel(held->Position()), at);
  Panel().Press("Cancel");
  EXPECT_EQ(Layout(), before);
}

TEST_F(TownEditorTest, NameplateDoesNotCoverNewWalls) {
  OpenBuildings();
  const IntVector2 wall = FindFree(Area(4, 1));
  DragCard(c_wall, wall);
  EXPECT_TRUE(Seen<InWorld_BuildingNameplate>().IsOpen());
  WallPlacementManager& walls = WallPlacementManager::Get();
  walls.UpdateWallDrag(GridData::GridToWorldCoordinatesCentered(wall + IntVector2(3, 0)).ToVector());
  TestGameServer::Pass(1);
  EXPECT_FALSE(Seen<InWorld_BuildingNameplate>().IsOpen());
  walls.EndWallDrag();
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<InWorld_BuildingNameplate>().IsOpen()) << "the last wall is selected";
}

TEST_F(TownEditorTest, SingleWallOffersNoRow) {
  OpenBuildings();
  DragCard(c_wall, FindFree(Area(3, 3)) + IntVector2(1, 1));
  BuildingRenderBehavior* wall = InputManager::Get().GetSelectedObjectBuildingClientData();
  ASSERT_TRUE(wall && wall->ParentPos());
  const IntVector2 old = *wall->ParentPos();
  for (const IntVector2 side : {IntVector2(1, 0), IntVector2(0, 1)}) {
    wall->MoveBuilding(GridData::GridToWorldCoordinatesCentered(old + side).ToVector());
    TestGameServer::Pass(1);
    EXPECT_FALSE(Panel().IsShown("Row")) << "its old tile counts as another wall";
  }
}

TEST_F(TownEditorTest, CanceledRowLosesItsNewWall) {
  OpenBuildings();
  const IntVector2 wall = FindFree(Area(3, 1)) + IntVector2(1, 0);
  DragCard(c_wall, wall);
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  const std::vector<std::string> before = Layout();
  for (const int32_t side : {1, -1}) {
    DragCard(c_wall, wall + IntVector2(side, 0));
    Panel().Press("Row");
    TestGameServer::Pass(1);
    Panel().Press("Cancel");
    TestGameServer::Pass(1);
    EXPECT_EQ(Layout(), before) << side;
    EXPECT_FALSE(WallPlacementManager::Get().MovingWallGroup()) << side;
  }
}

TEST_F(TownEditorTest, KeepsButtonsOfBuildingAboveCards) {
  OpenBuildings();
  const auto height = [] {  // of the lower edge of the buttons
    const SceneObject& panel = QorvUICentralizer::Get().MoveConfirmPanel()->Owner();
    return panel.LocalPosition().y - panel.Rect()->Size().y / 2 + MainUICanvas::Instance()->HalfScreenSize().y;
  };
  const Vector2 card = PixelOfCard(c_house);
  const Vector2 edge(480, 212);  // just above the cards
  Drag(card, edge);
  TestGameServer::Pass(1);
  EXPECT_GE(height(), TownEditHUDUI::m_footerPanelHeight);

  const Ref<SceneObject> house = InputManager::Get().SelectedObject();
  Drag(Pixel(house->Position()), edge);
  TestGameServer::Pass(1);
  EXPECT_GE(height(), TownEditHUDUI::m_footerPanelHeight);

  Panel().Press("Cancel");
  const IntVector2 free = FindFree(Area(1, 1));
  DragCard(c_house, free);
  Panel().Press("Accept");
  const Vector3 placed = GridData::GridToWorldCoordinatesCentered(free).ToVector();
  const Vector3 way = placed - InputManager::MousePositionToGroundPosition(edge);
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  camera.MoveGameCameraToPosition(camera.Loc().m_focalGroundPoint + way, camera.Distance(), 0.5f);
  TestGameServer::Pass(1);
  TapPixel(Pixel(placed) + Vector2(0, 15));
  TestGameServer::Pass(1);
  ASSERT_TRUE(Panel().IsOpen());
  EXPECT_GE(height(), TownEditHUDUI::m_footerPanelHeight);
}

TEST_F(TownEditorTest, ReportsFullTown) {
  OpenBuildings();
  PlacementManager& placement = PlacementManager::Get();
  BuildingTemplate* wall = BuildingManager::Get().FindBuilding(c_wall).Get();
  while (placement.TryPositionBuildingGroup(placement.CreateAllBuildingDataAndInstances(wall), {}, false, false)) {
  }
  for (const int32_t card : {c_wall, c_house}) {
    TapPixel(PixelOfCard(card));
    EXPECT_EQ(Seen<HUDFloatyTxt>().Text(""), "No room for this. Make some space first.") << card;
    TestGameServer::Pass(4);
  }
}

TEST_F(TownEditorTest, UncoversButtonsOfSelectedBuilding) {
  const Ref<BuildingTileOccupant> house = grid().GetBuildings(false).front();
  const Vector3 place = BuildingRenderBehavior::Of(house->BuildingInstance())->Owner().Position();
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  // Selects the building at this place on the display, and returns true if the camera moved.
  const auto select = [&](float a_x, float a_y = 125) {
    const auto seen = [&] { return camera.Loc().m_focalGroundPoint; };
    InputManager::Get().DeselectCurrentObject();
    const Vector3 way = place - InputManager::MousePositionToGroundPosition({a_x, a_y});
    camera.MoveGameCameraToPosition(seen() + way, camera.Distance(), 0.5f);
    TestGameServer::Pass(1);
    const Vector3 before = seen();
    TapPixel(Pixel(place));
    TestGameServer::Pass(1);
    EXPECT_TRUE(Seen<BuildingSelectedUI>().IsOpen());
    return seen() != before;
  };
  const Ref<Experience> level = std::exchange(town().Data->XP, New<Experience>(1));
  EXPECT_FALSE(select(262)) << "at level 1, there are no buttons";
  town().Data->XP = level;
  EXPECT_TRUE(select(700)) << "behind an empty place for a safe";
  EXPECT_TRUE(select(163, 513)) << "the name plate is behind that of the town";
  EXPECT_FALSE(select(500, 513));
  EXPECT_TRUE(select(500, 600)) << "the name plate is behind the buttons of the building";
  EXPECT_TRUE(select(262)) << "behind the shop's button";
  Seen<BuildingSelectedUI>().Press("Move");
  TestGameServer::Pass(1);
  Panel().Press("Cancel");

  Drag(PixelOfCard(c_house), {1040, 560});  // behind the buttons in the upper right corner
  TestGameServer::Pass(1);
  Panel().Press("Cancel");
  EXPECT_FALSE(Panel().IsOpen());

  camera.ResetCameraToDefaults();
  Drag(PixelOfCard(c_house), {990, 370});  // below them: the house is hidden, but not its own buttons
  TestGameServer::Pass(1);
  EXPECT_LT(Pixel(InputManager::Get().SelectedObject()->Position()).x, 800);
  Panel().Press("Cancel");

  Drag(PixelOfCard(c_house), {20, 400});  // beside the left edge
  TestGameServer::Pass(1);
  EXPECT_GE(Panel().Find("Cancel")->Rect()->Corners()[0].x, 0);
}

TEST_F(TownEditorTest, UncoveringButtonsDoesNotInterruptZoom) {
  const Ref<BuildingTileOccupant> house = grid().GetBuildings(false).front();
  const Vector3 place = BuildingRenderBehavior::Of(house->BuildingInstance())->Owner().Position();
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  const float usual = camera.Distance();
  const Vector3 way = place - InputManager::MousePositionToGroundPosition({262, 125});  // behind the shop's button
  const Vector3 focus = camera.Loc().m_focalGroundPoint + way;
  camera.MoveGameCameraToPosition(focus, usual, 0.1f);
  TestGameServer::Pass(1);
  camera.ZoomGameCameraToPosition(focus, usual * 1.1f, usual, 2.5f);  // as after the return from the map
  TestGameServer::Pass(0.2f);
  TapPixel(Pixel(place));
  TestGameServer::Pass(3);
  EXPECT_NE(camera.Loc().m_focalGroundPoint, focus) << "the buttons were visible";
  EXPECT_EQ(camera.Distance(), usual);
}

// The camera moves farther from the centre of the town than the player can pan.
TEST_F(TownEditorTest, PansWithoutJumpAfterUncoveringButtons) {
  OpenBuildings();
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  camera.MoveGameCameraToPosition({96, 0, 76}, camera.Distance(), 0.1f);
  TestGameServer::Pass(1);
  const Vector3 corner(165, 0, 148);  // now beside the left edge of the display
  Drag(PixelOfCard(c_house), Pixel(corner));
  TestGameServer::Pass(1);
  const float before = Pixel(corner).x;
  EXPECT_GT(before, 400);
  Drag({900, 200}, {800, 200});
  EXPECT_NEAR(Pixel(corner).x, before - 100, 40);
}

TEST_F(TownEditorTest, ShowsSelectedBuildingWhenDisplayRotates) {
  Display::SetSize(640, 1136);
  TestGameServer::Pass(1);
  OpenBuildings();
  const auto seen = [] { return QorvSimCamera::Instance()->Loc().m_focalGroundPoint; };
  const Vector3 before = seen();
  Drag(PixelOfCard(c_house), {320, 400});
  TestGameServer::Pass(1);
  EXPECT_EQ(seen(), before);  // the building is already visible

  const Ref<SceneObject> house = InputManager::Get().SelectedObject();
  ASSERT_TRUE(house);
  Drag(Pixel(house->Position()), {320, 850});
  TestGameServer::Pass(1);
  Display::SetSize(1136, 640);
  TestGameServer::Pass(1);
  EXPECT_TRUE(Rect(0, 210, 1136, 430).Contains(Pixel(house->Position()))) << Pixel(house->Position()).y;

  Drag({200, 300}, {1100, 300});
  Drag({200, 300}, {1100, 300});
  TestGameServer::Pass(1);
  ASSERT_FALSE(Rect(0, 0, 1136, 640).Contains(Pixel(house->Position())));
  Editor().Press("Test");
  TestGameServer::Pass(1);
  EXPECT_TRUE(Rect(0, 210, 1136, 430).Contains(Pixel(house->Position())));
}

TEST_F(TownEditorTest, LeavesCameraAfterPinchAndTap) {
  OpenBuildings();
  Drag(PixelOfCard(c_house), {480, 400});
  TestGameServer::Pass(1);
  const Ref<SceneObject> house = InputManager::Get().SelectedObject();
  ASSERT_TRUE(house);
  Vector2 left(100, 300), right(200, 300);
  Input::FingerDown(1, left);
  Input::FingerDown(2, right);
  for (int i = 0; i < 10; ++i) {
    TestGameServer::Step(0.03f);
    Input::FingerMove(1, left += {80, 0});
    Input::FingerMove(2, right += {80, 0});
  }
  TestGameServer::Step(0.03f);
  ASSERT_FALSE(Rect(0, 0, 1136, 640).Contains(Pixel(house->Position())));
  const auto seen = [] { return QorvSimCamera::Instance()->Loc().m_focalGroundPoint; };
  const Vector3 before = seen();
  Input::FingerUp(1, left);
  TestGameServer::Step(0.03f);
  Input::FingerUp(2, right);
  TestGameServer::Pass(1);
  EXPECT_EQ(seen(), before);
  Editor().Press("Footer/Head/Towers/Other");
  TestGameServer::Pass(1);
  EXPECT_EQ(seen(), before);
}

TEST_F(TownEditorTest, SendsFinalLayoutToServer) {
  TestGameServer::Pass(3);  // until the camera has arrived
  const float distance = QorvSimCamera::Instance()->Distance();
  Input::TurnWheel({0, -20});
  TestGameServer::Pass(1);
  EXPECT_GT(QorvSimCamera::Instance()->Distance(), distance);
  TestScreen(TownHUDUI::Instance()).Press("Build");
  TestGameServer::Pass(1);
  ASSERT_TRUE(Editor().IsOpen());

  const size_t before = Layout().size();
  Editor().Press("Footer/Head/Buildings/Other");
  const IntVector2 line = FindFree(Area(10, 1));
  DrawWalls(line, 10);
  Panel().Press("Accept");
  EXPECT_EQ(Layout().size(), before + 10);
  for (const IntVector2 tile : Area(10, 1)) EXPECT_TRUE(grid().IsWall(line + tile)) << tile.ToString();

  // Rotates a row of two walls around the second one.
  const IntVector2 row = FindFree(Area(4, 3)) + IntVector2(1, 1);
  DragCard(c_wall, row);
  Panel().Press("Accept");
  DragCard(c_wall, row + IntVector2(1, 0));
  Panel().Press("Row");
  TestGameServer::Pass(1);
  Panel().Press("Rotate");
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  EXPECT_FALSE(grid().IsWall(row));
  for (int32_t y = 0; y <= 1; ++y) EXPECT_TRUE(grid().IsWall(row + IntVector2(1, y))) << y;

  const IntVector2 house = FindFree(Area(1, 1));
  DragCard(c_house, house);
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  Editor().Press("Footer/Head/Towers/Other");
  DragCard(c_tower, FindFree(Area(2, 2)), 2);
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  EXPECT_EQ(Layout().size(), before + 14);

  TapPixel(PixelOfTile(house));
  TestGameServer::Pass(1);
  Panel().Press("Remove");
  EXPECT_EQ(Layout().size(), before + 13);
  TapPixel(PixelOfTile(row + IntVector2(1, 0)));
  TestGameServer::Pass(1);
  EXPECT_TRUE(Panel().IsOpen()) << "the other buildings must still respond to taps";
  Panel().Press("Cancel");

  Editor().Press("Done");
  const std::vector<std::string> left = Layout();
  TestGameServer::Pass(3);
  EXPECT_FALSE(Editor().IsOpen());
  ReloadPlayer();
  EXPECT_EQ(Layout(), left);
}

// --- The table in TownEdit.h ---

enum class Held { Row, House, NewHouse, NewWall, NewTower, Line, Nothing, NothingAfterPickingUp };
enum class Outcome {
  Stored,     // the server has the town that is shown, and nothing is held
  Returned,   // the server has the town from before the move, and nothing is held
  StaysHeld,  // the server has the town from before the move
  Refused,    // stays held, and nothing is stored
  NotStored
};
struct EndOfEditTest;
struct Ending {
  const char* name;
  void (*happen)(EndOfEditTest& a_test);
  Outcome fits, doesNotFit, nothingHeld, afterPickingUp;
  friend void PrintTo(const Ending& a_ending, std::ostream* a_out) { *a_out << a_ending.name; }
};

struct EndOfEditTest : TownEditorTest, testing::WithParamInterface<Ending> {
  IntVector2 area;                // 2 x 4 tiles; a house is on (0, 1)
  std::vector<IntVector2> place;  // where the held building fits

  static bool IsHeld() { return InputManager::Get().SelectedObject() != nullptr; }
  static void Accept() {
    Panel().Press("Accept");
    TestGameServer::Pass(1);
  }
  Ref<BuildingTileOccupant> BuildingOn(IntVector2 a_tile) {
    return As<BuildingTileOccupant>(grid().GetOccupant(a_tile));
  }
  void LiftHouse() {
    const auto isOther = [&](const Ref<BuildingInstance>& a_building) {
      return a_building->TemplateID() == c_house && a_building->Tile->GridPos != area + IntVector2(0, 1);
    };
    InputManager::Get().OnBuildingMovingSwap(
        BuildingRenderBehavior::Of(**std::ranges::find_if(town().Buildings(), isOther)));
  }
  // Moves what is held to its place, or to the house.
  void Move(Held a_held, bool a_fits) {
    const int32_t size = a_held == Held::NewTower ? 2 : 1;
    const float half = static_cast<float>(size) * TownClientManager::c_halfTileSize;
    const IntVector2 tile = area + IntVector2(0, a_fits ? 4 - size : 1);
    const Vector2 corner = GridData::GenerateGridToWorldCoordinates(tile).ToVector();
    InputManager& input = InputManager::Get();
    if (a_held == Held::Row) {
      WallPlacementManager::Get().ResetWallGroupDrag();
      WallPlacementManager::Get().WallGroupDragged({0, 0, corner.y + half - input.SelectedObject()->Position().z});
    } else {
      input.BuildingDragged({corner.x + half, 0, corner.y + half});
    }
    QorvSimCamera::Instance()->ResetCameraToDefaults();
    TestGameServer::Pass(1);  // the buttons follow
  }

  // Edits the town: frees the area except for the house.
  void Prepare(Held a_held) {
    if (!Editor().IsOpen()) OpenBuildings();
    QorvUICentralizer::Get().TownEditHUD()->SetTowerTabActive(a_held == Held::NewTower);
    for (const IntVector2 tile : place) {
      const Ref<BuildingTileOccupant> left = BuildingOn(tile);
      if (left) PlacementManager::Get().RemoveBuilding(BuildingRenderBehavior::Of(left->BuildingInstance()));
    }
    if (!BuildingOn(area + IntVector2(0, 1))) {
      LiftHouse();
      Move(Held::House, false);
      Accept();
    }
    QorvSimCamera::Instance()->ResetCameraToDefaults();
    if (a_held != Held::Row || grid().IsWall(area)) return;
    DragCard(c_wall, area);
    Accept();
  }
  void Hold(Held a_held, bool a_fits) {
    place = {area + IntVector2(0, 3)};
    switch (a_held) {
      case Held::Row:
        place.push_back(area + IntVector2(1, 3));
        DragCard(c_wall, area + IntVector2(1, 0));
        Panel().Press("Row");
        TestGameServer::Pass(1);
        break;
      case Held::House:
        LiftHouse();
        break;
      case Held::NewHouse:
        DragCard(c_house, place[0]);
        break;
      case Held::NewWall:
        DragCard(c_wall, place[0]);
        break;
      case Held::NewTower:
        DragCard(c_tower, area + IntVector2(0, 2), 2);
        break;
      case Held::Line:
        return DrawLine();
      case Held::Nothing:
        return place.clear();
      case Held::NothingAfterPickingUp:
        place.clear();
        AddHouse();
        Pause();  // stores it
        QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
        return AddHouse();
    }
    Move(a_held, a_fits);
  }
  void DrawLine() {
    const IntVector2 row = FindFree(Area(5, 1));
    place = {row, row + IntVector2(1, 0), row + IntVector2(2, 0), row + IntVector2(3, 0)};
    DragCard(c_wall, row);
    const Vector2 arrow = PixelOfTile(row + IntVector2(2, 0));
    const Vector2 end = PixelOfTile(row + IntVector2(5, 0));
    Input::FingerDown(1, arrow);
    for (const float part : {0.0f, 0.2f, 1.0f}) {
      TestGameServer::Step(0.03f);
      Input::FingerMove(1, arrow + (end - arrow) * part);
    }
    TestGameServer::Step(0.03f);
    EXPECT_TRUE(WallPlacementManager::Get().DraggingWalls());
    Input::ReleaseAll();  // as the system does at a pause
  }

  void Check(Held a_held, bool a_fits, Outcome a_outcome) {
    SCOPED_TRACE(fmt::format("{} {}", static_cast<int>(a_held), a_fits));
    Prepare(a_held);
    const std::string before = ShownTown();
    Hold(a_held, a_fits);
    const std::string stored = StoredTown();
    const std::string shown = ShownTown();
    GetParam().happen(*this);

    const bool staysHeld = a_outcome == Outcome::StaysHeld || a_outcome == Outcome::Refused;
    const bool isUnchanged = a_outcome == Outcome::NotStored || a_outcome == Outcome::Refused;
    EXPECT_EQ(IsHeld(), staysHeld);
    EXPECT_EQ(Panel().IsOpen(), staysHeld);
    EXPECT_EQ(StoredTown(), a_outcome == Outcome::Stored ? ShownTown() : isUnchanged ? stored : before);
    if (!Editor().IsOpen()) {
      EXPECT_EQ(ShownTown(), StoredTown());
    }
    if (a_outcome == Outcome::Stored && place.empty()) {
      EXPECT_EQ(StoredTown(), shown) << "a reload has replaced the town by an older one";
    }
    if (staysHeld) {
      if (a_held != Held::Line) Move(a_held, true);
      Accept();
    } else if (a_outcome != Outcome::Stored) {
      return;
    }
    for (const IntVector2 tile : place) EXPECT_TRUE(BuildingOn(tile)) << tile.ToString();
    EXPECT_FALSE(grid().IsWall(area)) << "the row has left its old place";
  }
};

TEST_P(EndOfEditTest, StoresLayoutAndPlacesHeldBuilding) {
  const Ending& ending = GetParam();
  area = FindFree(Area(2, 4));
  for (const Held held : {Held::Row, Held::House, Held::NewHouse, Held::NewWall, Held::NewTower}) {
    Check(held, false, ending.doesNotFit);
    Check(held, true, ending.fits);
  }
  Check(Held::Line, true, ending.fits);
  Check(Held::Nothing, true, ending.nothingHeld);
  Check(Held::NothingAfterPickingUp, true, ending.afterPickingUp);
}

static void PressDone(EndOfEditTest& a_test) {
  a_test.Editor().Press("Done");
  TestGameServer::Pass(2);
}
static void Quit(EndOfEditTest& a_test) {
  FrameLoop::SetPaused(true);
  TestGameServer::Frames([] { return QorvSimClient::Get().IsSavingForQuit(); });
  FrameLoop::SetPaused(false);
  EXPECT_FALSE(a_test.Editor().IsOpen());
  const std::string stored = a_test.StoredTown();
  a_test.ReloadPlayer();  // as the next start does
  EXPECT_EQ(a_test.StoredTown(), stored);
}
// Returns false if the test of the defence is refused.
static bool BeginTest(EndOfEditTest& a_test) {
  a_test.Editor().Press("Tools/Test");
  TestGameServer::Pass(1);
  if (a_test.IsHeld()) return false;
  a_test.BeginFight();
  return true;
}
static void PauseInTest(EndOfEditTest& a_test) {
  if (!BeginTest(a_test)) return;
  a_test.Pause();
  a_test.Seen<CombatHUDUI>().Press("Battle/End");
  TestGameServer::Pass(1);
  a_test.Seen<QorvPlatformMessageBox>().Press("Go");
  a_test.Wait([&] { return !a_test.Editor().IsOpen(); });
}
static void ReloadInTest(EndOfEditTest& a_test) {
  if (!BeginTest(a_test)) return;
  a_test.ReloadPlayer();
  EXPECT_FALSE(a_test.Game().Combat->InCombat());
}
static void ChangeDevice(EndOfEditTest& a_test) {
  a_test.LoadOnTablet();
  a_test.ReloadPlayer();
}
// The town that is shown belongs to an account that has signed out.
static void ChangeAccount(EndOfEditTest& a_test) {
  QorvSimClient::Get().LocalDataContainer->HandleID.GenerateID();
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
  const auto isLayout = [](const Ref<ServerAction>& a_action) { return As<UpdateTownAction>(a_action) != nullptr; };
  EXPECT_TRUE(std::ranges::none_of(ServerActionManager::Get().WaitingActions(), isLayout));
  a_test.Wait([] { return Account::ShownTown() != Account::Town::Own; });
}

static std::vector<Ending> Endings() {
  using enum Outcome;
  return {{"Done", &PressDone, Stored, Refused, Stored, Stored},
          {"Pause", [](EndOfEditTest& a_test) { a_test.Pause(); }, Stored, StaysHeld, Stored, NotStored},
          {"Quit", &Quit, Stored, Returned, Stored, NotStored},
          {"Reload", [](EndOfEditTest& a_test) { a_test.ReloadPlayer(); }, Stored, Returned, Stored, NotStored},
          {"PauseInTest", &PauseInTest, Refused, Refused, Stored, NotStored},
          {"ReloadInTest", &ReloadInTest, Refused, Refused, Stored, NotStored},
          {"OtherDevice", &ChangeDevice, NotStored, NotStored, NotStored, NotStored},
          {"OtherAccount", &ChangeAccount, NotStored, NotStored, NotStored, NotStored}};
}
INSTANTIATE_TEST_SUITE_P(, EndOfEditTest, testing::ValuesIn(Endings()),
                         [](const auto& a_ending) { return a_ending.param.name; });

}  // namespace
}  // namespace qorv
