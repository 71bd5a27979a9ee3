#include "ui/town/TownEditHUDUI.h"

#include "analytics/events/QorvAnalytics.h"
#include "client/buildings/BuildingDataRenderController.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/TownEdit.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/town/AreaDrawerPulseData.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/math/Chance.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/HiddenButtons.h"
#include "ui/town/MoveModeUpdatesView.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownSelectorView.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TownEditHUDUI::ActiveTab) {
  QORV_MEMBERS(TownEditHUDUI::ActiveTab, TOWERS, BUILDINGS);
}
QORV_DESCRIBE(TownEditHUDUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_levelUpdateView, m_towersTabActive, m_towersTabInactive, m_buildingsTabActive, m_buildingsTabInactive,
              m_footerTitleText, m_towerCardsAttachPoint, m_buildingCardsAttachPoint, m_towerCountAnimator,
              m_towerCountText, m_towerCountFillBar, m_towerCountBarGlow, m_ConstructionBarAnimator,
              m_ConstructRemaining, m_ConstructFillBar, m_ConstructFillBarGlow, m_closeButton, m_showRangesCheckMark,
              m_pickUpAllText, m_towerZonePulseData, m_iconWall, m_cardTID, m_dragCardTID, m_nonActivatedTownBG,
              m_activatedTownBG, m_town0BGImage, m_town1BGImage, m_town2BGImage, m_activateButton, m_townSelectorTID,
              m_leftButtonsRect, m_biomesButtonRect, m_biomesListGO, m_themesButtonRect, m_themesListGO);
  QORV_METHODS(OnCancelButtonClicked, OnResetButtonClicked, OnRemoveAllButtonClicked, OnTestDefensesClicked,
               OnToggleRangesClicked, SetTowerTabActive, OpenTowerManagementView, OnLoadTownButtonClicked,
               OnActivateClicked, OnCopyClicked, OnSaveClicked, OnBiomesButtonClicked, OnThemesButtonClicked,
               OnBiomeSelected, OnThemeSelected, Animator_UpdateTowerPoints, Animator_UpdateConstructionPoints);
}

LogSubSystem& TownEditHUDUI::SubSys = LogSubSystem::Create("TownEditHUDUI", LogLevel::All);
Event<> TownEditHUDUI::OnExitMoveMode;
const std::vector<IntVector2> TownEditHUDUI::s_searchStartPositions{{2, -2}, {-7, -3}, {-4, -5}, {-4, 3},
                                                                    {4, 1},  {-7, 0},  {0, 3}};

TownEditHUDUI::TownEditHUDUI() = default;
TownEditHUDUI::~TownEditHUDUI() = default;

Ref<LocalizationText> TownEditHUDUI::ScreenText(const char* a_key) {
  return New<LocalizationText>("MoveScreen", a_key);
}

static TownRenderer* Renderer() {
  return TownClientManager::HasInstance() ? TownClientManager::Instance()->Renderer() : nullptr;
}

// Calls a_visit for each placed tower of the first a_slots slots.
template <class Visit>
static void ForEachTower(int32_t a_slots, Visit a_visit) {
  const TownInstance& town = *Current::PlayerTown();
  for (int32_t slot = 0; slot < a_slots; ++slot) {
    const int32_t tower = town.GetDefenseTowerBySlotIndex(slot);
    if (tower < 1) continue;
    for (const Ref<BuildingTileOccupant>& copy : town.Data->Grid->FindTowerCopies(tower)) {
      if (copy->BuildingInstance()) a_visit(*copy->BuildingInstance());
    }
  }
}
// Calls a_visit for each building in the town, including walls.
template <class Visit>
static void ForEachView(Visit a_visit) {
  for (const Ref<BuildingTileOccupant>& building : Current::PlayerTown()->Data->Grid->GetBuildings(true)) {
    if (auto* view = BuildingRenderBehavior::Of(building->BuildingInstance())) a_visit(*view);
  }
}

static void RefreshRanges() {
  ForEachView([](BuildingRenderBehavior& a_view) { a_view.RenderControllerRefreshRangeIndicators(); });
}

