/*
 * Holds the player's regions and points of interest in two maps keyed by id, and answers questions
 * about them. Initialize fills both maps and adds points that the content has but the player's
 * regions lack. Which periodic points are active is kept in each RegionData, in a list per
 * controller; the add and remove methods change those lists and the queries read them back. A
 * point leads to its region and controller through its template, so a point without a template has
 * neither.
 */
#include "simulation/world/WorldMapInstance.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "platform/timers/TimedCounter.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

QORV_DESCRIBE(WorldMapInstance) {}
QORV_DESCRIBE(WorldMapInstanceRegionEventData) {}

WorldMapInstance::WorldMapInstance(std::vector<Ref<RegionData>>& a_regions) {
  Initialize(a_regions);
}
WorldMapInstance::~WorldMapInstance() = default;

// Calling this again adds to both maps without clearing them, and emplace keeps the entry that an
// id already has.
void WorldMapInstance::Initialize(std::vector<Ref<RegionData>>& a_regions) {
  for (const Ref<RegionData>& region : a_regions) {
    m_regions.emplace(region->m_templateID, region);
    const WorldMapManager::POIs* pois = WorldMapManager::Get().GetPOIsForRegion(region->m_templateID);
    // If the content has no points for the region, the region can still be found by id, but its
    // own points are not entered in m_pois.
    if (!pois) continue;
    for (const auto& poi : *pois) {
      if (!region->LookupPOIByID(poi->m_templateID)) {
        region->m_pois.push_back(New<MapPOIData>(*poi, std::nullopt));
      }
    }
    // Runs after the missing points were added, so GetPOI finds old and new ones alike. If the
    // region holds points 10 and 11 and the content lists 10, 11 and 12, all three are entered.
    for (const Ref<MapPOIData>& poi : region->m_pois) m_pois.emplace(poi->TemplateID(), poi);
  }
}

Enums::FACTION WorldMapInstance::WeeklyFaction() const {
  return m_weeklyFactionCounter ? Enums::FACTION(m_weeklyFactionCounter->CounterValue()) : Enums::FACTION::GENERIC;
}
void WorldMapInstance::SetWeeklyFaction(Ref<TimedCounter> a_counter) {
  m_weeklyFactionCounter = std::move(a_counter);
}
TimedCounter* WorldMapInstance::WeeklyFactionCounter() const {
  return m_weeklyFactionCounter.Get();
}

// --- Queries ---

RegionData* WorldMapInstance::GetRegion(int32_t a_regionID) const {
  const auto found = m_regions.find(a_regionID);
  return found == m_regions.end() ? nullptr : found->second.Get();
}
MapPOIData* WorldMapInstance::GetPOI(int32_t a_poiID) const {
  const auto found = m_pois.find(a_poiID);
  return found == m_pois.end() ? nullptr : found->second.Get();
}

int32_t WorldMapInstance::NumUnlockedPOIs() const {
  int32_t count = 0;
  for (const auto& [id, region] : m_regions) count += region->UnlockedPOIAmount();
  return count;
}

// A result other than null also proves that the point and its template exist. HasCompletedPOI
// relies on this when it reads the node.
static RegionData* RegionOf(const WorldMapInstance& a_map, const MapPOIData* a_poi) {
  return a_poi && a_poi->Template() ? a_map.GetRegion(a_poi->Template()->m_regionID) : nullptr;
}
// A point without a template matches no node.
static bool IsAt(const MapPOIData& a_poi, int32_t a_node) {
  return a_poi.Template() && a_poi.Template()->m_poiNode == a_node;
}

// If points 10 and 11 are both at node 3 of a region and only 11 is completed, asking for 10
// returns true.
bool WorldMapInstance::HasCompletedPOI(int32_t a_poiID) const {
  const MapPOIData* poi = GetPOI(a_poiID);
  const RegionData* region = RegionOf(*this, poi);
  return region && std::ranges::any_of(region->m_pois, [&](const Ref<MapPOIData>& a_other) {
           return IsAt(*a_other, poi->Template()->m_poiNode) && a_other->IsCompleted();
         });
}

bool WorldMapInstance::HasUnlockedNormalPOIAtNode(int32_t a_regionID, int32_t a_nodeID) const {
  const RegionData* region = GetRegion(a_regionID);
  return region && std::ranges::any_of(region->m_pois, [&](const Ref<MapPOIData>& a_poi) {
           return IsAt(*a_poi, a_nodeID) && a_poi->IsOpen();
         });
}

// Returns an empty list instead of null, so the queries can search the result without checking the
// region or the controller first. The empty list is static because the function returns a
// reference.
static const std::vector<int32_t>& Active(const RegionData* a_region, int32_t a_controllerID) {
  static const std::vector<int32_t> s_none;
  const std::vector<int32_t>* active =
      a_region ? a_region->GetActivePeriodicPOIsForController(a_controllerID) : nullptr;
  return active ? *active : s_none;
}

// The active list holds only ids, so each one is looked up in m_pois. An id without a point there
// is ignored.
bool WorldMapInstance::HasUnlockedPeriodicPOIAtNode(int32_t a_regionID, int32_t a_nodeID,
                                                    int32_t a_controllerID) const {
  return std::ranges::any_of(Active(GetRegion(a_regionID), a_controllerID), [&](int32_t a_id) {
    const MapPOIData* poi = GetPOI(a_id);
    return poi && IsAt(*poi, a_nodeID) && poi->IsOpen();
  });
}

