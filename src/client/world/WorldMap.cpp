#include "client/world/WorldMap.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/world/MeteorStrike.h"
#include "client/world/Meteors.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(WorldMap) {
  QORV_FIELDS(m_regions, m_pvpSafeNode);
}

LogSubSystem& WorldMap::SubSys = LogSubSystem::Create("WorldMap", LogLevel::All);

WorldMap::WorldMap() = default;
WorldMap::~WorldMap() = default;

void WorldMap::OnCreated() {
  s_instance = this;
  MeteorStrike::OnImpact.Add(this, &WorldMap::UpdateNameplateWithMeteor);
}
void WorldMap::OnDestroyed() {
  if (s_instance == this) s_instance = nullptr;
}
void WorldMap::OnDisabled() {
  Meteors::Clear(m_meteors);
}

// --- Regions ---

WorldMap_RegionObject* WorldMap::GetRegion(int32_t a_regionID) const {
  const auto found =
      std::ranges::find_if(m_regions, [&](const auto& region) { return region->RegionID() == a_regionID; });
  return found == m_regions.end() ? nullptr : found->Get();
}
void WorldMap::AddRegion(Ref<WorldMap_RegionObject> a_region) {
  if (a_region) m_regions.push_back(std::move(a_region));
}
void WorldMap::AddPvPSafeNode(Ref<SceneObject> a_node) {
  m_pvpSafeNode = std::move(a_node);
}
void WorldMap::ClearRegions() {
  m_regions.clear();
}

std::vector<int32_t> WorldMap::GetRegionNameplateTIDs() const {
  std::vector<int32_t> ids;
  for (const Ref<WorldMap_RegionObject>& region : m_regions) {
    if (const int32_t id = region->NameplateTID(); id != 0) ids.push_back(id);
  }
  return ids;
}
bool WorldMap::NameplatesInitialized() const {
  return std::ranges::all_of(m_regions, [](const auto& region) { return region->NameplateInitialized; });
}
void WorldMap::AlwaysShowNameplates(bool a_always) {
  for (const Ref<WorldMap_RegionObject>& region : m_regions) region->NameplateAlwaysOn = a_always;
}

void WorldMap::UpdateRegions() {
  for (const Ref<WorldMap_RegionObject>& region : m_regions) region->UpdateRegion();
  UIUtils::SetActive(m_pvpSafeNode, false);
  const PlayerInstance* player = Current::Player();
  if (!player || !player->Map || !player->Map->HasUnviewedWorldMapMeteor()) return;
  m_fireMeteorsCR.Stop();
  m_fireMeteorsCR = Start(FireMeteors());
}

// --- Meteors ---

Routine WorldMap::FireMeteors() {
  const WorldMapClientManager* manager = WorldMapClientManager::Instance();
  const float pause = manager ? manager->MeteorOffsetTime() : 0;
  co_await While([this] { return Meteors::MustWait() || !NameplatesInitialized(); });
  for (const Ref<MapPOIData>& point : Meteors::Active()) {
    const MapPOITemplate& type = *point->Template();
    if (point->MeetsUnlockRequirements() && !point->WorldPeriodicPOIViewed()) {
      point->SetWorldPeriodicPOIViewed(true);
      DropMeteor(type);
      co_await Seconds(pause);
    } else if (type.m_periodicPOIControllerGroupID == 1) {
      point->SetRegionPeriodicPOIViewed(true);
    }
  }
  m_fireMeteorsCR = {};
}

void WorldMap::DropMeteor(const MapPOITemplate& a_point) {
  WorldMap_RegionObject* region = GetRegion(a_point.m_regionID);
  if (!region) return;
  if (!region->HasMoreImpactNodes()) region->ClearUsedImpactNodes();
  SceneObject* place = region->GetImpactNode();
  if (!place) return;
  if (auto* strike = AssetCacher::Get().InstantiateComponent<MeteorStrike>(a_point.m_worldMapMeteorTID, place)) {
    strike->Init(a_point.m_regionID, a_point.m_templateID);
    m_meteors.emplace_back(strike);
  }
}

void WorldMap::UpdateNameplateWithMeteor(MeteorStrike* /*a_strike*/, int32_t a_regionID, int32_t a_poiID) {
  for (const Ref<WorldMap_RegionObject>& region : m_regions) {
    if (region->RegionID() == a_regionID) region->UpdateNameplateWithMeteor(a_poiID);
  }
}

}  // namespace qorv
