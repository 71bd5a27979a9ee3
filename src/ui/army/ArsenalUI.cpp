#include "ui/army/ArsenalUI.h"

#include <algorithm>
#include <cmath>

#include "analytics/marketing/QSMarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/sound/SoundGroup.h"
#include "client/town/TownClientManager.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/ScrollView.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingDataSwappable.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/CleanseRadiationPanelUI.h"
#include "ui/army/InspectionCleansePanelUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMPreOfferUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ArsenalUI::ArsenalTab) {
  QORV_MEMBERS(ArsenalUI::ArsenalTab, Units, Towers, Artifacts);
}
QORV_DESCRIBE(ArsenalUI) {
  QORV_FIELDS(m_TitleText, m_titleArsenal, m_SlotsTitleText, m_slotTitleBattleSquad, m_slotTitleTownDefense,
              m_TroopsFoundText, m_TowersFoundText, m_AvailableUnitAttachPoint, m_AvailableUnitScrollRect,
              m_AvailableUnitGrid, m_unitSlotParent, m_UnitSlotsGO, m_slotBackgroundGO, m_nobodyLeftGO,
              m_DraggingUnitOverlayTransform, m_unitManagementSlotTID, m_arsenalTokenEntryTID, m_crystalInventoryUITID,
              m_arsenalCrystalParent, m_cleanseRadiationPanelUITID, m_cleanseRaditionPanelParent, m_cleanseUnitPromptLT,
              m_cleanseSound, m_troopsTabActive, m_troopsTabInactive, m_troopsTabBtn, m_towerTabActive,
              m_towerTabInactive, m_towersTabBtn, m_artifactsTabActive, m_artifactsTabInactive, m_artifactsTabBtn,
              m_troopNotificationGO, m_towerNotificationGO, m_artifactNotificationGO, m_baseLibraryGO,
              m_baseCloseButton, m_blockWorldScript, m_blockWorldInteractionUI, m_bgShade, m_unitClickBlocker,
              m_fullScreenUIScript, m_towerSwapPopupLT, m_buildingChangedEffectTID, m_unitBackSideSprite,
              m_towerBackSideSprite);
  QORV_METHODS(SwitchToTroopManagement, SwitchToTowerManagement);
  type.Method("SwitchToCrystalMangement", static_cast<void (Self::*)()>(&Self::SwitchToCrystalMangement));
  type.Method("OnCloseButtonClicked", static_cast<void (Self::*)()>(&Self::OnCloseButtonClicked));
  QORV_METHODS(ShowBaseLibrary, OnUnitActionInspectClicked, OnUnitActionClicked, OnUnitActionEquipClicked,
               OnUnitActionCleanseUnitClicked, ShowUnitActionsPopup);
  type.Method("Animator_LoadEquippedUnits", &Self::Animator_LoadEquippedUnits).With(New<AwaitedCall>());
  type.Method("Animator_OnIntroFinished", &Self::Animator_OnIntroFinished).With(New<AwaitedCall>());
}

Event<ArsenalUI*> ArsenalUI::OnClosed;
std::set<int32_t> ArsenalUI::sm_viewedLevelableUnits;
std::set<int32_t> ArsenalUI::sm_viewedLevelableTowers;

ArsenalUI::ArsenalUI() = default;
ArsenalUI::~ArsenalUI() = default;

// --- Opening ---

static ArsenalUI* FindOpen() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas ? canvas->OffsetTransform()->Owner().GetInChildren<ArsenalUI>(true) : nullptr;
}
static ArsenalUI* Create() {
  return OpenScreen<ArsenalUI>(&QorvUISettings::ArsenalUITID);
}

ArsenalUI* ArsenalUI::OpenArsenalUI(bool /*a_animateOpen*/) {
  const PlayerInstance* player = Current::Player();
  ArsenalUI* arsenal = player && !FindOpen() ? Create() : nullptr;
  if (arsenal) arsenal->InitArsenal(ArsenalTab::Units, player->Army(), false, false, true, false);
  return arsenal;
}

ArsenalUI* ArsenalUI::OpenArsenalUI(bool a_isTowerSwapScreen, bool /*a_animateOpen*/) {
  if (ArsenalUI* open = FindOpen()) return open;
  const PlayerInstance* player = Current::Player();
  ArsenalUI* arsenal = player ? Create() : nullptr;
  if (!arsenal) return nullptr;
  if (arsenal->m_fullScreenUIScript) arsenal->m_fullScreenUIScript->SetManageInTownButtons(!a_isTowerSwapScreen);
  arsenal->InitArsenal(ArsenalTab::Towers, player->Town.Get(), false, a_isTowerSwapScreen, true, false);
  return arsenal;
}

