#include <gmock/gmock.h>

#include "engine/debug/DebugLines.h"
#include "foundation/collections/StableSort.h"
#include "simulation/units/DrawingPathDebugTracker.h"
#include "simulation/units/EmptyPathDebugTracker.h"
#include "simulation/units/navigation/IntVector2PriorityQueue.h"
#include "simulation/units/navigation/PathResult.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

TEST(PathDebugTracker, EmptyTrackerNeverPausesUnits) {
  EmptyPathDebugTracker& tracker = EmptyPathDebugTracker::Instance();
  tracker.SetShouldStepPathGen(true);
  tracker.SetAllowNextPathStep(false);
  EXPECT_FALSE(tracker.ShouldStepPathGen());
  EXPECT_TRUE(tracker.AllowNextPathStep());
  tracker.SetShowQueue(true);
  EXPECT_TRUE(tracker.ShowQueue());
}

TEST(PathDebugTracker, DrawsRecordedPath) {
  DrawingPathDebugTracker tracker;
  GridData grid;
  const std::vector<PathPoint> path{PathPoint(FixedVector2(11, 0)), PathPoint(FixedVector2(22, 0))};
  tracker.TrackPathEndPoints({0, 0}, {33, 0});
  const size_t before = DebugLines::All().size();
  tracker.DisplayTrackedData(path, grid, {});
  const std::vector<DebugLines::Item>& lines = DebugLines::All();
  ASSERT_EQ(lines.size() - before, 7u);  // per point a line and a cross (two lines), and a line from start to end
  EXPECT_EQ(lines[before].from, Vector3(0, 0.2f, 0));
  EXPECT_EQ(lines[before].to, Vector3(11, 0.2f, 0));
  EXPECT_EQ(lines.back().to, Vector3(33, 0.2f, 0));

  tracker.AddDebugPoint({2, 2}, true);
  tracker.DisplayTrackedData(path, grid, {});
  EXPECT_EQ(DebugLines::All().size() - before, 14u);
  tracker.SetShowDebugPoints(true);
  tracker.DisplayTrackedData(path, grid, {});
  EXPECT_EQ(DebugLines::All().size() - before, 23u);
}

TEST(PathDebugTracker, RewindsPathConstruction) {
  DrawingPathDebugTracker tracker;
  std::vector<IntVector2> stack;
  tracker.TrackPathStack(&stack);
  std::vector<PathPoint> path{PathPoint(FixedVector2(1, 1), PathAction::None, nullptr, IntVector2(2, 2))};
  tracker.TrackReconstructPathState({1, 1}, {2, 2}, {3, 3}, {0, 0});
  EXPECT_TRUE(tracker.HasRewindData());
  tracker.RewindPathConstruction(path);
  EXPECT_TRUE(path.empty());
  EXPECT_THAT(stack, testing::ElementsAre(IntVector2(3, 3)));
  IntVector2 prev, curr, next, lastUsed;
  tracker.GetRewindState(prev, curr, next, lastUsed);
  EXPECT_EQ(curr, IntVector2(2, 2));
  EXPECT_FALSE(tracker.HasPathReconstructionBeenRewound());
}

TEST(IntVector2PriorityQueue, ReturnsSmallestPriorityFirst) {
  IntVector2PriorityQueue queue;
  RandomManager random;
  std::vector<std::pair<FixedValue, IntVector2>> expected;
  for (int32_t i = 0; i < 200; ++i) {
    const IntVector2 position(i, i * 70000);
    queue.Enqueue(position, FixedValue(1000));
    const FixedValue priority(random.NextInt(0, 50));
    queue.UpdatePriority(position, priority);
    if (i % 3 == 0) {
      queue.Remove(position);
    } else {
      expected.emplace_back(priority, position);
    }
  }
  StableSort(expected, [](const auto& a, const auto& b) { return a.first.CompareTo(b.first); });
  EXPECT_EQ(queue.Count(), static_cast<int32_t>(expected.size()));
  for (const auto& [priority, position] : expected) EXPECT_EQ(queue.Dequeue(), position);
  EXPECT_THROW(queue.Dequeue(), std::logic_error);
}

}  // namespace
}  // namespace qorv
