// The map of a live event: from its panel into a fight and back, and to the shop of another event.
#include <gmock/gmock.h>

#include <array>

#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/world/InWorld_POIName.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "foundation/Errors.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "tests/server/EventJourney.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMapInputPassthrough.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

struct EventMapJourneyTest : EventJourney {
  static constexpr int32_t c_hamlet = 101, c_mill = 103;

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static const POINode& Node(int32_t a_point) { return *Map().CurrentRegion()->RegionMap()->GetPOINode(a_point); }
  // Returns the pixel of a point on the map's picture in the panel.
  static Vector2 PixelOf(int32_t a_point) {
    const MainUICanvas& canvas = *MainUICanvas::Instance();
    const SceneObject* picture = canvas.Owner().GetInChildren<EventMapInputPassthrough>()->MapTransform();
    const Vector2 at = picture->PointToWorld(canvas.WorldToCanvas(Node(a_point).Owner().Position())).XY();
    return at + Vector2(0, 25);  // above the point's label
  }
  static void TapPoint(int32_t a_point) {
    TapPixel(PixelOf(a_point));
    TestGameServer::Pass(0.5f);
  }
  static size_t LabelsInPanel() {
    const auto* screen = MainUICanvas::Instance()->Owner().GetInChildren<ActiveEventsUI>();
    return screen ? screen->Owner().GetAllInChildren<InWorld_POIName>().size() : 0;
  }
};

}  // namespace

TEST_F(EventMapJourneyTest, StartsFightFromPanelAndReturnsFromShop) {
  StartEvents({"Harvest", "Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  EXPECT_EQ(LabelsInPanel(), 5U);

  TapPoint(c_mill);  // locked until the next day
  WaitUntilIdle();
  EXPECT_TRUE(Seen<ActiveEventsUI>().IsOpen());
  Drag(PixelOf(c_hamlet), PixelOf(c_hamlet) + Vector2(-150, 0));
  WaitUntilIdle();
  EXPECT_TRUE(Seen<ActiveEventsUI>().IsOpen());
  TapPoint(c_hamlet);
  Win();
  WaitUntilIdle();
  const TestScreen events = Seen<ActiveEventsUI>();
  EXPECT_GT(Node(c_hamlet).POIData()->HighestRewardCollected(), 0);
  EXPECT_EQ(LabelsInPanel(), 5U);

  // Collects the reward that the fight has earned, and spends it.
  const int32_t gold = Gold();
  events.Press("Bar/Segment(Clone)/Collect");
  WaitUntilIdle();
  EXPECT_EQ(Gold(), gold + 60);
  events.Press("Close");
  WaitUntilIdle();
  events.Press("Rows/Harvest");
  WaitUntilIdle();
  events.Press("About/Shop");
  WaitUntilIdle();
  events.Press("Strip/EventMarketItemEntry(Clone)");
  WaitUntilIdle();
  EXPECT_EQ(Gold(), gold + 120);
  EXPECT_EQ(GoldOnServer(), gold + 120);

  // Closes one layer at a time until the town is shown.
  for (int layer = 0; layer < 3; ++layer) {
    events.Press("Close");
    WaitUntilIdle();
  }
  EXPECT_FALSE(events.IsOpen());
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_TRUE(Game().CurrentTown == Game().PlayerTown);
}

TEST_F(EventMapJourneyTest, ReturnsToPreviousPlaceAfterLeavingFight) {
  const TestScreen buttons(TownHUDUI::Instance());
  const CombatManager& combat = *Game().Combat;
  const auto isFighting = [&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; };
  StartEvents({"Squatters"});
  buttons.Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  buttons.Press("Buttons/Events");
  WaitUntilIdle();
  Seen<ActiveEventsUI>().Press("Rows/Squatters");
  WaitUntilIdle();

  TapPoint(c_hamlet);
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  Seen<CombatHUDUI>().Press("Scouting/Leave/Back");
  Wait(isFighting);
  EXPECT_TRUE(LoadingScreen::IsHidden());

  TapPoint(c_hamlet);
  BeginFight();
  Seen<CombatHUDUI>().Press("Battle/End");
  TestGameServer::Pass(2);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(10);
  Seen<CombatSummaryUI>().Press("Leave");
  Wait(isFighting);
  SeenScreen::PressBack();  // closes only the tips shown after a defeat
  WaitUntilIdle();
  EXPECT_EQ(LabelsInPanel(), 5U);

  // Two quick presses, so that the panel is still open when the region appears.
  SeenScreen::PressBack();
  SeenScreen::PressBack();
  WaitUntilIdle();
  EXPECT_FALSE(Seen<ActiveEventsUI>().IsOpen());
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  ASSERT_TRUE(Map().CurrentRegion());
  EXPECT_EQ(Map().CurrentRegion()->Data()->m_templateID, 1);
}

TEST_F(EventMapJourneyTest, RestoresAttackButtonAfterMapOpenedBehindPanel) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  WorldRegionTownNameHUDUI::Get().EnterMap();  // as a notification does
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  for (int layer = 0; layer < 2; ++layer) {
    SeenScreen::PressBack();
    WaitUntilIdle();
  }
  EXPECT_FALSE(Seen<ActiveEventsUI>().IsOpen());
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Attack"));
}

TEST_F(EventMapJourneyTest, CountsVictoryAfterFailedResponse) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  TapPoint(c_hamlet);
  BeginFight();
  server.Disturb({.call = "RegisterEventPvEBattle", .what = Fault::Code});
  Fight();
  TestGameServer::Pass(12);
  const TestScreen summary = Seen<CombatSummaryUI>();
  EXPECT_TRUE(summary.IsShown("Victory/Title"));
  EXPECT_THAT(summary.Text("Rewards/Nothing"), testing::HasSubstr("will follow"));
  TapPixel({568, 40});
  WaitUntilIdle();
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  EXPECT_THAT(Seen<QorvPlatformMessageBox>().Text("Message"), testing::HasSubstr("victory"));
  ExpectSameOn(server);
}

