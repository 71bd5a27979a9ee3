// Observes how a unit finds and follows its paths, for debugging. By default, all units share EmptyPathDebugTracker. A
// tracker never changes the result of a search, but it can pause a unit if stepping is enabled.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class GridData;
class IntVector2PriorityQueue;
class PathResult;
class TileOccupant;
struct NodePassageRules;
struct PathPoint;

enum class DebugLineType : int32_t { BasicLOS, BlockedLOS, ClearLOS, BasicPath };

class IPathDebugTracker {
 public:
  virtual ~IPathDebugTracker() = default;

  // --- Stepping ---
  virtual bool ShouldStepPathGen() const = 0;
  virtual void SetShouldStepPathGen(bool a_value) = 0;
  virtual bool AllowNextPathStep() const = 0;  // the unit waits while this is false
  virtual void SetAllowNextPathStep(bool a_value) = 0;
  virtual bool WaitingOnNextPathStep() const = 0;
  virtual void SetWaitingOnNextPathStep(bool a_value) = 0;

  // --- Display options ---
  virtual bool ShowDebugPoints() const = 0;
  virtual void SetShowDebugPoints(bool a_value) = 0;
  virtual bool ShowSearchedNodes() const = 0;
  virtual void SetShowSearchedNodes(bool a_value) = 0;
  virtual bool ShowQueue() const = 0;
  virtual void SetShowQueue(bool a_value) = 0;
  virtual bool ShowPathNodes() const = 0;
  virtual void SetShowPathNodes(bool a_value) = 0;

  virtual bool IsSteppingPathGen() const = 0;
  virtual bool ShouldSkipToPathConstruction() const = 0;
  virtual void SetShouldSkipToPathConstruction(bool a_value) = 0;
  virtual bool IsReconstructingPath() const = 0;
  virtual bool HasPathReconstructionBeenRewound() const = 0;
  virtual bool HasRewindData() const = 0;

  // --- Recording ---
  virtual void Reset() = 0;
  virtual void AddDebugLine(IntVector2 a_start, IntVector2 a_end, DebugLineType a_type) = 0;  // path nodes
  virtual void AddDebugLine(FixedVector2 a_start, FixedVector2 a_end, DebugLineType a_type) = 0;
  virtual void AddDebugPoint(IntVector2 a_point, bool a_blocked) = 0;
  virtual void BeginReconstructPathTimingBlock() = 0;
  virtual void EndReconstructPathTimingBlock(const std::vector<PathPoint>& a_path) = 0;
  // TrackPathStack, TrackQueue and TrackPathNodes store the pointers until the next Reset.
  virtual void TrackPathStack(std::vector<IntVector2>* a_stack) = 0;  // the last element is the top
  virtual void TrackBlocker(TileOccupant* a_blocker) = 0;
  virtual void TrackPathEndPoints(FixedVector2 a_start, FixedVector2 a_end) = 0;
  virtual void TrackQueue(const IntVector2PriorityQueue* a_queue) = 0;
  virtual void TrackPathNodes(const std::vector<FixedVector2>* a_pathNodes) = 0;
  virtual void TrackSearchedNodes(const std::vector<int32_t>& a_searchedNodes) = 0;
  virtual void TrackPathToleranceWindow(FixedVector3 a_origin, FixedVector2 a_xAxis, FixedVector2 a_yAxis,
                                        FixedValue a_xDim, FixedValue a_yDim) = 0;
  virtual void TrackPathTolerancePath(const std::vector<PathPoint>& a_path) = 0;
  virtual void TrackReconstructPathState(IntVector2 a_prev, IntVector2 a_curr, IntVector2 a_next,
                                         IntVector2 a_lastUsed) = 0;
  virtual void RewindPathConstruction(std::vector<PathPoint>& a_path) = 0;
  // Does not change the arguments if nothing was rewound.
  virtual void GetRewindState(IntVector2& a_prev, IntVector2& a_curr, IntVector2& a_next, IntVector2& a_lastUsed) = 0;

  virtual void StepPath(const NodePassageRules& a_rules, GridData& a_grid, FixedVector3 a_startPos,
                        FixedVector3 a_endPos, bool a_useRoads, PathResult& a_result) = 0;
  virtual void StopSteppingPath() = 0;

  // --- Drawing, for the current frame ---
  virtual void DisplayCurrentPathPoint(IntVector2 a_point) = 0;
  virtual void DisplayPathEndPoint(FixedVector2 a_endPoint) = 0;
  virtual void DisplayTrackedData(const std::vector<PathPoint>& a_path, const GridData& a_grid,
                                  FixedVector2 a_fallbackStartPos) = 0;
  virtual void LogTrack(const std::string& a_subsystem, const std::string& a_text) = 0;
};

}  // namespace qorv
