#include "client/buildings/BuildingRenderBehavior.h"

#include "client/NotBuilt.h"
#include "client/buildings/BuildingClientMeshData.h"
#include "client/combat/UnitOffsetSettings.h"
#include "engine/view/RayShapes.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/town/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingRenderBehavior) {
  type.Add("m_buildingCollider", &Self::m_buildingCollider);
  type.Add("m_tileCollider", &Self::m_tileCollider);
  type.Add("m_customDestroyedSiteTID", &Self::m_customDestroyedSiteTID);
  type.Add("m_stopSFXOnDeath", &Self::m_stopSFXOnDeath);
  type.Add("m_chatNodeAnchor", &Self::m_chatNodeAnchor);
  type.Add("m_effectAttachNodes", &Self::m_effectAttachNodes);
  type.Add("m_vfxInstanceInfos", &Self::m_vfxInstanceInfos);
  type.Add("m_meshRoot", &Self::m_meshRoot);
  type.Add("m_baseMesh", &Self::m_baseMesh);
  type.Add("ChatNode", &Self::ChatNode);
  type.Add("UnitNode", &Self::UnitNode);
}

LogSubSystem& BuildingRenderBehavior::SubSys = LogSubSystem::Create("BuildingRenderBehavior", LogLevel::All);

BuildingRenderBehavior::BuildingRenderBehavior() = default;
BuildingRenderBehavior::~BuildingRenderBehavior() = default;

BuildingRenderBehavior* BuildingRenderBehavior::Of(const BuildingInstance* a_building) {
  return a_building ? dynamic_cast<BuildingRenderBehavior*>(a_building->RenderBehavior().Get()) : nullptr;
}

BuildingInstance* BuildingRenderBehavior::Instance() const {
  return m_instance.Get();
}
BuildingTemplate* BuildingRenderBehavior::Template() const {
  return m_template.Get();
}
void BuildingRenderBehavior::SetTemplate(Ref<BuildingTemplate> a_template) {
  m_template = std::move(a_template);
}
RayBox* BuildingRenderBehavior::BuildingCollider() const {
  return m_buildingCollider.Get();
}
void BuildingRenderBehavior::SetBuildingCollider(RayBox* a_collider) {
  m_buildingCollider = a_collider;
}
RayBox* BuildingRenderBehavior::TileCollider() const {
  return m_tileCollider.Get();
}
void BuildingRenderBehavior::SetTileCollider(RayBox* a_collider) {
  m_tileCollider = a_collider;
}