TEST_F(EventMapJourneyTest, ShowsTownBehindArsenal) {
  StartEvents({"Loosening", "Squatters"});
  const TestScreen events = OpenEvents();
  events.Press("Rows/Squatters");
  WaitUntilIdle();
  events.Press("Close");
  WaitUntilIdle();
  events.Press("Rows/Loosening");
  WaitUntilIdle();
  events.Press("Body/Arsenal");
  WaitUntilIdle();
  EXPECT_TRUE(Seen<ArsenalUI>().IsOpen());
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_FALSE(TestScreen(WorldRegionTownNameHUDUI::Instance()).IsShown("Region"));
}

TEST_F(EventMapJourneyTest, HidesNameOfMapAfterReload) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  SeenScreen::PressBack();  // to the list of events
  WaitUntilIdle();
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  WaitUntilIdle();
  SeenScreen::PressBack();
  WaitUntilIdle();
  const TestScreen bar(WorldRegionTownNameHUDUI::Instance());
  EXPECT_TRUE(bar.IsShown("Town/Name"));
  EXPECT_FALSE(bar.IsShown("Region"));
}

TEST_F(EventMapJourneyTest, ShowsAllPointsOnWideDisplays) {
  StartEvents({"Squatters"});
  Display::SetSize(2560, 1080);
  const Camera& camera = *QorvSimCamera::MainCamera();
  const float fieldOfView = camera.fieldOfView;
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  const SceneObject& map = MainUICanvas::Instance()->Owner().GetInChildren<EventMapInputPassthrough>()->Owner();
  const std::array<Vector3, 4> frame = map.GetInParents<ViewMask>()->Owner().Rect()->Corners();
  const std::vector<InWorld_POIName*> labels = map.GetAllInChildren<InWorld_POIName>();
  EXPECT_EQ(labels.size(), 5U);
  for (const InWorld_POIName* label : labels) {
    for (const ScreenRect* part : label->Owner().GetAllInChildren<ScreenRect>()) {
      EXPECT_GT(part->Corners()[0].y, frame[0].y) << part->Owner().Name();
      EXPECT_LT(part->Corners()[2].y, frame[2].y) << part->Owner().Name();
    }
  }
  SeenScreen::PressBack();
  WaitUntilIdle();
  EXPECT_EQ(camera.fieldOfView, fieldOfView);
}

TEST_F(EventMapJourneyTest, BlocksTapsBehindScreensAfterError) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  const EventToken listener = InputManager::OnInputEvent.Add(nullptr, [](InputType a_type) {
    if (a_type == InputType::TouchUp) throw MissingObject("The listener fails on purpose.");
  });
  TapPoint(c_hamlet);
  InputManager::OnInputEvent.Remove(listener);
  EXPECT_FALSE(InputManager::Get().m_skipBlockingUICheck);
}

// Its rewards can still be collected, but its points cannot be attacked any more.
TEST_F(EventMapJourneyTest, IgnoresTapsAfterEventHasEnded) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  AdvanceServer(c_hour);
  WaitUntilIdle();
  TapPoint(c_hamlet);
  WaitUntilIdle();
  EXPECT_TRUE(Seen<ActiveEventsUI>().IsOpen());
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
