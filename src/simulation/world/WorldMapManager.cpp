/*
 * Loads three manifests, for regions, points and periodic controllers, and answers lookups by id,
 * region, node or group. The constructor runs InitializeManager, which loads the manifests and
 * then sorts the periodic points into groups. Most lookups go through Indexed, which builds a
 * manifest's indexes on first use if they are not there yet. The searches by
 * FindControllerByGroupID and IsPeriodicTutorialPOI walk the plain controller list instead, so
 * they need no index. Pointers returned from the indexes lead into the manifests, and running
 * OnPostLoad again replaces what they point to.
 */
#include "simulation/world/WorldMapManager.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/types/Describe.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"

namespace qorv {

QORV_DESCRIBE(RegionManifestContainer) {
  QORV_FIELDS(RegionTemplates);
}
QORV_DESCRIBE(MapPOIManifestContainer) {
  // The asset calls its list m_templates, while the manifest calls it POITemplates. InitFromAsset
  // copies one to the other.
  QORV_FIELDS(m_templates);
}
QORV_DESCRIBE(PeriodicPOIControllerManifestContainer) {
  QORV_FIELDS(PeriodicPOIControllerTemplates);
}
QORV_DESCRIBE(WorldMapManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(WorldMapManager::RegionManifest) {
  type.In<WorldMapManager>();
  // Only the list is described here, as in the other two manifests. The indexes are left out
  // because OnPostLoad derives them from the list.
  QORV_FIELDS(RegionTemplates);
}
QORV_DESCRIBE(WorldMapManager::MapPOIManifest) {
  type.In<WorldMapManager>();
  QORV_FIELDS(POITemplates);
}
QORV_DESCRIBE(WorldMapManager::PeriodicPOIControllerManifest) {
  type.In<WorldMapManager>();
  QORV_FIELDS(PeriodicPOIControllerTemplates);
}

namespace {

// Returns a pointer to the value inside the map, not a copy, so it must not be kept after the map
// is cleared or rebuilt.
template <class Map>
auto* Find(const Map& a_map, int32_t a_id) {
  const auto found = a_map.find(a_id);
  return found == a_map.end() ? nullptr : &found->second;
}
template <class T>
T* FindTemplate(const std::unordered_map<int32_t, Ref<T>>& a_map, int32_t a_id) {
  const Ref<T>* found = Find(a_map, a_id);
  return found ? found->Get() : nullptr;
}

// Returns the manifest and creates its indexes if needed. Returns null if there is no manifest or a_isInRange is false.
template <class Manifest, class Index>
Manifest* Indexed(const Ref<Manifest>& a_manifest, Index Manifest::* a_index, bool a_isInRange) {
  if (!a_isInRange || !a_manifest) return nullptr;
  // The optional tells whether the indexes were built. An index that was built but is empty still
  // counts, so an empty manifest is not processed again on each lookup. Since OnPostLoad can run
  // here, a duplicate region or point id can throw from a lookup.
  if (!((*a_manifest).*a_index)) a_manifest->OnPostLoad();
  return a_manifest.Get();
}

}  // namespace

// --- Loading ---

bool WorldMapManager::RegionManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<RegionManifestContainer>(a_asset);
  // An asset of another type leaves the manifest as it was.
  if (!container) return false;
  RegionTemplates = container->RegionTemplates;
  OnPostLoad();
  return true;
}

void WorldMapManager::RegionManifest::OnPostLoad() {
  // Starts with empty indexes, so a second call rebuilds them and does not mistake its own earlier
  // entries for duplicates.
  RegionDictionary.emplace();
  WorldMapNodeDictionary.clear();
  for (const Ref<RegionTemplate>& region : RegionTemplates) {
    if (!RegionDictionary->emplace(region->m_regionID, region).second) {
      throw std::invalid_argument("Duplicate region id " + std::to_string(region->m_regionID));
    }
    // Several regions can share a node, and their ids keep the order of the manifest. A region
    // with node 0 or less is left out, which matches the range check in GetRegionTemplates.
    if (region->m_worldMapNode > 0) WorldMapNodeDictionary[region->m_worldMapNode].push_back(region->m_regionID);
  }
}

RegionTemplate* WorldMapManager::RegionManifest::GetRegionTemplate(int32_t a_regionID) const {
  // Does not build the index itself and returns null while there is none. The manager's method of
  // the same name calls Indexed first.
  return RegionDictionary ? FindTemplate(*RegionDictionary, a_regionID) : nullptr;
}

bool WorldMapManager::MapPOIManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<MapPOIManifestContainer>(a_asset);
  if (!container) return false;
  POITemplates = container->m_templates;
  OnPostLoad();
  return true;
}

