// UnitInstance: where a unit stands to attack, whether it can hit from there, and what blocks its way.
#include <algorithm>

#include "foundation/math/FixedMath.h"
#include "foundation/types/QuickAs.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/AttackPlaces.h"
#include "simulation/units/IPathDebugTracker.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/navigation/PathResult.h"
#include "simulation/units/navigation/PathWindow.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

static constexpr FixedValue c_minStandoff{4};  // units that are closer push each other

// --- Attack trajectory ---

bool UnitInstance::HasValidAttackTrajectory(TargetableInstance& a_target) {
  return HasValidAttackTrajectory(Position(), a_target);
}
bool UnitInstance::HasValidAttackTrajectory(FixedVector3 a_startPos, TargetableInstance& a_target) {
  if (MovementType() == EMovementType::Air || a_target.MovementType() == EMovementType::Air) return true;
  const NodePassageRules rules = m_nodePassageRules.WithWallThreshold(AttackOverWalls() ? -1 : 0);
  TileOccupant* blocker;
  if (Grid().IsAttackPathClear(rules, a_startPos, a_target.GetNearestLOSTarget(a_startPos), blocker)) {
    return true;
  }
  const auto* building = QuickAs<BuildingTileOccupant>(blocker);
  return building && building->BuildingInstance() == &a_target;
}

// --- Attack position ---

FixedVector3 UnitInstance::GetBestTargetPosition(TargetableInstance& a_target) {
  if (MovementType() == EMovementType::Ground && AttackOverWalls()) {
    return GetClosestClearNodeInRange(a_target);
  }
  auto* building = QuickAs<BuildingInstance>(&a_target);
  return building ? GetBestBuildingTargetPosition(*building) : GetBestUnitTargetPosition(a_target);
}

FixedVector3 UnitInstance::GetBestBuildingTargetPosition(BuildingInstance& a_building) {
  if (!a_building.Tile) return a_building.Position();
  const AttackPlaces::Positions& nodes =
      Grid().PlacesToAttack().Around(a_building, m_nodePassageRules.m_canUseIntermediateNodes);
  if (nodes.empty()) return a_building.Position();

  int32_t closest = 0;
  FixedValue best = FixedValue::MaxValue;
  const auto count = static_cast<int32_t>(nodes.size());
  for (int32_t i = 0; i < count; ++i) {
    const FixedValue distance = FixedVector3::SqrDistance(nodes[static_cast<size_t>(i)], Position());
    if (distance >= best) continue;
    closest = i;
    best = distance;
  }
  if (count == 1) return nodes[0];

  const NodePassageRules rules = m_nodePassageRules.WithWallThreshold(0);
  const int32_t width = Template()->PathTolerance <= DUMBFIRE_TOLERANCE ? 1 : Template()->IsLarge ? 6 : 4;
  const int32_t last = std::min(width, count / 2 - 1);
  for (int32_t offset = 0; offset <= last; ++offset) {
    for (const int32_t index : {closest + offset, closest - offset}) {
      const FixedVector3 node = nodes[static_cast<size_t>((index + count) % count)];
      if (IsValidTargetPosition(rules, Grid(), node)) return node;
    }
  }
  return nodes[static_cast<size_t>(closest)];
}

bool UnitInstance::IsValidTargetPosition(const NodePassageRules& a_rules, GridData& a_grid,
                                         FixedVector3 a_position) const {
  if (!a_grid.IsNodeClear(a_position, a_rules)) return false;
  FixedVector2 position = a_position.xz();
  const IntVector2 node = GridData::WorldToPathGridCoordinates(position);
  IntVector2 reached = node;
  return a_grid.FindReachablePosition(a_rules, position, reached) && reached == node;
}

