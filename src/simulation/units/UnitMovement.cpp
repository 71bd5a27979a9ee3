// UnitInstance: movement. Once per tick, a unit follows its path at a limited turning rate. Other units and obstacles
// push it.
#include <fmt/format.h>

#include <limits>
#include <optional>

#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/IPathDebugTracker.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

void UnitInstance::SetPosition(FixedVector3 a_position) {
  m_position = a_position;
  UpdateUnitGridPosition();
}
void UnitInstance::SetPosition(Vector3 a_position) {
  SetPosition(FixedVector3(a_position));
  View().SyncPositionAndRotation();
}

FixedValue UnitInstance::GetCurrentMoveSpeed() const {
  return m_cinematicMode && m_cinematicMoveSpeed > FixedValue::ZERO ? m_cinematicMoveSpeed : WalkSpeed();
}
bool UnitInstance::IsPositionValid(FixedVector3 a_position) const {
  return MovementType() != EMovementType::Ground || Grid().IsValidPosition(a_position, m_nodePassageRules);
}

// The end of a wall may be in a unit's way, because units turn before they reach a waypoint, and push each other off
// their paths. Returns the direction along the wall to the closest position from which the unit can walk straight to
// its waypoint, or nullopt if there is none within a tile.
static std::optional<FixedVector3> FindDetour(const UnitInstance& a_unit, const GridData& a_grid,
                                              FixedVector3 a_start) {
  constexpr int32_t c_steps = 8;
  NodePassageRules rules = a_unit.PassageRules().WithWallThreshold(0);
  rules.m_canUseIntermediateNodes = true;
  const auto isClear = [&](FixedVector3 a_from, FixedVector3 a_to) {
    return a_grid.NavTree()->IsLineOfSight(QuadPoint(a_from), QuadPoint(a_to), rules);
  };
  const FixedVector3 waypoint = a_unit.WaypointPos();
  for (int32_t i = 1; i <= c_steps; ++i) {
    for (const FixedVector3 direction : {FixedVector3(1, 0, 0), {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}) {
      const FixedVector3 place = a_start + direction * (EIGHTH_TILE_SIZE * FixedValue(i));
      if (a_grid.IsNodeClear(place, rules) && isClear(a_start, place) && isClear(place, waypoint)) return direction;
    }
  }
  return std::nullopt;
}

void UnitInstance::MovementUpdate() {
  FixedVector2 push = std::exchange(m_push, FixedVector2());
  if (!HasSpawned()) return;
  if (m_isPaused) return View().SetAnimMoving(false);
  const FixedVector3 start = m_position;

  Movement movement = NO_MOVEMENT;
  if (m_movingToTarget) {
    movement = FollowPath();
  } else if (m_turningToTarget) {
    movement = TurnInPlace();
  }

  FixedVector3 position = m_position + push.x_y();
  if (MovementType() == EMovementType::Ground && !Jumping() && !IsFree(position)) {
    PushOutOfObstacles(position, push);
    // Sliding along a wall may end inside or behind it. In that case, ignore the push, or undo the whole step.
    if (!CanBePushed(start, position)) {
      if (!CanBePushed(start, m_position)) SetPosition(start);
      position = m_position;
    }
    // Slowed units also take very short steps where nothing is in their way.
    const FixedValue stuckDeltaSqr =
        FixedMath::Min(STUCK_DELTA_SQR, movement.step * movement.step * FixedValue::POINTFIVE);
    if ((position - start).SqrMagnitude() < stuckDeltaSqr) {
      if (const auto detour = FindDetour(*this, Grid(), start)) {
        position = start + *detour * FixedMath::Min(movement.step, FixedValue::ONE);
      } else {
        // The behaviour requests a new path after m_blockFrameDelay.
        StopMoving();
        m_lastBlockedFrame = Frame();
        movement = NO_MOVEMENT;
      }
    }
    push = (position - m_position).xz();
  }
  const bool isMoved = push.SqrMagnitude() > FixedValue::Epsilon;
  if (isMoved) SetPosition(position);

  bool walks = isMoved;
  if (!Jumping()) {
    if (movement.step > WALK_THRESHOLD) {
      walks = true;
    } else if (m_movingToTarget || m_turningToTarget) {
      walks = walks || FixedMath::Abs(movement.turn) > MIN_TURN_AMT_FOR_WALK_ANIM;
    }
  }
  if (Jumping()) UpdateJumpState();
  m_isMoving = movement.step > FixedValue::ZERO;
  View().SetAnimMoving(walks || Jumping());
}

bool UnitInstance::IsFree(FixedVector3 a_position) {
  const QuadNavTree& tree = *Grid().NavTree();
  const FreePlace place{a_position, m_nodePassageRules, tree.Changes};
  if (place == m_freePlace) return true;
  const NodePassageRules solid = m_nodePassageRules.WithWallThreshold(0);  // also for units that can jump over walls
  if (!tree.IsFree(EIGHTH_TILE_SIZE, QuadPoint(a_position), solid.GetOpenFlags(), solid.GetBlockedFlags())) {
    return false;
  }
  if (tree.Finalized) m_freePlace = place;
  return true;
}

bool UnitInstance::CanBePushed(FixedVector3 a_from, FixedVector3 a_to) const {
  constexpr FixedValue c_thinnestWallSqr = QUARTER_TILE_SIZE * QUARTER_TILE_SIZE;
  const FixedValue sqrDistance = (a_to - a_from).xz().SqrMagnitude();
  if (sqrDistance > TILE_SIZE_SQR) return false;
  NodePassageRules rules = m_nodePassageRules.WithWallThreshold(0);
  rules.m_canUseIntermediateNodes = true;
  const GridData& grid = Grid();
  if (!grid.IsNodeClear(a_from, rules)) return true;  // moves step by step out of an obstacle that was added later
  return grid.IsNodeClear(a_to, rules) &&
         (sqrDistance < c_thinnestWallSqr || grid.NavTree()->IsLineOfSight(QuadPoint(a_from), QuadPoint(a_to), rules));
}

void UnitInstance::PushOutOfObstacles(FixedVector3& a_position, FixedVector2& a_push) const {
  constexpr int c_maxSteps = 16;
  const NodePassageRules rules = m_nodePassageRules.WithWallThreshold(0);
  const GridData& grid = Grid();
  const FixedVector2 forward = FixedVector2::Forward(m_rotation);
  const FixedVector2 side = forward.Spin90();
  FixedVector2 direction;
  a_push.Normalize(direction);

  for (int step = 0; step < c_maxSteps; ++step) {
    FixedVector2 obstacle;
    if (!grid.CalculateObstaclePushVector(EIGHTH_TILE_SIZE, a_position, rules, direction, obstacle)) return;
    direction.ToZero();
    bool slides = false;
    if (m_movingToTarget) {
      if (obstacle.SqrMagnitude() > FixedValue::ONE) {
        const FixedValue length = obstacle.Magnitude();
        direction = {FixedMath::SafeNormalComponent(obstacle.x, length),
                     FixedMath::SafeNormalComponent(obstacle.y, length)};
        if (FixedVector2::Dot(direction, forward) < SIDE_PUSH_THRESHOLD) {
          obstacle = side * FixedVector2::Dot(obstacle, side);
          slides = obstacle.SqrMagnitude() > FixedValue::ZERO;
        }
      } else {
        obstacle.ToZero();
      }
    }
    a_push += obstacle;
    a_position += obstacle.x_y();
    if (slides) continue;
    if (grid.IsNodeClear(a_position, rules)) return;
    a_push.Normalize(direction);
  }
}

UnitInstance::Movement UnitInstance::FollowPath() {
  std::vector<PathPoint>& path = m_currPath->m_path;
  if (path.empty()) {
    if (!m_shouldStepPathGen) m_stuckCount = c_maxStuckCount;
    return NO_MOVEMENT;
  }
  const int32_t count = static_cast<int32_t>(path.size());

  // Repeat when a point is reached, so that the unit does not stop there for a tick.
  for (;;) {
    if (!MayTakeNextPathStep()) return NO_MOVEMENT;
    PathPoint& point = path[static_cast<size_t>(m_pathNode)];
    const bool isLast = m_pathNode + 1 == count;
    OpenGatesAhead();

    const FixedVector2 offset = point.m_pos - m_position.xz();
    const FixedValue distanceSquared = offset.SqrMagnitude();
    if (distanceSquared < FOUR) {
      if (point.m_action == PathAction::JumpEnd) {
        if (!ReadyToLand()) return NO_MOVEMENT;
        EndJump(false);
        point.m_action = PathAction::None;
      } else if (point.m_action == PathAction::JumpStart) {
        if (!ReadyToJump()) return NO_MOVEMENT;
        if (!isLast) {
          const FixedVector2 ahead = path[static_cast<size_t>(m_pathNode) + 1].m_pos - m_position.xz();
          SetRotation(FixedMath::Atan2(ahead.x, ahead.y));
        }
        StartJump();
        point.m_action = PathAction::None;
      }
    }

    if (m_touchingMobWithSameDestination) {
      ++m_pathNode;
      return FinishPath();
    }
    // A jump may end above a wall, where other units keep pushing this one away from the last point.
    const bool mustBeClose = isLast && !ReadyToLand();
    if (distanceSquared >= (mustBeClose ? CLOSE_ENOUGH : FOUR)) return Walk(offset, distanceSquared, isLast);
    if (++m_pathNode == count) return FinishPath();
  }
}

bool UnitInstance::MayTakeNextPathStep() {
  if (!DebugTracker().AllowNextPathStep()) return false;
  if (ShouldStepPathFollow && !std::exchange(AllowNextPathFollowStep, false)) {
    WaitingOnNextPathFollowStep = true;
    return false;
  }
  WaitingOnNextPathFollowStep = false;
  return true;
}

// Opens the gates at the current and the next point of the path. Only affects the view.
void UnitInstance::OpenGatesAhead() const {
  const std::vector<PathPoint>& path = m_currPath->m_path;
  const size_t here = static_cast<size_t>(m_pathNode);
  for (size_t i = here; i < std::min(path.size(), here + 2); ++i) {
    if (path[i].m_action != PathAction::GateOpen || !path[i].m_gateTile) continue;
    const BuildingInstance* gate = path[i].m_gateTile->BuildingInstance();
    if (gate && (path[here].m_pos - m_position.xz()).SqrMagnitude() < FORTYEIGHT) gate->View().AnimateGate();
  }
}

UnitInstance::Movement UnitInstance::Walk(FixedVector2 a_offset, FixedValue a_distanceSquared, bool a_isLastPoint) {
  const UnitTemplate& unit = *m_template;
  FixedValue step = GetCurrentMoveSpeed() * InputRecorder::COMBAT_FRAME_TIME;
  const FixedValue fullTurn(FixedMath::DeltaAngle(m_rotation, FixedMath::Atan2(a_offset.x, a_offset.y)));
  const FixedValue angle = FixedMath::Abs(fullTurn);

  // The speed decreases with the angle, down to zero at a quarter turn.
  if (angle > UnitTemplate::MAX_MOVING_TURN_ANGLE) step.ToZero();
  if (angle > unit.MinMovingTurnAngle()) {
    step *= (UnitTemplate::MAX_MOVING_TURN_ANGLE - angle) * unit.InverseMovingTurnAngleRange();
  }
  FixedValue turn = FixedMath::Clamp(fullTurn, -unit.MaxTurnPerFrame(), unit.MaxTurnPerFrame());
  // A unit that was standing first turns towards its path.
  if (m_pathNode == 0 && !m_isMoving && turn != FixedValue::ZERO) step.ToZero();
  if (step == FixedValue::ZERO) {
    turn = FixedMath::Sign(turn) * FixedMath::Min(angle, unit.MaxStationaryTurnPerFrame());
  }
  SetRotation(m_rotation + turn.ToInt());

  const bool wouldOvershoot = a_isLastPoint && step * step > a_distanceSquared;
  const FixedValue distance = wouldOvershoot ? FixedMath::Sqrt(a_distanceSquared) : step;
  SetPosition(m_position + FixedVector3::Forward(m_rotation) * distance);

  const bool hasNoProgress =
      step > FixedValue::ZERO && (a_offset - m_lastDistToTarget).SqrMagnitude() < STUCK_DELTA_SQR;
  m_stuckCount = hasNoProgress ? m_stuckCount + 1 : 0;
  m_lastDistToTarget = a_offset;
  return {step, turn};
}

UnitInstance::Movement UnitInstance::FinishPath() {
  if (Jumping()) EndJump(false);
  if (m_pathNode == static_cast<int32_t>(m_currPath->m_path.size())) OnMoveComplete.Raise();
  StopMoving();
  return NO_MOVEMENT;
}

UnitInstance::Movement UnitInstance::TurnInPlace() {
  const FixedVector2 offset = (m_moveTarget - m_position).xz();
  const int32_t yaw = FixedMath::Atan2(offset.x, offset.y);
  const FixedValue limit = m_template->MaxTurnPerFrame();
  const FixedValue turn = FixedMath::Clamp(FixedValue(FixedMath::DeltaAngle(m_rotation, yaw)), -limit, limit);
  if (FixedMath::Abs(turn) < ONE_THOUSANDTH) {
    SetRotation(yaw);
    m_turningToTarget = false;
    OnTurnComplete.Raise();
  } else {
    SetRotation(m_rotation + turn.ToInt());
  }
  return {FixedValue::ZERO, turn};
}

void UnitInstance::StopMoving() {
  m_currPathLength.ToZero();
  m_movingToTarget = false;
  m_isMoving = false;
  m_touchingMobWithSameDestination = false;
  DebugTracker().StopSteppingPath();
  if (Jumping()) EndJump(true);
  View().SetAnimMoving(false);
}

void UnitInstance::TurnToFaceTarget(FixedVector3 a_position) {
  m_currPathLength.ToZero();
  m_moveTarget = a_position;
  m_turningToTarget = true;
  m_movingToTarget = false;
  m_stuckCount = 0;
  m_isMoving = false;
}
void UnitInstance::TurnToFaceTargetInstantly(FixedVector3 a_position) {
  TurnToFaceTarget(a_position);
  m_turningToTarget = false;
  const FixedVector2 offset = (a_position - m_position).xz();
  SetRotation(FixedMath::Atan2(offset.x, offset.y));
  View().SyncPositionAndRotation();
}
void UnitInstance::TurnToFaceTargetInstantlyWithPitch(TargetableInstance& a_target) {
  constexpr int32_t c_lowest = FixedMath::ToFixedAngle(-15.0f);
  constexpr int32_t c_highest = FixedMath::ToFixedAngle(45.0f);
  TurnToFaceTargetInstantly(a_target.GetClosestTargetImpactPoint(m_position));
  const FixedValue height = a_target.MovementType() == EMovementType::Air ? TWENTYFIVE : FixedValue::ZERO;
  const FixedValue distance = (m_moveTarget - m_position).xz().Magnitude();
  m_pitch = std::clamp(FixedMath::Atan2(height, distance), c_lowest, c_highest);
}

bool UnitInstance::MoveToTarget(FixedVector3 a_target, bool a_direct, bool a_forcePathFind) {
  IPathDebugTracker& tracker = DebugTracker();
  if (tracker.ShouldStepPathGen() && IsFindingPath()) return true;

  m_moveTarget = a_target;
  if ((a_target - m_position).xz().SqrMagnitude() < CLOSE_ENOUGH) {
    m_currPathLength.ToZero();
    m_pathNode = 0;
    m_movingToTarget = false;
    m_turningToTarget = false;
    m_stuckCount = 0;
    return true;
  }

  const bool goesStraight = a_direct || (IsInCombatMode() && MovementType() == EMovementType::Air) ||
                            (!UseRoadsWhenPathing() &&
                             Grid().IsWalkingPathClear(m_nodePassageRules.WithWallThreshold(0), m_position, a_target));
  if (goesStraight) {
    GeneratePathDirect(a_target);
  } else {
    if (!a_forcePathFind && !Game->Logic->CanPerformPathfindsThisFrame(*this, true)) return false;
    GeneratePath(a_target);
  }

  m_currPathLength.ToZero();
  FixedVector2 from = m_position.xz();
  for (const PathPoint& point : m_currPath->m_path) {
    m_currPathLength += FixedVector2::Distance(from, point.m_pos);
    from = point.m_pos;
  }
  m_pathNode = 0;
  m_movingToTarget = !m_currPath->m_path.empty() || tracker.IsSteppingPathGen();
  m_turningToTarget = false;
  m_stuckCount = 0;
  m_touchingMobWithSameDestination = false;
  if (!m_movingToTarget) m_lastBlockedFrame = Frame();
  return true;
}

void UnitInstance::GeneratePathDirect(FixedVector3 a_target) {
  m_currPath->Clear();
  m_currPath->m_startPos = m_position.xz();
  m_currPath->m_endPos = a_target.xz();
  m_currPath->m_path.emplace_back(a_target.xz());
  DebugTracker().SetAllowNextPathStep(true);
}

void UnitInstance::GeneratePath(FixedVector3 a_end) {
  IPathDebugTracker& tracker = DebugTracker();
  tracker.Reset();
  m_currPath->m_path.clear();
  if (tracker.ShouldStepPathGen()) {
    return tracker.StepPath(m_nodePassageRules, Grid(), m_position, a_end, UseRoadsWhenPathing(), *m_currPath);
  }
  Grid().GeneratePath(m_nodePassageRules, m_position, a_end, UseRoadsWhenPathing(), m_template && m_template->IsLarge,
                      *m_currPath);
}

// --- Jumps over walls ---

void UnitInstance::StartJump() {
  if (m_jumpState != JumpState::NotJumping) return;
  m_jumpState = JumpState::Jump_Start;
  m_jumpTimer.ToZero();
  View().StartJumpAnim();
}
void UnitInstance::EndJump(bool a_forceEnd) {
  if (m_jumpState != JumpState::Jump_Loop && !a_forceEnd) return;
  m_jumpState = JumpState::Jump_End;
  m_jumpTimer.ToZero();
  View().EndJumpAnim();
}
void UnitInstance::UpdateJumpState() {
  if (m_jumpState == JumpState::Jump_End && m_jumpTimer >= JumpEndDuration) {
    m_jumpState = JumpState::NotJumping;
    m_jumpTimer.ToZero();
    View().SetAnimatorSpeed(FixedValue::ONE);
  } else if (m_jumpState == JumpState::Jump_Start && m_jumpTimer >= JumpStartDuration) {
    m_jumpState = JumpState::Jump_Loop;
    m_jumpTimer.ToZero();
  }
  if (!Jumping()) return;
  const FixedValue rate = m_walkSpeed == FixedValue::ZERO ? FixedValue::ONE : WalkSpeed() / m_walkSpeed;
  m_jumpTimer += rate * InputRecorder::COMBAT_FRAME_TIME;
  View().SetAnimatorSpeed(rate);
}

// --- Pushing ---

void UnitInstance::OnPushed(const UnitInstance& a_pusher) {
  if (IsInCombatMode() && !a_pusher.m_movingToTarget) m_touchingStationaryUnit = true;
}
void UnitInstance::OtherHasSameDestination() {
  if (m_movingToTarget && !Jumping() && !IsInCombatMode()) m_touchingMobWithSameDestination = true;
}

// --- Path queries ---

bool UnitInstance::IsFindingPath() const {
  return m_movingToTarget && m_currPath->m_path.empty();
}
bool UnitInstance::PathingFailed() const {
  return m_currPath->m_path.empty() && !DebugTracker().IsSteppingPathGen();
}

const PathPoint* UnitInstance::Waypoint() const {
  const std::vector<PathPoint>& path = m_currPath->m_path;
  const size_t index = static_cast<size_t>(m_pathNode);
  return index < path.size() ? &path[index] : nullptr;
}
FixedVector3 UnitInstance::WaypointPos() const {
  const PathPoint* point = Waypoint();
  return point ? point->m_pos.x_y() : FixedVector3::ZERO;
}
std::optional<IntVector2> UnitInstance::WaypointNode() const {
  const PathPoint* point = Waypoint();
  return point ? point->m_point : std::nullopt;
}
float UnitInstance::IdealYaw() const {
  const PathPoint* point = Waypoint();
  if (!point) return std::numeric_limits<float>::quiet_NaN();
  const FixedVector2 offset = point->m_pos - m_position.xz();
  return static_cast<float>(FixedMath::Atan2(offset.x, offset.y));
}
std::string UnitInstance::DumpPath() const {
  std::string text = fmt::format("Path ({} nodes): ", m_currPath->m_path.size());
  for (const PathPoint& point : m_currPath->m_path) text += point.m_pos.ToString() + " ";
  return text;
}

FixedValue UnitInstance::SimplePow(FixedValue a_value, int32_t a_power) {
  FixedValue result = FixedValue::ONE;
  while (a_power > 0) {
    if (a_power % 2 != 0) {
      result *= a_value;
      --a_power;
    } else {
      a_value.Squared();
      a_power /= 2;
    }
  }
  return result;
}

}  // namespace qorv
