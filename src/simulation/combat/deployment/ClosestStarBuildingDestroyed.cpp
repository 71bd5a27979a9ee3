/*
 * Opens deployment zones outwards from the closed zone nearest to a destroyed star building. The
 * zones share one static Group: Register fills it and counts the town's star buildings, and one
 * listener receives the event for all of them. OnBuildingDestroyed first checks that the zones
 * form an unbroken ring, then OpenZonesFor opens a share of them. Once every zone is open, the
 * listener is removed and the group is reset for the next battle.
 */
#include "simulation/combat/deployment/ClosestStarBuildingDestroyed.h"

#include <algorithm>

#include "foundation/collections/StableSort.h"
#include "foundation/math/FixedMath.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(ClosestStarBuildingDestroyed) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_linkedIndex);
}

using Zone = ClosestStarBuildingDestroyed;

namespace {

// The zones of the current battle. Only the first registered zone listens to OnBuildingDestroyed.
struct Group {
  std::vector<Ref<Zone>> zones;
  Ref<Zone> listener;
  int32_t active = 0;
  int32_t starBuildings = 0;
};
// The group is allocated once and never deleted, so its references are not released by static
// destruction when the program exits.
Group& Ring() {
  static Group& group = *new Group;
  return group;
}

int32_t IndexOf(const Zone* a_zone) {
  const auto found = std::ranges::find(Ring().zones, a_zone, &Ref<Zone>::Get);
  return found == Ring().zones.end() ? -1 : static_cast<int32_t>(found - Ring().zones.begin());
}

}  // namespace

void Zone::Register(CombatManager& a_combat) {
  m_combat = &a_combat;
  Group& group = Ring();
  if (group.zones.empty()) {
    // An empty list marks the first zone of a battle, so the counters start again from zero before
    // the star buildings are counted.
    group = {};
    for (const auto& building : a_combat.Game->CurrentTown->Data->Grid->GetBuildings(false)) {
      group.starBuildings += building->BuildingData()->StarBuilding();
    }
    group.listener = this;
    a_combat.OnBuildingDestroyed.Add(this, &Zone::OnBuildingDestroyed);
  }
  m_isActive = false;
  const auto isSame = [&](const Ref<Zone>& a_zone) { return a_zone->m_linkedIndex == m_linkedIndex; };
  // A zone whose index is already taken stays out of the group. IsRing depends on this, because it
  // compares the number of zones with the span of their indexes.
  if (std::ranges::none_of(group.zones, isSame)) group.zones.emplace_back(this);
}

void Zone::Clear() {
  // The group may hold the last reference to this zone, so this one keeps it alive until the
  // function returns.
  const Ref<Zone> self(this);
  Group& group = Ring();
  std::erase_if(group.zones, [&](const Ref<Zone>& a_zone) { return a_zone.Get() == this; });
  if (group.zones.empty()) group = {};
  if (m_combat) m_combat->OnBuildingDestroyed.Remove(this, &Zone::OnBuildingDestroyed);
}

FixedValue Zone::GetDistanceFromPoint(FixedVector2 a_point) const {
  const FixedVector2 centre{FixedValue(m_rectangle.Left() + m_rectangle.Right()) * FixedValue::POINTFIVE,
                            FixedValue(m_rectangle.Bottom() + m_rectangle.Top()) * FixedValue::POINTFIVE};
  return (a_point - centre).Magnitude();
}

// Call this only for a closed zone: the counter rises on each call without a check, and the group
// ends when it reaches the number of zones.
void Zone::ActivateZone(TownInstance& a_town) {
  AddZone(a_town);
  m_isActive = true;
  ++Ring().active;
}

Zone* Zone::GetNextZoneWithOffset(int32_t a_offset) const {
  const int32_t index = IndexOf(this);
  if (index < 0) return nullptr;
  const auto count = static_cast<int32_t>(Ring().zones.size());
  // The second modulo makes negative offsets wrap. With 5 zones, index 0 and offset -1, the first
  // modulo gives -1, and adding 5 gives 4, the last zone.
  return Ring().zones[static_cast<size_t>(((index + a_offset) % count + count) % count)].Get();
}

Zone* Zone::GetNextNonActiveZoneWithOffset(int32_t a_offset) const {
  Zone* zone = GetNextZoneWithOffset(a_offset);
  for (size_t i = 0; zone && i < Ring().zones.size(); ++i, zone = zone->GetNextZoneWithOffset(a_offset)) {
    // Arriving back at the start means that the whole circle has been searched. With zones 0 to 4
    // and 1 and 2 open, a search from 1 in steps of 1 passes 2 and returns 3.
    if (zone == this) return nullptr;
    if (!zone->m_isActive) return zone;
  }
  return nullptr;
}