FixedVector3 UnitInstance::GetBestUnitTargetPosition(TargetableInstance& a_target) {
  const FixedVector3 target = a_target.Position();
  const FixedVector3 way = Position() - target;
  const FixedValue sqrDistance = way.SqrMagnitude();
  const FixedValue distance = FixedMath::Sqrt(sqrDistance);
  FixedVector3 direction;
  if (sqrDistance > FixedValue::Epsilon) way.Normalize(direction);
  const FixedValue standoff = FixedMath::Clamp(distance, c_minStandoff, Range() - RANGE_MOVEMENT_ERROR);
  const FixedVector3 candidate = target + direction * standoff;

  const bool isFlying = MovementType() == EMovementType::Air;
  if (distance <= FixedValue::Epsilon || isFlying || a_target.MovementType() == EMovementType::Air ||
      (IsAttacker() && HasValidAttackTrajectory(candidate, a_target))) {
    if (isFlying || Grid().IsNodeClear(candidate, m_nodePassageRules)) return candidate;
    if (Grid().IsNodeClear(target, m_nodePassageRules)) return target;
  }
  const FixedVector3 best = GetPositionWithBestLOS(a_target, candidate, direction, standoff);
  // The corner of a wall or a gate may block the shots of a unit that is already there. Attackers destroy such
  // obstacles; defenders walk towards the target until nothing is in between.
  const bool isThere = FixedVector3::SqrDistance(best, Position()) < c_minStandoff * c_minStandoff;
  return IsDefender() && isThere && !HasValidAttackTrajectory(a_target) ? target : best;
}

FixedVector3 UnitInstance::GetPositionWithBestLOS(TargetableInstance& a_target, FixedVector3 a_initialPosition,
                                                  FixedVector3 a_direction, FixedValue a_offset) {
  const FixedVector3 target = a_target.Position();
  const FixedValue cos = FixedMath::Cos(ANGLE);
  const FixedValue sin = FixedMath::Sin(ANGLE);
  FixedVector3 best = target;
  FixedValue bestDistance = FixedValue::MaxValue;
  FixedVector3 position = a_initialPosition;
  FixedVector3 direction = a_direction;
  for (int32_t i = 0; i < MAX_SEARCH_DIRECTIONS; ++i) {
    const bool isGood = Grid().IsNodeClear(position, m_nodePassageRules) &&
                        (a_offset <= TILE_SIZE || Grid().IsAttackPathClearSimple(m_nodePassageRules, position, target));
    const FixedValue distance = FixedVector3::SqrDistance(Position(), position);
    if (isGood && distance < bestDistance) {
      best = position;
      bestDistance = distance;
    }
    direction = {direction.x * cos - direction.z * sin, FixedValue::ZERO, direction.z * cos + direction.x * sin};
    direction.Normalize();
    position = target + direction * a_offset;
  }
  return best;
}

FixedVector3 UnitInstance::GetClosestClearNodeInRange(TargetableInstance& a_target) {
  const AttackPlaces::Aim aim{a_target.GetClosestTargetPoint(Position()), Range() - RANGE_MOVEMENT_ERROR,
                              m_nodePassageRules};
  return Grid().PlacesToAttack().FindNearest(aim, Position()).value_or(a_target.Position());
}

// --- Obstacles ---

TargetableInstance* UnitInstance::GetBlockTarget(GridData& /*a_grid*/, TileOccupant* a_blocked,
                                                 std::optional<IntVector2> /*a_node*/) const {
  const auto* building = QuickAs<BuildingTileOccupant>(a_blocked);
  return building ? building->BuildingInstance() : nullptr;
}

