// The world map with its islands and nameplates, and switching between town and map.
#include "client/world/WorldMap.h"

#include <gtest/gtest.h>

#include "client/camera/CameraSettings.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/world/Map_RegionNameplate.h"
#include "client/world/MeteorStrike.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/Visual.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionData.h"
#include "tests/client/world/TestMapScene.h"

namespace qorv {
namespace {

struct WorldOnScreenTest : testing::Test, TestMapScene {
  WorldMap& world = *map.WorldMapObject();
  WorldMap_RegionObject& meadows = *world.GetRegion(1);

  Map_RegionNameplate& Plate() const { return *meadows.NameplateScript(); }
  std::vector<int32_t> PointsOnPlate() const {
    std::vector<int32_t> points;
    for (const auto& reward : Plate().DisplayedRewards()) points.push_back(reward.m_poiTemplate->m_templateID);
    return points;
  }
};

}  // namespace

TEST_F(WorldOnScreenTest, OpensWorldMapAfterServerResponse) {
  int opened = 0;
  map.MapOpenedEvent.Add(nullptr, [&] { ++opened; });
  OpenWorld();  // loads nameplates and models, so that the next call does not wait for them
  map.CloseMap();
  EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());

  map.OpenWorldMap(true);
  EXPECT_FALSE(TownClientManager::BuildingContainer->Shown());
  Frames(5);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_TRUE(AnswerPeriodicPoints());
  Frames(3);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
  EXPECT_TRUE(map.MapIsOpen());
  EXPECT_EQ(opened, 0);

  meadows.OnRegionClicked();
  for (int frames = 0; map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION && frames < 100; ++frames) Frames(1);
  ASSERT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  EXPECT_EQ(opened, 1);
  const Ref<RegionInstance> region = map.CurrentRegion();
  const Ref<SceneObject> land = region->MapObject();

  map.CloseMap();
  map.OpenMap(nullptr);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  EXPECT_EQ(map.CurrentRegion(), region.Get());
  EXPECT_EQ(map.CurrentRegion()->MapObject(), land.Get());
}

TEST_F(WorldOnScreenTest, ReusesObjectsWhenReopened) {
  const std::vector<Ref<WorldMap_RegionObject>> islands = world.Regions();
  world.ClearRegions();
  for (const auto& island : islands) {
    if (island->RegionID() != 0)
      world.AddRegion(island);  // omit the PvP island: its rank is a screen that is created each time
  }
  const auto visit = [&] {
    OpenWorld();
    OpenRegion();
    Frames(150);
    map.CloseMap();
    Frames(2);
  };
  visit();
  visit();
  const uint32_t before = SceneObject::New("Before")->Id();
  visit();
  EXPECT_EQ(SceneObject::New("After")->Id(), before + 1);
}

TEST_F(WorldOnScreenTest, KeepsViewWhenDisplayIsRotatedAndBack) {
  Display::SetSize(1600, 900);
  OpenWorld();
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  const Vector3 start = camera.Loc().m_focalGroundPoint;
  camera.AdjustFocusPosition({20, 0, 10});
  const Vector3 moved = camera.Loc().m_focalGroundPoint;
  EXPECT_NE(moved, start);
  Display::SetSize(900, 1600);
  EXPECT_EQ(camera.Loc().m_focalGroundPoint, camera.WorldMapSettings()->m_uprightDefaultLocation);
  Display::SetSize(1600, 900);
  EXPECT_EQ(camera.Loc().m_focalGroundPoint, moved);
  OpenWorld();
  EXPECT_EQ(camera.Loc().m_focalGroundPoint, start);
}

TEST_F(WorldOnScreenTest, CallsBackIfRegionNoLongerExists) {
  OpenWorld();
  OpenRegion();
  map.CloseMap();
  map.ClearCurrentRegion();
  bool isBack = false;
  map.OpenMap([&] { isBack = true; });
  EXPECT_TRUE(isBack);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::CLOSED);
}