// Stricter than HasUnlockedPeriodicPOIAtNode: the active list must contain this very point, not
// just some point at the node.
bool WorldMapInstance::IsActivePeriodicPOIAtNode(const MapPOITemplate& a_poiTemplate, int32_t a_controllerID) const {
  const std::vector<int32_t>& active = Active(GetRegion(a_poiTemplate.m_regionID), a_controllerID);
  const MapPOIData* poi = GetPOI(a_poiTemplate.m_templateID);
  return std::ranges::count(active, a_poiTemplate.m_templateID) > 0 && poi && IsAt(*poi, a_poiTemplate.m_poiNode) &&
         poi->IsOpen();
}

// The world map and the region map have separate viewed flags. This reads the world flag in all
// regions, while HasUnviewedRegionMapMeteor reads the region flag in one, so a meteor can be new
// on one map and already seen on the other.
bool WorldMapInstance::HasUnviewedWorldMapMeteor() const {
  return std::ranges::any_of(m_regions, [&](const auto& a_entry) {
    return std::ranges::any_of(Active(a_entry.second.Get(), WorldMapManager::METEOR_POI_CONTROLLER_ID),
                               [&](int32_t a_id) {
                                 const MapPOIData* poi = GetPOI(a_id);
                                 return poi && !poi->WorldPeriodicPOIViewed();
                               });
  });
}

bool WorldMapInstance::HasUnviewedRegionMapMeteor(int32_t a_regionID) const {
  return std::ranges::any_of(Active(GetRegion(a_regionID), WorldMapManager::METEOR_POI_CONTROLLER_ID),
                             [&](int32_t a_id) {
                               const MapPOIData* poi = GetPOI(a_id);
                               return poi && !poi->RegionPeriodicPOIViewed();
                             });
}

// --- Periodic points ---

static PeriodicPOIControllerTemplate* ControllerOf(const MapPOIData* a_poi) {
  // A controller is returned only for a point with a template, so callers that got one use both
  // without another null check.
  if (!a_poi || !a_poi->Template()) return nullptr;
  return WorldMapManager::Get().GetPeriodicPOIControllerByGroupID(a_poi->Template()->m_periodicPOIControllerGroupID);
}

void WorldMapInstance::AddPeriodicPOIs(int32_t a_controllerID, const ActivePOIs* a_activePOIs) {
  const PeriodicPOIControllerTemplate* controller = WorldMapManager::Get().GetPeriodicPOIController(a_controllerID);
  if (!controller || !a_activePOIs) return;
  for (const auto& [id, state] : *a_activePOIs) {
    const MapPOITemplate* kind = WorldMapManager::Get().GetPOITemplate(id);
    // A farmable point is added even when its state is not active. Passing false keeps the point's
    // periodic state instead of resetting it.
    if (kind && (kind->m_isFarmable || state->IsActive(*controller))) PeriodicPOIAdded(id, false);
  }
}

void WorldMapInstance::PeriodicPOIAdded(int32_t a_poiID, bool a_newPeriodicPOI) {
  MapPOIData* poi = GetPOI(a_poiID);
  const PeriodicPOIControllerTemplate* controller = ControllerOf(poi);
  if (!controller) return;
  if (RegionData* region = RegionOf(*this, poi)) {
    // The list is chosen by the controller of the point's own group, not by the id that was given
    // to AddPeriodicPOIs.
    region->AddToRegionActivePeriodicPOIs(a_poiID, controller->m_templateID);
  }
  if (a_newPeriodicPOI) poi->ResetPeriodicPOIState();
}

void WorldMapInstance::RemovePeriodicPOI(int32_t a_poiID) {
  const MapPOIData* poi = GetPOI(a_poiID);
  const PeriodicPOIControllerTemplate* controller = ControllerOf(poi);
  RegionData* region = RegionOf(*this, poi);
  // Only the region's active list changes; the point stays in m_pois and GetPOI still finds it.
  if (controller && region) region->RemoveFromRegionActivePeriodicPOIs(a_poiID, controller->m_templateID);
}

void WorldMapInstance::ClearPeriodicPOIs() {
  for (const auto& [id, region] : m_regions) region->ClearPeriodicPOIs();
}

void WorldMapInstance::UpdatePeriodicPOICompletionState(int32_t a_poiID) {
  const MapPOIData* poi = GetPOI(a_poiID);
  const PeriodicPOIControllerTemplate* controller = ControllerOf(poi);
  if (!controller) return;
  const PlayerData* player = PlayerData::Current();
  // Without a current player or challenge data the point counts as inactive, so it is removed
  // below.
  const bool isActive = player && player->Challenges && player->Challenges->IsActivePeriodicPOI(*controller, a_poiID);
  if (!isActive) RemovePeriodicPOI(a_poiID);
  const MapPOITemplate& kind = *poi->Template();
  // Runs whether or not the point was removed, and covers all points of the content at this node.
  // The flag for the world map is left alone.
  for (const auto& other : WorldMapManager::Get().GetPOIsForNode(kind.m_regionID, kind.m_poiNode)) {
    if (MapPOIData* data = GetPOI(other->m_templateID)) data->SetRegionPeriodicPOIViewed(true);
  }
}

WorldMapInstanceRegionEventData::WorldMapInstanceRegionEventData(Ref<qorv::WorldMapInstance> a_map)
    : m_worldMapInstance(std::move(a_map)) {}
WorldMapInstanceRegionEventData::~WorldMapInstanceRegionEventData() = default;
Ref<ServerShared::EventData> WorldMapInstanceRegionEventData::Clone() const {
  // The clone refers to the same map object; the map itself is not copied.
  return New<WorldMapInstanceRegionEventData>(m_worldMapInstance);
}

}  // namespace qorv
