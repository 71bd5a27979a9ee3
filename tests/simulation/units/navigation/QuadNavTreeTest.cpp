#include "simulation/units/navigation/QuadNavTree.h"

#include <gmock/gmock.h>

#include <set>

#include "foundation/math/FixedMath.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "tests/simulation/units/navigation/TestGround.h"

namespace qorv {
namespace {

using testing::ElementsAre;

std::vector<QuadNode*> NeighborsOf(const TestGround& a_ground, QuadNode& a_node) {
  std::vector<QuadNode*> list;
  a_ground.GetNeighbors(list, a_node);
  return list;
}

TEST(QuadNavTree, MergesAreasOfSameGround) {
  TestGround ground(std::vector<std::string_view>(14, ".........."));
  EXPECT_EQ(ground.Width, 64);
  EXPECT_EQ(ground.Height, 64);
  EXPECT_TRUE(ground.Root->IsLeaf);

  ground.Change(1, 1, LeafType::Building);
  EXPECT_FALSE(ground.Root->IsLeaf);
  EXPECT_EQ(ground.Leaf(1, 1).Size(), TILE_SIZE);
  ground.Change(1, 1, LeafType::Empty);
  EXPECT_TRUE(ground.Root->IsLeaf);

  // Roads are only merged up to the size of a tile, buildings also beyond it.
  TestGround parts({"rrBB", "rrBB", "....", "...."});
  EXPECT_EQ(parts.Leaf(-2, 0).Size(), TILE_SIZE);
  EXPECT_EQ(parts.Leaf(0, 0).Size(), TILE_SIZE * FixedValue::TWO);
}

TEST(QuadNavTree, ListsNeighboursClockwiseWithoutDuplicates) {
  TestGround ground({"rrrr", "rBBr", "rBBr", "rrrr"});
  const QuadNode& upperLeft = ground.Leaf(-1, 0);
  EXPECT_THAT(NeighborsOf(ground, ground.Leaf(-1, 0)),
              ElementsAre(&ground.Leaf(-1, 1), &ground.Leaf(0, 0), &ground.Leaf(-1, -1), &ground.Leaf(-2, 0)));
  EXPECT_EQ(upperLeft.Size(), TILE_SIZE);

  TestGround open({"..rr", "..rr", "..rr", "..rr"});
  EXPECT_THAT(NeighborsOf(open, open.Leaf(-2, 0)), ElementsAre(&open.Leaf(0, 1), &open.Leaf(0, 0), &open.Leaf(-2, -2)));
}

TEST(QuadNavTree, IndexDependsOnPlaceInTree) {
  TestGround ground({"rBr.", "W.Br", "rrrr", "..WW"});
  std::set<int32_t> numbers;
  std::vector<const QuadNode*> nodes{ground.Root};
  while (!nodes.empty()) {
    const QuadNode* node = nodes.back();
    nodes.pop_back();
    EXPECT_TRUE(numbers.insert(node->Index()).second);
    if (node->IsLeaf) continue;
    EXPECT_LT(node->Index(), node->LoLf->Index());
    EXPECT_LT(node->LoLf->Index(), node->UpLf->Index());
    EXPECT_LT(node->UpLf->Index(), node->LoRt->Index());
    nodes.insert(nodes.end(), {node->UpRt, node->UpLf, node->LoLf, node->LoRt});
  }
}

// Units that cross walls use these lists. Outdated lists would contain squares that are now elsewhere.
TEST(QuadNavTree, UpdatesNeighboursOfLargerNodesAfterChange) {
  TestGround ground({"....", ".r..", "....", "...."});
  QuadNode* const corner = ground.Leaf(-1, 0).Parent;
  ASSERT_FALSE(corner->IsLeaf);
  const std::vector<QuadNode*> before = corner->GetNeighbors(ground.NeighborListWorkspace);
  ground.Change(0, 0, LeafType::Building);
  EXPECT_EQ(corner->GetNeighbors(ground.NeighborListWorkspace), NeighborsOf(ground, *corner));
  EXPECT_NE(corner->GetNeighbors(ground.NeighborListWorkspace), before);
}

TEST(QuadNavTree, ZonesShowConnectedGround) {
  TestGround ground({"..W..G..", "..W..W..", "..W..W..", "..W..W..", "..W..W..", "..W..W..", "..W..W..", "..W..W.."});
  const auto joined = [&](int32_t a_x1, int32_t a_x2, QuadZone::EType a_type) {
    return ground.CanNavigateBetween(TestGround::Center(a_x1, 0), TestGround::Center(a_x2, 0), a_type);
  };
  EXPECT_FALSE(joined(-4, 0, QuadZone::EType::Default));
  EXPECT_TRUE(joined(0, 3, QuadZone::EType::Gate));
  ground.Change(-2, 0, LeafType::Empty);
  EXPECT_TRUE(joined(-4, 0, QuadZone::EType::Default));
  ground.Change(-2, 0, LeafType::Wall);
  EXPECT_FALSE(joined(-4, 0, QuadZone::EType::Default));
}

TEST(QuadNavTree, OpenedGroundConnectsZones) {
  TestGround ground({"..W..B..", "..W..B..", "..W..B..", "..W..B..", "..W..B..", "..W..B..", "..W..B..", "..W..B.."});
  const auto joined = [&](int32_t a_x1, int32_t a_x2) {
    return ground.CanNavigateBetween(TestGround::Center(a_x1, -4), TestGround::Center(a_x2, -4),
                                     QuadZone::EType::Default);
  };
  const auto open = [&](int32_t a_x, int32_t a_y) {
    ground.Set(a_x, a_y, LeafType::Empty);
    ground.BottomUpMergeTest(TestGround::Center(a_x - 1, a_y - 1), TestGround::Center(a_x + 1, a_y + 1));
    ground.RebuildZones();
  };
  open(-2, 2);
  EXPECT_TRUE(joined(-4, 0));
  EXPECT_FALSE(joined(0, 3));
  open(1, -1);
  EXPECT_TRUE(joined(-4, 3));
}

TEST(QuadNavTree, LineOfSightEndsAtObstacle) {
  TestGround ground({"........", "........", "...W....", "...W....", "...W....", "...W....", "........", "......BB"});
  const QuadPoint west = TestGround::Center(-4, 0);
  const QuadPoint east = TestGround::Center(3, 0);
  const auto sees = [&](QuadPoint a_from, QuadPoint a_to, NodePassageRules a_rules, QuadPoint& a_blocked) {
    return ground.IsLineOfSight(a_from, a_to, a_rules, a_blocked);
  };
  QuadPoint blocked;
  EXPECT_FALSE(sees(west, east, {false, 0, false}, blocked));
  EXPECT_EQ(ground.GetLeafNode(blocked), &ground.Leaf(-1, 0));
  EXPECT_FALSE(sees(west, east, {false, 1, false}, blocked));  // the threshold is reduced before the wall is checked
  EXPECT_TRUE(sees(west, east, {false, 2, false}, blocked));
  EXPECT_TRUE(sees(west, east, {false, -1, false}, blocked));
  EXPECT_TRUE(sees(TestGround::Center(-4, 3), TestGround::Center(3, 3), {false, 0, false}, blocked));
  EXPECT_FALSE(sees(east, TestGround::Center(3, -4), {false, 0, false}, blocked));
  EXPECT_EQ(ground.GetLeafNode(blocked), &ground.Leaf(3, -4));
}

TEST(QuadNavTree, BlocksDiagonalGapBetweenBuildings) {
  TestGround ground({".B..", "B...", "....", "...."});
  EXPECT_FALSE(ground.IsLineOfSight(TestGround::Center(-2, 1), TestGround::Center(1, -2), {}));
}

TEST(QuadNavTree, RaysLeaveSquareAtItsPlanes) {
  TestGround ground({"B...", "....", "....", "...."});
  for (QuadNode* leaf : {&ground.Leaf(-2, 1), &ground.Leaf(0, -1), ground.Root}) {
    for (int32_t angle = 0; angle < FixedMath::c_divsPerCircle; angle += 37) {
      for (const float part : {0.0f, 0.1f, 0.5f, 0.97f}) {
        const QuadPoint origin = leaf->Bounds.min + (leaf->Bounds.max - leaf->Bounds.min) * FixedValue(part);
        const FixedRay ray(origin, QuadPoint(FixedVector2::Forward(angle)));
        FixedValue nearest = FixedValue::MaxValue;
        for (const FixedPlane& plane : leaf->Wall()) {
          FixedValue distance;
          if (!plane.GetSide(origin) && plane.Raycast(ray, distance)) nearest = std::min(nearest, distance);
        }
        QuadNode::WallDir wall;
        FixedValue when;
        EXPECT_EQ(leaf->GetWallHitInterior(ray, wall, when), nearest != FixedValue::MaxValue);
        EXPECT_EQ(when, nearest) << "angle " << angle << " from " << part << " of " << leaf->ToString();
      }
    }
  }
}

TEST(QuadNavTree, PushesCirclesAwayFromBuildings) {
  TestGround ground({"....", "..B.", "....", "...."});
  QuadPoint push;
  const QuadPoint beside(FixedValue(-1), HALF_TILE_SIZE);  // one unit west of the building
  EXPECT_TRUE(ground.CalculateObstaclePushVector(FixedValue::TWO, beside, LeafFlags::DefaultOpen,
                                                 LeafFlags::DefaultBlocked, push));
  EXPECT_NEAR(push.x.ToFloat(), -0.95f, 0.01f);  // the edge is slightly moved inwards
  EXPECT_NEAR(push.y.ToFloat(), 0, 0.01f);
  EXPECT_FALSE(ground.CalculateObstaclePushVector(FixedValue::TWO, beside - QuadPoint(FixedValue(5), {}),
                                                  LeafFlags::DefaultOpen, LeafFlags::DefaultBlocked, push));
  EXPECT_EQ(push, QuadPoint::ZERO);
}

TEST(QuadNavTree, NothingBlocksWhileLoading) {
  QuadNavTree tree;
  tree.Initialize(QuadBounds::FromCenterSize(QuadPoint::ZERO, {TILE_SIZE, TILE_SIZE}), false, QUARTER_TILE_SIZE, 4, 4);
  EXPECT_TRUE(tree.IsFree(EIGHTH_TILE_SIZE, QuadPoint::ZERO, LeafFlags::DefaultOpen, LeafFlags::DefaultBlocked));
}

// Units call IsFree first, because it is faster.
TEST(QuadNavTree, FreeCirclesAreNotPushed) {
  TestGround ground({"....W...", "..B.....", "..BB..G.", "........"});
  int32_t free = 0, pushed = 0;
  for (FixedValue x = ground.Bounds.min.x; x < ground.Bounds.max.x; x += FixedValue(0.37f)) {
    for (FixedValue y = ground.Bounds.min.y; y < ground.Bounds.max.y; y += FixedValue(0.37f)) {
      QuadPoint push;
      const bool isPushed = ground.CalculateObstaclePushVector(EIGHTH_TILE_SIZE, {x, y}, LeafFlags::DefaultOpen,
                                                               LeafFlags::DefaultBlocked, push);
      const bool isFree = ground.IsFree(EIGHTH_TILE_SIZE, {x, y}, LeafFlags::DefaultOpen, LeafFlags::DefaultBlocked);
      ASSERT_FALSE(isFree && isPushed) << x.ToString() << "," << y.ToString();
      free += isFree;
      pushed += isPushed;
    }
  }
  EXPECT_GT(free, 1000);
  EXPECT_GT(pushed, 100);
}

}  // namespace
}  // namespace qorv