void WorldMapManager::MapPOIManifest::OnPostLoad() {
  POIDictionary.emplace();
  RegionToPOIDictionary.clear();
  for (const Ref<MapPOITemplate>& poi : POITemplates) {
    // Each point finishes its own loading before its ids are used as keys below.
    poi->OnPostLoad();
    if (!POIDictionary->emplace(poi->m_templateID, poi).second) {
      throw std::invalid_argument("Duplicate point of interest id " + std::to_string(poi->m_templateID));
    }
    // The points of a region keep the order of the manifest, and GetLastMainlinePOI depends on
    // that.
    RegionToPOIDictionary[poi->m_regionID].push_back(poi);
  }
}

bool WorldMapManager::PeriodicPOIControllerManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<PeriodicPOIControllerManifestContainer>(a_asset);
  if (!container) return false;
  PeriodicPOIControllerTemplates = container->PeriodicPOIControllerTemplates;
  OnPostLoad();
  return true;
}

void WorldMapManager::PeriodicPOIControllerManifest::OnPostLoad() {
  PeriodicPOIControllerDictionary.emplace();
  PeriodicPOIControllersByGroupID.clear();
  for (const Ref<PeriodicPOIControllerTemplate>& controller : PeriodicPOIControllerTemplates) {
    // Here duplicates do not throw; emplace keeps the first entry. If the first controller lists
    // groups 5 and 6 and the second lists 6 and 7, group 6 belongs to the first, which is also
    // what FindControllerByGroupID returns.
    PeriodicPOIControllerDictionary->emplace(controller->m_templateID, controller);
    for (const int32_t group : controller->m_poiGroups) PeriodicPOIControllersByGroupID.emplace(group, controller);
  }
}

// Walks the list and not the index, so it works before OnPostLoad has run.
PeriodicPOIControllerTemplate* WorldMapManager::PeriodicPOIControllerManifest::FindControllerByGroupID(
    int32_t a_groupID) const {
  for (const Ref<PeriodicPOIControllerTemplate>& controller : PeriodicPOIControllerTemplates) {
    if (std::ranges::find(controller->m_poiGroups, a_groupID) != controller->m_poiGroups.end()) return controller.Get();
  }
  return nullptr;
}

WorldMapManager::WorldMapManager() {
  InitializeManager();
}
WorldMapManager::~WorldMapManager() = default;

// The controllers must be loaded before the loop, because both the group check and the tutorial
// check read them. If point 20 is a tutorial point and 21 is not, and both have group 4, the
// result is group 4 with only point 21.
void WorldMapManager::InitializeManager() {
  m_regionManifest = LoadManifestJSON<RegionManifest>(REGION_MANIFEST_TID);
  m_poiManifest = LoadManifestJSON<MapPOIManifest>(MAP_POI_MANIFEST_TID);
  m_periodicPOIControllerManifest =
      LoadManifestJSON<PeriodicPOIControllerManifest>(PERIODIC_POI_CONTROLLER_MANIFEST_TID);
  if (!m_poiManifest) return;
  for (const Ref<MapPOITemplate>& poi : m_poiManifest->POITemplates) {
    const int32_t group = poi->m_periodicPOIControllerGroupID;
    // Skips points whose group is 0 or less, or is not listed by a controller.
    if (!FindControllerByGroupID(group)) continue;
    // The group is created before the tutorial check, so a group that has only tutorial points
    // exists with an empty list.
    if (!FindGroup(group)) m_periodicPOIControllerGroups.emplace_back(group, Ids());
    // FindGroup is called again because emplace_back can move the entries. It is a const method,
    // but the list belongs to this object, which is not const here, so writing through the cast is
    // allowed.
    if (!IsPeriodicTutorialPOI(poi->m_templateID)) const_cast<Ids*>(FindGroup(group))->push_back(poi->m_templateID);
  }
}