void ArsenalUI::OnCreated() {
  if (s_instance) return Destroy(&Owner());  // only one instance may exist
  s_instance = this;
  if (m_blockWorldInteractionUI) m_blockWorldInteractionUI->OnHideCallback = [this] { OnCloseButtonClicked(); };
  Display::OnChanged.Add(this, &ArsenalUI::OnDisplayChanged);
  UnitDetailsUI::OnShowUpgrade.Add(this, &ArsenalUI::OnInspectionShowUpgrade);
  ExhaustionRequestManager& exhaustion = ExhaustionRequestManager::Get();
  exhaustion.SingleExhaustionCleared.Add(this, &ArsenalUI::OnSingleUnitExhaustionCleared);
  exhaustion.AllExhaustionCleared.Add(this, &ArsenalUI::OnAllExhaustionCleared);
  ResourceBarPanel::OnResourceClicked.Add(this, &ArsenalUI::OnResourceBarClicked);
  QorvShopUI::OnStoreClose.Add(this, &ArsenalUI::OnNewUnitGained);
}

void ArsenalUI::InitArsenal(ArsenalTab a_startingTab, ITemplateSlotContainer* a_slotContainer, bool a_preventInspection,
                            bool a_isSwapScreen, bool a_showExhaustion, bool /*a_animateOpen*/) {
  if (s_instance != this) return;
  ApplyAppearance();
  m_building = dynamic_cast<BuildingDataSwappable*>(a_slotContainer);
  m_currentTab = a_startingTab;
  m_isMoveModeTowerSwap = a_isSwapScreen;
  m_showExhaustion = a_showExhaustion;
  FitLibrary();
  UIUtils::SetActive(m_UnitSlotsGO, true);
  if (m_factionFilterStates.empty()) {
    for (int32_t faction = -1; faction <= 4; ++faction) m_factionFilterStates[Enums::FACTION(faction)] = true;
  }
  m_preventInspection = a_preventInspection;
  m_slotContainer = {dynamic_cast<Object*>(a_slotContainer), a_slotContainer};
  const auto* tiring = dynamic_cast<const TownArmyExhaustionList*>(a_slotContainer);
  m_exhuastionIndex = tiring ? tiring->ExhaustionIndex() : 0;
  UIUtils::SetText(m_TitleText, m_titleArsenal);
  const bool isDefence = a_startingTab == ArsenalTab::Towers;
  UIUtils::SetText(m_SlotsTitleText, isDefence ? m_slotTitleTownDefense : m_slotTitleBattleSquad);
  m_showingCrystals = false;
  UIUtils::SetActive(m_TowersFoundText, false);
  RefreshView();
  m_loadCR.Stop();
  m_loadCR = Start(LoadArsenalCR());
  m_initialized = true;
}

// Scales the cards to the height of the screen (at most 930 units) minus 400 units for everything else, and widens them
// to fill the library.
void ArsenalUI::FitLibrary() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || !m_AvailableUnitGrid || !m_AvailableUnitAttachPoint || !m_AvailableUnitScrollRect) return;
  canvas->UpdateScreenRatios();
  constexpr float c_highestScreen = 930;
  const float height = std::min(canvas->ScreenSize().y, c_highestScreen) - 400;
  const float cell = m_AvailableUnitGrid->CellSize().y;
  const int rows = height * 0.5f / cell >= 1.5f ? 3 : 2;
  m_AvailableUnitGrid->SetFixed(CellCount::Rows, rows);

  constexpr float c_narrowest = 196;
  constexpr float c_widest = 340;
  const auto seated = std::ranges::count_if(m_currentlySlottedUnitIDs, [](int32_t a_id) { return a_id > 0; });
  const int columns = std::max(1, (m_cardCount - static_cast<int>(seated) + rows - 1) / rows);
  const float gap = m_AvailableUnitGrid->Spacing().x;
  const float sides = m_AvailableUnitGrid->Padding().Along(Axis::Horizontal);
  const float view = m_AvailableUnitScrollRect->View().Width();
  float scale = height / static_cast<float>(rows) / cell;
  // Cards may be a fifth smaller than their rows if all of them are visible then.
  const float fitting = view / (static_cast<float>(columns) * (c_narrowest + gap) - gap + sides);
  if (fitting < scale && fitting > 0.8f * scale) scale = fitting;
  m_AvailableUnitAttachPoint->SetLocalScale({scale, scale, 1});
  const float width = (view / scale - sides + gap) / static_cast<float>(columns) - gap;
  m_AvailableUnitGrid->SetCellSize({std::clamp(width, c_narrowest, c_widest), cell});
}

