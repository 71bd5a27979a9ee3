#include "ui/flow/BuildingPanels.h"

#include <optional>
#include <utility>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/TownEdit.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Guarded.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/combat/InWorld_BuildingNameplate.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/BuildingSelectedUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

template <class Screen>
static void DestroyScreen(Ref<Screen>& a_screen) {
  if (a_screen) Destroy(&a_screen->Owner());
  a_screen = nullptr;
}

static void HideTopBar() {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!bar) return;
  bar->SetForceEntireHUDHidden(true);
  bar->SetButtonVisibility(false);
}

// --- BuildingMoveUI and TownEditHUDUI ---

TownEditHUDUI* BuildingPanels::TownEditHUD() const {
  return m_townEditHUDInstance.Get();
}

BuildingMoveUI* BuildingPanels::MoveConfirmPanel() const {
  return m_buildingMoveViewInstance.Get();
}

void BuildingPanels::ShowBuildingMovePanel(const Vector3& a_worldLoc, BuildingRenderBehavior* a_building,
                                           bool a_acceptEnabled) {
  if (!m_buildingMoveViewInstance) {
    m_buildingMoveViewInstance = OpenScreen<BuildingMoveUI>(&QorvUISettings::BuildingMoveUITID);
  }
  if (!m_buildingMoveViewInstance) return;
  UIUtils::SetActive(m_buildingMoveViewInstance, false);
  m_flow.Start(WaitForCameraUpdate(a_worldLoc, a_building));

  if (!m_townEditHUDInstance) {
    m_townEditHUDInstance = OpenScreen<TownEditHUDUI>(&QorvUISettings::TownEditHUDUITID);
    if (!m_townEditHUDInstance) return;
    m_townEditHUDInstance->Owner().SetOrder(MainUICanvas::Instance()->Owner().Order());
    m_townEditHUDInstance->Init();
  }
  UIUtils::SetActive(m_townEditHUDInstance, true);
  if (m_buildingMoveViewInstance) m_buildingMoveViewInstance->SetAcceptButtonEnabled(a_acceptEnabled);
  HideTopBar();
}

Routine BuildingPanels::WaitForCameraUpdate(Vector3 a_worldLoc, Ref<BuildingRenderBehavior> a_building) {
  co_await Seconds(0.15f);
  if (a_building && a_building->IsBeingMoved()) MoveBuildingMovePanel(a_worldLoc, a_building.Get());
}

// Only shows the panel: BuildingMoveUI positions itself.
void BuildingPanels::MoveBuildingMovePanel(const Vector3&, BuildingRenderBehavior* a_building) {
  if (a_building) UIUtils::SetActive(m_buildingMoveViewInstance, true);
}

void BuildingPanels::HideBuildingMovePanel(BuildingRenderBehavior*) {
  DestroyScreen(m_buildingMoveViewInstance);
}

void BuildingPanels::OpenBuildingMovePanel(bool a_slotUnlock, bool, bool, bool a_fromTestDefenses) {
  InputManager* input = InputManager::Instance();
  BuildingRenderBehavior* selected = input ? input->GetSelectedObjectBuildingClientData() : nullptr;
  if (selected) input->OnBuildingMoving(&selected->Owner());
  if (!m_townEditHUDInstance) m_townEditHUDInstance = OpenScreen<TownEditHUDUI>(&QorvUISettings::TownEditHUDUITID);
  if (!m_townEditHUDInstance) return;
  UIUtils::SetActive(m_townEditHUDInstance, true);
  m_townEditHUDInstance->SetReserveSlotForUnlockAnimation(a_slotUnlock);
  m_townEditHUDInstance->Init();

  if (a_fromTestDefenses) ShowObjectives();
  HideTopBar();
}

void BuildingPanels::ShowObjectives() {
  const TownInstance* town = Current::Town();
  if (!town) return;
  for (const Ref<BuildingInstance>& building : town->Buildings()) {
    BuildingRenderBehavior* view = building->Data->StarBuilding() ? BuildingRenderBehavior::Of(*building) : nullptr;
    if (view) view->ShowHealthbar();
  }
}

