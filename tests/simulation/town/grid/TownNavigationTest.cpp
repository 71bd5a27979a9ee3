/*
 * Checks the navigation tree of the town and the paths found in it. Placing, removing, destroying
 * and resizing change the type of the ground in the tree, which GroundAt reads, while Find returns
 * the path between two positions and an empty list if there is none. The passage rules say whether
 * a unit passes gates and how many walls it can jump over.
 */
#include <gmock/gmock.h>

#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/units/navigation/PathResult.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

std::vector<PathPoint> Find(const TestTown& a_town, FixedVector3 a_from, FixedVector3 a_to,
                            const NodePassageRules& a_rules) {
  PathResult result;
  a_town.Grid().GeneratePath(a_rules, a_from, a_to, false, false, result);
  return result.m_path;
}

LeafType GroundAt(const TestTown& a_town, int32_t a_quadX, int32_t a_quadY) {
  // Counts in quarter tiles of 2.75 units. The added eighth hits the middle of the quad and not a
  // border between two leaves: quad 5 gives 13.75 + 1.375 = 15.125, which is in tile 1.
  const QuadPoint center(FixedValue(a_quadX) * QUARTER_TILE_SIZE + EIGHTH_TILE_SIZE,
                         FixedValue(a_quadY) * QUARTER_TILE_SIZE + EIGHTH_TILE_SIZE);
  return a_town.Grid().NavTree()->GetLeafNode(center)->LeafNodeType;
}

TEST(TownNavigation, PathsAvoidBuildingUntilItIsRemoved) {
  TestTown town(10, 14);
  town.Load();
  const QuadNavTree& tree = *town.Grid().NavTree();
  // The longer side has 14 * 4 = 56 quarter tiles, and the tree is a square with the next power of
  // two, 64.
  EXPECT_EQ(tree.Width, 64);
  EXPECT_EQ(tree.Height, 64);
  // Equal ground is merged, so a town without obstacles is a single leaf. The removal at the end
  // must merge everything again.
  EXPECT_TRUE(tree.Root->IsLeaf);

  const Ref<BuildingInstance> building = town.Place(TestTown::House3, {-1, -1});
  const FixedVector3 west = TestTown::Center(-4, 0);
  const FixedVector3 east = TestTown::Center(3, 0);
  const NodePassageRules rules{false, 0, true};
  const std::vector<PathPoint> still = Find(town, west, west, rules);
  // A path to its own start still has two points, a start and an end.
  ASSERT_EQ(still.size(), 2u);
  EXPECT_EQ(still[0].m_pos, still[1].m_pos);

  const std::vector<PathPoint> around = Find(town, west, east, rules);
  ASSERT_GT(around.size(), 2u);
  for (size_t i = 1; i < around.size(); ++i) {
    const FixedVector2 step = around[i].m_pos - around[i - 1].m_pos;
    // Checks 51 points on each step, because a step could cut through the building although both
    // of its ends are free.
    for (int32_t part = 0; part <= 50; ++part) {
      const FixedVector2 at = around[i - 1].m_pos + step * (FixedValue(part) / FixedValue(50));
      EXPECT_NE(tree.GetLeafNode(QuadPoint(at))->LeafNodeType, LeafType::Building);
    }
  }

  town.Grid().RemoveOccupant(building->Tile, true, true, true, true, true);
  EXPECT_TRUE(tree.Root->IsLeaf);
}

TEST(TownNavigation, SkirtsAndRubbleAreWalkable) {
  TestTown town;
  town.Record(TestTown::Skirted3, {0, 0});
  town.Record(TestTown::House1, {-10, -10});
  town.Load();
  for (int32_t x = 0; x < 12; ++x) {
    for (int32_t y = 0; y < 12; ++y) {
      // The building covers 12 by 12 quarter tiles. The outermost ring is its skirt and can be
      // walked on, so 1 to 10 are solid.
      const bool isSolid = x >= 1 && x <= 10 && y >= 1 && y <= 10;
      EXPECT_EQ(GroundAt(town, x, y), isSolid ? LeafType::Building : LeafType::Empty) << x << ", " << y;
    }
  }
  EXPECT_EQ(GroundAt(town, -1, 5), LeafType::ObstacleBorder);

  town.game->Combat->CurrentStage = CombatManager::Stage::CombatUnderWay;
  const NodePassageRules rules{false, 0, false};
  EXPECT_GT(Find(town, TestTown::Center(-3, 1), TestTown::Center(5, 1), rules).size(), 2u);
  town.At<BuildingTileOccupant>(1, 1)->BuildingInstance()->Destroy(false, nullptr);
  // Destruction clears the building and also the border around it. The path, which had to bend
  // before, is a straight line of two points afterwards.
  EXPECT_EQ(GroundAt(town, 5, 5), LeafType::Empty);
  EXPECT_EQ(GroundAt(town, -1, 5), LeafType::Empty);
  EXPECT_EQ(Find(town, TestTown::Center(-3, 1), TestTown::Center(5, 1), rules).size(), 2u);
}

