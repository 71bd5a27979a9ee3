// Observes how a unit finds and follows its paths, for debugging. By default, all units share EmptyPathDebugTracker. A
// tracker never changes the result of a search, but it can pause a unit if stepping is enabled. The default functions
// only store the display options.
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
  virtual bool ShouldStepPathGen() const { return false; }
  virtual void SetShouldStepPathGen(bool /*a_value*/) {}
  virtual bool AllowNextPathStep() const { return true; }  // the unit waits while this is false
  virtual void SetAllowNextPathStep(bool /*a_value*/) {}
  virtual bool WaitingOnNextPathStep() const { return false; }
  virtual void SetWaitingOnNextPathStep(bool /*a_value*/) {}

  // --- Display options ---
  bool ShowDebugPoints() const { return m_showDebugPoints; }
  void SetShowDebugPoints(bool a_value) { m_showDebugPoints = a_value; }
  bool ShowSearchedNodes() const { return m_showSearchedNodes; }
  void SetShowSearchedNodes(bool a_value) { m_showSearchedNodes = a_value; }
  bool ShowQueue() const { return m_showQueue; }
  void SetShowQueue(bool a_value) { m_showQueue = a_value; }
  bool ShowPathNodes() const { return m_showPathNodes; }
  void SetShowPathNodes(bool a_value) { m_showPathNodes = a_value; }

  virtual bool IsSteppingPathGen() const { return false; }
  virtual bool ShouldSkipToPathConstruction() const { return false; }
  virtual void SetShouldSkipToPathConstruction(bool /*a_value*/) {}
  virtual bool IsReconstructingPath() const { return false; }
  virtual bool HasPathReconstructionBeenRewound() const { return false; }
  virtual bool HasRewindData() const { return false; }

  // --- Recording ---
  virtual void Reset() {}
  virtual void AddDebugLine(IntVector2 /*a_start*/, IntVector2 /*a_end*/, DebugLineType /*a_type*/) {}  // path nodes
  virtual void AddDebugLine(FixedVector2 /*a_start*/, FixedVector2 /*a_end*/, DebugLineType /*a_type*/) {}
  virtual void AddDebugPoint(IntVector2 /*a_point*/, bool /*a_blocked*/) {}
  virtual void BeginReconstructPathTimingBlock() {}
  virtual void EndReconstructPathTimingBlock(const std::vector<PathPoint>& /*a_path*/) {}
  // TrackPathStack, TrackQueue and TrackPathNodes store the pointers until the next Reset.
  virtual void TrackPathStack(std::vector<IntVector2>* /*a_stack*/) {}  // the last element is the top
  virtual void TrackBlocker(TileOccupant* /*a_blocker*/) {}
  virtual void TrackPathEndPoints(FixedVector2 /*a_start*/, FixedVector2 /*a_end*/) {}
  virtual void TrackQueue(const IntVector2PriorityQueue* /*a_queue*/) {}
  virtual void TrackPathNodes(const std::vector<FixedVector2>* /*a_pathNodes*/) {}
  virtual void TrackSearchedNodes(const std::vector<int32_t>& /*a_searchedNodes*/) {}
  virtual void TrackPathToleranceWindow(FixedVector3 /*a_origin*/, FixedVector2 /*a_xAxis*/, FixedVector2 /*a_yAxis*/,
                                        FixedValue /*a_xDim*/, FixedValue /*a_yDim*/) {}
  virtual void TrackPathTolerancePath(const std::vector<PathPoint>& /*a_path*/) {}
  virtual void TrackReconstructPathState(IntVector2 /*a_prev*/, IntVector2 /*a_curr*/, IntVector2 /*a_next*/,
                                         IntVector2 /*a_lastUsed*/) {}
  virtual void RewindPathConstruction(std::vector<PathPoint>& /*a_path*/) {}
  // Does not change the arguments if nothing was rewound.
  virtual void GetRewindState(IntVector2& /*a_prev*/, IntVector2& /*a_curr*/, IntVector2& /*a_next*/,
                              IntVector2& /*a_lastUsed*/) {}

  // Path searches cannot run step by step, so no tracker implements this.
  virtual void StepPath(const NodePassageRules& /*a_rules*/, GridData& /*a_grid*/, FixedVector3 /*a_startPos*/,
                        FixedVector3 /*a_endPos*/, bool /*a_useRoads*/, PathResult& /*a_result*/) {}
  virtual void StopSteppingPath() {}

  // --- Drawing, for the current frame ---
  virtual void DisplayCurrentPathPoint(IntVector2 /*a_point*/) {}
  virtual void DisplayPathEndPoint(FixedVector2 /*a_endPoint*/) {}
  virtual void DisplayTrackedData(const std::vector<PathPoint>& /*a_path*/, const GridData& /*a_grid*/,
                                  FixedVector2 /*a_fallbackStartPos*/) {}
  virtual void LogTrack(const std::string& /*a_subsystem*/, const std::string& /*a_text*/) {}

 private:
  bool m_showDebugPoints = false;
  bool m_showSearchedNodes = false;
  bool m_showQueue = false;
  bool m_showPathNodes = false;
};

}  // namespace qorv