// --- Regions ---

RegionTemplate* WorldMapManager::GetRegionTemplate(int32_t a_regionID) const {
  // Region and point ids may be 0, while world map nodes, controller ids and group ids must be
  // greater than 0.
  const RegionManifest* regions = Indexed(m_regionManifest, &RegionManifest::RegionDictionary, a_regionID >= 0);
  return regions ? regions->GetRegionTemplate(a_regionID) : nullptr;
}

// The empty list is static because a reference is returned, so callers can loop over the result
// even without a manifest.
const std::vector<Ref<RegionTemplate>>& WorldMapManager::GetRegions() const {
  static const std::vector<Ref<RegionTemplate>> s_none;
  return m_regionManifest ? m_regionManifest->RegionTemplates : s_none;
}

const WorldMapManager::Ids* WorldMapManager::GetRegionTemplates(int32_t a_worldMapNode) const {
  // RegionDictionary stands for both indexes of the manifest, since OnPostLoad fills them
  // together. The point and controller lookups use their dictionaries in the same way.
  const RegionManifest* regions = Indexed(m_regionManifest, &RegionManifest::RegionDictionary, a_worldMapNode > 0);
  // The result holds region ids, not templates. A node without regions gives null, not an empty
  // list.
  return regions ? Find(regions->WorldMapNodeDictionary, a_worldMapNode) : nullptr;
}

// --- Points of interest ---

MapPOITemplate* WorldMapManager::GetPOITemplate(int32_t a_poiID) const {
  const MapPOIManifest* pois = Indexed(m_poiManifest, &MapPOIManifest::POIDictionary, a_poiID >= 0);
  return pois ? FindTemplate(*pois->POIDictionary, a_poiID) : nullptr;
}

const WorldMapManager::POIs* WorldMapManager::GetPOIsForRegion(int32_t a_regionID) const {
  const MapPOIManifest* pois = Indexed(m_poiManifest, &MapPOIManifest::POIDictionary, a_regionID >= 0);
  return pois ? Find(pois->RegionToPOIDictionary, a_regionID) : nullptr;
}

// Builds a new list that the caller owns. An unknown region or a node without points gives an
// empty one.
WorldMapManager::POIs WorldMapManager::GetPOIsForNode(int32_t a_regionID, int32_t a_poiNode) const {
  POIs result;
  if (const POIs* pois = GetPOIsForRegion(a_regionID)) {
    std::ranges::copy_if(*pois, std::back_inserter(result),
                         [&](const Ref<MapPOITemplate>& a_poi) { return a_poi->m_poiNode == a_poiNode; });
  }
  return result;
}

MapPOITemplate* WorldMapManager::GetLastMainlinePOI(int32_t a_regionID) const {
  MapPOITemplate* last = nullptr;
  if (const POIs* pois = GetPOIsForRegion(a_regionID)) {
    for (const Ref<MapPOITemplate>& poi : *pois) {
      // Later points overwrite earlier ones, so the order of the manifest decides. With mainline
      // points 1 and 2 followed by a point 3 that is not mainline, the result is 2.
      if (poi->m_isMainline) last = poi.Get();
    }
  }
  return last;
}

// --- Periodic points ---

PeriodicPOIControllerTemplate* WorldMapManager::GetPeriodicPOIController(int32_t a_controllerID) const {
  const auto* controllers =
      Indexed(m_periodicPOIControllerManifest, &PeriodicPOIControllerManifest::PeriodicPOIControllerDictionary,
              a_controllerID > 0);
  return controllers ? FindTemplate(*controllers->PeriodicPOIControllerDictionary, a_controllerID) : nullptr;
}

