#include "client/world/WorldMap_RegionObject.h"

#include "client/NotBuilt.h"
#include "client/combat/TintCurveBehaviour.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(WorldMap_RegionObject) {
  type.Add("m_regionID", &Self::m_regionID);
  type.Add("m_regionNode", &Self::m_regionNode);
  type.Add("m_impactNodes", &Self::m_impactNodes);
  type.Add("m_tintCurve", &Self::m_tintCurve);
}

LogSubSystem& WorldMap_RegionObject::SubSys = LogSubSystem::Create("WorldMap_RegionObject", LogLevel::All);
QORV_DESCRIBE(WorldMap_RegionOverride) {}

WorldMap_RegionObject::WorldMap_RegionObject() = default;
WorldMap_RegionObject::~WorldMap_RegionObject() = default;

int32_t WorldMap_RegionObject::NameplateTID() const {
  NotBuilt("WorldMap_RegionObject::NameplateTID");
}
RegionData* WorldMap_RegionObject::GetMapRegion() const {
  NotBuilt("WorldMap_RegionObject::GetMapRegion");
}
void WorldMap_RegionObject::UpdateRegion() {
  NotBuilt("WorldMap_RegionObject::UpdateRegion");
}
void WorldMap_RegionObject::InstantiateNameplate(RegionData* /*a_region*/) {
  NotBuilt("WorldMap_RegionObject::InstantiateNameplate");
}
void WorldMap_RegionObject::SetRegionLocked(bool /*a_locked*/) {
  NotBuilt("WorldMap_RegionObject::SetRegionLocked");
}
void WorldMap_RegionObject::HighlightRegion() {
  NotBuilt("WorldMap_RegionObject::HighlightRegion");
}
void WorldMap_RegionObject::PlayRegionUnlock(RegionData* /*a_region*/) {
  NotBuilt("WorldMap_RegionObject::PlayRegionUnlock");
}
void WorldMap_RegionObject::PlayRegionTap() {
  NotBuilt("WorldMap_RegionObject::PlayRegionTap");
}
void WorldMap_RegionObject::OnRegionClicked() {
  NotBuilt("WorldMap_RegionObject::OnRegionClicked");
}
void WorldMap_RegionObject::SetNameplateActive(bool /*a_active*/) {
  NotBuilt("WorldMap_RegionObject::SetNameplateActive");
}
SceneObject* WorldMap_RegionObject::GetImpactNode() {
  NotBuilt("WorldMap_RegionObject::GetImpactNode");
}
void WorldMap_RegionObject::UpdateNameplateWithMeteor(int32_t /*a_poiID*/) {
  NotBuilt("WorldMap_RegionObject::UpdateNameplateWithMeteor");
}
Map_RegionNameplate* WorldMap_RegionObject::NameplateScript() const {
  NotBuilt("WorldMap_RegionObject::NameplateScript");
}
SpecificSoundGroup* WorldMap_RegionObject::TouchDownSound() const {
  NotBuilt("WorldMap_RegionObject::TouchDownSound");
}
SpecificSoundGroup* WorldMap_RegionObject::ClickSound() const {
  NotBuilt("WorldMap_RegionObject::ClickSound");
}
void WorldMap_RegionObject::OnEnabled() {
  NotBuilt("WorldMap_RegionObject::OnEnabled");
}
void WorldMap_RegionObject::OnDisabled() {
  NotBuilt("WorldMap_RegionObject::OnDisabled");
}

WorldMap_RegionOverride::WorldMap_RegionOverride() = default;
WorldMap_RegionOverride::~WorldMap_RegionOverride() = default;

void WorldMap_RegionOverride::OverrideRegionObject(Ref<WorldMap_RegionObject> /*a_object*/,
                                                   Ref<LocalizationText> /*a_text*/) {
  NotBuilt("WorldMap_RegionOverride::OverrideRegionObject");
}
void WorldMap_RegionOverride::OnRegionClicked() {
  NotBuilt("WorldMap_RegionOverride::OnRegionClicked");
}
void WorldMap_RegionOverride::Revert() {
  NotBuilt("WorldMap_RegionOverride::Revert");
}
void WorldMap_RegionOverride::OnDisabled() {
  NotBuilt("WorldMap_RegionOverride::OnDisabled");
}

}  // namespace qorv
