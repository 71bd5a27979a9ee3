#include "ui/flow/TownScreens.h"

#include "client/world/POINode.h"
#include "engine/scene/SceneObject.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

TownScreens& TownScreens::Instance() {
  static TownScreens& screens = *new TownScreens();
  return screens;
}

bool TownScreens::AreButtonsShown() const {
  return Screens::TownHUD() && Screens::TownHUD()->Owner().Active();
}
void TownScreens::ShowButtons(bool a_show) {
  if (TownHUDUI* town = Screens::TownHUD()) town->Owner().SetActive(a_show);
}
void TownScreens::MapButtonClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->MapButtonClicked();
}
void TownScreens::HomeButtonClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->HomeButtonClicked();
}
void TownScreens::ExitMapToHUD() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ExitMapToHUD();
}
void TownScreens::DisplayAchievementNotifications() {
  if (TownHUDUI* town = Screens::TownHUD()) town->DisplayAchievementNotificationsWithDelay();
}
bool TownScreens::ReadyForEvents() const {
  return Screens::TownHUD() && Screens::TownHUD()->ReadyForEvents();
}
void TownScreens::EndMeteorReveal() {
  if (TownHUDUI* town = Screens::TownHUD()) town->EnableMeteorRevealAnimator(false);
}
void TownScreens::OpenShop(ShopShelf a_startCategory, const std::string& a_accessPoint) {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenShop(a_startCategory, a_accessPoint);
}

void TownScreens::OpenTownEditor() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->OpenBuildingMovePanel(false);
}
void TownScreens::HideBuildingMovePanel() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingMovePanel(nullptr);
}
void TownScreens::RefreshMoveModeCards(BuildingData& a_data) {
  if (BuildingPanels* panels = Screens::Buildings()) panels->RefreshMoveModeCardsForBuildingData(&a_data);
}
void TownScreens::AllowSelectedPanel() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->TurnOffSelectedPanel = false;
}

void TownScreens::Scout(POINode& a_node, bool a_isOfEvent) {
  ScoutingPhase* scouting = Screens::Scouting();
  if (!scouting) return;
  a_isOfEvent ? scouting->ScoutEventClicked(&a_node) : scouting->ScoutButtonClickedPVE(&a_node);
}
void TownScreens::OpenCrystalLibrary() {
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->OpenCrystalLibrary(nullptr);
}

}  // namespace qorv