bool TownEditHUDUI::HasActions() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return false;
  return player->Town->XP->Level() > player->Info->LastMoveModeLevelSeen() ||
         !player->Challenges->MoveModeTutorialComplete();
}

// --- Opening ---

void TownEditHUDUI::OnEnabled() {
  StayBelowScreens();  // a loading screen may be open, after a test of the defences
  InputManager& input = InputManager::Get();
  ShowNews();
  if (const PlayerData* player = PlayerData::Current()) player->Analytics->StartMoveMode();
  input.InMoveMode = true;
  CreateBuildingCardList();
  if (m_levelUpdateView && m_levelUpdateView->Owner().Shown() && m_levelUpdateView->NumSlotsGained > 0) {
    SetReserveSlotForUnlockAnimation(true);
  }
  ShowTown();
  Start(PlaceBeneathCR());
  input.GiveFocus(this);
  StopCitizens();
  SetTowerTabActive(true);
  UIUtils::SetActive(m_showRangesCheckMark, false);
  GridData& grid = *Current::PlayerTown()->Data->Grid;
  grid.OccupantAdded.Add(this, &TownEditHUDUI::GridUpdated);
  grid.OccupantRemoved.Add(this, &TownEditHUDUI::GridUpdated);
  WallPlacementManager::Get().del_WallPlaced.Add(this, &TownEditHUDUI::RefreshAllCards);
  if (m_disableCloseButtonOnEnable) SetCloseButtonInteractable(false);
  CheckForOtherDevice();
}
void TownEditHUDUI::OnPaused(bool a_paused) {
  // The current status is still that from before the pause.
  if (!a_paused) Reachability::Check([](ReachabilityStatus) { CheckForOtherDevice(); });
}

void TownEditHUDUI::CheckForOtherDevice() {
  // Without a connection, an error would interrupt the player, who can still edit the town.
  if (!IsFullConnection(Reachability::CurrentStatus())) return;
  ServerActionManager::SendAction(New<UpdateLastAccessTime>());
  ServerActionManager::PushActionsToVTSImmediately();
}

void TownEditHUDUI::ShowNews() {
  if (!m_levelUpdateView) return;
  UIUtils::SetActive(m_levelUpdateView, HasActions());
  if (!m_levelUpdateView->Owner().Shown()) return;
  if (m_levelUpdateView->NumTowerPointsGained > 0) SetReserveTowerPointForLevelUp(true);
  if (m_levelUpdateView->NumBuildingPointsGained > 0) SetReserveConstructionPointsForLevelUp(true);
}

void TownEditHUDUI::ShowTown() {
  Current::PlayerTown()->HideTownNotifications();
  if (TownRenderer* renderer = Renderer()) {
    renderer->ShowBuildingPlacementGrid(true);
    renderer->ShowDeploymentZones();
    renderer->ShowTowerDeploymentZones();
    renderer->SetTileGridActive(true, true);
  }
  ForEachTower(Current::PlayerTown()->GetTowerSlotCount(), [](BuildingInstance& a_tower) {
    if (auto* view = BuildingRenderBehavior::Of(a_tower)) view->RemoveIdleUnit();
    const auto* kind = As<TowerDataTemplate>(a_tower.Template());
    if (a_tower.TowerControl && kind && kind->PlayScoutingEffectInMoveMode) a_tower.TowerControl->OnEnterScoutingMode();
  });
  const GameInstance& game = *Current::Game();
  game.Logic->AddProcess(game.Combat->m_combatEffects);  // updates the effects of the towers
}

void TownEditHUDUI::StopCitizens() {
  for (const Ref<CitizenInstance>& citizen : Current::PlayerTown()->ActiveCitizens()) citizen->Stop();
  UIUtils::SetActive(TownClientManager::UnitContainer, false);
}
void TownEditHUDUI::RestartCitizens() {
  UIUtils::SetActive(TownClientManager::UnitContainer, true);
  for (const Ref<CitizenInstance>& citizen : Current::PlayerTown()->ActiveCitizens()) citizen->RestartAI();
}

// Keeps an existing snapshot: the edit may have begun earlier, by changing a tower in the arsenal or before a test of
// the defences.
void TownEditHUDUI::Init() {
  if (!Current::PlayerTown()->HasTownSnapshot()) Current::PlayerTown()->TakeTownSnapshot();
}