PeriodicPOIControllerTemplate* WorldMapManager::GetPeriodicPOIControllerByGroupID(int32_t a_groupID) const {
  const auto* controllers = Indexed(m_periodicPOIControllerManifest,
                                    &PeriodicPOIControllerManifest::PeriodicPOIControllerDictionary, a_groupID > 0);
  return controllers ? FindTemplate(controllers->PeriodicPOIControllersByGroupID, a_groupID) : nullptr;
}

PeriodicPOIControllerTemplate* WorldMapManager::GetPeriodicControllerForPOI(int32_t a_poiID) const {
  const MapPOITemplate* poi = GetPOITemplate(a_poiID);
  // A point whose group is 0 or less has no controller, because the group lookup rejects such ids.
  return poi ? GetPeriodicPOIControllerByGroupID(poi->m_periodicPOIControllerGroupID) : nullptr;
}

PeriodicPOIControllerTemplate* WorldMapManager::FindControllerByGroupID(int32_t a_groupID) const {
  if (a_groupID <= 0 || !m_periodicPOIControllerManifest) return nullptr;
  return m_periodicPOIControllerManifest->FindControllerByGroupID(a_groupID);
}

WorldMapManager::Ids WorldMapManager::GetPeriodicPOIControllerGroups() const {
  Ids result;
  for (const auto& [group, pois] : m_periodicPOIControllerGroups) result.push_back(group);
  return result;
}

// The result points into m_periodicPOIControllerGroups, so it is no longer valid once a group is
// added.
const WorldMapManager::Ids* WorldMapManager::FindGroup(int32_t a_groupID) const {
  const auto found = std::ranges::find(m_periodicPOIControllerGroups, a_groupID, &std::pair<int32_t, Ids>::first);
  return found == m_periodicPOIControllerGroups.end() ? nullptr : &found->second;
}

const std::vector<Ref<PeriodicPOIControllerTemplate>>& WorldMapManager::GetAllPeriodicPOIControllerTemplates() const {
  static const std::vector<Ref<PeriodicPOIControllerTemplate>> s_none;
  return m_periodicPOIControllerManifest ? m_periodicPOIControllerManifest->PeriodicPOIControllerTemplates : s_none;
}

bool WorldMapManager::IsPeriodicTutorialPOI(int32_t a_poiID) const {
  return std::ranges::any_of(GetAllPeriodicPOIControllerTemplates(), [&](const auto& a_controller) {
    return a_controller && a_controller->m_tutorialPOIID == a_poiID;
  });
}

// Whether the tutorial of the point is not completed yet. Returns nullopt if the point has no tutorial.
std::optional<bool> WorldMapManager::IsTutorialOpen(const PlayerInstance& a_player,
                                                    const MapPOITemplate& a_poiTemplate) const {
  for (const Ref<PeriodicPOIControllerTemplate>& controller : GetAllPeriodicPOIControllerTemplates()) {
    if (!controller || controller->m_tutorialPOIID != a_poiTemplate.m_templateID) continue;
    // A controller without a required tutorial does not settle the answer. The search goes on, as
    // a later controller may name the same point.
    if (controller->m_requiredTutorialID <= 0) continue;
    // The player must have both Data and Challenges here; neither is checked.
    const std::vector<int32_t>& done = a_player.Data->Challenges->m_completedTutorials;
    // The first controller that names the point and requires a tutorial decides. If it requires
    // tutorial 8 and the player has completed 3 and 5, the result is true.
    return std::ranges::find(done, controller->m_requiredTutorialID) == done.end();
  }
  return std::nullopt;
}

bool WorldMapManager::POITriggersPeriodicPOITutorial(const PlayerInstance& a_player,
                                                     const MapPOITemplate& a_poiTemplate) const {
  return IsTutorialOpen(a_player, a_poiTemplate).value_or(false);
}

bool WorldMapManager::POIIsNotTutorialOrTutorialNotCompleted(const PlayerInstance& a_player,
                                                             const MapPOITemplate& a_poiTemplate) const {
  return IsTutorialOpen(a_player, a_poiTemplate).value_or(true);
}

}  // namespace qorv
