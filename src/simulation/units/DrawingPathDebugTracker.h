// Records the path searches of a unit and draws them. Create one tracker per unit and pass it to
// UnitInstance::SetDebugTracker.
#pragma once

#include <optional>

#include "foundation/math/Vectors.h"
#include "simulation/units/IPathDebugTracker.h"

namespace qorv {

class LogSubSystem;

class DrawingPathDebugTracker final : public IPathDebugTracker {
 public:
  static LogSubSystem& SubSys;

  DrawingPathDebugTracker();

  bool ShouldStepPathGen() const override { return m_shouldStepPathGen; }
  void SetShouldStepPathGen(bool a_value) override { m_shouldStepPathGen = a_value; }
  bool AllowNextPathStep() const override { return m_allowNextPathStep; }
  void SetAllowNextPathStep(bool a_value) override { m_allowNextPathStep = a_value; }
  bool WaitingOnNextPathStep() const override { return m_waitingOnNextPathStep; }
  void SetWaitingOnNextPathStep(bool a_value) override { m_waitingOnNextPathStep = a_value; }
  bool IsSteppingPathGen() const override;
  bool ShouldSkipToPathConstruction() const override { return m_shouldSkipToPathConstruction; }
  void SetShouldSkipToPathConstruction(bool a_value) override { m_shouldSkipToPathConstruction = a_value; }
  bool IsReconstructingPath() const override { return m_reconstructingPath; }
  bool HasPathReconstructionBeenRewound() const override { return m_rewindState.has_value(); }
  bool HasRewindData() const override { return !m_reconstructStack.empty(); }

  void Reset() override;
  void AddDebugLine(IntVector2 a_start, IntVector2 a_end, DebugLineType a_type) override;
  void AddDebugLine(FixedVector2 a_start, FixedVector2 a_end, DebugLineType a_type) override;
  void AddDebugPoint(IntVector2 a_point, bool a_blocked) override;
  void BeginReconstructPathTimingBlock() override { m_reconstructingPath = true; }
  void EndReconstructPathTimingBlock(const std::vector<PathPoint>&) override { m_reconstructingPath = false; }
  void TrackPathStack(std::vector<IntVector2>* a_stack) override { m_pathStack = a_stack; }
  void TrackBlocker(TileOccupant* a_blocker) override;
  void TrackPathEndPoints(FixedVector2 a_start, FixedVector2 a_end) override;
  void TrackQueue(const IntVector2PriorityQueue* a_queue) override { m_queue = a_queue; }
  void TrackPathNodes(const std::vector<FixedVector2>* a_pathNodes) override { m_pathNodes = a_pathNodes; }
  void TrackPathToleranceWindow(FixedVector3 a_origin, FixedVector2 a_xAxis, FixedVector2 a_yAxis, FixedValue a_xDim,
                                FixedValue a_yDim) override;
  void TrackPathTolerancePath(const std::vector<PathPoint>& a_path) override;
  void TrackReconstructPathState(IntVector2 a_prev, IntVector2 a_curr, IntVector2 a_next,
                                 IntVector2 a_lastUsed) override;
  void RewindPathConstruction(std::vector<PathPoint>& a_path) override;
  void GetRewindState(IntVector2& a_prev, IntVector2& a_curr, IntVector2& a_next, IntVector2& a_lastUsed) override;
  void StopSteppingPath() override;
  void DisplayCurrentPathPoint(IntVector2 a_point) override;
  void DisplayPathEndPoint(FixedVector2 a_endPoint) override;
  void DisplayTrackedData(const std::vector<PathPoint>& a_path, const GridData& a_grid,
                          FixedVector2 a_fallbackStartPos) override;

 private:
  struct ReconstructState {
    IntVector2 m_prev;
    IntVector2 m_curr;
    IntVector2 m_next;
    IntVector2 m_lastUsed;
  };
  struct DebugPoint {
    Vector2 point;
    Color color;
  };
  struct DebugLine {
    Vector2 start;
    Vector2 end;
    Color color;
  };
  struct DebugTile {
    IntVector2 tile;
    Color color;
  };
  void ShowStep(const ReconstructState& a_state);

  bool m_shouldStepPathGen = false;
  bool m_allowNextPathStep = false;
  bool m_waitingOnNextPathStep = false;
  bool m_shouldSkipToPathConstruction = false;
  std::vector<ReconstructState> m_reconstructStack;
  std::optional<ReconstructState> m_rewindState;
  std::optional<FixedVector2> m_startPos;
  std::optional<FixedVector2> m_endPos;
  const IntVector2PriorityQueue* m_queue = nullptr;
  const std::vector<FixedVector2>* m_pathNodes = nullptr;
  std::vector<FixedVector2> m_pathToleranceNodes;
  const std::string m_pathStepGUID;  // name of the routine that runs a stepped search
  std::optional<FixedVector2> m_prev;
  std::optional<FixedVector2> m_curr;
  std::optional<FixedVector2> m_next;
  bool m_reconstructingPath = false;
  std::vector<IntVector2>* m_pathStack = nullptr;
  std::vector<DebugPoint> m_debugPoints;
  std::vector<DebugLine> m_debugLines;
  std::vector<DebugTile> m_debugTiles;
  std::vector<Vector3> m_pathToleranceWindow;
};

}  // namespace qorv
