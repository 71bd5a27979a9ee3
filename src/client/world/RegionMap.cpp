#include "client/world/RegionMap.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/world/MapMarker.h"
#include "client/world/MeteorStrike.h"
#include "client/world/Meteors.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

QORV_DESCRIBE(RegionMap) {
  QORV_FIELDS(m_POIMarkerNodes, m_regionSafeNode);
}

RegionMap::RegionMap() = default;
RegionMap::~RegionMap() = default;

void RegionMap::OnCreated() {
  MeteorStrike::OnImpact.AddWhileRunning(this, &RegionMap::UpdatePOINodeWithMeteor);
}
void RegionMap::OnDisabled() {
  if (InputManager* input = InputManager::Instance()) input->SetSelectedObject(nullptr);
  Meteors::Clear(m_meteors);
}

// --- Points ---

std::vector<Ref<POINode>> RegionMap::POINodes() const {
  std::vector<Ref<POINode>> nodes;
  for (const auto& [id, node] : m_nodes) nodes.push_back(node);
  return nodes;
}
POINode* RegionMap::GetPOINode(int32_t a_poiTemplateID) const {
  const auto found = m_nodes.find(a_poiTemplateID);
  return found == m_nodes.end() ? nullptr : found->second.Get();
}
POINode* RegionMap::FindNode(int32_t a_nodeID) const {
  const auto found =
      std::ranges::find_if(m_POIMarkerNodes, [&](const auto& node) { return node->NodeID() == a_nodeID; });
  return found == m_POIMarkerNodes.end() ? nullptr : found->Get();
}

// An active meteor hides other points at the same node.
bool RegionMap::IsShown(const MapPOIData& a_point) const {
  constexpr int32_t c_meteors = WorldMapManager::METEOR_POI_CONTROLLER_ID;
  const WorldMapInstance& map = *Current::Player()->Map;
  const MapPOITemplate& type = *a_point.Template();
  return type.IsPeriodicPOI() ? map.IsActivePeriodicPOIAtNode(type, c_meteors)
                              : !map.HasUnlockedPeriodicPOIAtNode(type.m_regionID, type.m_poiNode, c_meteors);
}

void RegionMap::SetupMarkers(const RegionData& a_region) {
  for (const Ref<MapPOIData>& point : a_region.m_pois) {
    const MapPOITemplate* type = point->Template();
    if (!type || !IsShown(*point)) continue;
    POINode* node = FindNode(type->m_poiNode);
    if (!node) continue;
    node->SetRewardToDisplay(type->GetHighestReward(point->HighestRewardCollected() + 1));
    node->SetupNode(point);
    m_nodes[type->m_templateID] = node;
    if (type->m_poiNode == 1) m_startNode = node;
  }
  if (Current::Player()->Map->HasUnviewedRegionMapMeteor(a_region.m_templateID)) Start(FireMeteors());
}

// --- Meteors ---

Routine RegionMap::FireMeteors() {
  const WorldMapClientManager* manager = WorldMapClientManager::Instance();
  const float pause = manager ? manager->MeteorOffsetTime() : 0;
  co_await While([this] { return Meteors::MustWait() || StallMeteors; });
  for (const Ref<MapPOIData>& point : Meteors::Active()) {
    const MapPOITemplate& type = *point->Template();
    const RegionInstance* region = manager ? manager->CurrentRegion() : nullptr;
    if (!region || type.m_regionID != region->Data()->m_templateID) continue;
    if (!point->IsOpen() || point->RegionPeriodicPOIViewed()) continue;
    DropMeteor(*point);
    co_await Seconds(pause);
  }
}

void RegionMap::DropMeteor(const MapPOIData& a_point) {
  const MapPOITemplate& type = *a_point.Template();
  const WorldMapInstance& map = *Current::Player()->Map;
  for (const Ref<MapPOITemplate>& neighbour : WorldMapManager::Get().GetPOIsForNode(type.m_regionID, type.m_poiNode)) {
    if (MapPOIData* point = map.GetPOI(neighbour->m_templateID)) point->SetRegionPeriodicPOIViewed(true);
  }
  const POINode* node = GetPOINode(type.m_templateID);
  if (!node) return;
  auto* strike = AssetCacher::Get().InstantiateComponent<MeteorStrike>(type.m_worldMapMeteorTID, &Owner());
  if (!strike) return;
  // The node itself is at the position of its label.
  strike->Owner().SetPosition((node->Marker() ? node->Marker()->Owner() : node->Owner()).Position());
  strike->Init(type.m_regionID, type.m_templateID);
  m_meteors.emplace_back(strike);
}

void RegionMap::UpdatePOINodeWithMeteor(MeteorStrike* /*a_strike*/, int32_t /*a_regionID*/, int32_t a_poiID) {
  if (POINode* node = GetPOINode(a_poiID)) node->ShowPOIReward();
}

}  // namespace qorv
