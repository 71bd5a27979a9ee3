// UnitInstance: the behaviour nodes. See BehaviourNode.h for how they run.
#include "foundation/collections/StableSort.h"
#include "foundation/types/QuickAs.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

BehaviourNode UnitInstance::MainLogic() {
  if (HP < 1) co_return;

  if (IsInCombatMode() && m_template->FirstTargetCategory() != UnitTemplate::TargetCategory::None) {
    BehaviourNode fight = Fight();
    while (fight.Advance()) co_yield fight.Result();
  }

  if (m_cinematicMode) {
    BehaviourNode cinematic = RunCinematic();
    while (cinematic.Advance() && cinematic.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
    co_yield cinematic.Result();
  }

  BehaviourNode idle = ShouldWander() ? Wander() : Loiter();
  while (idle.Advance() && idle.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
  co_yield NodeResult::Success;
}

BehaviourNode UnitInstance::Fight() {
  bool attacks = false;
  if (HaveTarget()) {
    BehaviourNode approach = MoveToTarget();
    while (approach.Advance() && approach.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
    attacks = approach.Result() != NodeResult::Failure && CanAttackTarget();
  }
  if (!attacks) {
    co_yield NodeResult::Failure;
    co_return;
  }
  m_attackingTarget = true;
  BehaviourNode attack = AttackTarget();
  while (attack.Advance() && attack.Result() == NodeResult::Continue) co_yield NodeResult::Continue;
  m_attackingTarget = false;
  co_yield attack.Result();
}

BehaviourNode UnitInstance::MoveToTarget() {
  if (HP < 1) {
    ForceScheduleEvaluation();
    co_yield NodeResult::Success;
    co_return;
  }
  if (m_currentTarget.Instance && m_currentTarget.Instance != m_suggestedTarget.Instance) InvalidateCurrentTarget();

  TargetInfo target = m_suggestedTarget;
  if (!IsAttackable(target.Instance.Get()) || !IsWorthAttacking(target.Instance.Get())) {
    ForceScheduleEvaluation();
    co_yield NodeResult::Failure;
    co_return;
  }
  m_currentTarget = target;
  EngagedTarget = target.Instance;
  if (!Jumping() && CanAttackTarget(target.Instance.Get())) {
    co_yield NodeResult::Success;
    co_return;
  }

  const bool isUnit = QuickAs<UnitInstance>(target.Instance.Get()) != nullptr;
  while (Frame() - m_lastBlockedFrame < m_blockFrameDelay || Jumping()) co_yield NodeResult::Continue;

  if (!m_movingToTarget || target.Instance->DistanceFromPoint(m_moveTarget) > Range() ||
      !HasValidAttackTrajectory(m_moveTarget, *target.Instance)) {
    while (Jumping() || !MoveToTarget(target.Position, false, false)) co_yield NodeResult::Continue;
  }

  for (;;) {
    if (!IsAttackable(target.Instance.Get())) {
      ForceScheduleEvaluation();
      EngagedTarget = nullptr;
      co_yield NodeResult::Failure;
      co_return;
    }
    if (!m_movingToTarget || Stuck()) break;
    if (Jumping()) {
      co_yield NodeResult::Continue;
      continue;
    }
    if (isUnit && !TargetInRange(target.Instance.Get(), m_moveTarget)) {
      target.Position = FollowMovingTarget(*target.Instance);
      while (Jumping() || !MoveToTarget(target.Position, false, false)) co_yield NodeResult::Continue;
    }
    if (IsInPositionToAttack(*target.Instance)) break;

    if (HP < 1) {
      ForceScheduleEvaluation();
      EngagedTarget = nullptr;
      co_yield NodeResult::Failure;
      co_return;
    }
    if (target.Instance != m_suggestedTarget.Instance) {
      EngagedTarget = nullptr;
      co_yield NodeResult::Failure;
      co_return;
    }
    co_yield NodeResult::Continue;
  }

  if (m_movingToTarget) {
    while (Jumping()) co_yield NodeResult::Continue;
    StopMoving();
  }
  if (CanAttackTarget(target.Instance.Get())) {
    co_yield NodeResult::Success;
  } else {
    // Defenders do not destroy walls to reach a target. Choose again, because other attackers may be closer by now.
    if (IsDefender() && PathingFailed()) InvalidateSuggestedTarget();
    ForceScheduleEvaluation();
    EngagedTarget = nullptr;
    co_yield NodeResult::Failure;
  }
}

// Returns the new destination after the target has moved out of reach of the previous one.
FixedVector3 UnitInstance::FollowMovingTarget(TargetableInstance& a_target) {
  const bool isSuggestionNew = (m_suggestedTarget.Position - m_moveTarget).SqrMagnitude() > CLOSE_ENOUGH;
  const bool reachesFromThere = (m_suggestedTarget.Position - a_target.Position()).Magnitude() <= Range();
  if (!isSuggestionNew || !reachesFromThere) m_suggestedTarget.Position = GetBestTargetPosition(a_target);
  m_currentTarget.Position = m_suggestedTarget.Position;
  return m_suggestedTarget.Position;
}

bool UnitInstance::IsInPositionToAttack(TargetableInstance& a_target) {
  return a_target.DistanceFromPoint(m_position) < Range() - RANGE_MOVEMENT_ERROR &&
         HasValidAttackTrajectory(a_target) && IsPositionValid(m_position) && !m_touchingStationaryUnit;
}

BehaviourNode UnitInstance::AttackTarget() {
  while (!HasSpawned()) co_yield NodeResult::Continue;

  if (!IsAttackable(m_currentTarget.Instance.Get()) || !IsWorthAttacking(m_currentTarget.Instance.Get())) {
    InvalidateCurrentTarget();
    co_yield NodeResult::Failure;
    co_return;
  }
  TurnToFaceTargetInstantlyWithPitch(*m_currentTarget.Instance);
  const int32_t damage = m_template->GetExpectedAttackDamage(Level(), m_currentTarget.Instance.Get(), this);
  if (damage >= 0) m_currentTarget.Instance->ReserveDamage(this, damage);

  BehaviourNode attack = m_template->NumAttackTargets > 1 ? AttackMultipleTargets() : AttackSingleTarget();
  while (attack.Advance()) co_yield attack.Result();
}

BehaviourNode UnitInstance::AttackSingleTarget() {
  while (m_attackCooldownTime >= 1 && !m_isPaused && HP >= 1 && IsAttackable(m_currentTarget.Instance.Get())) {
    co_yield NodeResult::Continue;
  }
  if (IsAttackable(m_currentTarget.Instance.Get()) && TargetInRange() && !m_isPaused) {
    ActivateSingleAttack(m_currentTarget.Instance.Get());
    m_attackCooldownTime = GetModifiedAttackCooldownInTicks();
  } else {
    ForceScheduleEvaluation();
  }
  co_yield NodeResult::Success;
}

BehaviourNode UnitInstance::AttackMultipleTargets() {
  if (m_isPaused) {
    ForceScheduleEvaluation();
    co_yield NodeResult::Success;
    co_return;
  }

  std::vector<Ref<TargetableInstance>> targets = ChooseAttackTargets();
  ActivateMultipleAttacks(targets);
  for (int32_t timer = GetModifiedAttackCooldownInTicks(); timer >= 1 && !m_isPaused && HP >= 1 && !targets.empty();
       --timer) {
    std::erase_if(targets, [this](const Ref<TargetableInstance>& a_target) { return !IsAttackable(a_target.Get()); });
    co_yield NodeResult::Continue;
  }
  if (targets.empty()) ForceScheduleEvaluation();
  co_yield NodeResult::Success;
}

// Returns the targets of an attack, sorted from one side of the unit to the other. If there are not enough targets, the
// current target is repeated.
std::vector<Ref<TargetableInstance>> UnitInstance::ChooseAttackTargets() {
  const size_t count = static_cast<size_t>(m_template->NumAttackTargets);
  std::vector<Ref<TargetableInstance>> targets = {m_currentTarget.Instance};
  for (size_t attempt = 1; attempt < count; ++attempt) {
    Ref<TargetableInstance> other = FindPotentialTarget(FixedValue::ZERO, [&](TargetableInstance& a_candidate) {
      return std::find(targets.begin(), targets.end(), &a_candidate) == targets.end() &&
             TargetInRange(&a_candidate, m_position);
    });
    if (other) targets.push_back(std::move(other));
  }

  const FixedVector3 side = FixedVector3::Cross(FixedVector3::Forward(m_rotation), FixedVector3::DOWN);
  const auto sideways = [&](const Ref<TargetableInstance>& a_target) {
    FixedVector3 direction = a_target->Position() - m_position;
    direction.Normalize();
    return FixedVector3::Dot(direction, side);
  };
  StableSort(targets, [&](const Ref<TargetableInstance>& a_left, const Ref<TargetableInstance>& a_right) {
    return (ONE_HUNDRED * (sideways(a_left) - sideways(a_right))).ToInt();
  });

  if (m_currentTarget.Instance) targets.resize(std::max(count, targets.size()), m_currentTarget.Instance);
  return targets;
}

BehaviourNode UnitInstance::Wander() {
  if (HaveNewTarget() || TargetedByAttacker()) {
    co_yield NodeResult::Success;
    co_return;
  }
  const std::optional<FixedVector3> destination = ChooseWanderDestination();
  if (!destination) {
    co_yield NodeResult::Failure;
    co_return;
  }
  while (Jumping() || !MoveToTarget(*destination, false, false)) co_yield NodeResult::Continue;
  if (PathingFailed()) {
    co_yield NodeResult::Failure;
    co_return;
  }

  while (m_movingToTarget && !HaveNewTarget()) {
    if (TargetedByAttacker()) {
      StopMoving();
      co_yield NodeResult::Success;
    } else {
      co_yield Stuck() ? NodeResult::Failure : NodeResult::Continue;
    }
  }
  co_yield NodeResult::Success;
}

std::optional<FixedVector3> UnitInstance::ChooseWanderDestination() {
  constexpr int c_maxTries = 1000;  // gives up if the town is full
  const GridData& grid = Grid();
  const TownData& town = *Game->CurrentTown->Data;
  const int32_t columns = town.Columns() - 1;
  const int32_t rows = town.Rows() - 1;
  const bool isHome = TownViewPort::IsHomeTown();

  for (int i = 0; i < c_maxTries; ++i) {
    IntVector2 tile;
    if (isHome) {
      tile.X = Game->Random->NextInt(0, columns) - columns / 2;
      tile.Y = Game->Random->NextInt(0, rows) - rows / 2;
    } else {
      // The valid bounds are relative to the corner of the grid. In towns of even width, columns / 2 is one tile too
      // small.
      constexpr int32_t depth = 4;  // depth of the deployment zone at the edge
      tile.X = Game->Random->NextInt(grid.ValidMinX() + depth, grid.ValidMaxX() - depth) - columns / 2;
      tile.Y = Game->Random->NextInt(grid.ValidMinY() + depth, grid.ValidMaxY() - depth) - rows / 2;
    }
    FixedVector3 position(FixedValue(2 * tile.X + 1) * HALF_TILE_SIZE, FixedValue::ZERO,
                          FixedValue(2 * tile.Y + 1) * HALF_TILE_SIZE);
    const auto* occupant = As<BuildingTileOccupant>(grid.GetOccupant(tile));
    if (occupant && occupant->BuildingInstance()) {
      position = occupant->BuildingInstance()->GetRandomBorderNode(m_nodePassageRules);
    }
    if (IsPositionValid(position)) return position;
  }
  return std::nullopt;
}

BehaviourNode UnitInstance::Loiter() {
  int32_t delay = (Game->Random->NextFixed(FixedValue::TWO, FIVE) * InputRecorder::COMBAT_FRAME_RATE).ToInt();
  while (delay >= 1 && !HaveTarget()) {
    --delay;
    co_yield NodeResult::Continue;
  }
  co_yield NodeResult::Success;
}

BehaviourNode UnitInstance::RunCinematic() {
  while (m_cinematicMode) co_yield NodeResult::Continue;
  co_yield NodeResult::Success;
}

BehaviourNode UnitInstance::PushUpDaisies() {
  StopMoving();
  while (HP < 1) co_yield NodeResult::Continue;
  co_yield NodeResult::Success;
}

}  // namespace qorv
