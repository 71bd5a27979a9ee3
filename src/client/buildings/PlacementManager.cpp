#include "client/buildings/PlacementManager.h"

#include "client/NotBuilt.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "foundation/logging/Log.h"
#include "simulation/town/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(PlacementManager) {}

LogSubSystem& PlacementManager::SubSys = LogSubSystem::Create("PlacementManager", LogLevel::All);

bool PlacementManager::IsBuildingPlacementValid(SceneObject* /*a_GO*/) {
  NotBuilt("PlacementManager::IsBuildingPlacementValid");
}
bool PlacementManager::ChangeBuildingLocation() {
  NotBuilt("PlacementManager::ChangeBuildingLocation");
}
bool PlacementManager::ChangeBuildingLocation(SceneObject* /*obj*/) {
  NotBuilt("PlacementManager::ChangeBuildingLocation");
}
void PlacementManager::RemoveBuilding() {
  NotBuilt("PlacementManager::RemoveBuilding");
}
void PlacementManager::RemoveBuilding(BuildingRenderBehavior* /*a_buildingRenderBehavior*/) {
  NotBuilt("PlacementManager::RemoveBuilding");
}
void PlacementManager::RemoveBuilding(BuildingRenderBehavior* /*a_buildingRenderBehavior*/,
                                      bool /*a_sendDemolishAction*/) {
  NotBuilt("PlacementManager::RemoveBuilding");
}
void PlacementManager::HandleBuildingSwap() {
  NotBuilt("PlacementManager::HandleBuildingSwap");
}
void PlacementManager::ReplaceBuilding() {
  NotBuilt("PlacementManager::ReplaceBuilding");
}
void PlacementManager::ReplaceBuilding(SceneObject* /*a_object*/) {
  NotBuilt("PlacementManager::ReplaceBuilding");
}
PlacementManager::BuildingGroup PlacementManager::CreateAllBuildingDataAndInstances(
    BuildingTemplate* /*a_buildingTemplate*/) {
  NotBuilt("PlacementManager::CreateAllBuildingDataAndInstances");
}
bool PlacementManager::TryPositionBuildingGroup(const BuildingGroup& /*a_buildingGroup*/, bool /*a_selectMainBuilding*/,
                                                bool /*a_moveCameraToBuilding*/) {
  NotBuilt("PlacementManager::TryPositionBuildingGroup");
}
bool PlacementManager::TryPositionBuildingGroup(const BuildingGroup& /*a_buildingGroup*/, Vector3 /*a_startPosition*/,
                                                bool /*a_selectMainBuilding*/, bool /*a_moveCameraToBuilding*/) {
  NotBuilt("PlacementManager::TryPositionBuildingGroup");
}

}  // namespace qorv
