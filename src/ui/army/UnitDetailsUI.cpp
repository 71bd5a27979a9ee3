#include "ui/army/UnitDetailsUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UnitDetailsUI) {
  type.Method("ClickedCloseButton", &Self::ClickedCloseButton);
  type.Method("OnUnitTabClicked", &Self::OnUnitTabClicked);
  type.Method("OnTabAClicked", &Self::OnTabAClicked);
  type.Method("OnTabBClicked", &Self::OnTabBClicked);
  type.Method("OnMinionTab1Clicked", &Self::OnMinionTab1Clicked);
  type.Method("OnMinionTab2Clicked", &Self::OnMinionTab2Clicked);
  type.Method("ClickedShowUpgradeInfoButton", &Self::ClickedShowUpgradeInfoButton);
  type.Method("ClickedHideUpgradInfoButton", &Self::ClickedHideUpgradInfoButton);
  type.Method("OnArtifactsNotActivated", &Self::OnArtifactsNotActivated);
  type.Method("OnXpClicked", &Self::OnXpClicked);
  type.Method("OnLevelClicked", &Self::OnLevelClicked);
  type.Method("OnTokenBarClicked", &Self::OnTokenBarClicked);
  type.Method("OnGooCostClicked", &Self::OnGooCostClicked);
  type.Method("OnFactionIconClicked", &Self::OnFactionIconClicked);
  type.Method("OnUpgradeClicked", &Self::OnUpgradeClicked);
}

Event<bool> UnitDetailsUI::OnShowUpgrade;

void UnitDetailsUI::DisplayCitizen(CitizenData* /*a_citData*/, bool /*a_showExhaustion*/) {
  NotBuilt("UnitDetailsUI::DisplayCitizen");
}
void UnitDetailsUI::DisplayCitizen(UnitTemplate* /*a_CitTemplate*/, bool /*a_showExhaustion*/) {
  NotBuilt("UnitDetailsUI::DisplayCitizen");
}
void UnitDetailsUI::DisplayTower(DefenseTowerUnitData* /*a_tower*/) {
  NotBuilt("UnitDetailsUI::DisplayTower");
}
void UnitDetailsUI::DisplayTower(TowerDataTemplate* /*a_towerTemplate*/) {
  NotBuilt("UnitDetailsUI::DisplayTower");
}
void UnitDetailsUI::DisplayBuilding(BuildingRenderBehavior* /*a_building*/) {
  NotBuilt("UnitDetailsUI::DisplayBuilding");
}
UnitTemplate* UnitDetailsUI::DisplayedUnit() const {
  NotBuilt("UnitDetailsUI::DisplayedUnit");
}
TowerDataTemplate* UnitDetailsUI::DisplayedTower() const {
  NotBuilt("UnitDetailsUI::DisplayedTower");
}
void UnitDetailsUI::TurnOnClickBlocker(bool /*a_on*/) {
  NotBuilt("UnitDetailsUI::TurnOnClickBlocker");
}
bool UnitDetailsUI::ButtonsClicksEnabled() const {
  NotBuilt("UnitDetailsUI::ButtonsClicksEnabled");
}
void UnitDetailsUI::Hide() {
  NotBuilt("UnitDetailsUI::Hide");
}
void UnitDetailsUI::DestroyPopup() {
  NotBuilt("UnitDetailsUI::DestroyPopup");
}
void UnitDetailsUI::ShowUpgrade(UnitTemplate* /*a_unit*/, int32_t /*a_level*/, bool /*a_show*/) {
  NotBuilt("UnitDetailsUI::ShowUpgrade");
}
void UnitDetailsUI::ShowUpgrade(TowerDataTemplate* /*a_tower*/, int32_t /*a_level*/, bool /*a_show*/) {
  NotBuilt("UnitDetailsUI::ShowUpgrade");
}
void UnitDetailsUI::ClickedOnCleanse() {
  NotBuilt("UnitDetailsUI::ClickedOnCleanse");
}
void UnitDetailsUI::OnArtifactArsenalButtonClicked() {
  NotBuilt("UnitDetailsUI::OnArtifactArsenalButtonClicked");
}
void UnitDetailsUI::OnDisabledArtifactArsenalButtonClicked(SceneObject* /*a_parent*/) {
  NotBuilt("UnitDetailsUI::OnDisabledArtifactArsenalButtonClicked");
}
void UnitDetailsUI::BackButtonClicked() {
  NotBuilt("UnitDetailsUI::BackButtonClicked");
}
void UnitDetailsUI::ClickedCloseButton() {
  NotBuilt("UnitDetailsUI::ClickedCloseButton");
}
void UnitDetailsUI::OnUnitTabClicked() {
  NotBuilt("UnitDetailsUI::OnUnitTabClicked");
}
void UnitDetailsUI::OnTabAClicked() {
  NotBuilt("UnitDetailsUI::OnTabAClicked");
}
void UnitDetailsUI::OnTabBClicked() {
  NotBuilt("UnitDetailsUI::OnTabBClicked");
}
void UnitDetailsUI::OnMinionTab1Clicked() {
  NotBuilt("UnitDetailsUI::OnMinionTab1Clicked");
}
void UnitDetailsUI::OnMinionTab2Clicked() {
  NotBuilt("UnitDetailsUI::OnMinionTab2Clicked");
}
void UnitDetailsUI::ClickedShowUpgradeInfoButton() {
  NotBuilt("UnitDetailsUI::ClickedShowUpgradeInfoButton");
}
void UnitDetailsUI::ClickedHideUpgradInfoButton() {
  NotBuilt("UnitDetailsUI::ClickedHideUpgradInfoButton");
}
void UnitDetailsUI::OnArtifactsNotActivated() {
  NotBuilt("UnitDetailsUI::OnArtifactsNotActivated");
}
void UnitDetailsUI::OnXpClicked() {
  NotBuilt("UnitDetailsUI::OnXpClicked");
}
void UnitDetailsUI::OnLevelClicked() {
  NotBuilt("UnitDetailsUI::OnLevelClicked");
}
void UnitDetailsUI::OnTokenBarClicked() {
  NotBuilt("UnitDetailsUI::OnTokenBarClicked");
}
void UnitDetailsUI::OnGooCostClicked() {
  NotBuilt("UnitDetailsUI::OnGooCostClicked");
}
void UnitDetailsUI::OnFactionIconClicked() {
  NotBuilt("UnitDetailsUI::OnFactionIconClicked");
}
void UnitDetailsUI::OnUpgradeClicked() {
  NotBuilt("UnitDetailsUI::OnUpgradeClicked");
}
void UnitDetailsUI::OnEnabled() {
  NotBuilt("UnitDetailsUI::OnEnabled");
}
void UnitDetailsUI::OnDisabled() {
  NotBuilt("UnitDetailsUI::OnDisabled");
}
void UnitDetailsUI::OnFrame() {
  NotBuilt("UnitDetailsUI::OnFrame");
}
void UnitDetailsUI::FinishClose() {
  NotBuilt("UnitDetailsUI::FinishClose");
}

}  // namespace qorv
