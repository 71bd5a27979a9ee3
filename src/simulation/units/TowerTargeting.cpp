// TowerControl: selects the targets of the guns and calculates how long the tower turns towards them.
#include <algorithm>
#include <cstdlib>

#include "foundation/types/QuickAs.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Taunted.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

TargetableInstance* TowerControl::GetTarget(int32_t a_gunIndex) const {
  return m_aimsAtItself ? &m_buildingInstance : m_targets[static_cast<size_t>(a_gunIndex)].Get();
}
int32_t TowerControl::GetIndexOfTarget(const TargetableInstance* a_target) const {
  for (int32_t i = 0; i < GunCount(); ++i) {
    if (GetTarget(i) == a_target) return i;
  }
  return -1;
}
void TowerControl::InvalidateTarget(const TargetableInstance* a_target) {
  for (Ref<TargetableInstance>& target : m_targets) {
    if (target == a_target) target = nullptr;
  }
}
void TowerControl::ResetTargets() {
  m_aimsAtItself = false;
  for (Ref<TargetableInstance>& target : m_targets) target = nullptr;
}
bool TowerControl::CurrentlyTargeted(const TargetableInstance* a_target, int32_t a_gunIndex) const {
  if (!a_target) return false;
  for (int32_t i = 0; i < GunCount(); ++i) {
    if (i != a_gunIndex && GetTarget(i) == a_target) return true;
  }
  return false;
}

bool TowerControl::TargetInRange(TargetableInstance& a_target) const {
  return m_rangeIsMinTargetingConstraint ? TargetInRangeArtilleryTargets(a_target) : TargetInRangeSelf(a_target);
}
static bool IsWithinRing(FixedVector3 a_from, FixedVector3 a_to, FixedValue a_min, FixedValue a_max) {
  const FixedValue distance = (a_to - a_from).Magnitude();
  return a_min <= distance && distance <= a_max;
}
bool TowerControl::TargetInRangeSelf(TargetableInstance& a_target) const {
  return IsWithinRing(m_buildingInstance.Position(), a_target.Position(), Template().m_minRange,
                      m_buildingInstance.Range());
}
bool TowerControl::TargetInRangeArtilleryTargets(TargetableInstance& a_target) const {
  const auto artillery = As<BuildingDataArtilleryDefenseTower>(m_towerData);
  if (!artillery) return false;
  const std::vector<FixedVector3>& positions = artillery->TargetPositions();
  return std::any_of(positions.begin(), positions.end(), [&](FixedVector3 a_position) {
    return IsWithinRing(a_position, a_target.Position(), Template().m_minRange, m_buildingInstance.Range());
  });
}

bool TowerControl::SatisfiesMinimumTargetingConstraints(TargetableInstance* a_target) const {
  return a_target && a_target->ValidTarget() && a_target->CanBeTargeted(TargetableInstance::TargetingFlags::Direct) &&
         IsWithin(a_target->MovementType(), Template().m_targetTypes) &&
         a_target->CurrentResultPriority() <= Enums::CombatResultPriority::NonCritical &&
         (!m_rangeIsMinTargetingConstraint || TargetInRange(*a_target));
}

FixedValue TowerControl::CalculateRating(TargetableInstance& a_target) const {
  const FixedValue minRange = Template().m_minRange;
  const FixedValue range = m_buildingInstance.Range();
  if (minRange == range) return FixedValue::MinValue;
  const FixedValue distanceSquared = (a_target.Position() - m_buildingInstance.Position()).SqrMagnitude();
  const bool isInRing = minRange * minRange <= distanceSquared && distanceSquared <= range * range;
  return isInRing ? range * range - distanceSquared : -distanceSquared;
}

TargetableInstance* TowerControl::GetBestTargetFromAttackers(const TargetableInstance* a_currentTarget) {
  const UnitGridTracker& grid = *m_buildingInstance.Game->UnitGrid;
  const FixedValue radius = Template().m_maxRange;
  TargetableInstance* best = nullptr;
  FixedValue bestRating = FixedValue::MinValue;
  const auto consider = [&](UnitInstance& a_unit) {
    if (!a_unit.IsAttacker() || !SatisfiesMinimumTargetingConstraints(&a_unit)) return;
    if (&a_unit != a_currentTarget && CurrentlyTargeted(&a_unit, -1)) return;
    const FixedValue rating = CalculateRating(a_unit);
    if (best && rating <= bestRating) return;
    best = &a_unit;
    bestRating = rating;
  };
  if (const auto* artillery = QuickAs<BuildingDataArtilleryDefenseTower>(m_towerData.Get())) {
    for (const FixedVector3 position : artillery->TargetPositions()) grid.ForEachInSquare(position, radius, consider);
  } else {
    grid.ForEachInSquare(m_buildingInstance.Position(), radius, consider);
  }
  return best;
}

TargetableInstance* TowerControl::GetBestTargetFromTargetList() const {
  const auto found = std::find_if(m_targets.begin(), m_targets.end(),
                                  [](const Ref<TargetableInstance>& a_target) { return static_cast<bool>(a_target); });
  return found == m_targets.end() ? nullptr : found->Get();
}

