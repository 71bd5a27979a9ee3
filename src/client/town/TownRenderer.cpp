#include "client/town/TownRenderer.h"

#include "client/NotBuilt.h"
#include "client/camera/CameraSettings.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Material.h"
#include "engine/view/Mesh.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/town/EnvironmentInstance.h"
#include "simulation/town/EnvironmentTemplate.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(TownRenderer) {}

LogSubSystem& TownRenderer::SubSys = LogSubSystem::Create("TownRenderer", LogLevel::All);

TownRenderer::TownRenderer(Ref<TownInstance> a_town) {
  SetTown(std::move(a_town));
}
TownRenderer::~TownRenderer() = default;

EnvironmentInstance* TownRenderer::Environment() const {
  return m_environment.Get();
}
CameraLocation* TownRenderer::CameraLocation() const {
  return m_camLoc.Get();
}

void TownRenderer::SetTown(Ref<TownInstance> /*a_town*/) {
  NotBuilt("TownRenderer::SetTown");
}
void TownRenderer::SpawnTown(std::function<void()> /*a_complete*/) {
  NotBuilt("TownRenderer::SpawnTown");
}
void TownRenderer::DespawnTown() {
  NotBuilt("TownRenderer::DespawnTown");
}
void TownRenderer::DestroyAll() {
  NotBuilt("TownRenderer::DestroyAll");
}
void TownRenderer::LoadEnvironmentAsync(Enums::ENVITYPE /*a_type*/, bool /*a_needsMeteorOutskirts*/) {
  NotBuilt("TownRenderer::LoadEnvironmentAsync");
}
void TownRenderer::SetVisible(bool /*a_visible*/) {
  NotBuilt("TownRenderer::SetVisible");
}
void TownRenderer::ResetCameraToDefaults() {
  NotBuilt("TownRenderer::ResetCameraToDefaults");
}
void TownRenderer::SpawnOutskirts() {
  NotBuilt("TownRenderer::SpawnOutskirts");
}
void TownRenderer::DespawnOutskirts() {
  NotBuilt("TownRenderer::DespawnOutskirts");
}
void TownRenderer::SetOutskirtsActive(bool /*a_active*/) {
  NotBuilt("TownRenderer::SetOutskirtsActive");
}
void TownRenderer::CSRToggleOutSkirtsRendering() {
  NotBuilt("TownRenderer::CSRToggleOutSkirtsRendering");
}
void TownRenderer::SetTileGridActive(bool /*a_active*/, bool /*a_fade*/) {
  NotBuilt("TownRenderer::SetTileGridActive");
}
void TownRenderer::ShowBuildingPlacementGrid(bool /*a_excludeDeploymentZones*/) {
  NotBuilt("TownRenderer::ShowBuildingPlacementGrid");
}
void TownRenderer::ResizeBuildingPlacementGrid(int32_t /*tileWidthCount*/, int32_t /*tileHeightCount*/) {
  NotBuilt("TownRenderer::ResizeBuildingPlacementGrid");
}
void TownRenderer::HideBuildingPlacementGrid() {
  NotBuilt("TownRenderer::HideBuildingPlacementGrid");
}
bool TownRenderer::IsGridVisible() const {
  NotBuilt("TownRenderer::IsGridVisible");
}
void TownRenderer::ShowDeploymentZones() {
  NotBuilt("TownRenderer::ShowDeploymentZones");
}
void TownRenderer::HideDeploymentZones(bool /*a_fadeOut*/) {
  NotBuilt("TownRenderer::HideDeploymentZones");
}
bool TownRenderer::DeploymentZonesVisible() const {
  NotBuilt("TownRenderer::DeploymentZonesVisible");
}
void TownRenderer::PulseDeploymentZonesIfVisible(const Ref<AreaDrawerPulseData>& /*a_pulseData*/) {
  NotBuilt("TownRenderer::PulseDeploymentZonesIfVisible");
}
void TownRenderer::ShowTowerDeploymentZones() {
  NotBuilt("TownRenderer::ShowTowerDeploymentZones");
}
void TownRenderer::HideTowerDeploymentZones(bool /*a_fadeOut*/) {
  NotBuilt("TownRenderer::HideTowerDeploymentZones");
}
void TownRenderer::PulseTowerDeploymentAreas(const Ref<AreaDrawerPulseData>& /*a_pulseData*/) {
  NotBuilt("TownRenderer::PulseTowerDeploymentAreas");
}
SceneObject* TownRenderer::CreateTownEditDeploymentZoneObject(Ref<AreaDrawerComponent>& /*a_outAreaDrawer*/) {
  NotBuilt("TownRenderer::CreateTownEditDeploymentZoneObject");
}
int32_t TownRenderer::GetShape(RoadTileOccupant::Shape /*a_shape*/, Vector3 /*a_pos*/, Quaternion /*a_rotation*/) {
  NotBuilt("TownRenderer::GetShape");
}
int32_t TownRenderer::GetVariant(int32_t /*a_variantTID*/, Vector3 /*a_pos*/, Quaternion /*a_rotation*/) {
  NotBuilt("TownRenderer::GetVariant");
}
void TownRenderer::RemoveShapeOrVariant(int32_t /*a_id*/) {
  NotBuilt("TownRenderer::RemoveShapeOrVariant");
}
void TownRenderer::CreateShapeMeshes() {
  NotBuilt("TownRenderer::CreateShapeMeshes");
}

}  // namespace qorv
