#include "ui/town/BuildingSelectedUI.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/town/HiddenButtons.h"

namespace qorv {

QORV_DESCRIBE(BuildingSelectedUI) {
  QORV_FIELDS(m_ManageBtn, m_MoveBtn, m_LineSelectBtn);
  QORV_METHODS(OnManageBtnClicked, OnMoveButtonClicked, OnLineSelectBtnClicked);
}

LogSubSystem& BuildingSelectedUI::SubSys = LogSubSystem::Create("BuildingSelectedUI", LogLevel::All);

BuildingSelectedUI::BuildingSelectedUI() = default;
BuildingSelectedUI::~BuildingSelectedUI() = default;

void BuildingSelectedUI::OnEnabled() {
  const InputManager* input = InputManager::Instance();
  m_buildingReference = input ? input->SelectedObject() : nullptr;
  m_bldgData = input ? input->GetSelectedObjectBuildingClientData() : nullptr;
  if (!m_buildingReference || !m_bldgData || !m_bldgData->Instance()) return;
  ShowButtons();
  Start(UncoverCR());
}
void BuildingSelectedUI::ShowButtons() {
  BuildingTemplate* kind = m_bldgData->Template();
  const bool canMove =
      TownHUDUI::HasInstance() && TownHUDUI::Instance()->CanAccessMoveMode() && kind && kind->m_canBeMoved;
  UIUtils::SetActive(m_MoveBtn, canMove);
  UIUtils::SetActive(m_ManageBtn,
                     As<TowerDataTemplate>(kind) || As<BuildingDataTowerSupport>(m_bldgData->Instance()->Data.Get()));
  UIUtils::SetActive(m_LineSelectBtn, canMove && WallPlacementManager::HasSurroundingWalls(m_bldgData.Get()));
  Follow();
}
void BuildingSelectedUI::OnStarted() {
  m_rectTransform = Owner().Get<ScreenRect>();
  if (SceneObject* marks = Scenes::FindTag("InWorld")) Owner().SetParent(marks, Keep::Local);
}
void BuildingSelectedUI::OnLateFrame() {
  if (m_bldgData && m_bldgData->Instance()) {
    Follow();
  } else {
    if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingSelectedPanel();
  }
}
void BuildingSelectedUI::Follow() {
  const SceneObject* anchor = m_bldgData->InfoParentNode();
  if (!m_rectTransform || !anchor) return;
  const Vector3 at = anchor->Position();
  PlaceOnCanvas(Owner(), {at.x, -at.y / 2, at.z});
}

// Moves the camera if the buttons are outside of the display or behind those of the town, for example the safes, or if
// the building's name plate is behind that of the town or, at the upper edge of the display, behind the buttons.
Routine BuildingSelectedUI::UncoverCR() {
  co_await EndOfFrame();
  const TownHUDUI* hud = Screens::TownHUD();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!hud || !camera || !m_buildingReference) co_return;
  const LocksmithPanel* safes = hud->GetLocksmithPanel().Get();  // its empty places have no buttons
  const UIPrefab* plate = UIManager::Get().GetUI(GameSettings::Screens().BuildingNameplateTID());
  const bool isPlateHidden =
      plate && ((Screens::TopBar() && IsBehindButtons(plate->Owner(), Screens::TopBar()->Owner())) ||
                AreButtonsOver(Owner(), plate->Owner()));
  if (!isPlateHidden && !AreButtonsHidden(Owner(), hud->Owner(), safes ? &safes->Owner() : nullptr)) co_return;
  camera->MoveGameCameraToPosition(m_buildingReference->Position(), camera->FinalDistance(), 0.5f);
}

void BuildingSelectedUI::OnManageBtnClicked() {
  if (InspectionScreens* inspection = Screens::Inspection()) {
    inspection->ShowInspectionPanelAsBuildings(m_bldgData.Get());
  }
}
void BuildingSelectedUI::OnMoveButtonClicked() {
  if (m_isMultiWall) {
    WallPlacementManager::Get().BeginMoveWallGroup();
  } else {
    InputManager::Get().OnBuildingMoving(InputManager::Get().SelectedObject());
  }
}
void BuildingSelectedUI::OnLineSelectBtnClicked() {
  WallPlacementManager& walls = WallPlacementManager::Get();
  const InputManager& input = InputManager::Get();
  if (input.InMoveMode) {
    walls.SelectWalls(m_bldgData.Get());
    return walls.BeginMoveWallGroup();
  }
  m_isMultiWall = !m_isMultiWall;
  if (m_isMultiWall) return walls.SelectWalls(m_bldgData.Get());
  walls.DeselectWalls();
  if (BuildingRenderBehavior* selected = input.GetSelectedObjectBuildingClientData()) selected->OnSelectBuilding();
}

}  // namespace qorv
