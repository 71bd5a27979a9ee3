#include "ui/town/BuildingMoveUI.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/TownEdit.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/CommonLooks.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(BuildingMoveUI) {
  QORV_FIELDS(m_RotateBtn, m_SwapBtn, m_MoveBtn, m_RemoveBtn, m_AcceptBtn, m_SelectRowBtn, m_fits);
  QORV_METHODS(AcceptBtnClicked, CancelBtnClicked, RemoveBtnClicked, RotateBtnClicked, SelectRowBtnClicked,
               SwapBtnClicked, MoveBtnClicked);
}

LogSubSystem& BuildingMoveUI::SubSys = LogSubSystem::Create("BuildingMoveUI", LogLevel::All);

BuildingMoveUI::BuildingMoveUI() = default;
BuildingMoveUI::~BuildingMoveUI() = default;

ScreenRect* BuildingMoveUI::Transform() const {
  return m_rectTransform.Get();
}

static WallPlacementManager& Walls() {
  return WallPlacementManager::Get();
}
static void Hide() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingMovePanel(nullptr);
}
// Ends a move without placing anything, and makes the other buildings selectable again.
static void EndMove() {
  InputManager::Get().SetIsMovingBuilding(false);
  if (TownClientManager* town = TownClientManager::Instance()) town->ReactivatePlacedBuildingsBoxComponent();
  Hide();
}

// --- Button states ---

static bool IsOn(const Ref<Button>& a_button) {
  return a_button && a_button->Interactive();
}
static void SwitchWithPlate(const Ref<Button>& a_button, bool a_on) {
  if (!a_button) return;
  UIUtils::SetInteractive(a_button, a_on);
  UIUtils::SetActive(a_button->Owner().Parent(), a_on);
}
bool BuildingMoveUI::AcceptButtonEnabled() const {
  return IsOn(m_AcceptBtn);
}
void BuildingMoveUI::SetAcceptButtonEnabled(bool a_enabled) {
  UIUtils::SetInteractive(m_AcceptBtn, a_enabled);
}
bool BuildingMoveUI::MoveButtonEnabled() const {
  return IsOn(m_MoveBtn);
}
void BuildingMoveUI::SetMoveButtonEnabled(bool a_enabled) {
  UIUtils::SetInteractive(m_MoveBtn, a_enabled);
}
bool BuildingMoveUI::RemoveButtonEnabled() const {
  return IsOn(m_RemoveBtn);
}
void BuildingMoveUI::SetRemoveButtonEnabled(bool a_enabled) {
  SwitchWithPlate(m_RemoveBtn, a_enabled);
}
bool BuildingMoveUI::SwapButtonEnabled() const {
  return IsOn(m_SwapBtn);
}
void BuildingMoveUI::SetSwapButtonEnabled(bool a_enabled) {
  SwitchWithPlate(m_SwapBtn, a_enabled);
}
bool BuildingMoveUI::RotateButtonEnabled() const {
  return IsOn(m_RotateBtn);
}
void BuildingMoveUI::SetRotateButtonEnabled(bool a_enabled) {
  SwitchWithPlate(m_RotateBtn, a_enabled);
}
bool BuildingMoveUI::SelectRowButtonEnabled() const {
  return IsOn(m_SelectRowBtn);
}
void BuildingMoveUI::SetSelectRowButtonEnabled(bool a_enabled) {
  SwitchWithPlate(m_SelectRowBtn, a_enabled);
}

// --- Following the building ---

bool BuildingMoveUI::IsStarBuilding() const {
  return m_BldgData->Instance()->Data->StarBuilding();
}

static TownEditHUDUI* Editor() {
  return Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
}

