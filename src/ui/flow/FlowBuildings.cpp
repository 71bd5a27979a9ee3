/*
 * Gives the centralizer's calls for moving, selecting and creating buildings, and for inspecting
 * units, towers and buildings, one common answer: a call to NotBuilt with the method's own
 * qualified name. No argument is read and no member is touched, so the parameter names stand in
 * comments and the compiler sees no unused names. The methods don't call one another and need no
 * order among themselves. Those with a pointer as result have no return statement, so they depend
 * on NotBuilt not coming back.
 */
#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"

namespace qorv {
void QorvUICentralizer::ShowBuildingMovePanel(const Vector3& /*a_worldLoc*/, BuildingRenderBehavior* /*a_building*/,
                                              bool /*a_acceptEnabled*/) {
  // The name is written out by hand, so it has to be changed together with the name of the method.
  NotBuilt("QorvUICentralizer::ShowBuildingMovePanel");
}
void QorvUICentralizer::MoveBuildingMovePanel(const Vector3& /*a_worldLoc*/, BuildingRenderBehavior* /*a_building*/) {
  NotBuilt("QorvUICentralizer::MoveBuildingMovePanel");
}
void QorvUICentralizer::HideBuildingMovePanel(BuildingRenderBehavior* /*a_building*/) {
  NotBuilt("QorvUICentralizer::HideBuildingMovePanel");
}
// With four bools in a row, swapped arguments still compile; a call has to keep the order slot
// unlock, tower points, construction points, test defenses.
void QorvUICentralizer::OpenBuildingMovePanel(bool /*a_slotUnlock*/, bool /*a_towerPoints*/,
                                              bool /*a_constructionPoints*/, bool /*a_fromTestDefenses*/) {
  NotBuilt("QorvUICentralizer::OpenBuildingMovePanel");
}
void QorvUICentralizer::PrepareBuildingMovePanel() {
  NotBuilt("QorvUICentralizer::PrepareBuildingMovePanel");
}
void QorvUICentralizer::RefreshMoveModeCardsForBuildingData(BuildingData* /*a_data*/) {
  NotBuilt("QorvUICentralizer::RefreshMoveModeCardsForBuildingData");
}
void QorvUICentralizer::ResetTown() {
  NotBuilt("QorvUICentralizer::ResetTown");
}
void QorvUICentralizer::OpenTowerSwapping(int32_t /*a_buildingTemplateID*/) {
  NotBuilt("QorvUICentralizer::OpenTowerSwapping");
}
void QorvUICentralizer::ShowBuildingSelectedPanel() {
  NotBuilt("QorvUICentralizer::ShowBuildingSelectedPanel");
}
void QorvUICentralizer::HideBuildingSelectedPanel() {
  NotBuilt("QorvUICentralizer::HideBuildingSelectedPanel");
}
void QorvUICentralizer::ShowBuildingOverheadName(BuildingRenderBehavior* /*a_building*/, SceneObject* /*a_iconNode*/) {
  NotBuilt("QorvUICentralizer::ShowBuildingOverheadName");
}
void QorvUICentralizer::HideBuildingOverheadName(bool /*a_showStar*/) {
  NotBuilt("QorvUICentralizer::HideBuildingOverheadName");
}
void QorvUICentralizer::CloseView() {
  NotBuilt("QorvUICentralizer::CloseView");
}
// An empty a_position is distinct from a position at the origin, which a plain Vector3 could not
// express.
SceneObject* QorvUICentralizer::CloseAndCreateBuilding(BuildingTemplate* /*a_template*/, int32_t /*a_appearanceID*/,
                                                       std::optional<Vector3> /*a_position*/) {
  // Control must not pass this call: running off the end of a function that returns a pointer is
  // undefined behaviour.
  NotBuilt("QorvUICentralizer::CloseAndCreateBuilding");
}
SceneObject* QorvUICentralizer::CloseAndCreateWall(BuildingTemplate* /*a_template*/,
                                                   std::optional<Vector3> /*a_position*/) {
  NotBuilt("QorvUICentralizer::CloseAndCreateWall");
}
// Gives no SceneObject back, unlike the calls for a building and a wall, so a caller can't go on
// with the new tower through the result.
void QorvUICentralizer::CloseAndCreateTower(BuildingTemplate* /*a_template*/, int32_t /*a_appearanceID*/,
                                            std::optional<Vector3> /*a_position*/) {
  NotBuilt("QorvUICentralizer::CloseAndCreateTower");
}
void QorvUICentralizer::CloseShopMenu() {
  NotBuilt("QorvUICentralizer::CloseShopMenu");
}
void QorvUICentralizer::MoveModeServerSyncShutdown() {
  NotBuilt("QorvUICentralizer::MoveModeServerSyncShutdown");
}

UnitDetailsUI* QorvUICentralizer::CreateGenericInspectionPanel() {
  NotBuilt("QorvUICentralizer::CreateGenericInspectionPanel");
}
// The overloads are told apart by the pointer type alone, so a bare nullptr as the only argument
// is ambiguous; cast it to the type that is meant. They all pass the same name to NotBuilt, which
// therefore doesn't tell which of them was called.
UnitDetailsUI* QorvUICentralizer::ShowGenericInspectionPanel(CitizenData* /*a_citizen*/, bool /*a_showExhaustion*/) {
  NotBuilt("QorvUICentralizer::ShowGenericInspectionPanel");
}
UnitDetailsUI* QorvUICentralizer::ShowGenericInspectionPanel(UnitTemplate* /*a_unit*/, bool /*a_showExhaustion*/) {
  NotBuilt("QorvUICentralizer::ShowGenericInspectionPanel");
}
UnitDetailsUI* QorvUICentralizer::ShowGenericInspectionPanel(DefenseTowerUnitData* /*a_tower*/) {
  NotBuilt("QorvUICentralizer::ShowGenericInspectionPanel");
}
UnitDetailsUI* QorvUICentralizer::ShowGenericInspectionPanel(TowerDataTemplate* /*a_tower*/) {
  NotBuilt("QorvUICentralizer::ShowGenericInspectionPanel");
}
// The only overload without a panel as result: code that handles the returned UnitDetailsUI can't
// be used for a building.
void QorvUICentralizer::ShowGenericInspectionPanel(BuildingInstance* /*a_building*/) {
  NotBuilt("QorvUICentralizer::ShowGenericInspectionPanel");
}
void QorvUICentralizer::ClickedInspectorCloseButton(int32_t /*a_unused*/) {
  NotBuilt("QorvUICentralizer::ClickedInspectorCloseButton");
}
void QorvUICentralizer::ClickedOnTakeMeThereButton(int32_t /*a_citizenTemplateID*/) {
  NotBuilt("QorvUICentralizer::ClickedOnTakeMeThereButton");
}
void QorvUICentralizer::LoadCrystalLibrary(CitizenData* /*a_citizen*/) {
  NotBuilt("QorvUICentralizer::LoadCrystalLibrary");
}
void QorvUICentralizer::ShowInspectionPanelAsBuildings(BuildingInstance* /*a_building*/) {
  NotBuilt("QorvUICentralizer::ShowInspectionPanelAsBuildings");
}
void QorvUICentralizer::OpenEvents(int32_t /*a_eventID*/) {
  NotBuilt("QorvUICentralizer::OpenEvents");
}

}  // namespace qorv
