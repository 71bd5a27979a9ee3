#include "ui/flow/InspectionScreens.h"

#include <utility>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/QorvSimCamera.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingDataSwappable.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/OpenScreen.h"

namespace qorv {

UnitDetailsUI* InspectionScreens::UnitDetails() const {
  return m_unitDetailsUI.Get();
}

UnitDetailsUI* InspectionScreens::CreateGenericInspectionPanel() {
  if (!m_unitDetailsUI) m_unitDetailsUI = OpenScreen<UnitDetailsUI>(&QorvUISettings::UnitDetailsUITID);
  UIUtils::SetActive(m_unitDetailsUI, true);
  return m_unitDetailsUI.Get();
}

UnitDetailsUI* InspectionScreens::ShowGenericInspectionPanel(CitizenData* a_citizen, bool a_showExhaustion) {
  UnitDetailsUI* details = CreateGenericInspectionPanel();
  if (details) details->DisplayCitizen(a_citizen, a_showExhaustion);
  return details;
}

UnitDetailsUI* InspectionScreens::ShowGenericInspectionPanel(UnitTemplate* a_unit, bool a_showExhaustion) {
  UnitDetailsUI* details = CreateGenericInspectionPanel();
  if (details) details->DisplayCitizen(a_unit, a_showExhaustion);
  return details;
}

UnitDetailsUI* InspectionScreens::ShowGenericInspectionPanel(DefenseTowerUnitData* a_tower) {
  UnitDetailsUI* details = CreateGenericInspectionPanel();
  if (details) details->DisplayTower(a_tower);
  return details;
}

UnitDetailsUI* InspectionScreens::ShowGenericInspectionPanel(TowerDataTemplate* a_tower) {
  UnitDetailsUI* details = CreateGenericInspectionPanel();
  if (details) details->DisplayTower(a_tower);
  return details;
}

void InspectionScreens::ShowGenericInspectionPanel(BuildingRenderBehavior* a_building) {
  if (UnitDetailsUI* details = CreateGenericInspectionPanel()) details->DisplayBuilding(a_building);
}

void InspectionScreens::SetShowingNextLevelStat(bool a_showing) {
  if (std::exchange(m_showingNextLevelStat, a_showing) != a_showing) {
    del_onShowingNextLevelStatsChanged.Raise(a_showing);
  }
}

void InspectionScreens::ClickedInspectorCloseButton(int32_t) {
  Screens::DeselectObject();
  Screens::WaitForRelease();
}

void InspectionScreens::ClickedOnTakeMeThereButton(int32_t a_citizenTemplateID) {
  const GameInstance* game = Current::Game();
  const CitizenInstance* citizen =
      game && game->PlayerTown ? game->PlayerTown->GetActiveCitizenByID(a_citizenTemplateID) : nullptr;
  SceneObject* object = citizen ? citizen->ViewTransform() : nullptr;
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (object && camera) camera->MoveGameCameraToPosition(object, 0, -1);
}

void InspectionScreens::LoadCrystalLibrary(CitizenData* a_citizen) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || canvas->OffsetTransform()->Owner().GetInChildren<ArsenalUI>(true)) return;
  if (auto* arsenal = OpenScreen<ArsenalUI>(&QorvUISettings::ArsenalUITID))
    arsenal->InitCrystalArsenal(a_citizen, true);
}

void InspectionScreens::ShowInspectionPanelAsBuildings(BuildingRenderBehavior* a_building) {
  const Ref<BuildingInstance> building = a_building ? a_building->Instance() : nullptr;
  GameInstance* game = Current::Game();
  const BuildingTemplate* type = building ? building->Template() : nullptr;
  if (!type || !game) return;
  const bool isTower = dynamic_cast<const TowerDataTemplate*>(type) || As<BuildingDataTowerSupport>(building->Data);
  const bool isRaid = type->Identifier() == "Raid";
  const bool isTownHall = type->Identifier() == "TownHall";
  if (!isTower && !isRaid && !isTownHall && building->Data->GetAlternativeBuildings(true, false).empty()) return;

  auto* arsenal = OpenScreen<ArsenalUI>(&QorvUISettings::ArsenalUITID);
  if (!arsenal) return;
  ITemplateSlotContainer* slots = nullptr;
  if (isRaid) {
    slots = game->Player ? game->Player->Army() : nullptr;
  } else if (isTower || isTownHall) {
    slots = game->PlayerTown.Get();
  } else {
    m_inspectedBuilding = New<BuildingDataSwappable>(building, game);
    slots = m_inspectedBuilding.Get();
  }
  arsenal->InitArsenal(ArsenalUI::ArsenalTab::Towers, slots, false, false, true, true);
  if (isTower) arsenal->SelectUnitByID(type->TemplateID);
}

void InspectionScreens::OpenEvents(int32_t a_eventID) {
  auto* events = OpenScreen<ActiveEventsUI>(&QorvUISettings::EventsUITID);
  if (events && a_eventID > 0) events->OpenToEvent(a_eventID);
}

}  // namespace qorv
