#include "simulation/units/DrawingPathDebugTracker.h"

#include "engine/debug/Debug.h"
#include "foundation/files/Cipher.h"
#include "foundation/logging/Log.h"
#include "platform/tasks/Runnable.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/IntVector2PriorityQueue.h"
#include "simulation/units/navigation/NodeGraphUtils.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/QuadNavTree.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

LogSubSystem& DrawingPathDebugTracker::SubSys =
    LogSubSystem::Create("DrawingPathDebugTracker", LogLevel::All, LogLevel::All);

static constexpr Color c_red{1, 0, 0, 1};
static constexpr Color c_green{0, 1, 0, 1};
static constexpr Color c_blue{0, 0, 1, 1};
static constexpr Color c_cyan{0, 1, 1, 1};
static constexpr Color c_magenta{1, 0, 1, 1};
static constexpr Color c_yellow{1, 0.92f, 0.016f, 1};
static constexpr float c_lineHeight = 0.2f;

static Color ColorOf(DebugLineType a_type) {
  switch (a_type) {
    case DebugLineType::BasicLOS:
      return c_cyan;
    case DebugLineType::BlockedLOS:
      return c_magenta;
    case DebugLineType::ClearLOS:
      return c_green;
    case DebugLineType::BasicPath:
      return c_blue;
  }
  return Color::Black;
}
static Vector2 PlaceOf(IntVector2 a_node) {
  return GridData::PathGridToWorldCoordinates(a_node).ToVector();
}
static Vector3 AtLineHeight(Vector2 a_point) {
  return {a_point.x, c_lineHeight, a_point.y};
}

DrawingPathDebugTracker::DrawingPathDebugTracker() : m_pathStepGUID(Cipher::NewGuid()) {}

bool DrawingPathDebugTracker::IsSteppingPathGen() const {
  return m_shouldStepPathGen && Runnable::TrackedCount(m_pathStepGUID) > 0;
}
void DrawingPathDebugTracker::StopSteppingPath() {
  Runnable::Stop(m_pathStepGUID);
}

void DrawingPathDebugTracker::Reset() {
  m_debugPoints.clear();
  m_debugLines.clear();
  m_debugTiles.clear();
  m_pathToleranceWindow.clear();
  m_pathToleranceNodes.clear();
  m_queue = nullptr;
  m_pathNodes = nullptr;
  m_pathStack = nullptr;
  m_startPos = m_endPos = m_prev = m_curr = m_next = std::nullopt;
  m_rewindState = std::nullopt;
  m_reconstructStack.clear();
  m_reconstructingPath = false;
}

// --- Recording ---

void DrawingPathDebugTracker::AddDebugLine(IntVector2 a_start, IntVector2 a_end, DebugLineType a_type) {
  m_debugLines.push_back({PlaceOf(a_start), PlaceOf(a_end), ColorOf(a_type)});
}
void DrawingPathDebugTracker::AddDebugLine(FixedVector2 a_start, FixedVector2 a_end, DebugLineType a_type) {
  m_debugLines.push_back({a_start.ToVector(), a_end.ToVector(), ColorOf(a_type)});
}
void DrawingPathDebugTracker::AddDebugPoint(IntVector2 a_point, bool a_blocked) {
  m_debugPoints.push_back({PlaceOf(a_point), a_blocked ? c_magenta : c_cyan});
}

void DrawingPathDebugTracker::TrackBlocker(TileOccupant* a_blocker) {
  if (!a_blocker) return;
  for (int32_t x = 0; x < a_blocker->Width(); ++x) {
    for (int32_t y = 0; y < a_blocker->Height(); ++y) {
      m_debugTiles.push_back({a_blocker->GridPos + IntVector2(x, y), c_red});
    }
  }
}
void DrawingPathDebugTracker::TrackPathEndPoints(FixedVector2 a_start, FixedVector2 a_end) {
  m_startPos = a_start;
  m_endPos = a_end;
}
void DrawingPathDebugTracker::TrackPathToleranceWindow(FixedVector3 a_origin, FixedVector2 a_xAxis,
                                                       FixedVector2 a_yAxis, FixedValue a_xDim, FixedValue a_yDim) {
  const FixedVector3 x = a_xAxis.x_y() * a_xDim;
  const FixedVector3 y = a_yAxis.x_y() * a_yDim;
  for (const FixedVector3 corner : {a_origin - x - y, a_origin - x + y, a_origin + x + y, a_origin + x - y}) {
    m_pathToleranceWindow.push_back(corner.ToVector());
  }
}
void DrawingPathDebugTracker::TrackPathTolerancePath(const std::vector<PathPoint>& a_path) {
  m_pathToleranceNodes.clear();
  for (const PathPoint& point : a_path) m_pathToleranceNodes.push_back(point.m_pos);
}