void BuildingPanels::PrepareBuildingMovePanel() {
  if (Screens::IsMapOpen()) WorldMapClientManager::Instance()->CloseMap();
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar && !bar->Initialized()) {
    m_flow.Start(WaitForHUDIndicatorsInitialized());
  } else if (TownClientManager::HasInstance() && TownClientManager::Instance()->ViewingRemoteTown()) {
    m_flow.Start(WaitForPlayerToReturnToTown());
  }
}

Routine BuildingPanels::WaitForHUDIndicatorsInitialized() {
  co_await While([] { return Screens::TopBar() && !Screens::TopBar()->Initialized(); });
  OpenBuildingMovePanel(false);
}

Routine BuildingPanels::WaitForPlayerToReturnToTown() {
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const bool isLevelingUp = bar && bar->TownNameplate() && bar->TownNameplate()->TownLevelingUp();
  co_await While([] {
    const TownClientManager* town = TownClientManager::Instance();
    return (town && town->ViewingRemoteTown()) || Screens::IsMapOpen();
  });
  if (!isLevelingUp) OpenBuildingMovePanel(false);  // a level-up opens it by itself
}

void BuildingPanels::RefreshMoveModeCardsForBuildingData(BuildingData* a_data) {
  if (m_townEditHUDInstance) m_townEditHUDInstance->RefreshCardForBuildingData(a_data);
}

void BuildingPanels::ResetTown() {
  if (m_townEditHUDInstance) m_townEditHUDInstance->OnResetButtonClicked();
}

void BuildingPanels::OpenTowerSwapping(int32_t a_buildingTemplateID) {
  if (m_townEditHUDInstance) m_townEditHUDInstance->OpenTowerSwapping(a_buildingTemplateID);
}

void BuildingPanels::CloseShopMenu() {
  CloseView();
  DestroyScreen(m_townEditHUDInstance);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->SetForceEntireHUDHidden(false);
    bar->SetButtonVisibility(true);
  }
  const TownClientManager* town = TownClientManager::Instance();
  if (town && town->Renderer()) town->Renderer()->HideBuildingPlacementGrid();
  if (InputManager* input = InputManager::Instance()) input->SetSelectedObject(nullptr);
}

void BuildingPanels::CancelBuildingMove() {
  InputManager* input = InputManager::Instance();
  if (!input || !input->SelectedObject() || !m_buildingMoveViewInstance) return;
  m_buildingMoveViewInstance->CancelBtnClicked();
  input->SetSelectedObject(nullptr);
}

void BuildingPanels::MoveModeServerSyncShutdown(bool a_savesLayout) {
  std::optional<ServerActionManager::SendingBlocker> sendingBlocker;
  if (!a_savesLayout) sendingBlocker.emplace();
  const bool isEnded = Guarded(nullptr, "ending the edit of the town", [&] {
    if (!a_savesLayout) TownEdit::Discard();
    if (m_townEditHUDInstance) m_townEditHUDInstance->ClosePanel();
    TownEdit::Finish();  // during a test of the defence, the editor is closed already
  });
  if (!isEnded) CloseShopMenu();  // a reload or quitting would not end while the editor is open
}

// --- Panel and name of the selected building ---

void BuildingPanels::ShowBuildingSelectedPanel() {
  const TownClientManager* town = TownClientManager::Instance();
  if (TurnOffSelectedPanel || Screens::Fight()->HUDActive() || Screens::IsMapOpen() ||
      (town && town->ViewingRemoteTown()))
    return;
  if (!m_buildingSelectedViewInstance) {
    const InputManager* input = InputManager::Instance();
    MainUICanvas* canvas = MainUICanvas::Instance();
    if (!input || !input->GetSelectedObjectBuildingClientData() || !canvas) return;
    m_buildingSelectedViewInstance =
        canvas->LoadAndInstantiateTIDNotOffset<BuildingSelectedUI>(GameSettings::Screens().BuildingSelectedUITID());
  }
  UIUtils::SetActive(m_buildingSelectedViewInstance, true);
}

