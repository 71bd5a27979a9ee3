#include "client/buildings/WallPlacementManager.h"

#include "client/NotBuilt.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "foundation/logging/Log.h"
#include "simulation/town/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(WallPlacementManager) {}

LogSubSystem& WallPlacementManager::SubSys = LogSubSystem::Create("WallPlacementManager", LogLevel::All);

WallPlacementManager::WallPlacementManager() = default;
WallPlacementManager::~WallPlacementManager() = default;

WallPlacementManager::GhostWall::GhostWall() {
  NotBuilt("WallPlacementManager::GhostWall");
}
bool WallPlacementManager::GhostWall::IsActive() const {
  return m_gameObject && m_gameObject->Shown();
}

void WallPlacementManager::SetupPreviewWalls(Vector3 /*a_lastWallPos*/, bool /*a_isValidPos*/) {
  NotBuilt("WallPlacementManager::SetupPreviewWalls");
}
void WallPlacementManager::CreatePreviewWall(int32_t /*a_posX*/, int32_t /*a_posY*/, int32_t /*a_rot*/,
                                             int32_t /*a_idx*/, float /*a_tintTime*/) {
  NotBuilt("WallPlacementManager::CreatePreviewWall");
}
void WallPlacementManager::TurnOffPreviewWall(int32_t /*a_idx*/) {
  NotBuilt("WallPlacementManager::TurnOffPreviewWall");
}
void WallPlacementManager::ClearPreviewWalls() {
  NotBuilt("WallPlacementManager::ClearPreviewWalls");
}
void WallPlacementManager::PlacePreviewWall(BuildingInstance* /*a_instance*/) {
  NotBuilt("WallPlacementManager::PlacePreviewWall");
}
BuildingInstance* WallPlacementManager::PlaceGhostWall(GhostWall& /*a_ghostWall*/) {
  NotBuilt("WallPlacementManager::PlaceGhostWall");
}
void WallPlacementManager::UpdateWallDrag(Vector3 /*a_dragPos*/) {
  NotBuilt("WallPlacementManager::UpdateWallDrag");
}
void WallPlacementManager::EvaluateDragLocation(IntVector2 /*a_pos*/) {
  NotBuilt("WallPlacementManager::EvaluateDragLocation");
}
void WallPlacementManager::DrawDragWalls(Vector3 /*a_startPos*/, Vector3 /*a_dir*/, int32_t /*a_numWalls*/) {
  NotBuilt("WallPlacementManager::DrawDragWalls");
}
void WallPlacementManager::CreateDragWall() {
  NotBuilt("WallPlacementManager::CreateDragWall");
}
void WallPlacementManager::EndWallDrag() {
  NotBuilt("WallPlacementManager::EndWallDrag");
}
void WallPlacementManager::WallPlaced(IntVector2 /*a_pos*/) {
  NotBuilt("WallPlacementManager::WallPlaced");
}
std::optional<Vector3> WallPlacementManager::GetNextWallPos() {
  NotBuilt("WallPlacementManager::GetNextWallPos");
}
bool WallPlacementManager::IsValidPosition(int32_t /*a_posX*/, int32_t /*a_posY*/) const {
  NotBuilt("WallPlacementManager::IsValidPosition");
}
bool WallPlacementManager::WallAtPos(int32_t /*a_posX*/, int32_t /*a_posY*/) const {
  NotBuilt("WallPlacementManager::WallAtPos");
}
void WallPlacementManager::SelectWalls(BuildingRenderBehavior* /*a_wall*/) {
  NotBuilt("WallPlacementManager::SelectWalls");
}
void WallPlacementManager::SelectWalls(BuildingRenderBehavior* /*a_wall*/, IntVector2 /*a_gridPos*/) {
  NotBuilt("WallPlacementManager::SelectWalls");
}
bool WallPlacementManager::HasSurroundingWalls(const BuildingRenderBehavior* /*a_wall*/) {
  NotBuilt("WallPlacementManager::HasSurroundingWalls");
}
bool WallPlacementManager::HasSurroundingWalls(IntVector2 /*a_gridPos*/) {
  NotBuilt("WallPlacementManager::HasSurroundingWalls");
}
void WallPlacementManager::DeselectWalls() {
  NotBuilt("WallPlacementManager::DeselectWalls");
}
bool WallPlacementManager::IsSelectedWall(const BuildingInstance* /*a_bldg*/) const {
  NotBuilt("WallPlacementManager::IsSelectedWall");
}
bool WallPlacementManager::IsPartOfWallGroup(const SceneObject* /*a_go*/) const {
  NotBuilt("WallPlacementManager::IsPartOfWallGroup");
}
void WallPlacementManager::BeginMoveWallGroup() {
  NotBuilt("WallPlacementManager::BeginMoveWallGroup");
}
void WallPlacementManager::SetupArrows() {
  NotBuilt("WallPlacementManager::SetupArrows");
}
void WallPlacementManager::WallGroupDragged(Vector3 /*a_delta*/) {
  NotBuilt("WallPlacementManager::WallGroupDragged");
}
void WallPlacementManager::GetValidDelta(Vector3& /*a_delta*/, int32_t /*a_idx*/) {
  NotBuilt("WallPlacementManager::GetValidDelta");
}
bool WallPlacementManager::WallGroupPositionValid() const {
  NotBuilt("WallPlacementManager::WallGroupPositionValid");
}
void WallPlacementManager::ResetWallGroupDrag() {
  NotBuilt("WallPlacementManager::ResetWallGroupDrag");
}
void WallPlacementManager::RotateWallGroup() {
  NotBuilt("WallPlacementManager::RotateWallGroup");
}
void WallPlacementManager::CenterRotate() {
  NotBuilt("WallPlacementManager::CenterRotate");
}
bool WallPlacementManager::PlaceWallGroup() {
  NotBuilt("WallPlacementManager::PlaceWallGroup");
}
void WallPlacementManager::ReplaceWallGroup() {
  NotBuilt("WallPlacementManager::ReplaceWallGroup");
}
void WallPlacementManager::RemoveWallGroupFromTown() {
  NotBuilt("WallPlacementManager::RemoveWallGroupFromTown");
}

}  // namespace qorv