TEST_F(WorldOnScreenTest, StaysClosedIfClosedWhileOpening) {
  const auto expectTown = [&] {
    Frames(30);
    EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::CLOSED);
    EXPECT_FALSE(map.MapIsOpen());
    EXPECT_FALSE(map.LoadingMap);
    EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  };
  map.SetupRegionMap(&Meadows(), nullptr);
  ASSERT_TRUE(map.LoadingMap);
  map.CloseMap();
  map.ClearCurrentRegion();
  expectTown();
  EXPECT_EQ(TownClientManager::WorldMapRegionContainer->ChildCount(), 0);

  OpenWorld();
  map.OpenWorldMap(true);
  Frames(2);
  map.CloseMap();
  AnswerPeriodicPoints();
  expectTown();
  OpenRegion();
  OpenWorld();
}

TEST_F(WorldOnScreenTest, PlaysRegionUnlockOnce) {
  ASSERT_FALSE(Meadows().RegionUnlockViewed());
  const auto& tint = *meadows.Get<TintCurveBehaviour>();
  OpenWorld();
  Frames(2);
  EXPECT_TRUE(tint.IsTintCurvePlayingOrSuspended("Selected"));
  EXPECT_TRUE(Meadows().RegionUnlockViewed());
  EXPECT_EQ(Sent<MarkRegionUnlockViewedAction>(), 1);
  const auto& name = *Plate().Owner().FindChild("Plate")->FindChild("Name")->Get<Visual>();
  EXPECT_EQ(name.GetColor().a, 0) << "it appears slowly";
  map.CloseMap();
  OpenWorld();
  Frames(2);
  EXPECT_EQ(name.GetColor().a, 1);
  EXPECT_FALSE(tint.IsTintCurvePlayingOrSuspended("Selected"));
  EXPECT_EQ(Sent<MarkRegionUnlockViewedAction>(), 1);
}

TEST_F(WorldOnScreenTest, InterruptedFlashIsNotRepeated) {
  const auto& tint = *meadows.Get<TintCurveBehaviour>();
  OpenWorld();
  Frames(2);
  meadows.PlayRegionTap();
  ASSERT_TRUE(tint.IsTintCurvePlayingOrSuspended("RegionTap"));
  map.CloseMap();
  OpenWorld();
  EXPECT_FALSE(tint.IsTintCurvePlayingOrSuspended("RegionTap"));
}

// For example because another account has signed in.
TEST_F(WorldOnScreenTest, ShowsLockOfRegionThatIsLockedAgain) {
  constexpr int32_t c_rust = 2;
  {
    const WorldMapClientManager::IgnoreUnlockRequirements areOpen;
    OpenWorld();
    Frames(60);
    map.CloseMap();
  }
  OpenWorld();
  Frames(2);
  const SceneObject& plate = world.GetRegion(c_rust)->NameplateScript()->Owner();
  const SceneObject& lock = *plate.FindChild("Plate")->FindChild("Lock");
  EXPECT_TRUE(lock.Shown());
  EXPECT_EQ(lock.LocalScale().x, 1);
}

TEST_F(WorldOnScreenTest, NameplateShowsLastThreeRewards) {
  OpenWorld();
  Frames(2);
  EXPECT_EQ(PointsOnPlate(), (std::vector{6, 7, 84}));
  Plate().AddMeteor(4);
  EXPECT_EQ(PointsOnPlate(), (std::vector{6, 7, 84}));

  for (const int32_t id : {6, 7, 84}) Point(id).SetHighestRewardCollected(3);
  for (const int32_t id : {1, 3}) Point(id).SetHighestRewardCollected(3);
  Plate().Initialize(&meadows.Owner(), &Meadows());
  EXPECT_EQ(PointsOnPlate(), (std::vector{2, 5}));
  Plate().AddMeteor(4);
  Plate().AddMeteor(4);  // the same meteor again
  EXPECT_EQ(PointsOnPlate(), (std::vector{2, 4, 5}));
}

TEST_F(WorldOnScreenTest, MeteorFallsOnceAndAppearsOnNameplate) {
  for (const int32_t id : {1, 5, 6, 7, 84}) Point(id).SetHighestRewardCollected(3);
  LetMeteorFall(4);
  std::vector<int32_t> impacts;
  MeteorStrike::OnImpact.Add(nullptr, [&](MeteorStrike*, int32_t, int32_t a_point) { impacts.push_back(a_point); });
  OpenWorld();
  Frames(60);
  EXPECT_EQ(impacts, std::vector{4});
  EXPECT_TRUE(Point(4).WorldPeriodicPOIViewed());
  EXPECT_EQ(PointsOnPlate(), (std::vector{2, 3, 4}));
  map.CloseMap();
  OpenWorld();
  Frames(60);
  EXPECT_EQ(impacts.size(), 1U);
}