void BuildingPanels::HideBuildingSelectedPanel() {
  DestroyScreen(m_buildingSelectedViewInstance);
  Screens::WaitForRelease();
}

void BuildingPanels::ShowBuildingOverheadName(BuildingRenderBehavior* a_building, SceneObject* a_iconNode) {
  if (!a_building || !a_iconNode) return;
  if (auto* name = UIManager::Get().OpenUI<InWorld_BuildingNameplate>(GameSettings::Screens().BuildingNameplateTID())) {
    name->followTransform = a_iconNode;
    name->SetInfo(*a_building);
  }
  m_bldgWithNameplate = a_building;
  a_building->ShowObjectiveStar(false);
  a_building->ShowLevel(false);
}

void BuildingPanels::HideBuildingOverheadName(bool a_showStar) {
  if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(GameSettings::Screens().BuildingNameplateTID());
  const Ref<BuildingRenderBehavior> building = std::exchange(m_bldgWithNameplate, nullptr);
  if (!building) return;
  building->ShowObjectiveStar(a_showStar);
  building->ShowLevel(Screens::Fight()->IsScouting());
}

void BuildingPanels::CloseView() {
  HideBuildingSelectedPanel();
  UIUtils::SetActive(m_buildingMoveViewInstance, false);
  Screens::WaitForRelease();
}

// --- New buildings from the editor ---

static SceneObject* ObjectOf(const PlacementManager::BuildingGroup& a_group) {
  BuildingRenderBehavior* view = BuildingRenderBehavior::Of(*a_group[0]);
  return view ? &view->Owner() : nullptr;
}

// Tells the player that no free place in the town is large enough for the building.
static void ShowNoRoomLeft(const BuildingTemplate& a_template) {
  HUDFloatyTxt::EmitCenteredFloatyText(a_template.RequiresTowerDeploymentArea()
                                           ? LocSettings::Current().NoTowerPadsLeft()
                                           : New<LocalizationText>("MoveScreen", "NoRoomLeft"),
                                       2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

SceneObject* BuildingPanels::CloseAndCreateBuilding(BuildingTemplate* a_template, int32_t, std::optional<Vector3>) {
  CloseView();
  PlacementManager& placement = PlacementManager::Get();
  if (!a_template) return nullptr;
  const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(a_template);
  if (group.empty()) return nullptr;
  if (placement.TryPositionBuildingGroup(group, true, true)) return ObjectOf(group);
  ShowNoRoomLeft(*a_template);
  return nullptr;
}

SceneObject* BuildingPanels::CloseAndCreateWall(BuildingTemplate* a_template, std::optional<Vector3> a_position) {
  CloseView();
  PlacementManager& placement = PlacementManager::Get();
  if (!a_template) return nullptr;
  const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(a_template);
  if (group.empty()) return nullptr;
  if (a_position ? placement.TryPositionBuildingGroup(group, *a_position, true, true)
                 : placement.TryPositionBuildingGroup(group, true, true)) {
    return ObjectOf(group);
  }
  if (InputManager* input = InputManager::Instance()) input->m_buildingMultipleTemplate = nullptr;
  ShowNoRoomLeft(*a_template);
  return nullptr;
}

void BuildingPanels::CloseAndCreateTower(BuildingTemplate* a_template, int32_t, std::optional<Vector3>) {
  CloseView();
  const GameInstance* game = Current::Game();
  const TownInstance* town = game ? game->PlayerTown.Get() : nullptr;
  if (!a_template || !town) return;
  if (town->GetDefenseTowerBySlotIndex(town->GetTowerSlot(a_template->TemplateID)) < 1) return;
  PlacementManager& placement = PlacementManager::Get();
  const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(a_template);
  if (!group.empty() && !placement.TryPositionBuildingGroup(group, true, true)) ShowNoRoomLeft(*a_template);
}

}  // namespace qorv