// Returns a building that is in the unit's way, and where to stand to attack it. This is a_obstacle if the unit can get
// there. Otherwise, for example if a_obstacle is behind another wall, it is the nearest building that the unit can
// reach.
static TargetInfo ChooseObstacle(GridData& a_grid, UnitInstance& a_unit, TargetableInstance& a_obstacle) {
  const NodePassageRules& rules = a_unit.PassageRules();
  const QuadZone::EType zone = rules.m_ignoreGates ? QuadZone::EType::Gate : QuadZone::EType::Default;
  const auto canWalkTo = [&](FixedVector3 a_place) {
    return a_grid.NavTree()->CanNavigateBetween(QuadPoint(a_unit.Position()), QuadPoint(a_place), zone);
  };
  const auto canJumpTo = [&](FixedVector3 a_place) {
    if (rules.m_wallThreshold == 0) return false;
    PathResult path;
    a_grid.GeneratePath(rules, a_unit.Position(), a_place, false, a_unit.Template()->IsLarge, path);
    return !path.m_path.empty();
  };
  TargetInfo result{&a_obstacle, a_unit.GetBestTargetPosition(a_obstacle)};
  const auto* building = QuickAs<BuildingInstance>(&a_obstacle);
  const bool isOnOpenGround = canWalkTo(a_unit.Position());
  if (!building || !building->Tile || !isOnOpenGround || canWalkTo(result.Position) || canJumpTo(result.Position)) {
    return result;
  }

  // Moves result to the closest place around a_building. Returns false if the unit cannot walk to any.
  const auto choose = [&](BuildingInstance& a_building) {
    FixedValue closest = FixedValue::MaxValue;
    for (const FixedVector3 place : a_grid.PlacesToAttack().Around(a_building, rules.m_canUseIntermediateNodes)) {
      const FixedValue distance = FixedVector3::SqrDistance(place, a_unit.Position());
      // The middle of a gate has the zone of the ground beside it, but units cannot stand there.
      if (distance >= closest || !canWalkTo(place) || !a_grid.IsNodeClear(place, rules.WithWallThreshold(0))) continue;
      closest = distance;
      result = {&a_building, place};
    }
    return closest != FixedValue::MaxValue;
  };
  const TileOccupant& center = *building->Tile;
  a_grid.RadialTileSearch(center.GridPos, center.Width() - 1, center.Height() - 1, a_unit.Position().xz(),
                          [&](const std::vector<IntVector2>& a_tiles) {
                            return std::ranges::any_of(a_tiles, [&](IntVector2 a_tile) {
                              const auto* tile = QuickAs<BuildingTileOccupant>(a_grid.GetOccupant(a_tile));
                              BuildingInstance* const other = tile ? tile->BuildingInstance() : nullptr;
                              return other && other->Tile && !a_unit.IsAlly(*other) &&
                                     a_unit.SatisfiesStandardTargetingConstraints(other) && choose(*other);
                            });
                          });
  return result;
}

void UnitInstance::UpdateTargetIfBlocked(TargetInfo& a_target, bool& a_updateTarget, FixedValue a_pathTolerance,
                                         bool a_forcePathFind) {
  if (!a_target.Instance || MovementType() != EMovementType::Ground) return;
  CheckTargetIsBlocked(Grid(), a_target, a_updateTarget, a_pathTolerance, a_forcePathFind);
}

