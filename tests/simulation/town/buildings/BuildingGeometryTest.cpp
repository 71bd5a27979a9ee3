/*
 * Checks the points and distances that units use to approach and attack a building. The fixture
 * places a building of 3 by 3 tiles at tile (10, 10). With 11 units per tile it covers 110 to 143
 * on x and z, and the expected numbers follow from these bounds.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "simulation/town/buildings/BorderNodeCollectors.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

FixedVector3 At(float a_x, float a_y, float a_z) {
  return {a_x, a_y, a_z};
}

struct BuildingGeometry : testing::Test {
  TestTown town{40, 40};
  Ref<BuildingInstance> building = town.Place(TestTown::House3, {10, 10});
};

TEST_F(BuildingGeometry, OnlyMiddleOfEachSideCountsAsEdge) {
  const FixedVector3 inside = building->Position();
  EXPECT_EQ(inside, At(126.5f, 0, 126.5f));
  const struct {
    FixedVector3 from;
    float distance;
    FixedVector3 target, impact;
  } cases[] = {
      {At(100, 0, 126.5f), 10, At(110, 0, 126.5f), At(115.5f, 0, 126.5f)},
      {At(100, 0, 140), std::sqrt(109.0f), At(110, 0, 143), At(115.5f, 0, 137.5f)},
      {At(100, 0, 136), 10, At(110, 0, 126.5f), At(115.5f, 0, 126.5f)},
      {At(120, 5, 120), 0, inside, inside},
      {At(100, 20, 140), std::sqrt(509.0f), At(110, 0, 143), At(115.5f, 0, 137.5f)},
      {At(100, 20, 126.5f), 10, At(110, 0, 126.5f), At(115.5f, 0, 126.5f)},
      {At(138, 0, 150), std::sqrt(74.0f), At(143, 0, 143), At(137.5f, 0, 137.5f)},
      {At(126, 0, 100), 10, At(126.5f, 0, 110), At(126.5f, 0, 115.5f)},
  };
  for (const auto& [from, distance, target, impact] : cases) {
    EXPECT_NEAR(building->DistanceFromPoint(from).ToFloat(), distance, 0.01f) << from.ToString();
    EXPECT_NEAR(building->SqrDistanceFromPoint(from).ToFloat(), distance * distance, 0.02f) << from.ToString();
    EXPECT_EQ(building->GetClosestTargetPoint(from), target) << from.ToString();
    EXPECT_EQ(building->GetClosestTargetImpactPoint(from), impact) << from.ToString();
  }
}

// The asymmetry is intended: recorded battles depend on it.
TEST_F(BuildingGeometry, LineOfSightTargetIsOutsideOfTheWalls) {
  // The target is 8.25 units before the lower side at 110 but 2.75 units behind the upper side at
  // 143. A unit at 150 is close enough to keep its own position.
  EXPECT_EQ(building->GetNearestLOSTarget(At(86.5f, 0, 126.5f)), At(101.75f, 0, 126.5f));
  EXPECT_EQ(building->GetNearestLOSTarget(At(166.5f, 0, 126.5f)), At(145.75f, 0, 126.5f));
  EXPECT_EQ(building->GetNearestLOSTarget(At(150, 0, 126.5f)), At(150, 0, 126.5f));
}

TEST_F(BuildingGeometry, BorderNodesStartAtTheUpperRight) {
  struct Collector : BuildingInstance::IBorderNodeAccumulator {
    std::vector<FixedVector3> nodes, tiles;
    void AccumulateBorderNode(FixedVector3 a_node) override { nodes.push_back(a_node); }
    void AccumulateFallbackTile(FixedVector3 a_tile) override { tiles.push_back(a_tile); }
  } small, skirted;
  town.Place(TestTown::House1, {0, 0})->GetBorderNodes(true, small);
  EXPECT_EQ(small.nodes.size(), 8u);
  EXPECT_EQ(small.nodes[0], TestTown::Center(1, 1));
  EXPECT_EQ(small.nodes[1], TestTown::Center(0, 1));
  EXPECT_EQ(small.tiles, std::vector{TestTown::Center(0, 0)});

  // A ring of whole tiles around 3 by 3 tiles would have 16 nodes, so the 44 nodes of a skirted
  // building lie closer together.
  town.Place(TestTown::Skirted3, {-10, 0})->GetBorderNodes(true, skirted);
  EXPECT_EQ(skirted.nodes.size(), 44u);
  EXPECT_EQ(skirted.tiles.size(), 9u);
}

TEST_F(BuildingGeometry, BuildingOffTheGridHasMaximumDistance) {
  const Ref<BuildingInstance> loose = town.manager->FindBuilding(TestTown::House2)->CreateInstance(town.game.Get());
  // Without a tile the building has no borders to measure from, and the maximum keeps it from ever
  // being the nearest one.
  EXPECT_EQ(loose->DistanceFromPoint({}), FixedValue::MaxValue);
  EXPECT_EQ(loose->GetClosestTargetPoint(At(1, 2, 3)), loose->Position());
}

}  // namespace
}  // namespace qorv
