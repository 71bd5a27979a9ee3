#include "simulation/units/navigation/QuadPath.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "simulation/game/RandomManager.h"
#include "simulation/units/navigation/PathWindow.h"
#include "tests/simulation/units/navigation/TestGround.h"

namespace qorv {
namespace {

using testing::ElementsAre;

constexpr NodePassageRules c_walker{false, 0, true};
constexpr NodePassageRules c_large{false, 0, false};

struct QuadPathTest : testing::Test {
  QuadPath finder;
  std::vector<PathPoint> path;

  bool Find(TestGround& a_ground, QuadPoint a_from, QuadPoint a_to, const NodePassageRules& a_rules = c_walker,
            bool a_preferRoads = false, FixedValue a_radius = FixedValue::ZERO) {
    path.clear();
    return finder.FindPath(a_ground, a_from, a_to, a_preferRoads, a_rules, path, a_radius, nullptr);
  }
  std::vector<PathAction> Actions() const {
    std::vector<PathAction> actions;
    for (const PathPoint& point : path) actions.push_back(point.m_action);
    return actions;
  }
  // Returns true if the path does not cross a building or a gate.
  bool StaysOnOpenGround(const TestGround& a_ground) const {
    for (size_t i = 1; i < path.size(); ++i) {
      const FixedVector2 step = path[i].m_pos - path[i - 1].m_pos;
      for (int32_t part = 0; part <= 50; ++part) {
        const FixedVector2 at = path[i - 1].m_pos + step * (FixedValue(part) / FixedValue(50));
        const LeafFlags ground = a_ground.GetLeafNode(QuadPoint(at))->LeafNodeFlags();
        if (HasAny(ground, LeafFlags::Building | LeafFlags::Gate)) return false;
      }
    }
    return true;
  }
};

TEST_F(QuadPathTest, PathsGoAroundBuildings) {
  TestGround ground({"........", "........", "..BBB...", "..BBB...", "..BBB...", "........", "........", "........"});
  const QuadPoint west = TestGround::Center(-4, 0);
  const QuadPoint east = TestGround::Center(3, 0);
  ASSERT_TRUE(Find(ground, west, east));
  EXPECT_GT(path.size(), 2u);
  EXPECT_EQ(QuadPoint(path.back().m_pos), east);
  EXPECT_TRUE(StaysOnOpenGround(ground));

  ASSERT_TRUE(Find(ground, west, west));
  ASSERT_EQ(path.size(), 2u);
  EXPECT_EQ(path[0].m_pos, path[1].m_pos);
  EXPECT_FALSE(Find(ground, west, TestGround::Center(-1, 0)));
  EXPECT_FALSE(Find(ground, TestGround::Center(-1, 0), TestGround::Center(-1, 0)));
  EXPECT_TRUE(path.empty());

  ASSERT_TRUE(Find(ground, west, TestGround::Center(-4, -3)));
  EXPECT_THAT(Actions(), ElementsAre(PathAction::None, PathAction::None));
}

TEST_F(QuadPathTest, StaysOnPreferredRoads) {
  TestGround ground({"........", "........", "rrrrrrrr", "........", "........", "........", "BBBBBBBB", "........"});
  const QuadPoint from = TestGround::Center(-4, 1);
  const QuadPoint to = TestGround::Center(3, 1);
  ASSERT_TRUE(Find(ground, from, to));
  EXPECT_EQ(path.size(), 2u);
  ASSERT_TRUE(Find(ground, from, to, c_walker, true));
  EXPECT_GE(path.size(), 8u);
  for (const PathPoint& point : path) {
    EXPECT_EQ(ground.GetLeafNode(QuadPoint(point.m_pos))->LeafNodeType, LeafType::Road);
  }
}

TEST_F(QuadPathTest, LimitsAdjacentWallsToCross) {
  TestGround ground({"..........", "..........", "..WWWWWW..", "..WWWWWW..", "..WW..WW..", "..WW..WW..", "..WWWWWW..",
                     "..WWWWWW..", "..........", ".........."});
  const QuadPoint inside = TestGround::Center(-1, -1);
  const QuadPoint outside = TestGround::Center(4, -1);
  EXPECT_FALSE(Find(ground, outside, inside));
  EXPECT_FALSE(Find(ground, outside, inside, {false, 1, true}));
  ASSERT_TRUE(Find(ground, outside, inside, {false, 2, true}));
  const std::vector<PathAction> actions = Actions();
  const auto start = std::find(actions.begin(), actions.end(), PathAction::JumpStart);
  const auto end = std::find(actions.begin(), actions.end(), PathAction::JumpEnd);
  ASSERT_NE(start, actions.end());
  ASSERT_NE(end, actions.end());
  EXPECT_EQ(end - start, 3);  // the two wall nodes are in between
  const FixedVector2 jump = path[static_cast<size_t>(end - actions.begin())].m_pos -
                            path[static_cast<size_t>(end - actions.begin()) - 1].m_pos;
  EXPECT_NEAR(jump.Magnitude().ToFloat(), 5.5f, 0.01f);
}

TEST_F(QuadPathTest, JumpingUnitsGoAroundGates) {
  TestGround ground({"........", "........", "........", "...GG...", "........", "........", "........", "........"});
  ASSERT_TRUE(Find(ground, TestGround::Center(0, 3), TestGround::Center(0, -4), {false, 3, true}));
  EXPECT_TRUE(StaysOnOpenGround(ground));
}

TEST_F(QuadPathTest, LargeUnitsKeepDistanceFromObstacles) {
  TestGround ground({"........", "........", "..BBBB..", "..BBBB..", "........", "........", "........", "........"});
  const QuadPoint from(FixedValue(-20), FixedValue(-1));
  const QuadPoint to(FixedValue(20), FixedValue(-1));
  ASSERT_TRUE(Find(ground, from, to, c_large, false, FixedValue::TWO));
  EXPECT_GT(path.size(), 10u);
  EXPECT_LT(path[3].m_pos.y, FixedValue(-1));
}

// The result of a search must not depend on earlier searches or on the memory addresses of nodes.
TEST_F(QuadPathTest, SameTownAlwaysHasSamePaths) {
  const std::vector<std::string_view> town = {"r..B...r", "rBB.BBBr", "r..W...r", "BB.W.BBr",
                                              "...WWW..", "rrrr.BB.", "B.B.....", "...BB..."};
  const auto walkAll = [&](TestGround& a_ground) {
    std::vector<FixedVector2> points;
    for (int32_t i = 0; i < 64; ++i) {
      for (int32_t j = 0; j < 64; j += 5) {
        const bool found =
            Find(a_ground, TestGround::Center(i % 8 - 4, i / 8 - 4), TestGround::Center(j % 8 - 4, j / 8 - 4),
                 {i % 2 == 0, i % 3, j % 2 == 0}, i % 5 == 0, FixedValue(j % 3));
        if (!found) continue;
        for (const PathPoint& point : path) points.push_back(point.m_pos);
      }
    }
    return points;
  };
  TestGround first(town);
  const std::vector<FixedVector2> points = walkAll(first);
  EXPECT_GT(points.size(), 1000u);

  TestGround other({"B.B.B.B.", ".B.B.B.B", "W.W.W.W.", "rrrrrrrr", "........", "B..B..B.", "........", "r.r.r.r."});
  walkAll(other);
  for (int32_t i = 0; i < 8; ++i) other.Change(i - 4, 0, i % 2 == 0 ? LeafType::Building : LeafType::Road);
  TestGround again(town);
  EXPECT_EQ(walkAll(again), points);
  EXPECT_EQ(walkAll(first), points);
}

TEST(NodePassageRules, ReturnsOpenAndBlockedFlags) {
  const struct {
    NodePassageRules rules;
    int open, blocked;
  } cases[] = {
      {{false, 0, false}, 7, 56}, {{true, 0, false}, 39, 24}, {{false, 2, false}, 55, 8}, {{true, -1, false}, 55, 40}};
  for (const auto& [rules, open, blocked] : cases) {
    EXPECT_EQ(static_cast<int>(rules.GetOpenFlags()), open) << rules.ToString();
    EXPECT_EQ(static_cast<int>(rules.GetBlockedFlags()), blocked) << rules.ToString();
  }
  EXPECT_EQ(NodePassageRules({false, 3, false}).ReduceWallThreshold(1).m_wallThreshold, 2);
  EXPECT_EQ(NodePassageRules({false, 1, false}).ReduceWallThreshold(2).m_wallThreshold, 0);
  EXPECT_EQ(NodePassageRules({false, -1, false}).ReduceWallThreshold(1).m_wallThreshold, -1);
}

// Before they search a path, units check whether open ground connects both ends within the window.
TEST_F(QuadPathTest, PathsWithinWindowHaveConnectedGround) {
  TestGround ground({".....B......BB..", "..BBBB.BBBB..B..", "..B....B.....B..", "..B.BBBB.BBBBB..", "..B.B....B......",
                     "..B.B.BBBB.BBB..", "..B...B......B..", "..BBBBB.BBBBBB..", "................", "..BBBBBBBBBB.B..",
                     "..B..........B..", "..B.BBBB.BBBBB..", "..B....B.B......", "..BBBB.B.B.BBB..", ".......B...B....",
                     "................"});
  int32_t held = 0, joined = 0, all = 0;
  for (int32_t from = 0; from < 256; from += 3) {
    for (int32_t to = from + 5; to < 256; to += 11) {
      const QuadPoint start = TestGround::Center(from % 16 - 8, from / 16 - 8);
      const QuadPoint end = TestGround::Center(to % 16 - 8, to / 16 - 8);
      const PathWindow window(static_cast<FixedVector2>(start), static_cast<FixedVector2>(end), FixedValue(22));
      const bool isHeld = Find(ground, start, end) && std::ranges::all_of(path, [&](const PathPoint& a_point) {
                            return window.Holds(a_point.m_pos);
                          });
      GroundArea searched{start, end};
      const bool isJoined = ground.IsJoinedWithin(window, start, end, c_walker, searched);
      ASSERT_TRUE(isJoined || !isHeld) << start.ToString() << " to " << end.ToString();
      held += isHeld;
      joined += isJoined;
      ++all;
    }
  }
  EXPECT_GT(held, all / 20);
  EXPECT_LT(joined, all / 2);
}

// Lines of sight and paths within a window are cached while the ground there does not change.
TEST_F(QuadPathTest, CachedResultsStayValidWhileGroundIsUnchanged) {
  struct Known {
    QuadPoint from, to;
    uint32_t ground = 0;
    GroundArea searched;
    std::vector<FixedVector2> points;
  };
  TestGround ground(std::vector<std::string_view>(32, "................................"));
  const auto random = New<RandomManager>();
  random->ResetSequence(1);
  const auto tile = [&] { return random->NextInt(-16, 15); };
  std::vector<Known> known(40);
  for (Known& pair : known) {
    const int32_t x = random->NextInt(-14, 9), y = random->NextInt(-14, 9);
    pair.from = TestGround::Center(x, y);
    pair.to = TestGround::Center(x + random->NextInt(0, 4), y + random->NextInt(1, 4));
  }

  int32_t kept = 0;
  for (int32_t change = 0; change < 300; ++change) {
    ground.Change(tile(), tile(), change % 3 == 2 ? LeafType::Empty : LeafType::Building);
    for (Known& pair : known) {
      QuadNavTree::NodeStep step;
      const bool isLine = ground.GetBlockingNode(pair.from, pair.to, c_walker, step) && step.AtEnd;
      ASSERT_EQ(ground.IsLineOfSight(pair.from, pair.to, c_walker), isLine) << change;

      const bool isKnown = pair.ground > 0 && !ground.HasChangedSince(pair.ground, pair.searched);
      const PathWindow window(static_cast<FixedVector2>(pair.from), static_cast<FixedVector2>(pair.to), FixedValue(22));
      path.clear();
      finder.FindPath(ground, pair.from, pair.to, false, c_walker, path, {}, nullptr, &window);
      std::vector<FixedVector2> points;
      for (const PathPoint& point : path) points.push_back(point.m_pos);
      if (isKnown) {
        ASSERT_EQ(points, pair.points) << change;
        ++kept;
      }
      pair = {pair.from, pair.to, ground.Changes, finder.Searched(), points};
    }
  }
  EXPECT_GT(kept, 4000);
}

}  // namespace
}  // namespace qorv