void UnitInstance::CheckTargetIsBlocked(GridData& a_grid, TargetInfo& a_target, bool& a_updateTarget,
                                        FixedValue a_pathTolerance, bool a_forcePathFind) {
  TargetableInstance* const originalTarget = a_target.Instance.Get();
  const FixedVector3 targetPosition = a_target.Position;
  TileOccupant* blocker;
  // The unit has reached its attack position, or is as close as other units allow, but its shots are still blocked, for
  // example by a gate in which the target stands. Attack the obstacle instead.
  if ((targetPosition - Position()).xz().SqrMagnitude() < c_minStandoff * c_minStandoff &&
      !HasValidAttackTrajectory(*originalTarget)) {
    const NodePassageRules rules = m_nodePassageRules.WithWallThreshold(AttackOverWalls() ? -1 : 0);
    a_grid.IsAttackPathClear(rules, Position(), originalTarget->GetNearestLOSTarget(Position()), blocker);
    TargetableInstance* const obstacle = GetBlockTarget(a_grid, blocker, std::nullopt);
    if (obstacle && !IsAlly(*obstacle) && SatisfiesStandardTargetingConstraints(obstacle)) {
      a_target = ChooseObstacle(a_grid, *this, *obstacle);
      return;
    }
  }
  const bool isWalkClear = a_grid.IsWalkingPathClear(m_nodePassageRules, Position(), targetPosition, blocker);
  if ((isWalkClear || !QuickAs<BuildingTileOccupant>(blocker)) &&
      a_grid.IsPositionClear(m_nodePassageRules, Position(), targetPosition, blocker, true) &&
      a_grid.IsPositionClear(m_nodePassageRules, targetPosition, Position(), blocker, false)) {
    return;
  }

  if (!a_forcePathFind && !Game->Logic->CanPerformPathfindsThisFrame(*this, !IsCurrentTargetValid())) {
    a_updateTarget = false;
    SetTimeSinceLastScheduleCheck(TicksUntilScheduleCheck() + 1);  // tries again in the next tick
    return;
  }

  FixedVector3 bestPosition = targetPosition;
  TargetableInstance* pathBlocker = nullptr;
  FixedVector2 reached = targetPosition.xz();
  IntVector2 targetNode = GridData::WorldToPathGridCoordinates(reached);
  if (!a_grid.FindReachablePosition(m_nodePassageRules, reached, targetNode)) {
    TargetableInstance* building = GetBlockTarget(a_grid, a_grid.GetPathBlocker(targetNode), targetNode);
    if (building && SatisfiesStandardTargetingConstraints(building)) {
      pathBlocker = building;
      bestPosition = GetBestTargetPosition(*building);
    }
  }

  TargetableInstance* blockTarget = GetBlockTarget(a_grid, blocker, std::nullopt);
  const bool widen = blockTarget && !SatisfiesStandardTargetingConstraints(blockTarget);
  const FixedValue tolerance = widen ? FixedMath::Max(a_pathTolerance, MIN_PATH_TOLERANCE) : a_pathTolerance;
  if (tolerance > FixedValue::ZERO && IsPathToTargetWithinTolerance(bestPosition, tolerance)) {
    if (pathBlocker) a_target = {pathBlocker, bestPosition};
    return;
  }

  if (widen) {
    a_grid.RadialTileSearch(blocker->GridPos, blocker->Width() - 1, blocker->Height() - 1, Position().xz(),
                            [&](const std::vector<IntVector2>& a_tiles) {
                              for (const IntVector2 tile : a_tiles) {
                                TargetableInstance* other =
                                    GetBlockTarget(a_grid, a_grid.GetOccupant(tile), std::nullopt);
                                if (!other || other == originalTarget) continue;
                                if (!SatisfiesStandardTargetingConstraints(other)) continue;
                                blockTarget = other;
                                return true;
                              }
                              return false;
                            });
  }
  if (blockTarget && !IsAlly(*blockTarget) && !Template()->TargetsFriendsOnly && IsWorthAttacking(blockTarget)) {
    a_target = ChooseObstacle(a_grid, *this, *blockTarget);
  }
  DebugTracker().TrackBlocker(blocker);
}

bool UnitInstance::IsPathToTargetWithinTolerance(FixedVector3 a_position, FixedValue a_tolerance) {
  if (!m_pathToleranceWork) m_pathToleranceWork = std::make_unique<PathResult>();
  PathResult& last = *m_pathToleranceWork;
  const QuadNavTree& tree = *Grid().NavTree();
  const bool preferRoads = UseRoadsWhenPathing();  // always false in combat
  const bool isLarge = Template()->IsLarge;
  const FixedVector2 start = Position().xz();
  const FixedVector2 end = a_position.xz();
  const PathWindow window(start, end, a_tolerance);
  const bool isKnown = last.m_rules == m_nodePassageRules && last.m_preferRoads == preferRoads &&
                       last.m_startPos == start && last.m_endPos == end && last.m_tolerance == a_tolerance &&
                       !tree.HasChangedSince(last.m_ground, last.m_searched);
  if (isKnown) {
    last.m_ground = tree.Changes;
  } else {
    Grid().GeneratePath(m_nodePassageRules, Position(), a_position, preferRoads, isLarge, *m_pathToleranceWork,
                        DebugTracking() ? nullptr : &window);
    m_pathToleranceWork->m_tolerance = a_tolerance;
  }
  const std::vector<PathPoint>& path = m_pathToleranceWork->m_path;
  if (path.empty()) return false;
  if (path.size() < 3) return true;
  DebugTracker().TrackPathTolerancePath(path);
  DebugTracker().TrackPathToleranceWindow(((start + end) * FixedValue::POINTFIVE).x_y(), window.across, window.along,
                                          a_tolerance, window.length * FixedValue::POINTFIVE);
  return std::ranges::all_of(path, [&](const PathPoint& a_point) { return window.Holds(a_point.m_pos); });
}

}  // namespace qorv