void TownEditHUDUI::OnStarted() {
  m_currentViewedTownIndex = m_currentActivatedTownIndex = 0;
  UpdateActivatedTownUI();
  Display::OnChanged.AddWhileRunning(this, &TownEditHUDUI::UncoverSelectedBuilding);
}
void TownEditHUDUI::OnFrame() {
  StayBelowScreens();
  if (const PlayerData* player = PlayerData::Current()) player->Analytics->m_moveModeTime += Clock::Step();
}

// The panel of the selected building; may be null.
static BuildingMoveUI* MovePanel() {
  return Screens::Buildings() ? Screens::Buildings()->MoveConfirmPanel() : nullptr;
}

void TownEditHUDUI::UncoverSelectedBuilding() {
  Start(UncoverBuildingCR());
}
Routine TownEditHUDUI::UncoverBuildingCR() {
  co_await EndOfFrame();
  const SceneObject* moved = InputManager::Get().SelectedObject();
  const BuildingMoveUI* shown = MovePanel();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!moved || !shown || !shown->Running() || !camera) co_return;
  const Vector2 corner = Owner().PointToLocal(shown->Owner().Rect()->Corners()[0]).XY();
  const bool isBehindCards = corner.y < Owner().Rect()->Area().y + m_footerPanelHeight;
  // If the name plate is behind a button, the building below it usually is, too.
  const UIPrefab* plate = UIManager::Get().GetUI(GameSettings::Screens().BuildingNameplateTID());
  const bool isPlateHidden = plate && IsBehindButtons(plate->Owner(), Owner());
  if (!isBehindCards && !isPlateHidden && !AreButtonsHidden(shown->Owner(), Owner())) co_return;
  camera->MoveGameCameraToPosition(moved->Position(), camera->FinalDistance(), 0.5f);
}

// Moves the editor below all screens. UIManager sorts only the screens themselves.
void TownEditHUDUI::StayBelowScreens() {
  const SceneObject* parent = Owner().Parent();
  for (int i = 0; parent && i < Owner().Order(); ++i) {
    if (parent->Child(i)->Get<UIPrefab>()) return Owner().SetOrder(i);
  }
}
void TownEditHUDUI::SetPlaceBeneath(SceneObject* a_screen) {
  m_placeBeneath = a_screen;
  if (a_screen) Owner().SetOrder(std::max(a_screen->Order() - 1, 0));
}
Routine TownEditHUDUI::PlaceBeneathCR() {
  co_await EndOfFrame();
  if (m_placeBeneath) SetPlaceBeneath(m_placeBeneath.Get());
  m_placeBeneath = nullptr;
}

// --- Selected building ---

bool TownEditHUDUI::PlacementsAreComplete() const {
  const InputManager* input = InputManager::Instance();
  return !input || !input->SelectedObject();
}

void TownEditHUDUI::ShowPlacementReminder() {
  UncoverSelectedBuilding();
  HUDFloatyTxt::EmitFloatyTextFromObject(LocSettings::Current().PlaceBuildingsToExit(),
                                         MainUICanvas::Instance()->FullScreenTransform(), {}, 2,
                                         HUDFloatyTxt::MsgType::ONLY_ONE_CONSTRUCTION_AT_A_TIME);
}

bool TownEditHUDUI::PlaceSelectedBuilding(void (BuildingMoveUI::*a_otherwise)()) {
  InputManager& input = InputManager::Get();
  if (!input.SelectedObject()) return true;
  if (const Ref<BuildingMoveUI> panel = MovePanel()) {
    panel->AcceptBtnClicked();
    if (const BuildingRenderBehavior* held = input.GetSelectedObjectBuildingClientData()) {
      if (held->Instance() && held->Instance()->Data->StarBuilding()) {
        PlacementManager::Get().ReplaceBuilding();  // main buildings cannot be removed
      } else {
        (*panel.*a_otherwise)();
      }
      input.DeselectCurrentObject();
      return false;
    }
  }
  input.DeselectCurrentObject();
  return true;
}

// --- Closing ---