void DrawingPathDebugTracker::ShowStep(const ReconstructState& a_state) {
  m_prev = GridData::PathGridToWorldCoordinates(a_state.m_prev);
  m_curr = GridData::PathGridToWorldCoordinates(a_state.m_curr);
  m_next = GridData::PathGridToWorldCoordinates(a_state.m_next);
}
void DrawingPathDebugTracker::TrackReconstructPathState(IntVector2 a_prev, IntVector2 a_curr, IntVector2 a_next,
                                                        IntVector2 a_lastUsed) {
  m_reconstructStack.push_back({a_prev, a_curr, a_next, a_lastUsed});
  ShowStep(m_reconstructStack.back());
}
void DrawingPathDebugTracker::RewindPathConstruction(std::vector<PathPoint>& a_path) {
  if (m_reconstructStack.empty()) return;
  const ReconstructState state = m_reconstructStack.back();
  m_reconstructStack.pop_back();
  m_rewindState = state;
  ShowStep(state);
  if (m_pathStack && (m_pathStack->empty() || m_pathStack->back() != state.m_next)) {
    m_pathStack->push_back(state.m_next);
  }
  if (!a_path.empty() && a_path.back().m_point == state.m_curr) a_path.pop_back();
}
void DrawingPathDebugTracker::GetRewindState(IntVector2& a_prev, IntVector2& a_curr, IntVector2& a_next,
                                             IntVector2& a_lastUsed) {
  if (!m_rewindState) return;
  a_prev = m_rewindState->m_prev;
  a_curr = m_rewindState->m_curr;
  a_next = m_rewindState->m_next;
  a_lastUsed = m_rewindState->m_lastUsed;
  m_rewindState = std::nullopt;
}

// --- Drawing ---

void DrawingPathDebugTracker::DisplayCurrentPathPoint(IntVector2 a_point) {
  NodeGraphUtils::DrawPoint(PlaceOf(a_point), c_blue);
}
void DrawingPathDebugTracker::DisplayPathEndPoint(FixedVector2 a_endPoint) {
  NodeGraphUtils::DrawPoint(a_endPoint.ToVector(), c_red);
}

void DrawingPathDebugTracker::DisplayTrackedData(const std::vector<PathPoint>& a_path, const GridData& /*a_grid*/,
                                                 FixedVector2 a_fallbackStartPos) {
  for (const DebugTile& tile : m_debugTiles) NodeGraphUtils::DrawTile(tile.tile, tile.color);
  for (size_t i = 0; i < m_pathToleranceWindow.size(); ++i) {
    Debug::DrawLine(m_pathToleranceWindow[i], m_pathToleranceWindow[(i + 1) % m_pathToleranceWindow.size()]);
  }
  for (const FixedVector2 node : m_pathToleranceNodes) NodeGraphUtils::DrawPoint(node.ToVector(), c_yellow);

  Vector3 last = AtLineHeight(m_startPos.value_or(a_fallbackStartPos).ToVector());
  for (const PathPoint& point : a_path) {
    const Vector3 next = AtLineHeight(point.m_pos.ToVector());
    Debug::DrawLine(last, next, c_red);
    NodeGraphUtils::DrawPoint(point.m_pos.ToVector(), c_green);
    last = next;
  }
  if (ShowPathNodes() && m_pathNodes) {
    for (const FixedVector2 node : *m_pathNodes) NodeGraphUtils::DrawPoint(node.ToVector(), c_cyan);
  }
  if (ShowDebugPoints()) {
    for (const DebugPoint& point : m_debugPoints) NodeGraphUtils::DrawPoint(point.point, point.color);
    for (const DebugLine& line : m_debugLines) {
      Debug::DrawLine(AtLineHeight(line.start), AtLineHeight(line.end), line.color);
    }
  }
  if (ShowQueue() && m_queue) {
    for (const IntVector2 node : m_queue->Positions()) NodeGraphUtils::DrawPoint(PlaceOf(node), c_red);
  }
  if (m_startPos && m_endPos) {
    Debug::DrawLine(AtLineHeight(m_startPos->ToVector()), AtLineHeight(m_endPos->ToVector()), c_yellow);
  }
  if (m_prev) NodeGraphUtils::DrawPoint(m_prev->ToVector(), c_red);
  if (m_curr) NodeGraphUtils::DrawPoint(m_curr->ToVector(), c_green);
  if (m_next) NodeGraphUtils::DrawPoint(m_next->ToVector(), c_blue);
}

}  // namespace qorv