qorv::TowerClientData* BuildingRenderBehavior::TowerClientData() {
  NotBuilt("BuildingRenderBehavior::TowerClientData");
}
TintCurveBehaviour* BuildingRenderBehavior::TintCurve() {
  NotBuilt("BuildingRenderBehavior::TintCurve");
}
void BuildingRenderBehavior::InitializeBuildingData(BuildingInstance& /*a_instance*/) {
  NotBuilt("BuildingRenderBehavior::InitializeBuildingData");
}
void BuildingRenderBehavior::RefreshAppearance(bool /*a_bShowDestructionEffects*/) {
  NotBuilt("BuildingRenderBehavior::RefreshAppearance");
}
void BuildingRenderBehavior::AssignTile() {
  NotBuilt("BuildingRenderBehavior::AssignTile");
}
void BuildingRenderBehavior::ClearGroundTile() {
  NotBuilt("BuildingRenderBehavior::ClearGroundTile");
}
void BuildingRenderBehavior::SetTileIsVisible(bool /*a_visible*/) {
  NotBuilt("BuildingRenderBehavior::SetTileIsVisible");
}
void BuildingRenderBehavior::RemoveRubbleMesh() {
  NotBuilt("BuildingRenderBehavior::RemoveRubbleMesh");
}
void BuildingRenderBehavior::ShowHealthbar() {
  NotBuilt("BuildingRenderBehavior::ShowHealthbar");
}
void BuildingRenderBehavior::ShowHealthBar(bool /*a_show*/) {
  NotBuilt("BuildingRenderBehavior::ShowHealthBar");
}
void BuildingRenderBehavior::UpdateHealthBar(bool /*a_EaseIn*/, float /*a_shieldPercent*/) {
  NotBuilt("BuildingRenderBehavior::UpdateHealthBar");
}
void BuildingRenderBehavior::HideHealthbar() {
  NotBuilt("BuildingRenderBehavior::HideHealthbar");
}
void BuildingRenderBehavior::ShowLevel(bool /*a_show*/) {
  NotBuilt("BuildingRenderBehavior::ShowLevel");
}
void BuildingRenderBehavior::AnimateAwayLevel() {
  NotBuilt("BuildingRenderBehavior::AnimateAwayLevel");
}
void BuildingRenderBehavior::ShowObjectiveStar(bool /*a_show*/) {
  NotBuilt("BuildingRenderBehavior::ShowObjectiveStar");
}
void BuildingRenderBehavior::ShowIdleUnit() {
  NotBuilt("BuildingRenderBehavior::ShowIdleUnit");
}
void BuildingRenderBehavior::RemoveIdleUnit() {
  NotBuilt("BuildingRenderBehavior::RemoveIdleUnit");
}
SceneObject* BuildingRenderBehavior::CreateInstanceForBuildingSize(const std::vector<int32_t>& /*a_prefabIDArray*/) {
  NotBuilt("BuildingRenderBehavior::CreateInstanceForBuildingSize");
}
SceneObject* BuildingRenderBehavior::CreateInstanceFromPrefabArray(
    const std::vector<Ref<SceneObject>>& /*a_prefabArray*/, int32_t /*a_minValue*/) {
  NotBuilt("BuildingRenderBehavior::CreateInstanceFromPrefabArray");
}
void BuildingRenderBehavior::SetBuildingRotation(float /*a_degrees*/) {
  NotBuilt("BuildingRenderBehavior::SetBuildingRotation");
}
void BuildingRenderBehavior::SetBuildingRotationFromIndex(int32_t /*a_rotIndex*/) {
  NotBuilt("BuildingRenderBehavior::SetBuildingRotationFromIndex");
}
void BuildingRenderBehavior::AnimateGate() {
  NotBuilt("BuildingRenderBehavior::AnimateGate");
}
void BuildingRenderBehavior::CelebrateTownLevelUp() {
  NotBuilt("BuildingRenderBehavior::CelebrateTownLevelUp");
}
void BuildingRenderBehavior::SetupFXForUIRendering() {
  NotBuilt("BuildingRenderBehavior::SetupFXForUIRendering");
}
void BuildingRenderBehavior::PrepareForRemove() {
  NotBuilt("BuildingRenderBehavior::PrepareForRemove");
}
void BuildingRenderBehavior::DestroyBuilding() {
  NotBuilt("BuildingRenderBehavior::DestroyBuilding");
}
void BuildingRenderBehavior::PutIntoTown() {
  NotBuilt("BuildingRenderBehavior::PutIntoTown");
}
void BuildingRenderBehavior::TakePlaceOf(const BuildingView& /*a_other*/) {
  NotBuilt("BuildingRenderBehavior::TakePlaceOf");
}
void BuildingRenderBehavior::SetPosition(Vector3 /*a_position*/) {
  NotBuilt("BuildingRenderBehavior::SetPosition");
}
void BuildingRenderBehavior::SelectForMoving(bool /*a_canMoveCamera*/) {
  NotBuilt("BuildingRenderBehavior::SelectForMoving");
}
void BuildingRenderBehavior::CreateBiggerCollider(Vector3 /*a_center*/, Vector3 /*a_size*/) {
  NotBuilt("BuildingRenderBehavior::CreateBiggerCollider");
}
void BuildingRenderBehavior::HideBiggerCollider() {
  NotBuilt("BuildingRenderBehavior::HideBiggerCollider");
}
void BuildingRenderBehavior::OnSelectBuilding() {
  NotBuilt("BuildingRenderBehavior::OnSelectBuilding");
}
void BuildingRenderBehavior::OnDeselectBuilding() {
  NotBuilt("BuildingRenderBehavior::OnDeselectBuilding");
}
void BuildingRenderBehavior::SetRenderControllerSelected() {
  NotBuilt("BuildingRenderBehavior::SetRenderControllerSelected");
}
void BuildingRenderBehavior::SetRenderControllerUnselected() {
  NotBuilt("BuildingRenderBehavior::SetRenderControllerUnselected");
}
void BuildingRenderBehavior::RenderControllerRefreshRangeIndicators() {
  NotBuilt("BuildingRenderBehavior::RenderControllerRefreshRangeIndicators");
}
void BuildingRenderBehavior::OnCreateBuilding(bool /*a_blockCameraMove*/) {
  NotBuilt("BuildingRenderBehavior::OnCreateBuilding");
}
void BuildingRenderBehavior::OnMoveBuilding() {
  NotBuilt("BuildingRenderBehavior::OnMoveBuilding");
}
void BuildingRenderBehavior::PrepareToMove() {
  NotBuilt("BuildingRenderBehavior::PrepareToMove");
}
void BuildingRenderBehavior::MoveBuilding(Vector3 /*a_position*/) {
  NotBuilt("BuildingRenderBehavior::MoveBuilding");
}
void BuildingRenderBehavior::MoveBuildingWithGroup(Vector3 /*a_position*/) {
  NotBuilt("BuildingRenderBehavior::MoveBuildingWithGroup");
}
Vector3 BuildingRenderBehavior::ClampOriginToGrid(Vector3 /*a_originPos*/) const {
  NotBuilt("BuildingRenderBehavior::ClampOriginToGrid");
}
BuildingPlacementEventData BuildingRenderBehavior::CheckPosition() {
  NotBuilt("BuildingRenderBehavior::CheckPosition");
}
void BuildingRenderBehavior::SnapBuilding() {
  NotBuilt("BuildingRenderBehavior::SnapBuilding");
}
void BuildingRenderBehavior::SetGroundMarker(bool /*a_isValid*/) {
  NotBuilt("BuildingRenderBehavior::SetGroundMarker");
}
void BuildingRenderBehavior::AddMovementObjects() {
  NotBuilt("BuildingRenderBehavior::AddMovementObjects");
}
void BuildingRenderBehavior::RemoveMovementObjects() {
  NotBuilt("BuildingRenderBehavior::RemoveMovementObjects");
}
void BuildingRenderBehavior::InitializeMovementVisualState(Color /*a_color*/) {
  NotBuilt("BuildingRenderBehavior::InitializeMovementVisualState");
}
void BuildingRenderBehavior::ResetMovementVisualState() {
  NotBuilt("BuildingRenderBehavior::ResetMovementVisualState");
}
void BuildingRenderBehavior::AddGhostWallArrow(int32_t /*a_rot*/) {
  NotBuilt("BuildingRenderBehavior::AddGhostWallArrow");
}
void BuildingRenderBehavior::AddMovementArrowWallGroup(Vector2 /*a_dir*/, int32_t /*a_rot*/, bool /*a_centered*/) {
  NotBuilt("BuildingRenderBehavior::AddMovementArrowWallGroup");
}
void BuildingRenderBehavior::OnCreateGhostWall() {
  NotBuilt("BuildingRenderBehavior::OnCreateGhostWall");
}
void BuildingRenderBehavior::OnPlaceBuilding() {
  NotBuilt("BuildingRenderBehavior::OnPlaceBuilding");
}
void BuildingRenderBehavior::ShowPlacementEffect() {
  NotBuilt("BuildingRenderBehavior::ShowPlacementEffect");
}
void BuildingRenderBehavior::ConcludeMoveCanceled() {
  NotBuilt("BuildingRenderBehavior::ConcludeMoveCanceled");
}
void BuildingRenderBehavior::SetShadowVisibility(bool /*a_visible*/) {
  NotBuilt("BuildingRenderBehavior::SetShadowVisibility");
}
void BuildingRenderBehavior::HighlightShieldedBldgs(BuildingInstance* /*a_building*/,
                                                    std::optional<IntVector2> /*a_newPos*/) {
  NotBuilt("BuildingRenderBehavior::HighlightShieldedBldgs");
}
void BuildingRenderBehavior::DeselectShieldedBldgs(BuildingInstance* /*a_building*/) {
  NotBuilt("BuildingRenderBehavior::DeselectShieldedBldgs");
}
void BuildingRenderBehavior::EnterCombat() {
  NotBuilt("BuildingRenderBehavior::EnterCombat");
}
void BuildingRenderBehavior::ExitCombat() {
  NotBuilt("BuildingRenderBehavior::ExitCombat");
}
void BuildingRenderBehavior::OnDamageApplied() {
  NotBuilt("BuildingRenderBehavior::OnDamageApplied");
}
void BuildingRenderBehavior::OnShieldDamageApplied(float /*a_shieldPercent*/) {
  NotBuilt("BuildingRenderBehavior::OnShieldDamageApplied");
}
void BuildingRenderBehavior::OnHealthUp() {
  NotBuilt("BuildingRenderBehavior::OnHealthUp");
}
void BuildingRenderBehavior::OnShieldApplied() {
  NotBuilt("BuildingRenderBehavior::OnShieldApplied");
}
void BuildingRenderBehavior::OnShieldRemoved() {
  NotBuilt("BuildingRenderBehavior::OnShieldRemoved");
}
void BuildingRenderBehavior::ShowShield() {
  NotBuilt("BuildingRenderBehavior::ShowShield");
}
void BuildingRenderBehavior::HideShield() {
  NotBuilt("BuildingRenderBehavior::HideShield");
}
void BuildingRenderBehavior::DisplayStunnedFX() {
  NotBuilt("BuildingRenderBehavior::DisplayStunnedFX");
}
void BuildingRenderBehavior::RemoveStunnedFX() {
  NotBuilt("BuildingRenderBehavior::RemoveStunnedFX");
}
void BuildingRenderBehavior::DisplayTauntedFX() {
  NotBuilt("BuildingRenderBehavior::DisplayTauntedFX");
}
void BuildingRenderBehavior::RemoveTauntedFX() {
  NotBuilt("BuildingRenderBehavior::RemoveTauntedFX");
}
void BuildingRenderBehavior::ShowStatusEffectIndicator(int32_t /*a_iconTID*/) {
  NotBuilt("BuildingRenderBehavior::ShowStatusEffectIndicator");
}
void BuildingRenderBehavior::StartTintCurve(const std::string& /*a_name*/, float /*a_duration*/) {
  NotBuilt("BuildingRenderBehavior::StartTintCurve");
}
void BuildingRenderBehavior::StopTintCurve(const std::string& /*a_name*/) {
  NotBuilt("BuildingRenderBehavior::StopTintCurve");
}
void BuildingRenderBehavior::EnterCinematicMode(float /*a_destroyBuildingDelay*/) {
  NotBuilt("BuildingRenderBehavior::EnterCinematicMode");
}
void BuildingRenderBehavior::ExitCinematicMode() {
  NotBuilt("BuildingRenderBehavior::ExitCinematicMode");
}
SceneObject* BuildingRenderBehavior::GetAttachNode(const std::string& /*a_nodeName*/, int32_t /*a_effectIndex*/,
                                                   Vector3 /*a_location*/) {
  NotBuilt("BuildingRenderBehavior::GetAttachNode");
}
void BuildingRenderBehavior::RegisterAttachNodeOverrides(const std::string& /*a_nodeKey*/,
                                                         std::vector<Ref<SceneObject>> /*a_transforms*/) {
  NotBuilt("BuildingRenderBehavior::RegisterAttachNodeOverrides");
}
void BuildingRenderBehavior::UnregisterAttachNodeOverrides(const std::string& /*a_nodeKey*/) {
  NotBuilt("BuildingRenderBehavior::UnregisterAttachNodeOverrides");
}
std::optional<Vector3> BuildingRenderBehavior::GetChatNodePosition() const {
  NotBuilt("BuildingRenderBehavior::GetChatNodePosition");
}

}  // namespace qorv
