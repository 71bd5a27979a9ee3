// Tests that the gains of new levels are shown once when the town editor opens.
#include "ui/town/MoveModeUpdatesView.h"

#include <gtest/gtest.h>

#include "client/input/InputManager.h"
#include "engine/screen/Effects.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "tests/support/TestScreens.h"
#include "ui/town/LevelGains.h"

namespace qorv {
namespace {

TEST(MoveModeUpdatesViewTest, ShowsNewGainsOnce) {
  TestGame game("Trained");
  PlayerData& player = game.Player();
  player.Info->SetLastMoveModeLevelSeen(3);
  player.Town->XP = New<Experience>(5);
  const TestScreen view = game.Open("MoveModeUpdatesView");
  const LevelGains gains = LevelGains::Between(3, 5);
  EXPECT_EQ(view.Text("TowerPoints/Number"), "+" + std::to_string(gains.towerPoints));
  EXPECT_EQ(view.Top()->Get<MoveModeUpdatesView>()->NumTowerPointsGained, gains.towerPoints);
  EXPECT_EQ(player.Info->LastMoveModeLevelSeen(), 5);
  const auto* last = view.Find("BuildingPoints")->Get<FadeGroup>();
  float opacity = 1;
  for (int i = 0; view.Top()->Active() && i < 80; ++i) {
    opacity = last->Opacity();
    TestClock::Frames(1);
  }
  EXPECT_EQ(opacity, 0) << "the last tile must have faded out";
  EXPECT_FALSE(view.Top()->Active());
  view.Top()->SetActive(true);
  EXPECT_FALSE(view.Top()->Active());  // no new gains
}

TEST(MoveModeUpdatesViewTest, HidesTilesWhenBuildingIsPickedUp) {
  TestGame game("Trained");
  game.Player().Info->SetLastMoveModeLevelSeen(3);
  game.Player().Town->XP = New<Experience>(5);
  const TestScreen view = game.Open("MoveModeUpdatesView");
  const auto* tiles = view.Top()->Get<FadeGroup>();
  TestClock::Frames(10);
  EXPECT_EQ(tiles->Opacity(), 1);
  game.Input().SetIsMovingBuilding(true);
  TestClock::Frames(1);
  game.Input().SetIsMovingBuilding(false);
  TestClock::Frames(1);
  EXPECT_EQ(tiles->Opacity(), 0);
}

// A player can also open the editor by holding a building.
TEST(MoveModeUpdatesViewTest, ShowsTilesIfBuildingIsHeldAtStart) {
  TestGame game("Trained");
  game.Player().Info->SetLastMoveModeLevelSeen(3);
  game.Player().Town->XP = New<Experience>(5);
  game.Input().SetSelectedObject(SceneObject::New("House"));
  const TestScreen view = game.Open("MoveModeUpdatesView");
  const auto* tiles = view.Top()->Get<FadeGroup>();
  game.Input().SetIsMovingBuilding(true);
  TestClock::Frames(10);
  EXPECT_EQ(tiles->Opacity(), 1);
  game.Input().SetSelectedObject(SceneObject::New("Tower"));
  TestClock::Frames(1);
  EXPECT_EQ(tiles->Opacity(), 0);
}

TEST(LevelGainsTest, IgnoresLevelsThatDoNotExist) {
  const TestGame game("Trained");
  const LevelGains all = LevelGains::Between(0, TownDataManager::Get().MaxTownLevel());
  const LevelGains more = LevelGains::Between(INT32_MIN, INT32_MAX);
  EXPECT_GT(all.towerSlots, 0);
  EXPECT_EQ(more.towerSlots, all.towerSlots);
  EXPECT_GT(all.towerZones, 0);
  EXPECT_EQ(more.towerZones, all.towerZones);
}

}  // namespace
}  // namespace qorv