TargetableInstance* TowerControl::FindTarget(TargetableInstance* a_currentTarget) {
  if (SatisfiesMinimumTargetingConstraints(a_currentTarget) &&
      (m_rangeIsMinTargetingConstraint || TargetInRange(*a_currentTarget))) {
    return a_currentTarget;
  }
  TargetableInstance* best = GetBestTargetFromAttackers(a_currentTarget);
  return best ? best : GetBestTargetFromTargetList();
}

void TowerControl::EvaluateTarget(int32_t a_gunIndex) {
  Ref<TargetableInstance>& target = m_targets[static_cast<size_t>(a_gunIndex)];
  if (Template().m_numTargets > 1 && CurrentlyTargeted(target.Get(), a_gunIndex)) target = nullptr;

  const Ref<Taunted> taunt = m_buildingInstance.StatusEffects()->TryGet<Taunted>();
  const Ref<TargetableInstance> taunter = taunt ? taunt->GetTargetAtIndex(a_gunIndex) : nullptr;
  if (taunt) target = taunter;
  target = FindTarget(target.Get());
  if (taunt && target != taunter) taunt->ForceClearTargetAtIndex(a_gunIndex);
  TargetAcquired.Raise(target.Get());
}

// --- Turning ---

static FixedValue AimingHeight(EMovementType a_tower, EMovementType a_target) {
  constexpr FixedValue c_flyingTarget{25};
  constexpr FixedValue c_gun{5};
  constexpr FixedValue c_flyingGun{15};
  const FixedValue target = a_target == EMovementType::Air ? c_flyingTarget : FixedValue::ZERO;
  return target - (a_tower == EMovementType::Air ? c_flyingGun : c_gun);
}

FixedVector3 TowerControl::OffsetTo(const TargetableInstance& a_target) const {
  const FixedVector3 offset = a_target.Position() - m_buildingInstance.Position();
  return {offset.x, AimingHeight(Template().m_movementType, a_target.MovementType()), offset.z};
}

int32_t TowerControl::TurnToTarget(int32_t a_gunIndex) {
  const TargetableInstance* target = GetTarget(a_gunIndex);
  FixedVector3 direction;
  if (!target || !OffsetTo(*target).Normalize(direction)) return 0;
  return TurnToDirection(a_gunIndex, direction);
}

int32_t TowerControl::TurnToDirection(int32_t a_gunIndex, FixedVector3 a_direction) {
  constexpr int32_t c_quarter = FixedMath::c_quarterCircle;
  constexpr int32_t c_lowest = FixedMath::ToFixedAngle(-15.0f);
  constexpr int32_t c_highest = FixedMath::ToFixedAngle(45.0f);

  const int32_t yaw = FixedMath::Atan2(a_direction.x, a_direction.z);
  if (Template().Identifier() == "Bunker") {
    // The Bunker has guns on four sides. First snap to the side that faces the target.
    const int32_t side = (m_currYaw + c_quarter / 2) / c_quarter % 4;
    if (FixedMath::DeltaAngle(yaw, side * c_quarter) > c_quarter / 2) {
      m_currYaw = yaw / c_quarter * c_quarter;
      m_currPitch = 0;
    }
  }
  const int32_t yawTurn = FixedMath::DeltaAngle(m_currYaw, yaw);
  m_currYaw = yaw;

  const FixedValue flat = FixedMath::Sqrt(a_direction.x * a_direction.x + a_direction.z * a_direction.z);
  const int32_t pitch = std::clamp(FixedMath::Atan2(a_direction.y, flat), c_lowest, c_highest);
  const int32_t pitchTurn = FixedMath::DeltaAngle(m_currPitch, pitch);
  m_currPitch = pitch;

  View().TurnToTarget(a_gunIndex, FixedMath::ToDeg(yaw), FixedMath::ToDeg(pitch));
  return std::max(std::abs(yawTurn), std::abs(pitchTurn)) / StepOfTurn();
}

// Returns the angle per tick, in whole degrees if the speed allows it.
int32_t TowerControl::StepOfTurn() const {
  constexpr int32_t c_ticksPerSecond = 30;
  const int32_t speed = Template().m_maxRotSpeed;
  const int32_t step = FixedMath::ToFixedAngle(static_cast<float>(speed / c_ticksPerSecond));
  return step > 0 ? step : std::max(1, FixedMath::ToFixedAngle(static_cast<float>(speed)) / c_ticksPerSecond);
}

int32_t TowerControl::CinematicTurnToUnit(UnitInstance& a_unit) {
  return CinematicTurn(OffsetTo(a_unit));
}
int32_t TowerControl::CinematicTurnToPosition(FixedVector3 a_position) {
  const FixedVector3 offset = a_position - m_buildingInstance.Position();
  return CinematicTurn({offset.x, FixedValue::ZERO, offset.z});
}
int32_t TowerControl::CinematicTurn(FixedVector3 a_offset) {
  FixedVector3 direction;
  if (!a_offset.Normalize(direction)) return 0;
  int32_t longest = 0;
  for (int32_t i = 0; i < GunCount(); ++i) longest = std::max(longest, TurnToDirection(i, direction));
  return longest;
}

}  // namespace qorv