TEST_F(WorldOnScreenTest, OnlyNewMeteorsFall) {
  LimitedTimePOIData& known = *Game().Player->Data->Challenges->m_limitedTimePOIData;
  LetMeteorFall(4);
  const LimitedTimePOIData::ControllerStates states = known.PeriodicControllerState();
  Point(4).SetWorldPeriodicPOIViewed(true);
  client->UpdatePeriodicPOIState(nullptr);
  EXPECT_TRUE(AnswerPeriodicPoints(Value(states)));
  EXPECT_TRUE(Point(4).WorldPeriodicPOIViewed());

  known.SetPeriodicPOIControllerState({});
  client->UpdatePeriodicPOIState(nullptr);
  EXPECT_TRUE(AnswerPeriodicPoints(Value(states)));
  EXPECT_FALSE(Point(4).WorldPeriodicPOIViewed());

  // A new meteor can appear at the same place.
  const auto group = New<PeriodicPOIGroupData>();
  group->SetRefreshTime(TimeUtility::Server() + TimeSpan::FromHours(24));
  const auto next = New<PeriodicPOIControllerData>();
  next->m_activePOIs = {{4, New<PeriodicPOIActiveState>()}};
  next->m_groupData = {{Kind(4).m_periodicPOIControllerGroupID, group}};
  Point(4).SetWorldPeriodicPOIViewed(true);
  client->UpdatePeriodicPOIState(nullptr);
  EXPECT_TRUE(AnswerPeriodicPoints(Value(LimitedTimePOIData::ControllerStates{{1, next}})));
  EXPECT_FALSE(Point(4).WorldPeriodicPOIViewed());
}

TEST_F(WorldOnScreenTest, IgnoresMeteorWithUnknownLocation) {
  for (const int32_t id : {5, 6, 7, 84}) Point(id).SetHighestRewardCollected(3);
  Kind(4).m_poiLocation = "Nowhere";
  LetMeteorFall(4);
  Point(4).SetWorldPeriodicPOIViewed(true);
  OpenWorld();
  Frames(5);
  EXPECT_EQ(PointsOnPlate(), (std::vector{2, 3, 4}));
  EXPECT_TRUE(world.NameplatesInitialized());
}

TEST_F(WorldOnScreenTest, UsesAllImpactPositionsBeforeRepeating) {
  std::set<SceneObject*> places;
  while (meadows.HasMoreImpactNodes()) places.insert(meadows.GetImpactNode());
  EXPECT_EQ(places.size(), 3U);
  WorldMap_RegionObject& bare = *SceneObject::New("Island")->Add<WorldMap_RegionObject>();
  EXPECT_EQ(bare.GetImpactNode(), nullptr);
}

TEST_F(WorldOnScreenTest, TutorialOverridesTapsTemporarily) {
  OpenWorld();
  Frames(2);
  auto& lesson = *meadows.Owner().Child(0)->Add<WorldMap_RegionOverride>();
  lesson.OverrideRegionObject(&meadows, nullptr);
  EXPECT_FALSE(meadows.Enabled());
  EXPECT_TRUE(Plate().Owner().Active());
  Plate().OnClicked();
  Frames(5);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
  lesson.Revert();
  EXPECT_TRUE(meadows.Enabled());
  Plate().OnClicked();
  for (int frames = 0; map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION && frames < 100; ++frames) Frames(1);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
}

TEST(IgnoreUnlockRequirementsTest, CountsEachScopeOnce) {
  using Scope = WorldMapClientManager::IgnoreUnlockRequirements;
  Scope first;
  {
    Scope second;
    second.Dispose();
    second.Dispose();
    EXPECT_TRUE(WorldMapClientManager::ShouldIgnoreUnlockRequirements());
  }
  first.Dispose();
  EXPECT_FALSE(WorldMapClientManager::ShouldIgnoreUnlockRequirements());
}

}  // namespace qorv