void TownEditHUDUI::OnCancelButtonClicked() {
  if (!TownEdit::PlaceHeld()) return ShowPlacementReminder();
  Current::PlayerTown()->TakeTownSnapshot();  // compared to this one, the layout is complete
  if (!Guarded(this, "ClosePanel", [this] { ClosePanel(); })) End();
}

// The object is destroyed at the end of the frame.
void TownEditHUDUI::End() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->CloseShopMenu();
  Destroy(&Owner());
}

void TownEditHUDUI::ClosePanel() {
  if (m_showingRanges) OnToggleRangesClicked();
  TownEdit::Finish([hasChanged = m_changesMade] {
    if (hasChanged) {
      HUDFloatyTxt::EmitCenteredFloatyText(New<LocalizationText>("MoveMode", "Saved"), 2,
                                           HUDFloatyTxt::MsgType::ONLY_ONE_CONSTRUCTION_AT_A_TIME);
    }
    if (TownHUDUI::HasInstance()) TownHUDUI::Instance()->DisplayAchievementNotifications(0);
  });
  RemoveMoveModeScoutingEffects();  // placing or returning a tower has started its effect again
  End();
  InputManager::Get().InMoveMode = false;  // so that citizens show their quests again
  Current::PlayerTown()->RefreshActiveCitizens(false);
  if (TownRenderer* renderer = Renderer()) {
    renderer->HideBuildingPlacementGrid();
    renderer->HideDeploymentZones(true);
    renderer->HideTowerDeploymentZones(true);
    renderer->SetTileGridActive(false, true);
  }
  OnExitMoveMode.Raise();
}

void TownEditHUDUI::RemoveMoveModeScoutingEffects() {
  ForEachTower(Current::PlayerTown()->GetTowerSlotCount(),
               [](BuildingInstance& a_tower) { a_tower.StatusEffects()->ClearStatusEffects(); });
  const GameInstance& game = *Current::Game();
  game.Combat->m_combatEffects->DestroyEffects();
  game.Logic->RemoveProcess(game.Combat->m_combatEffects);
}

void TownEditHUDUI::OnDisabled() {
  ClearCardList();
  BuildingDataRenderController::AlwaysShowRanges = false;
  InputManager* input = InputManager::Instance();
  if (input) input->InMoveMode = false;
  if (WallPlacementManager::HasInstance()) {
    WallPlacementManager::Instance()->del_WallPlaced.Remove(this, &TownEditHUDUI::RefreshAllCards);
  }
  const GameInstance* game = Current::Game();
  if (game && game->PlayerTown) Leave();
  if (input) {
    input->SetIsMovingBuilding(false);
    input->UIClosed(this);
  }
}
void TownEditHUDUI::Leave() {
  TownInstance& town = *Current::PlayerTown();
  town.RefreshTownNotifications();
  ForEachTower(static_cast<int32_t>(town.Data->m_towerSlots->size()), [](const BuildingInstance& a_tower) {
    if (auto* view = BuildingRenderBehavior::Of(a_tower)) view->ShowIdleUnit();
  });
  if (const PlayerData* player = PlayerData::Current()) {
    const AnalyticsData& counts = *player->Analytics;
    QorvAnalytics::MoveMode(static_cast<int32_t>(counts.m_moveModeTime), counts.m_towerChanges, counts.m_fodderChanges);
    const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
    if (bar && bar->TownNameplate()) bar->TownNameplate()->RefreshPlayerPvPDisplay();
  }
  RestartCitizens();
  town.Data->Grid->OccupantAdded.Remove(this, &TownEditHUDUI::GridUpdated);
  town.Data->Grid->OccupantRemoved.Remove(this, &TownEditHUDUI::GridUpdated);
}

// --- Reset and removing all ---

void TownEditHUDUI::OnResetButtonClicked() {
  const Ref<TownEditHUDUI> self(this);
  QorvPlatformMessageBox::QorvYesNo(nullptr, ScreenText("ConfirmResetPromp"), [self] {
    if (self) self->OnResetConfirmed();
  });
}
void TownEditHUDUI::OnResetConfirmed() {
  if (!PlacementsAreComplete()) PlacementManager::Get().ReplaceBuilding();
  Current::Town()->ResetTown();
  RefreshRanges();  // the towers have new views
  CreateBuildingCardList();
  m_changesMade = false;
}

