/*
 * Computes two horizontal offsets for a view: one away from bodies that overlap it, and one that
 * brings a short-range unit up to the building it strikes. Step reads the simulation but writes
 * only m_aside and m_closer. Both carry over from one frame to the next, which makes the movement
 * smooth. Each call loops over all attackers and defenders, so its cost grows with the size of the
 * battle.
 */
#include "client/combat/ElbowRoom.h"

#include <algorithm>
#include <cmath>

#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "foundation/time/Clock.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

// Of a body, as wide as the shadow at its feet.
static float HalfWidth(const UnitRenderBehavior& a_view) {
  // A view without a shadow counts as a point. It never steps aside, because Step limits the
  // offset to this width, but wider bodies still make room for it.
  const Drawn* shadow = a_view.UnitSettings() ? a_view.UnitSettings()->ShadowRenderer() : nullptr;
  return shadow ? 0.5f * shadow->Owner().LocalScale().x : 0;
}

static bool IsBuilt(const GridData& a_grid, Vector3 a_place) {
  const QuadNode* ground = a_grid.NavTree()->GetLeafNode(QuadPoint(FixedVector3(a_place)));
  return ground && (ground->LeafNodeType == LeafType::Building || ground->LeafNodeType == LeafType::Wall);
}

// Half of what is missing between two: the other one does the same.
static Vector3 PushFrom(const UnitRenderBehavior& a_other, const UnitRenderBehavior& a_view) {
  constexpr float c_same = 0.05f;
  const float room = HalfWidth(a_view) + HalfWidth(a_other);
  Vector3 way = a_view.Owner().Position() - a_other.Owner().Position();
  way.y = 0;
  const float distance = way.Magnitude();
  if (distance >= room) return {};
  // With room 4 and distance 3, the factor is 1 / 3 / 2, so this body moves by 0.5. The other one
  // does the same, and the gap becomes 4.
  if (distance > c_same) return way * ((room - distance) / distance / 2);
  // Two bodies in nearly the same place have no usable direction between them. They move at right
  // angles to where they face, and comparing the ids gives them opposite signs.
  const Vector3 ahead = FixedVector3::Forward(a_view.Unit()->Rotation()).ToVector();
  const float side = a_view.Unit()->InstanceID() < a_other.Unit()->InstanceID() ? -room : room;
  return Vector3{ahead.z, 0, -ahead.x} * (side / 2);
}

// To the wall that it strikes with its own hands, or is about to. A building is smaller than its tiles.
static Vector3 WayToWall(const UnitInstance& a_unit) {
  constexpr FixedValue c_longestArms{12};
  constexpr FixedValue c_runUp{8};
  constexpr float c_armsLength = 4.5f;
  auto* building = dynamic_cast<BuildingInstance*>(a_unit.CurrentTarget().Instance.Get());
  const bool isThere = building && a_unit.MovementType() == EMovementType::Ground &&
                       a_unit.BaseRange() <= c_longestArms &&
                       building->DistanceFromPoint(a_unit.Position()) < a_unit.Range() + c_runUp;
  if (!isThere) return {};
  const Vector3 place = a_unit.Position().ToVector();
  const SceneObject* wall = building->GetAttachNode("Feet", -1, place);
  Vector3 way = (wall ? wall->Position() : building->GetClosestTargetPoint(a_unit.Position()).ToVector()) - place;
  way.y = 0;
  const float distance = way.Magnitude();
  // At distance 10 and base range 3 the step is min(5.5, 3) = 3. Closer than 4.5 the value is
  // negative and there is no step, which also rules out a division by zero.
  const float missing = std::min(distance - c_armsLength, a_unit.BaseRange().ToFloat());
  return missing > 0 ? way * (missing / distance) : Vector3();
}

void ElbowRoom::Step(const UnitRenderBehavior& a_view) {
  constexpr FixedValue c_farthest{14};  // two of the widest
  constexpr float c_quick = 8;          // shares a second: of the way aside, and of that back
  constexpr float c_slow = 0.5f;
  const UnitInstance& unit = *a_view.Unit();
  const TownInstance* town = unit.Game->CurrentTown.Get();
  // The offsets are left as they are, so a dead unit does not slide back to its simulated place.
  if (!town || unit.IsUnitDead() || unit.IsInCinematicMode()) return;

  Vector3 push;
  for (const TownInstance::Units* units : {&town->Attackers(), &town->Defenders()}) {
    for (const Ref<UnitInstance>& other : *units) {
      if (other.Get() == &unit || other->IsUnitDead() || other->MovementType() != unit.MovementType()) continue;
      const FixedVector3 way = other->Position() - unit.Position();
      // This cheap test on each axis spares the lookup of the view for units that are too far away
      // to touch.
      if (FixedMath::Abs(way.x) > c_farthest || FixedMath::Abs(way.z) > c_farthest) continue;
      const UnitRenderBehavior* view = UnitRenderBehavior::Of(other.Get());
      if (view) push += PushFrom(*view, a_view);
    }
  }
  const float seconds = Clock::Step();
  // In a frame of 0.02 seconds, 0.99 of the old offset remains and 0.16 of the push is added. The
  // limits keep a long frame from overshooting.
  Vector3 aside = m_aside * std::max(0.0f, 1 - c_slow * seconds) + push * std::min(0.5f, c_quick * seconds);
  const float length = aside.Magnitude();
  const float most = HalfWidth(a_view);
  if (length > most) aside = aside * (most / length);

  // Without a wall in reach the goal is zero, so the same line also leads the unit back.
  m_closer += (WayToWall(unit) - m_closer) * std::min(1.0f, c_quick * seconds);

  // Nobody steps into a house: along its wall there may be room.
  const Vector3 place = unit.Position().ToVector();
  const GridData& grid = *town->Data->Grid;
  const Vector3 ways[] = {aside, {aside.x, 0, 0}, {0, 0, aside.z}, m_aside * std::max(0.0f, 1 - c_quick * seconds)};
  // The full way is tried first, then its x part, then its z part. The search ends before the last
  // entry, so if all three are blocked, that entry is used untested: the previous offset,
  // shrinking quickly. The tested point lies 1.5 times as far out as the offset, which leaves some
  // distance to the house.
  m_aside = *std::ranges::find_if(std::begin(ways), std::end(ways) - 1, [&](Vector3 a_way) {
    return unit.MovementType() != EMovementType::Ground || !IsBuilt(grid, place + a_way * 1.5f);
  });
}

}  // namespace qorv
