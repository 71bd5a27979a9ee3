// The result of a path search: the points of the path, and the action at each point.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/QuadPoint.h"
#include "simulation/units/navigation/GroundArea.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

class GateTileOccupant;

enum class PathAction : int32_t { None, GateOpen, JumpStart, JumpEnd };

struct PathPoint {
  FixedVector2 m_pos;
  PathAction m_action = PathAction::None;
  Ref<GateTileOccupant> m_gateTile;  // gate to open
  std::optional<IntVector2> m_point;

  PathPoint() = default;
  explicit PathPoint(FixedVector2 a_position, PathAction a_action = PathAction::None,
                     Ref<GateTileOccupant> a_gate = nullptr, std::optional<IntVector2> a_point = std::nullopt)
      : m_pos(a_position), m_action(a_action), m_gateTile(std::move(a_gate)), m_point(a_point) {}
  explicit PathPoint(QuadPoint a_position, PathAction a_action = PathAction::None,
                     Ref<GateTileOccupant> a_gate = nullptr)
      : PathPoint(static_cast<FixedVector2>(a_position), a_action, std::move(a_gate)) {}

  void Clear() { *this = PathPoint(); }
};

class PathResult {
 public:
  PathResult() { m_path.reserve(16); }

  std::vector<PathPoint> m_path;
  FixedVector2 m_startPos;
  FixedVector2 m_endPos;
  NodePassageRules m_rules;
  bool m_preferRoads = false;
  uint32_t m_ground = 0;   // value of QuadNavTree::Changes during the search
  GroundArea m_searched;   // the path is valid while this area does not change
  FixedValue m_tolerance;  // tolerance of the PathWindow of the search

  void Clear() {
    m_path.clear();
    m_startPos.ToZero();
    m_endPos.ToZero();
    m_ground = 0;
  }
};

}  // namespace qorv
