// The default path debug trackers, which are shared by all units. EmptyPathDebugTracker ignores everything.
// LoggingOnlyTracker does the same, but marks the unit as tracked.
#pragma once

#include "simulation/units/IPathDebugTracker.h"

namespace qorv {

class LogSubSystem;

class EmptyPathDebugTracker : public IPathDebugTracker {
 public:
  static EmptyPathDebugTracker& Instance();

  bool ShouldStepPathGen() const override { return false; }
  void SetShouldStepPathGen(bool) override {}
  bool AllowNextPathStep() const override { return true; }
  void SetAllowNextPathStep(bool) override {}
  bool WaitingOnNextPathStep() const override { return false; }
  void SetWaitingOnNextPathStep(bool) override {}
  bool ShowDebugPoints() const override { return m_showDebugPoints; }
  void SetShowDebugPoints(bool a_value) override { m_showDebugPoints = a_value; }
  bool ShowSearchedNodes() const override { return m_showSearchedNodes; }
  void SetShowSearchedNodes(bool a_value) override { m_showSearchedNodes = a_value; }
  bool ShowQueue() const override { return m_showQueue; }
  void SetShowQueue(bool a_value) override { m_showQueue = a_value; }
  bool ShowPathNodes() const override { return m_showPathNodes; }
  void SetShowPathNodes(bool a_value) override { m_showPathNodes = a_value; }
  bool IsSteppingPathGen() const override { return false; }
  bool ShouldSkipToPathConstruction() const override { return false; }
  void SetShouldSkipToPathConstruction(bool) override {}
  bool IsReconstructingPath() const override { return false; }
  bool HasPathReconstructionBeenRewound() const override { return false; }
  bool HasRewindData() const override { return false; }

  void Reset() override {}
  void AddDebugLine(IntVector2, IntVector2, DebugLineType) override {}
  void AddDebugLine(FixedVector2, FixedVector2, DebugLineType) override {}
  void AddDebugPoint(IntVector2, bool) override {}
  void BeginReconstructPathTimingBlock() override {}
  void EndReconstructPathTimingBlock(const std::vector<PathPoint>&) override {}
  void TrackPathStack(std::vector<IntVector2>*) override {}
  void TrackBlocker(TileOccupant*) override {}
  void TrackPathEndPoints(FixedVector2, FixedVector2) override {}
  void TrackQueue(const IntVector2PriorityQueue*) override {}
  void TrackPathNodes(const std::vector<FixedVector2>*) override {}
  void TrackSearchedNodes(const std::vector<int32_t>&) override {}
  void TrackPathToleranceWindow(FixedVector3, FixedVector2, FixedVector2, FixedValue, FixedValue) override {}
  void TrackPathTolerancePath(const std::vector<PathPoint>&) override {}
  void TrackReconstructPathState(IntVector2, IntVector2, IntVector2, IntVector2) override {}
  void RewindPathConstruction(std::vector<PathPoint>&) override {}
  void GetRewindState(IntVector2&, IntVector2&, IntVector2&, IntVector2&) override {}
  void StepPath(const NodePassageRules&, GridData&, FixedVector3, FixedVector3, bool, PathResult&) override {}
  void StopSteppingPath() override {}
  void DisplayCurrentPathPoint(IntVector2) override {}
  void DisplayPathEndPoint(FixedVector2) override {}
  void DisplayTrackedData(const std::vector<PathPoint>&, const GridData&, FixedVector2) override {}
  void LogTrack(const std::string&, const std::string&) override {}

 private:
  bool m_showDebugPoints = false;
  bool m_showSearchedNodes = false;
  bool m_showQueue = false;
  bool m_showPathNodes = false;
};

class LoggingOnlyTracker final : public EmptyPathDebugTracker {
 public:
  static LogSubSystem& SubSys;
  static LoggingOnlyTracker& Instance();
};

}  // namespace qorv