TEST(TownNavigation, GatesOnlyLetUnitsPassThatIgnoreThem) {
  TestTown town;
  town.WallRing({-3, -3}, {3, 3});
  // Without roads.
  std::string roads(2048, '0');
  town.Grid().EncodedRoads = roads;
  town.Load();
  const Ref<WallTileOccupant> wall = town.At<WallTileOccupant>(0, 3);
  const Ref<BuildingInstance> gate = town.manager->GetWallTemplate(WallType::Gate)->CreateInstance(town.game.Get());
  // The wall must leave its tile before the gate takes it, so that the ring has one opening at (0,
  // 3).
  town.Grid().RemoveOccupant(wall, false, true, false, true, true);
  town.Grid().AddOccupant(New<GateTileOccupant>(gate, IntVector2(0, 3), 1, nullptr), true, true);

  const FixedVector3 inside = TestTown::Center(0, 0);
  const FixedVector3 outside = TestTown::Center(0, 8);
  // The first rule decides about gates. With false the ring is closed and there is no path at all.
  EXPECT_TRUE(Find(town, outside, inside, {false, 0, true}).empty());
  const std::vector<PathPoint> path = Find(town, outside, inside, {true, 0, true});
  ASSERT_FALSE(path.empty());
  const auto opens = std::count_if(path.begin(), path.end(), [&](const PathPoint& a_point) {
    if (a_point.m_action != PathAction::GateOpen) return false;
    EXPECT_EQ(a_point.m_gateTile, town.At<GateTileOccupant>(0, 3));
    return true;
  });
  EXPECT_GT(opens, 0);
}

TEST(TownNavigation, JumpingUnitsCountWalls) {
  TestTown town;
  town.WallRing({-4, -4}, {4, 4});
  town.WallRing({-3, -3}, {3, 3});
  town.Load();
  const FixedVector3 inside = TestTown::Center(0, 0);
  const FixedVector3 outside = TestTown::Center(9, 0);
  // The two rings lie side by side and make two walls to cross, so one allowed wall is not enough.
  EXPECT_TRUE(Find(town, outside, inside, {false, 1, true}).empty());
  const std::vector<PathPoint> path = Find(town, outside, inside, {false, 2, true});
  ASSERT_FALSE(path.empty());
  const auto at = [&](PathAction a_action) {
    return std::find_if(path.begin(), path.end(),
                        [&](const PathPoint& a_point) { return a_point.m_action == a_action; });
  };
  const auto start = at(PathAction::JumpStart);
  const auto end = at(PathAction::JumpEnd);
  ASSERT_NE(start, path.end());
  ASSERT_NE(end, path.end());
  // One jump crosses both walls: two points lie between its start and its end, and the last step
  // is at most half a tile long.
  EXPECT_EQ(end - start, 3);
  EXPECT_LE((end->m_pos - (end - 1)->m_pos).Magnitude(), HALF_TILE_SIZE);
}

