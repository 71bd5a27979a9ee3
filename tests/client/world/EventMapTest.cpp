#include <gtest/gtest.h>

#include "client/world/RegionInstance.h"
#include "driver/screens/ScreenEvents.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/events/QorvEventData.h"
#include "tests/client/world/TestMapScene.h"
#include "ui/base/QorvUISettings.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/OpenScreen.h"

namespace qorv {
namespace {

struct EventMapTest : testing::Test {
  static constexpr int32_t c_squatters = 4;

  ActiveEventsUI& BeginToOpen() {
    PlayerData& player = *scene.Game().Player->Data;
    ScreenEvents::Start(player, c_squatters);
    auto* events = OpenScreen<ActiveEventsUI>(&QorvUISettings::EventsUITID);
    scene.Frames(10);
    events->LoadRegion(nullptr, player.QorvEventData->m_activeMapContainer.m_componentInstances.at(0));
    return *events;
  }
  ActiveEventsUI& OpenEventMap() {
    ActiveEventsUI& events = BeginToOpen();
    Load();
    EXPECT_TRUE(scene.map.CurrentRegion()->EventComponent);
    return events;
  }
  void Load() {
    for (int frames = 0; scene.map.LoadingMap && frames < 100; ++frames) scene.Frames(1);
    scene.Frames(20);
  }

  TestMapScene scene;
};

TEST_F(EventMapTest, RestoresPreviousRegionWhenClosed) {
  scene.OpenRegion();
  const Ref<ActiveEventsUI> events = &OpenEventMap();
  events->OnEventsButtonClicked();
  Load();
  EXPECT_FALSE(events);
  EXPECT_EQ(scene.map.CurrentRegion()->Data(), &scene.Meadows());
  EXPECT_FALSE(scene.map.CurrentRegion()->EventComponent);
}

TEST_F(EventMapTest, KeepsEventMapForBattle) {
  const Ref<ActiveEventsUI> events = &OpenEventMap();
  events->OnCloseButtonClicked(true, true);
  Load();
  EXPECT_FALSE(events);
  EXPECT_TRUE(scene.map.CurrentRegion()->EventComponent);
  EXPECT_EQ(ActiveEventsUI::PreviousMapState, WORLDMAP_STATE::CLOSED);
}

TEST_F(EventMapTest, ReturnsToTownIfClosedWhileLoading) {
  const Ref<ActiveEventsUI> events = &BeginToOpen();
  for (int presses = 0; presses < 10 && events; ++presses) {
    events->OnEventsButtonClicked();
    scene.Frames(5);
  }
  Load();
  EXPECT_FALSE(events);
  EXPECT_EQ(scene.map.WorldMapState(), WORLDMAP_STATE::CLOSED);
}

TEST_F(EventMapTest, StaysInTownAfterReload) {
  scene.OpenRegion();
  const Ref<ActiveEventsUI> events = &OpenEventMap();
  scene.map.CloseMap();
  events->CloseUI(true);
  Load();
  EXPECT_FALSE(events);
  EXPECT_EQ(scene.map.WorldMapState(), WORLDMAP_STATE::CLOSED);
}

}  // namespace
}  // namespace qorv
