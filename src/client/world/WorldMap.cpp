#include "client/world/WorldMap.h"

#include "client/NotBuilt.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(WorldMap) {
  type.Add("m_regions", &Self::m_regions);
  type.Add("m_pvpSafeNode", &Self::m_pvpSafeNode);
}

LogSubSystem& WorldMap::SubSys = LogSubSystem::Create("WorldMap", LogLevel::All);

WorldMap::WorldMap() = default;
WorldMap::~WorldMap() = default;

WorldMap_RegionObject* WorldMap::GetRegion(int32_t /*a_regionID*/) const {
  NotBuilt("WorldMap::GetRegion");
}
void WorldMap::AddRegion(Ref<WorldMap_RegionObject> /*a_region*/) {
  NotBuilt("WorldMap::AddRegion");
}
void WorldMap::AddPvPSafeNode(Ref<SceneObject> /*a_node*/) {
  NotBuilt("WorldMap::AddPvPSafeNode");
}
void WorldMap::ClearRegions() {
  NotBuilt("WorldMap::ClearRegions");
}
void WorldMap::UpdateRegions() {
  NotBuilt("WorldMap::UpdateRegions");
}
std::vector<int32_t> WorldMap::GetRegionNameplateTIDs() const {
  NotBuilt("WorldMap::GetRegionNameplateTIDs");
}
bool WorldMap::NameplatesInitialized() const {
  NotBuilt("WorldMap::NameplatesInitialized");
}
void WorldMap::AlwaysShowNameplates(bool /*a_always*/) {
  NotBuilt("WorldMap::AlwaysShowNameplates");
}
Routine WorldMap::FireMeteors() {
  NotBuilt("WorldMap::FireMeteors");
}
void WorldMap::UpdateNameplateWithMeteor(MeteorStrike* /*a_strike*/, int32_t /*a_regionID*/, int32_t /*a_poiID*/) {
  NotBuilt("WorldMap::UpdateNameplateWithMeteor");
}

}  // namespace qorv