Routine ArsenalUI::FitToDisplayCR() {
  co_await EndOfFrame();  // waits for the new layout
  if (m_initialized) FitLibrary();
}

// The first time, the slots and the library are loaded at the end of the opening animation (Animator_OnIntroFinished).
Routine ArsenalUI::LoadArsenalCR() {
  const bool wasInitialized = m_initialized;
  m_loadingUnits = true;
  SetupTabs();
  ShowLibraryAndSeats(false);
  if (!LoadingScreen::IsShown()) co_await NextFrame();
  if (LoadingScreen::IsShown()) {
    OnCloseButtonClicked(false);
    co_return;
  }
  ShowLibraryAndSeats(true);
  if (wasInitialized) LoadSlots();
}

void ArsenalUI::ShowLibraryAndSeats(bool a_show) {
  UIUtils::SetActive(m_AvailableUnitScrollRect, a_show);
  UIUtils::SetActive(m_unitSlotParent, a_show);
}

void ArsenalUI::Animator_LoadEquippedUnits() {
  CreateSlots();
  ResetUnitSlots();
  RefreshSlotsData();
}
void ArsenalUI::Animator_OnIntroFinished() {
  LoadSlots();
}

void ArsenalUI::LoadSlots() {
  if (!m_loadingUnits || m_showingCrystals) return;
  Animator_LoadEquippedUnits();
  RefreshLibrary(true);
}

// --- Tabs ---

static void ShowTab(const Ref<SceneObject>& a_picked, const Ref<SceneObject>& a_other, bool a_isPicked, bool a_isOpen) {
  UIUtils::SetActive(a_picked, a_isPicked);
  UIUtils::SetActive(a_other, !a_isPicked && a_isOpen);
}

void ArsenalUI::SetupTabs() {
  if (m_isMoveModeTowerSwap) {
    ShowTab(m_troopsTabActive, m_troopsTabInactive, false, false);
    ShowTab(m_towerTabActive, m_towerTabInactive, true, false);
    ShowTab(m_artifactsTabActive, m_artifactsTabInactive, false, false);
    if (m_towerTabActive && m_troopsTabActive) m_towerTabActive->SetLocalPosition(m_troopsTabActive->LocalPosition());
    ShowNotifications(false);
    return;
  }
  const bool isScouting = Screens::Fight() && Screens::Fight()->IsScouting();
  const bool hasReceivedCrystal = CrystalServices::HasReceivedCrystal();
  const bool isArtifacts = m_currentTab == ArsenalTab::Artifacts;
  ShowTab(m_troopsTabActive, m_troopsTabInactive, m_currentTab == ArsenalTab::Units, true);
  ShowTab(m_towerTabActive, m_towerTabInactive, m_currentTab == ArsenalTab::Towers, !isScouting);
  ShowTab(m_artifactsTabActive, m_artifactsTabInactive, isArtifacts && !isScouting, hasReceivedCrystal && !isScouting);
  ShowNotifications(true);
}

static bool IsTabSeen(const Ref<SceneObject>& a_picked, const Ref<SceneObject>& a_other) {
  return (a_picked && a_picked->Active()) || (a_other && a_other->Active());
}

// UnitDetailsUI hides the title, which would otherwise show above the name of the unit.
void ArsenalUI::ShowTitle(bool a_show) {
  if (m_TitleText) UIUtils::SetActive(Ref<SceneObject>(m_TitleText->Owner().Parent()), a_show);
}
void ArsenalUI::OnUnitDetailsWindowClosed() {
  ShowNotifications(!m_isMoveModeTowerSwap);
}

void ArsenalUI::ShowNotifications(bool a_show) {
  const bool hasTroops = a_show && IsTabSeen(m_troopsTabActive, m_troopsTabInactive);
  const bool hasTowers = a_show && IsTabSeen(m_towerTabActive, m_towerTabInactive);
  const bool hasArtifacts = a_show && IsTabSeen(m_artifactsTabActive, m_artifactsTabInactive);
  UIUtils::SetActive(m_troopNotificationGO, hasTroops && HasTroopActions());
  UIUtils::SetActive(m_towerNotificationGO, hasTowers && HasTowerActions());
  UIUtils::SetActive(m_artifactNotificationGO, hasArtifacts && HasArtifactActions());
}