void BuildingMoveUI::OnEnabled() {
  m_checkedTile.reset();
  const InputManager* input = InputManager::Instance();
  m_BuildingReference = input ? input->SelectedObject() : nullptr;
  m_BldgData = input ? input->GetSelectedObjectBuildingClientData() : nullptr;
  if (!m_BuildingReference || !m_BldgData || !m_BldgData->Instance()) return;
  const bool isRow = Walls().MovingWallGroup();
  const bool isWall = m_BldgData->Instance()->IsWall();
  const bool canGo = !IsStarBuilding() && !m_BldgData->InitialPlacement;
  SetSwapButtonEnabled(false);
  SetRemoveButtonEnabled(canGo);
  SetRotateButtonEnabled(isRow && m_BldgData->Template()->BuildingClass() == BuildingClass::Wall);
  SetSelectRowButtonEnabled(isWall && !isRow && WallPlacementManager::HasSurroundingWalls(m_BldgData.Get()));
  Follow();
  TownEditHUDUI* editor = Editor();
  if (canGo && editor && editor->Owner().Active()) {
    editor->SetTowerTabActive(m_BldgData->Template()->IsDefenseBuilding());
  }
}
void BuildingMoveUI::OnStarted() {
  m_rectTransform = Owner().Get<ScreenRect>();
  Owner().SetOrder(0);
}
void BuildingMoveUI::OnLateFrame() {
  if (!m_BldgData || !m_BldgData->Instance()) return;
  Follow();
  const bool fits = m_BldgData->CanStandHere();
  UIUtils::SetActive(m_fits, fits);
  // The button can be pressed nevertheless, and then shows a message that the building does not fit.
  const CommonLooks* looks = Screens::Looks();
  if (auto* back = m_AcceptBtn && looks ? m_AcceptBtn->Get<Picture>() : nullptr) {
    back->SetMaterial(fits ? nullptr : looks->GrayMaterial());
  }
  const Vector3 at = m_BldgData->Owner().Position();
  const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(at.x, at.z);
  SetSelectRowButtonEnabled(m_BldgData->Instance()->IsWall() && !Walls().MovingWallGroup() &&
                            WallPlacementManager::HasSurroundingWalls(*m_BldgData, tile));
  if (tile == m_checkedTile || InputManager::Get().IsTouchingScreen()) return;
  m_checkedTile = tile;  // the player has just selected the building or dropped it here
  if (Editor()) Editor()->UncoverSelectedBuilding();
}
void BuildingMoveUI::Follow() {
  const SceneObject* anchor = m_BldgData->InfoParentNode();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_rectTransform || !anchor || !canvas) return;
  const Vector3 at = anchor->Position();
  const float lower = m_BldgData->Instance()->IsWall() ? TownClientManager::c_tileSize : 0;
  Owner().SetLocalPosition(canvas->WorldToCanvas({at.x, -at.y / 2 - lower, at.z}));
}

// --- Button callbacks ---

void BuildingMoveUI::AcceptBtnClicked() {
  if (TownEdit::PlaceHeld()) return;
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_BldgData || !canvas) return;
  HUDFloatyTxt::EmitFloatyText(LocSettings::Current().CannotPlaceBuildingHere(),
                               canvas->WorldToCanvas(m_BldgData->Owner().Position()), 2,
                               HUDFloatyTxt::MsgType::INVALID_BUILDING_LOCATION);
}

void BuildingMoveUI::CancelBtnClicked() {
  if (!m_BldgData) return;
  if (Walls().MovingWallGroup() || !m_BldgData->InitialPlacement) {
    PlacementManager::Get().ReplaceBuilding();
    return EndMove();
  }
  if (!m_BldgData->Instance() || IsStarBuilding()) return;
  InputManager::Get().SetClickingOnUI();
  PlacementManager::Get().RemoveBuilding();
  Walls().ClearPreviewWalls();
  EndMove();
}

void BuildingMoveUI::RemoveBtnClicked() {
  if (!m_BldgData || !m_BldgData->Instance() || IsStarBuilding()) return;
  InputManager& input = InputManager::Get();
  input.BuildingRemoved();
  if (Walls().MovingWallGroup()) {
    Walls().RemoveWallGroupFromTown();
  } else {
    input.SetClickingOnUI();
    PlacementManager::Get().RemoveBuilding();
  }
  Walls().ClearPreviewWalls();
  EndMove();
}

void BuildingMoveUI::ReturnToCards() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (m_BldgData && canvas) {
    HUDFloatyTxt::EmitFloatyText(New<LocalizationText>("MoveScreen", "BackToCards"),
                                 canvas->WorldToCanvas(m_BldgData->Owner().Position()), 2,
                                 HUDFloatyTxt::MsgType::INVALID_BUILDING_LOCATION);
  }
  RemoveBtnClicked();
}

void BuildingMoveUI::RotateBtnClicked() {
  if (Walls().MovingWallGroup()) Walls().RotateWallGroup();
}
void BuildingMoveUI::SelectRowBtnClicked() {
  if (!m_BldgData) return;
  m_BldgData->RemoveMovementObjects();
  Walls().ClearPreviewWalls();
  const Vector3 at = m_BldgData->Owner().Position();
  Walls().SelectWalls(m_BldgData.Get(), GridData::WorldToGridCoordinates({at.x, at.y, at.z}));
  Walls().BeginMoveWallGroup();
}
void BuildingMoveUI::SwapBtnClicked() {
  if (!m_BldgData || !m_BldgData->Instance() || !Screens::Buildings()) return;
  Screens::Buildings()->OpenTowerSwapping(m_BldgData->Instance()->TemplateID());
}

}  // namespace qorv