void TownEditHUDUI::OnRemoveAllButtonClicked() {
  const bool isTowers = m_activeTab == ActiveTab::TOWERS;
  const Ref<TownEditHUDUI> self(this);
  QorvPlatformMessageBox::QorvYesNo(
      nullptr, ScreenText(isTowers ? "ConfirmRemoveAllTowersPrompt" : "ConfirmRemoveAllBuildingsPrompt"), [self] {
        if (self) self->OnRemoveAllConfirmed();
      });
}
void TownEditHUDUI::OnRemoveAllConfirmed() {
  PlacementManager::Get().ReplaceBuilding();
  TownInstance& town = *Current::Town();
  GridData& grid = *town.Data->Grid;
  for (const Ref<BuildingTileOccupant>& building : grid.GetBuildings(true)) {
    BuildingData* data = building->BuildingData();
    const bool isTower = As<BuildingDataDefenseTower>(data) || As<BuildingDataTowerSupport>(data);
    const bool goes = m_activeTab == ActiveTab::TOWERS ? isTower : !isTower && !data->StarBuilding();
    if (goes) town.RemoveBuilding(*building, true, false);
  }
  RoadBuilder(town).Build();
  grid.RebuildPathData();
  RefreshAllCards();
  m_changesMade = true;
  Current::PlayerTown()->HasRemovedAll = true;
}

// --- Towers and defence test ---

void TownEditHUDUI::OnToggleRangesClicked() {
  m_showingRanges = !m_showingRanges;
  BuildingDataRenderController::AlwaysShowRanges = m_showingRanges;
  RefreshRanges();
  UIUtils::SetActive(m_showRangesCheckMark, m_showingRanges);
}

void TownEditHUDUI::OnTestDefensesClicked() {
  if (!PlacementsAreComplete()) return ShowPlacementReminder();
  LoadingScreen::Show();
  Start(TestDefensesCR());
}
Routine TownEditHUDUI::TestDefensesCR() {
  co_await Run(LoadingScreen::WaitUntilShownCR());
  if (m_showingRanges) OnToggleRangesClicked();
  RemoveMoveModeScoutingEffects();
  if (TownRenderer* renderer = Renderer()) {
    renderer->HideBuildingPlacementGrid();
    renderer->HideTowerDeploymentZones(false);
  }
  End();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OwnTownAttackButtonClicked();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ResetCameraToDefaults();
  LoadingScreen::Hide();
}

void TownEditHUDUI::OpenTowerManagementView() {
  InputManager& input = InputManager::Get();
  if (!PlaceSelectedBuilding(&BuildingMoveUI::CancelBtnClicked)) input.SetSelectedObject(nullptr);
  const Ref<ArsenalUI> arsenal = ArsenalUI::OpenArsenalUI(true, true);
  if (!arsenal) return;
  arsenal->del_newTowerInSlot.Add(this, &TownEditHUDUI::TowerSelected);
  arsenal->OnTowerUpdated.Add(this, &TownEditHUDUI::OnTowerUpdated);
  ArsenalUI::OnClosed.Add(this, &TownEditHUDUI::OnTowerManagementClosed);
}
void TownEditHUDUI::OnTowerManagementClosed(ArsenalUI* /*a_arsenalUI*/) {
  ArsenalUI::OnClosed.Remove(this, &TownEditHUDUI::OnTowerManagementClosed);
  if (!InputManager::Get().InMoveMode || !Renderer()) return;
  Renderer()->ShowBuildingPlacementGrid(true);
  UIUtils::SetActive(TownClientManager::UnitContainer, false);
}

IntVector2 TownEditHUDUI::GetStartPoint() {
  const auto count = static_cast<int32_t>(s_searchStartPositions.size());
  if (m_randomStartLocationIndex < 0) m_randomStartLocationIndex = Chance::Integer(0, count - 1);
  const IntVector2 start = s_searchStartPositions[static_cast<size_t>(m_randomStartLocationIndex)];
  m_randomStartLocationIndex = (m_randomStartLocationIndex + 1) % count;
  return start;
}

}  // namespace qorv