void ArsenalUI::RefreshView() {
  UIUtils::SetActive(m_slotBackgroundGO, !m_showingCrystals);
  UIUtils::SetActive(m_AvailableUnitScrollRect, !m_showingCrystals);
  UIUtils::SetActive(m_UnitSlotsGO, !m_showingCrystals);
  UIUtils::SetActive(m_crystalInventoryUI, m_showingCrystals);
  if (!m_showingCrystals) return;
  UIUtils::SetActive(m_TroopsFoundText, false);
  UIUtils::SetActive(m_TowersFoundText, false);
}

void ArsenalUI::InitCrystalArsenal(CitizenData* a_citizenData, bool a_animateOpen) {
  if (s_instance != this) return;
  m_loadCR.Stop();
  m_unitLoadCR.Stop();  // the library is rebuilt when the player switches back
  m_showingCrystals = true;
  m_currentTab = ArsenalTab::Artifacts;
  UpdateRadiatedPanelVisibility(0);
  SetupTabs();
  if (!m_crystalInventoryUI) {
    m_crystalInventoryUI = AssetCacher::Get().InstantiateComponent<CrystalInventoryUI>(m_crystalInventoryUITID,
                                                                                       m_arsenalCrystalParent.Get());
  }
  if (m_crystalInventoryUI) m_crystalInventoryUI->Init(this, a_citizenData);
  m_initialized = true;
  RefreshView();
  if (m_crystalInventoryUI && !a_animateOpen) m_crystalInventoryUI->AnimateCrystalReveal();
}

void ArsenalUI::MarkAllAsViewed() {
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) entry->SetAsViewed();
}

void ArsenalUI::SwitchToTroopManagement() {
  MarkAllAsViewed();
  const PlayerInstance* player = Current::Player();
  if (player) InitArsenal(ArsenalTab::Units, player->Army(), false, false, true, false);
}
void ArsenalUI::SwitchToTowerManagement() {
  MarkAllAsViewed();
  const PlayerInstance* player = Current::Player();
  if (player) InitArsenal(ArsenalTab::Towers, player->Town.Get(), false, false, true, false);
}
void ArsenalUI::SwitchToCrystalMangement() {
  SwitchToCrystalMangement(nullptr);
}
void ArsenalUI::SwitchToCrystalMangement(CitizenData* a_citizen) {
  MarkAllAsViewed();
  InitCrystalArsenal(a_citizen, false);
}

CrystalInventoryUI* ArsenalUI::CrystalInventory() const {
  return m_crystalInventoryUI.Get();
}

// --- For ArsenalTokenDragger, UnitDetailsUI and tutorials ---

void ArsenalUI::SetClickBlockerActive(bool a_active) {
  UIUtils::SetActive(m_unitClickBlocker, a_active);
}

void ArsenalUI::DraggingUnit(bool a_dragging) {
  m_dragginUnit = a_dragging;
  for (const Ref<Button>& button : {m_baseCloseButton, m_troopsTabBtn, m_towersTabBtn, m_artifactsTabBtn}) {
    UIUtils::SetInteractive(button, !a_dragging);
  }
}

void ArsenalUI::ShowHighlights(bool a_show) {
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) {
    if (!a_show || seat->IsEmpty()) seat->ShowHighlight(a_show);
  }
}

void ArsenalUI::ShowShade(bool a_show) {
  UIUtils::SetActive(m_bgShade, a_show);
}
void ArsenalUI::ShowExhausted(bool a_show) {
  ShowShade(a_show);
}

void ArsenalUI::ShowBaseLibrary(bool a_show) {
  if (!m_baseLibraryGO) return;
  UIUtils::SetActive(m_baseLibraryGO, a_show);
  if (a_show) {
    ScrollToEntry(0);
  } else {
    ClearSelection();
  }
  UIUtils::SetEnabled(m_blockWorldScript, a_show);
}

// Hides the library and the slots while UnitDetailsUI plays the animation of a level-up.
void ArsenalUI::OnInspectionShowUpgrade(bool a_showing) {
  const bool isLibraryShown = !a_showing && !m_showingCrystals;
  UIUtils::SetActive(m_UnitSlotsGO, isLibraryShown);
  UIUtils::SetActive(m_AvailableUnitScrollRect, isLibraryShown);
  UIUtils::SetActive(m_baseLibraryGO, !a_showing);
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) {
    if (seat->IsCitizen()) seat->RefreshCitizen();
    if (seat->GetTower()) seat->RefreshTower();
  }
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) entry->RefreshSelf();
}

