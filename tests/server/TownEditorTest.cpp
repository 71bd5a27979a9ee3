// The town editor, up to the layout that the server stores.
#include <gmock/gmock.h>

#include "analytics/notices/QVClientPN.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/BuildingTints.h"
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
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/ports/LoginIDsPort.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/economy/progression/Experience.h"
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
#include "tests/server/Journey.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/CombatHUDUI.h"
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
  TownEditorTest() {
    // The editor is not available at level 1.
    Experience& level = *town().Data->XP;
    level.Type().FindField("m_level")->Set(&level, Value(int32_t{3}));
    level.SetPoints(Experience::RequiredPoints(3));
    town().UpdateTowerDeploymentAreaLevel(3);
    TownHUDUI::Get().SetTownButtonsActive(true);
    WorldRegionTownNameHUDUI::Get().TownNameplate()->SetLevelNumber();
  }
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
  void RemoveHouse() {
    const auto isHouse = [](const Ref<BuildingInstance>& a_building) { return a_building->Data->IsFodder(); };
    const Vector3 house = (*std::ranges::find_if(town().Buildings(), isHouse))->Position().ToVector();
    BringIntoView(house);
    TapPixel(Pixel(house));
    TestGameServer::Pass(1);
    Panel().Press("Remove");
    TestGameServer::Pass(1);
  }
  // Drags a wall from its card to the first tile, then extends it with the arrow next to it.
  void DrawWalls(IntVector2 a_from, int32_t a_length) {
    DragCard(c_wall, a_from);
    const Vector3 end = GridData::GridToWorldCoordinatesCentered(a_from + IntVector2(a_length, 0)).ToVector();
    Drag(PixelOfTile(a_from + IntVector2(2, 0)), Pixel(end + Vector3(8, 0, 0)));
    TestGameServer::Pass(1);
  }
  static void MoveHeld(IntVector2 a_tile) {
    EXPECT_TRUE(InputManager::Get().BuildingDragged(GridData::GridToWorldCoordinatesCentered(a_tile).ToVector()));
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
  // Returns true if the server has a building on this tile. Does not find walls.
  bool IsStored(IntVector2 a_tile) {
    const Json buildings = server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["Grid"]["BLD"];
    const std::string tile = std::to_string(a_tile.X) + "," + std::to_string(a_tile.Y);
    return std::ranges::any_of(buildings.Items(),
                               [&](const Json& a_building) { return a_building["POS"].AsText() == tile; });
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

struct LostResponsesTest : TownEditorTest, testing::WithParamInterface<int> {};

TEST_F(TownEditorTest, ResetsToLayoutBeforeEditing) {
  OpenBuildings();
  const std::vector<std::string> before = Layout();
  const IntVector2 house = FindFree(Area(1, 1));
  DragCard(c_house, house);
  Panel().Press("Accept");
  TestGameServer::Pass(1);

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

TEST_F(TownEditorTest, KeepsLayoutAfterReload) {
  const size_t before = Layout().size();
  OpenBuildings();
  AddHouse();
  for (int i = 0; i < 2; ++i) RemoveHouse();
  const std::vector<std::string> left = Layout();
  EXPECT_EQ(left.size(), before - 1);
  ReloadPlayer();
  EXPECT_FALSE(Editor().IsOpen());
  EXPECT_EQ(Layout(), left);
  ReloadPlayer();
  EXPECT_EQ(Layout(), left);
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

// The system may terminate the program while it is paused.
TEST_F(TownEditorTest, SendsLayoutAtPause) {
  const std::string before = StoredTown();
  const std::vector<std::string> layout = Layout();
  OpenBuildings();
  RemoveHouse();
  Pause();
  const std::string smaller = StoredTown();
  EXPECT_NE(smaller, before);
  AddHouse();
  Pause();
  const std::string changed = StoredTown();
  EXPECT_NE(changed, smaller);
  ASSERT_TRUE(Editor().IsOpen());
  QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
  Pause();
  EXPECT_EQ(StoredTown(), changed) << "the town has lost its defence";

  QorvUICentralizer::Get().TownEditHUD()->OnResetConfirmed();
  Editor().Press("Done");
  TestGameServer::Pass(2);
  EXPECT_EQ(Layout(), layout);
  EXPECT_NE(StoredTown(), changed);
}

TEST_F(TownEditorTest, PlacesHeldBuildingAtPauseAndQuit) {
  OpenBuildings();
  const auto isHouse = [](const Ref<BuildingInstance>& a_building) { return a_building->TemplateID() == c_house; };
  const Ref<BuildingInstance> house = *std::ranges::find_if(town().Buildings(), isHouse);
  for (const bool isQuitting : {false, true}) {
    const IntVector2 old = house->Tile->GridPos;
    const IntVector2 next = FindFree(Area(1, 1));
    InputManager::Get().OnBuildingMovingSwap(BuildingRenderBehavior::Of(*house));
    MoveHeld(next);
    if (isQuitting) {
      TestGameServer::Frames([] { return QorvSimClient::Get().IsSavingForQuit(); });
    } else {
      Pause();
      EXPECT_FALSE(Panel().IsOpen());
    }
    EXPECT_TRUE(IsStored(next)) << isQuitting;
    EXPECT_FALSE(IsStored(old)) << isQuitting;
  }
}

TEST_F(TownEditorTest, PlacesHeldRowAtPause) {
  OpenBuildings();
  const IntVector2 row = FindFree(Area(2, 4));
  DragCard(c_house, row + IntVector2(0, 1));
  Panel().Press("Accept");
  DragCard(c_wall, row);
  Pause();
  const std::string stored = StoredTown();
  DragCard(c_wall, row + IntVector2(1, 0));
  Panel().Press("Row");
  TestGameServer::Pass(1);
  const auto moveAndPause = [](float a_tiles) {
    WallPlacementManager::Get().WallGroupDragged({0, 0, a_tiles * TownClientManager::c_tileSize});
    Pause();
  };
  moveAndPause(1);  // onto the house
  EXPECT_TRUE(Panel().IsOpen());
  EXPECT_EQ(StoredTown(), stored) << "one of the walls has not been placed yet";
  moveAndPause(3);
  EXPECT_FALSE(Panel().IsOpen());
  for (const int32_t x : {0, 1}) {
    EXPECT_FALSE(grid().IsWall(row + IntVector2(x, 0))) << x;
    EXPECT_TRUE(grid().IsWall(row + IntVector2(x, 3))) << x;
  }
}

TEST_F(TownEditorTest, HoldsMisplacedNewBuildingAfterPause) {
  OpenBuildings();
  const IntVector2 taken = FindFree(Area(1, 1));
  DragCard(c_house, taken);
  for (const int32_t kind : {c_house, c_wall}) {
    Pause();
    EXPECT_TRUE(IsStored(taken)) << kind;
    const std::string stored = StoredTown();
    const size_t count = Layout().size();
    FindFree(Area(1, 1));
    DragCard(kind, taken);
    Pause();
    EXPECT_EQ(StoredTown(), stored) << kind;
    ASSERT_TRUE(Panel().IsOpen()) << kind;
    const IntVector2 free = FindFree(Area(1, 1));
    MoveHeld(free);
    TestGameServer::Pass(1);
    Panel().Press("Accept");
    TestGameServer::Pass(1);
    EXPECT_EQ(Layout().size(), count + 1) << kind;
    EXPECT_TRUE(As<BuildingTileOccupant>(grid().GetOccupant(free))) << kind;
  }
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

TEST_F(TownEditorTest, PlacesDrawnWallsAtPause) {
  OpenBuildings();
  const IntVector2 row = FindFree(Area(5, 1));
  DragCard(c_wall, row);
  const Vector2 arrow = PixelOfTile(row + IntVector2(2, 0));
  const Vector2 end = PixelOfTile(row + IntVector2(5, 0));
  Input::FingerDown(1, arrow);
  for (const float part : {0.0f, 0.2f, 1.0f}) {
    TestGameServer::Step(0.03f);
    Input::FingerMove(1, arrow + (end - arrow) * part);
  }
  TestGameServer::Step(0.03f);
  ASSERT_TRUE(WallPlacementManager::Get().DraggingWalls());
  Input::ReleaseAll();  // as the system does
  Pause();
  const std::string stored = StoredTown();
  for (const int32_t x : {0, 1, 2, 3}) EXPECT_TRUE(grid().IsWall(row + IntVector2(x, 0))) << x;
  Editor().Press("Done");
  TestGameServer::Pass(1);
  EXPECT_EQ(StoredTown(), stored);
}

TEST_F(TownEditorTest, SendsLayoutAtPauseDuringTest) {
  OpenBuildings();
  const IntVector2 house = FindFree(Area(1, 1));
  DragCard(c_house, house);
  Panel().Press("Accept");
  TestGameServer::Pass(1);
  Editor().Press("Tools/Test");
  BeginFight();
  ASSERT_TRUE(Game().Combat->InCombat());
  Pause();
  EXPECT_TRUE(IsStored(house));
}

TEST_F(TownEditorTest, SendsLayoutWhenProgramQuits) {
  QorvSimClient& client = QorvSimClient::Get();
  const std::string before = StoredTown();
  OpenBuildings();
  AddHouse();
  TestGameServer::Frames([&] { return client.IsSavingForQuit(); });
  EXPECT_NE(StoredTown(), before);
}

TEST_F(TownEditorTest, KeepsStoredTownIfProgramQuitsWithBuildingsRemoved) {
  QorvSimClient& client = QorvSimClient::Get();
  const std::string before = StoredTown();
  OpenBuildings();
  QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
  FrameLoop::SetPaused(true);
  TestGameServer::Frames([&] { return client.IsSavingForQuit(); });
  EXPECT_EQ(StoredTown(), before);
  FrameLoop::SetPaused(false);
}

TEST_F(TownEditorTest, RestoresLayoutIfReloadedWithBuildingsRemoved) {
  const std::vector<std::string> before = Layout();
  const std::string stored = StoredTown();
  OpenBuildings();
  QorvUICentralizer::Get().TownEditHUD()->OnRemoveAllConfirmed();
  AddHouse();
  ASSERT_LT(Layout().size(), before.size());
  ReloadPlayer();
  EXPECT_FALSE(Editor().IsOpen());
  EXPECT_EQ(Layout(), before);
  EXPECT_EQ(StoredTown(), stored);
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

// The player is reloaded after a lost connection, for example.
TEST_F(TownEditorTest, KeepsLayoutAfterReloadDuringTest) {
  OpenBuildings();
  AddHouse();
  const std::vector<std::string> left = Layout();
  Editor().Press("Tools/Test");
  BeginFight();
  ReloadPlayer();
  EXPECT_FALSE(Game().Combat->InCombat());
  EXPECT_EQ(Layout(), left);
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

}  // namespace
}  // namespace qorv