bool Zone::IsRing() {
  std::vector<Ref<Zone>>& zones = Ring().zones;
  // Sorting also makes neighbours in the list neighbours in the ring, which the offset functions
  // rely on.
  StableSort(zones, [](const Ref<Zone>& a, const Ref<Zone>& b) { return a->m_linkedIndex - b->m_linkedIndex; });
  // Indexes 3, 4, 5 and 6 pass, since 6 - 3 + 1 = 4; without the 5 they fail. The list must not be
  // empty here.
  return static_cast<int32_t>(zones.size()) == zones.back()->m_linkedIndex - zones.front()->m_linkedIndex + 1;
}

void Zone::OnBuildingDestroyed(CombatEffectParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatResultTargetData>();
  const auto* building = data ? As<BuildingInstance>(data->m_target.Get()) : nullptr;
  if (!building || !building->Data->StarBuilding() || Ring().zones.empty()) return;
  // The check and its sort are needed only until the first zone opens. If an index is missing, no
  // zone opens.
  if (Ring().active == 0 && !IsRing()) return;
  OpenZonesFor(*building);
  if (Ring().active < static_cast<int32_t>(Ring().zones.size())) return;
  // This copy keeps the listener alive while the group, which holds references to it, is reset.
  const Ref<Zone> listener = Ring().listener;
  m_combat->OnBuildingDestroyed.Remove(listener.Get(), &Zone::OnBuildingDestroyed);
  Ring() = {};
}

void Zone::OpenZonesFor(const BuildingInstance& a_building) {
  const BuildingTileOccupant& tile = *a_building.Tile;
  const FixedVector2 centre{FixedValue(tile.GridPos.X) + FixedValue(tile.Width()) / FixedValue(2),
                            FixedValue(tile.GridPos.Y) + FixedValue(tile.Height()) / FixedValue(2)};
  const auto isNearer = [&](const Zone& a_zone, const Zone& a_than) {
    return a_zone.GetDistanceFromPoint(centre) < a_than.GetDistanceFromPoint(centre);
  };
  Zone* closest = nullptr;
  for (const Ref<Zone>& zone : Ring().zones) {
    // On equal distances the zone that comes earlier in the ring stays the choice.
    if (!zone->m_isActive && (!closest || isNearer(*zone, *closest))) closest = zone.Get();
  }
  if (!closest) return;

  TownInstance& town = *a_building.Game->CurrentTown;
  const auto count = static_cast<int32_t>(Ring().zones.size());
  // Rounds up, so that the star buildings together can open all zones: 10 zones and 4 star
  // buildings give (10 + 3) / 4 = 3. The lower limit of 1 prevents a division by zero.
  const int32_t share = (count + Ring().starBuildings - 1) / std::max(1, Ring().starBuildings);
  closest->ActivateZone(town);
  // These searches skip zones that are already open. Both return null if the zone just opened was
  // the last closed one.
  Zone* next = closest->GetNextNonActiveZoneWithOffset(1);
  Zone* prev = closest->GetNextNonActiveZoneWithOffset(-1);
  if (next && prev) {
    // Starts at 1 because the closest zone counts towards the share. With a share of 3, two more
    // zones open, each time on the side whose end is nearer to the building. A side that runs into
    // an open zone stops, and the other side takes the rest.
    for (int32_t opened = 1; opened < share && (!next->m_isActive || !prev->m_isActive); ++opened) {
      const bool takesPrev = next->m_isActive || (!prev->m_isActive && isNearer(*prev, *next));
      // A reference to the pointer, so that the assignment below moves the chosen end itself.
      Zone*& end = takesPrev ? prev : next;
      end->ActivateZone(town);
      end = end->GetNextZoneWithOffset(takesPrev ? -1 : 1);
    }
  }
  // Open a single closed zone that is left between open ones.
  if (prev && !prev->m_isActive && prev->GetNextZoneWithOffset(-1)->m_isActive) prev->ActivateZone(town);
  // Both ends can be the same zone. Testing its state again after the line above keeps it from
  // being opened and counted twice.
  if (next && !next->m_isActive && next->GetNextZoneWithOffset(1)->m_isActive) next->ActivateZone(town);
  RefreshShownDeploymentZones();
}

}  // namespace qorv