// --- Closing ---

void ArsenalUI::OnCloseButtonClicked() {
  OnCloseButtonClicked(false);
}
void ArsenalUI::BackButtonClicked() {
  OnCloseButtonClicked(false);
}
void ArsenalUI::OnCloseButtonClicked(bool a_destroyImmediate) {
  if (m_showingCrystals && m_crystalInventoryUI) {
    if (m_crystalInventoryUI->IsSellMode()) return m_crystalInventoryUI->CloseSellScreen();
    UIManager* manager = UIManager::Instance();
    if (manager) manager->CloseUI(GameSettings::Screens().CrystalInspectionTID(), false);
  }
  if (a_destroyImmediate) {
    FinishClose();
  } else {
    BaseClose(true);
  }
}

// Stays open below the details of an exhausted unit, which need the arsenal to cleanse it when the shop closes.
void ArsenalUI::OnResourceBarClicked() {
  const InspectionScreens* inspection = Screens::Inspection();
  const UnitDetailsUI* details = inspection ? inspection->UnitDetails() : nullptr;
  if (!details || !details->Owner().GetInChildren<InspectionCleansePanelUI>()) OnCloseButtonClicked(false);
}

void ArsenalUI::FinishClose() {
  MarkAllAsViewed();
  ApplyAppearance();
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->ClickedInspectorCloseButton(0);
  const bool isInMoveMode = InputManager::HasInstance() && InputManager::Instance()->InMoveMode;
  if (isInMoveMode) UIUtils::SetActive(TownClientManager::UnitContainer, false);
  DestroySelf();
}

void ArsenalUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const TownClientManager* town = TownClientManager::Instance();
  if (!Screens::TownHUD() || !bar || !bar->TownNameplate() || !town) return;
  if (town->TownMode() == TownMode::Home && !Screens::IsMapOpen()) bar->TownNameplate()->UpdatePanel();
}

void ArsenalUI::OnDestroyed() {
  if (s_instance != this) return;
  ClearPoolData(true);
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) GameObjectPool::ReleaseToPool(seat.Get());
  OnClosed.Raise(this);
  s_instance = nullptr;
  if (TownHUDUI* hud = Screens::TownHUD()) hud->DisplayAchievementNotifications(0);
}

// --- Offers after levelling up a tower ---

void ArsenalUI::StartCheckingForDMOffers() {
  if (m_dmOfferCheckCR.Running()) return;
  m_boosterTemplate = nullptr;
  m_dmOfferCheckCR = Start(CheckForDMOffersCR());
}
void ArsenalUI::AllowedToShowDMOffer(bool a_allowed) {
  m_canShowDMOffer = a_allowed;
}
void ArsenalUI::StopCheckingForDMOffers() {
  m_dmOfferCheckCR.Stop();
}

Routine ArsenalUI::CheckForDMOffersCR() {
  for (int tries = 2; !HasDMOffer() && tries > 0; --tries) {
    co_await Seconds(1);
    QSMarketingManager* marketing = QSMarketingManager::Instance();
    if (!marketing) continue;
    marketing->CheckForDMOffers();
    marketing->UpdateCatalog();
  }
  co_await While([this] { return !m_canShowDMOffer; });
  // Offers are not shown in the town editor. DMOfferManager shows this one after the editor is closed.
  if (InputManager::HasInstance() && InputManager::Instance()->InMoveMode) co_return;
  CreatePreDMOfferUI(nullptr);
}

bool ArsenalUI::HasDMOffer() {
  const DMOfferManager* offers = DMOfferManager::Instance();
  const std::string offer = offers ? offers->GetUnviewedOfferId() : "";
  m_boosterTemplate = offer.empty() ? nullptr : DMBoosterManager::Get().GetBoosterFromOfferId(offer);
  return m_boosterTemplate != nullptr;
}

void ArsenalUI::CreatePreDMOfferUI(std::function<void()> a_onClosed) {
  const GameDataContainer* game = GameDataContainer::Instance();
  const auto settings = game ? As<DMOfferSettings>(game->DMOfferSettings()) : nullptr;
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* teaser = m_boosterTemplate && settings && canvas
                     ? canvas->LoadAndInstantiateTID<DMPreOfferUI>(settings->PreDMOfferUITID())
                     : nullptr;
  if (teaser) {
    teaser->Init(*m_boosterTemplate, std::move(a_onClosed));
  } else if (a_onClosed) {
    a_onClosed();
  }
}

}  // namespace qorv
