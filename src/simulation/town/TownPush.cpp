// Pushes overlapping units apart, once per tick.
#include "foundation/math/FixedMath.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitGridTracker.h"

namespace qorv {

static constexpr FixedValue PUSH_RADIUS{2};
static constexpr FixedValue DOUBLE_PUSH_RADIUS{4};
static constexpr FixedValue DOUBLE_PUSH_RADIUS_SIZE_SQR{16};
static constexpr FixedValue SAME_POSITION_X_DIFF_SQR = FixedValue::FromRaw(655);
static constexpr FixedValue POINT1 = FixedValue::FromRaw(1638);

static bool IsAtTarget(const UnitInstance& a_unit) {
  return FixedVector3::SqrDistance(a_unit.Position(), a_unit.CurrentTarget().Position) < FixedValue::ONE;
}

static void PushUnitsAwayFromEachOther(UnitInstance& a, UnitInstance& b) {
  FixedVector2 d{b.Position().x - a.Position().x, b.Position().z - a.Position().z};
  const FixedValue sqrDistance = d.SqrMagnitude();
  if (sqrDistance > DOUBLE_PUSH_RADIUS_SIZE_SQR) return;
  const FixedValue distance = FixedMath::Sqrt(sqrDistance);
  FixedValue strength = DOUBLE_PUSH_RADIUS - distance;
  if (distance <= FixedValue::Epsilon) d = {POINT1, FixedValue()};
  d.Normalize();
  float weightA = 0.4f, weightB = 0.6f;
  if (const UnitInstance* mover = a.MovingToLocation() ? &a : b.MovingToLocation() ? &b : nullptr) {
    // The moving unit is hardly pushed; the other one is pushed aside.
    const FixedVector2 forward = FixedVector2::Forward(mover->Rotation());
    const FixedVector2 side{forward.y, -forward.x};
    strength = strength * FixedVector2::Dot(side, d);
    d = side;
    weightA = mover == &a ? 0.1f : 1.1f;
    weightB = mover == &a ? 1.1f : 0.1f;
  }
  a.SetPushVec(a.PushVec() - (d * strength) * weightA);
  b.SetPushVec(b.PushVec() + (d * strength) * weightB);
  a.OnPushed(b);
  b.OnPushed(a);

  const FixedVector3 targetA = a.CurrentTarget().Position, targetB = b.CurrentTarget().Position;
  if (FixedVector3::SqrDistance(targetA, targetB) >= SAME_POSITION_X_DIFF_SQR) return;
  if (!IsAtTarget(a) && !IsAtTarget(b)) return;
  a.OtherHasSameDestination();
  b.OtherHasSameDestination();
}

// Each pair is handled once, by the unit with the lower id. If the ids are equal, both units push.
static void PushIfTooClose(const UnitGridTracker& a_grid, const UnitGridTracker::Place& a,
                           const UnitGridTracker::Place& b) {
  if (!a.unit->PushesOthers || b.unit->InstanceID() < a.unit->InstanceID() || b.unit->IsUnitDead()) return;
  if (a.unit->MovementType() != b.unit->MovementType()) return;
  const bool isSameCell = a.column == b.column && a.row == b.row;
  if (!isSameCell && !a_grid.IsInSquare(a.position, PUSH_RADIUS, b)) return;
  PushUnitsAwayFromEachOther(*a.unit, *b.unit);
}

void TownInstance::CalculatePush() {
  if (Game->Combat && Game->Combat->InCombat()) {
    for (const Units* units : {&m_attackers, &m_defenders}) {
      for (const Ref<UnitInstance>& entry : *units) {
        UnitInstance& unit = *entry;
        unit.PushesOthers = !unit.IsUnitDead() && unit.HasSpawned() && unit.CanPush();
      }
    }
  } else {
    for (const Ref<CitizenInstance>& citizen : m_activeCitizens) citizen->PushesOthers = !citizen->IsUnitDead();
  }
  // The order of the pairs does not matter: positions do not change here, and the pushes are added up.
  const std::vector<UnitGridTracker::Place>& places = Game->UnitGrid->SortedByX();
  for (auto place = places.begin(); place != places.end(); ++place) {
    for (auto other = place + 1; other != places.end(); ++other) {
      if (other->position.x - place->position.x > DOUBLE_PUSH_RADIUS) break;
      const FixedValue across = other->position.z - place->position.z;
      if (across > DOUBLE_PUSH_RADIUS || across < -DOUBLE_PUSH_RADIUS) continue;
      PushIfTooClose(*Game->UnitGrid, *place, *other);
      PushIfTooClose(*Game->UnitGrid, *other, *place);
    }
    place->unit->PushesOthers = false;  // reset, because the unit may be missing in the lists of the next tick
  }
}

}  // namespace qorv