// Another run has other memory addresses and has searched other paths before.
TEST(TownNavigation, ReloadedTownGivesSamePaths) {
  const auto build = [](TestTown& a_town) {
    for (int32_t i = 0; i < 16; ++i)
      a_town.Record(i % 3 == 0 ? TestTown::Skirted3 : TestTown::House2, {i % 4 * 6 - 12, i / 4 * 6 - 12});
    a_town.WallRing({-13, -13}, {12, 12});
    a_town.WallRing({-3, -3}, {1, 1});
    a_town.Load();
  };
  const auto walk = [](const TestTown& a_town, int32_t a_count) {
    std::vector<FixedVector2> points;
    // Each call starts with a new generator, so both towns are asked for the same paths. The rules
    // vary with i: 5 gives no gates, one wall and true.
    RandomManager random;
    for (int32_t i = 0; i < a_count; ++i) {
      const IntVector2 from(random.NextInt(-15, 15), random.NextInt(-15, 15));
      const IntVector2 to(random.NextInt(-15, 15), random.NextInt(-15, 15));
      for (const PathPoint& point : Find(a_town, TestTown::Center(from.X, from.Y), TestTown::Center(to.X, to.Y),
                                         {i % 2 == 0, i % 4, i % 3 != 0})) {
        points.push_back(point.m_pos);
      }
    }
    return points;
  };
  std::vector<FixedVector2> points;
  {
    TestTown town;
    build(town);
    points = walk(town, 1000);
    // Two empty lists would be equal too, so there must be enough points for the comparison to
    // mean something.
    EXPECT_GT(points.size(), 2000u);
    // The points are already stored here. These searches and the buildings placed and removed
    // below just leave other memory and search state behind before the second town is built.
    walk(town, 500);
    for (int32_t i = 0; i < 10; ++i) {
      const Ref<BuildingInstance> building = town.Place(TestTown::House1, {i - 5, 14});
      town.Grid().RemoveOccupant(building->Tile, true, true, true, true, true);
    }
  }
  TestTown again;
  build(again);
  EXPECT_EQ(walk(again, 1000), points);
}

TEST(TownNavigation, ResizedTownKeepsItsObstacles) {
  TestTown town(30, 30);
  town.Record(TestTown::House3, {0, 0});
  town.Walls({{5, 5}, {6, 5}, {7, 5}});
  town.Load();
  town.data->Resize(32, 32);
  // The origin moves from 15 to 16, but the obstacles keep their tile positions. Quad (25, 21) is
  // in tile (6, 5), the middle wall.
  EXPECT_EQ(town.Grid().Origin(), IntVector2(16, 16));
  EXPECT_TRUE(town.At<BuildingTileOccupant>(2, 2));
  EXPECT_EQ(town.At<RoadTileOccupant>(-16, -16)->GridPos, IntVector2(-16, -16));
  EXPECT_EQ(GroundAt(town, 5, 5), LeafType::Building);
  EXPECT_EQ(GroundAt(town, 25, 21), LeafType::Wall);

  const Ref<BuildingInstance> atEdge = town.Place(TestTown::House3, {12, 12});
  // The grid now ends at tile 13, but the building reaches to 14, so it is removed as a whole. Its
  // tile (12, 12) is still on the grid and becomes an empty plot.
  town.data->Resize(28, 28);
  EXPECT_FALSE(town.At<BuildingTileOccupant>(12, 12));
  EXPECT_TRUE(town.At<RoadTileOccupant>(12, 12)->IsEmptyPlot());
  EXPECT_EQ(GroundAt(town, 50, 50), LeafType::Empty);
}

TEST(TownNavigation, FindsBorderForUnitsInBuildings) {
  TestTown town;
  town.Record(TestTown::House3, {0, 0});
  town.Load();
  const GridData& grid = town.Grid();
  const NodePassageRules rules{false, 0, true};
  FixedVector2 position = TestTown::Center(2, 1).xz();
  IntVector2 node = GridData::WorldToPathGridCoordinates(position);
  // The position is inside the building and is overwritten with the nearest tile beside it, (3,
  // 1).
  EXPECT_TRUE(grid.FindReachablePosition(rules, position, node));
  EXPECT_EQ(position, TestTown::Center(3, 1).xz());
  // The spawn position is put on the ground, so the height of 5 is lost.
  EXPECT_EQ(grid.FindValidSpawnPosition(rules, TestTown::Center(8, 8) + FixedVector3(0, 5, 0), true),
            TestTown::Center(8, 8));

  TileOccupant* blocker;
  EXPECT_FALSE(grid.IsAttackPathClear(rules, TestTown::Center(-3, 1), TestTown::Center(5, 1), blocker));
  EXPECT_EQ(blocker, grid.GetOccupant(0, 1));
  // One unit of ground beside the building is not enough for a walking unit.
  const FixedVector3 beside(FixedValue(-20), FixedValue(), FixedValue(34));
  EXPECT_FALSE(grid.IsWalkingPathClear(rules, beside, beside + FixedVector3(70, 0, 0), blocker));
  // The building ends at 33 and the first line runs at 34. Two units more leave a gap of 3, which
  // is enough.
  EXPECT_TRUE(grid.IsWalkingPathClear(rules, beside + FixedVector3(0, 0, 2), beside + FixedVector3(70, 0, 2)));
}

}  // namespace
}  // namespace qorv
