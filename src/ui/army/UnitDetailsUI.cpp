#include "ui/army/UnitDetailsUI.h"

#include <algorithm>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/sound/SoundGroup.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/game/Current.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArmyToken.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/DamageBoostData.h"
#include "ui/army/InspectionCleansePanelUI.h"
#include "ui/army/InspectionUpgradeUI.h"
#include "ui/army/SpeechBubbleUI.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/army/UnitDetailsStatEntryList.h"
#include "ui/army/XPViewUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/EquippedCrystalDetailsEntry.h"
#include "ui/crystals/EquippedCrystalsPanel.h"
#include "ui/crystals/InspectionUIArtifactPanel.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMPreOfferUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/widgets/ColorPulseAnimationHelper.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(UnitDetailsUI::Tab) {
  type.In<UnitDetailsUI>();
  QORV_FIELDS(Active, Inactive, ActiveTitle, InactiveTitle, ActiveIcon, InactiveIcon);
}
QORV_DESCRIBE(UnitDetailsUI) {
  QORV_FIELDS(m_tokensProgressBarText, m_tokensProgressBarFill, m_portraitImage3D, m_portraitImage2D, m_tokenView,
              m_NameTextField, m_UnitStatsTitleTextfield, m_UnitStatsTitleBGImageSwapper, m_UnitArtifactsTitleTextfield,
              m_LevelTextField, m_unitDescriptionText, m_xpProvided, m_RarityTintItems, m_inspectionUpgradeTID,
              m_artifactPanelTID, m_cleansePanelTID, m_unitTab, m_tabA, m_tabB, m_minionTab1, m_minionTab2,
              m_goonTabTitleLT, m_towerTabTitleLT, m_powerTabTitleLT, m_minionTabTitleLT, m_minionsTabTitleLT,
              m_goonTabSprite, m_towerTabSprite, m_powerTabSprite, m_minionTabSprite, m_upgradePanel, m_maxLevelPanel,
              m_xpIncreaseTooltip, m_notFoundText, m_upgradeBtn, m_showUpgradeInfoBtn, m_hideUpgradeInfoBtn,
              m_cannotUpgradeTooltipGO, m_currencyGO, m_upgradeCostText, m_upgradeImage, m_xpView, m_upgradeBtnText,
              m_needMoreTokensTooltip, m_nextLevelPreviewToggle, m_upgradePercentLT, m_statPanelRect,
              m_statPanelWithArtifactsPos, m_statPanelWithoutArtifactsPos, m_statsGridLayoutGroup, m_statIncreaseSounds,
              m_damageBoostDataTemplate, m_gooCostIcon, m_DeloyCostButton, m_DeployCostText, m_FactionIcon,
              m_TitleBarFactionIcon, m_useLargeFactionIcon, m_powerDetailsGO, m_powerDetailsTitle, m_powerDetailsIcon,
              m_powerDetailsDescription, m_minionDetailsGO, m_UnitIcon, m_NameText, m_LevelPlateText, m_descriptionText,
              m_levelUpgradeText, m_equippedCrystals, m_equippedCrystalDetails, m_artifactsNotActiveGO,
              m_artifactPanelParent, m_artifactButtonDisabledTooltipLT, m_colorPulseAnimator, m_cleansePanelParent,
              m_radiationCleansedFX, m_cleanseText, m_closeButton, m_clickBlockerObject, m_xpSprite,
              m_overlayResourceBars);
  QORV_METHODS(ClickedCloseButton, OnUnitTabClicked, OnTabAClicked, OnTabBClicked, OnMinionTab1Clicked,
               OnMinionTab2Clicked, ClickedShowUpgradeInfoButton, ClickedHideUpgradInfoButton, OnArtifactsNotActivated,
               OnXpClicked, OnLevelClicked, OnTokenBarClicked, OnGooCostClicked, OnFactionIconClicked, OnUpgradeClicked,
               ClickedLevelupAccept, ClickedDisabledLevelUpButton);
  type.Method("Animator_OnExitBegin", &Self::Animator_OnExitBegin).With(New<AwaitedCall>());
  QORV_METHODS(Animator_SetCloseButtonInteractive, Animator_ShowOnlyUpgradeableStats, Animator_UpdateStatValues);
  type.Method("Animator_ShowAllStats", &Self::Animator_ShowAllStats).With(New<AwaitedCall>());
  QORV_METHODS(Animator_UpdateTownXP, Animator_TapToFinish, Animator_UpdateDisplay, Animator_LevelUpComplete);
  type.Method("ResetTownXPLocation", &Self::ResetTownXPLocation).With(New<AwaitedCall>());
}

LogSubSystem& UnitDetailsUI::SubSys = LogSubSystem::Create("UnitDetailsUI", LogLevel::All);
Event<bool> UnitDetailsUI::OnShowUpgrade;

static constexpr float c_barTime = 0.25f;  // seconds

UnitDetailsUI::UnitDetailsUI()
    : m_upgradePercentLT(New<LocalizationText>("UnitManagement", "UpgradePercent")),
      m_statsList(std::make_unique<UnitDetailsStatEntryList>()) {}
UnitDetailsUI::~UnitDetailsUI() = default;

static void SetNumber(const Ref<LocalizedText>& a_label, int32_t a_number) {
  UIUtils::SetMadlibArgs(a_label, LocSettings::GENERIC_NUMBER_MADLIB, a_number, true);
}

// --- Opening and closing ---

void UnitDetailsUI::OnEnabled() {
  Super::OnEnabled();
  m_statsList->SetUIAndParent(this, m_statsGridLayoutGroup.Get());
  if (m_equippedCrystals) m_equippedCrystals->del_SetEffectsUpdated.Add(this, &UnitDetailsUI::OnSetEffectsUpdated);
  QorvShopUI::OnStoreOpen.Add(this, &UnitDetailsUI::OnStoreOpened);
  QorvShopUI::OnStoreClose.Add(this, &UnitDetailsUI::OnStoreClosed);
  InspectionUpgradeUI::OnUpgradeScreenComplete.Add(this, &UnitDetailsUI::OnUpgradeScreenComplete);
  DMPreOfferUI::OnClosed.Add(this, &UnitDetailsUI::OnOfferTeaserClosed);
  CrystalInspectionUI::del_CrystalUnequiped.Add(this, &UnitDetailsUI::OnCrystalUnequipped);
  m_processingUpgrade = false;
  Owner().MoveLast();
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->ShowTitle(false);
  if (InspectionScreens* inspection = Screens::Inspection()) {
    OnNextLevelStatsChanged(inspection->ShowingNextLevelStat());
    inspection->del_onShowingNextLevelStatsChanged.Add(this, &UnitDetailsUI::OnNextLevelStatsChanged);
  }
}

void UnitDetailsUI::OnDisabled() {
  Super::OnDisabled();
  if (m_equippedCrystals) m_equippedCrystals->del_SetEffectsUpdated.Remove(this, &UnitDetailsUI::OnSetEffectsUpdated);
  QorvShopUI::OnStoreOpen.Remove(this, &UnitDetailsUI::OnStoreOpened);
  QorvShopUI::OnStoreClose.Remove(this, &UnitDetailsUI::OnStoreClosed);
  InspectionUpgradeUI::OnUpgradeScreenComplete.Remove(this, &UnitDetailsUI::OnUpgradeScreenComplete);
  DMPreOfferUI::OnClosed.Remove(this, &UnitDetailsUI::OnOfferTeaserClosed);
  CrystalInspectionUI::del_CrystalUnequiped.Remove(this, &UnitDetailsUI::OnCrystalUnequipped);
  if (!SkipUIRendererCleanup && UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->CleanUp();
  const UnitDetailsUI* below = nullptr;  // the details opened from town or arsenal; may be this screen
  if (InspectionScreens* inspection = Screens::Inspection()) {
    inspection->del_onShowingNextLevelStatsChanged.Remove(this, &UnitDetailsUI::OnNextLevelStatsChanged);
    inspection->SetShowingNextLevelStat(false);
    below = inspection->UnitDetails();
  }
  const bool isTitleFree = !below || below == this || !below->Owner().Shown();
  if (ArsenalUI* arsenal = isTitleFree ? ArsenalUI::Instance() : nullptr) arsenal->ShowTitle(true);
  OnShowUpgrade.Raise(false);
  if (const auto callback = std::exchange(del_windowClosed, nullptr)) callback();
}

void UnitDetailsUI::OnFrame() {
  m_radiationCheckTimer += Clock::Step();
  if (m_radiationCheckTimer < 1) return;
  m_radiationCheckTimer -= 1;
  CheckExhaustion(m_showExhaustion);
}

void UnitDetailsUI::ClickedCloseButton() {
  if (!m_processingUpgrade) BaseClose(true);
}
void UnitDetailsUI::BackButtonClicked() {
  if (m_inspectionUpgradeUI && m_inspectionUpgradeUI->Owner().Shown()) {
    Animator_TapToFinish();
  } else {
    ClickedCloseButton();
  }
}
void UnitDetailsUI::Animator_OnExitBegin() {
  m_allowTownXPUpdate = true;
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(true, true, false);
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->OverlayAll(true, true, false);
}
void UnitDetailsUI::Animator_SetCloseButtonInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_closeButton, a_interactive);
}
void UnitDetailsUI::FinishClose() {
  m_statsList->DestroyEntries();
  Super::FinishClose();
}

void UnitDetailsUI::Hide() {
  Owner().SetActive(false);
}
void UnitDetailsUI::DestroyPopup() {
  Destroy(&Owner());
}
void UnitDetailsUI::TurnOnClickBlocker(bool a_on) {
  UIUtils::SetActive(m_clickBlockerObject, a_on);
}
bool UnitDetailsUI::ButtonsClicksEnabled() const {
  return !m_DeloyCostButton || m_DeloyCostButton->Interactive();
}

// --- Content ---

UnitTemplate* UnitDetailsUI::DisplayedUnit() const {
  return m_citizenTemplate.Get();
}
TowerDataTemplate* UnitDetailsUI::DisplayedTower() const {
  return m_towerTemplate.Get();
}
ArmyToken UnitDetailsUI::Displayed() const {
  return m_citizenTemplate ? ArmyToken(m_citizenData.Get(), m_citizenTemplate.Get())
                           : ArmyToken(m_displayingTower.Get(), m_towerTemplate.Get());
}

void UnitDetailsUI::PreparePanel() {
  m_statsList->DestroyEntries();
  if (m_tokenView) m_tokenView->Clear();
}

void UnitDetailsUI::ResetPanel() {
  const Ref<LocalizationText> nothing = LocSettings::Current().Nothing();
  for (const Ref<Visual>& label :
       {m_NameTextField, m_UnitStatsTitleTextfield, Ref<Visual>(m_UnitArtifactsTitleTextfield)}) {
    UIUtils::SetText(label, nothing);
  }
  if (nothing) UIUtils::SetMadlibArgs(m_LevelTextField, LocSettings::GENERIC_NUMBER_MADLIB, nothing->Text(), true);
  if (m_UnitStatsTitleBGImageSwapper) m_UnitStatsTitleBGImageSwapper->SetCurrentIndex(0);
  xpNeedsInitialSet = true;
  m_summonedCreature = nullptr;
  m_summonedCreature_Secondary = nullptr;
  m_summonedTower = nullptr;
  SetRarity(Enums::RARITY::STARTER);
  OnUnitTabClicked();
}

void UnitDetailsUI::SetRarity(Enums::RARITY a_rarity) {
  m_currentRarity = a_rarity;
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(GameSettings::Tokens().GetRarityColorTint(a_rarity));
  }
  if (m_UnitStatsTitleBGImageSwapper) m_UnitStatsTitleBGImageSwapper->SetCurrentIndex(static_cast<int32_t>(a_rarity));
}

void UnitDetailsUI::DisplayCitizen(CitizenData* a_citData, bool a_showExhaustion) {
  const Ref<CitizenData> citizen = a_citData;
  PreparePanel();
  ResetPanel();
  if (citizen) ShowUnit(citizen.Get(), citizen->Template(), a_showExhaustion);
}
void UnitDetailsUI::DisplayCitizen(UnitTemplate* a_CitTemplate, bool a_showExhaustion) {
  PreparePanel();
  if (a_CitTemplate) ShowUnit(nullptr, a_CitTemplate, a_showExhaustion);
  OnUnitTabClicked();
}

void UnitDetailsUI::ShowUnit(CitizenData* a_citizen, UnitTemplate* a_unit, bool a_showExhaustion) {
  m_citizenData = a_citizen;
  m_citizenTemplate = a_unit;
  m_displayingTower = nullptr;
  m_towerTemplate = nullptr;
  if (!a_unit) return;  // the content does not define this unit
  PrepareCrystals(*a_unit);
  if (a_unit->m_displayName) {
    UIUtils::SetMadlibArgs(m_UnitArtifactsTitleTextfield, "NAME", a_unit->m_displayName->Text(), true);
  }
  ShowKind();
  UpdateUnitAttributes(a_showExhaustion);
  BuildTabs();
}

void UnitDetailsUI::ShowKind() {
  const ArmyToken shown = Displayed();
  UIUtils::SetText(m_NameTextField, shown.Name());
  UIUtils::SetText(m_UnitStatsTitleTextfield, GameSettings::Tokens().GetTextForRarity(shown.Rarity()));
  UIUtils::SetText(m_unitDescriptionText, shown.Description());
  ShowPortrait(shown.Picture());
  SetRarity(shown.Rarity());
  if (m_tokenView) m_tokenView->Init(shown.Rarity());
}

void UnitDetailsUI::UpdateUnitAttributes(bool a_showExhaustion) {
  ShowLevel();
  CheckExhaustion(a_showExhaustion);
  BuildStats();
  if (!m_onlyShowingUpgradeable) m_statsList->EnableOnlyFromSameSource(nullptr);
  m_statsList->Sort();

  if (m_citizenData) {
    UIUtils::SetActive(m_upgradePanel, false);
    StartTokenBar(c_barTime, true, 0);
    if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->UpdateCitizen(m_citizenData.Get());
  } else {
    UIUtils::SetActive(m_maxLevelPanel, false);
    ShowAsNotFound();
  }
  const TownInstance* home = Current::PlayerTown();
  const TownData* town = home ? home->Data.Get() : nullptr;
  if (m_citizenTemplate && m_equippedCrystals && town && town->GetCitizenDataByID(m_citizenTemplate->UnitTemplateID)) {
    m_equippedCrystals->CreateCrystalSlots([this](auto* a_slot) { OnCrystalSlotClicked(a_slot); });
    LoadEquippedCrystals();
  }
}

// Displays the level and what the next one brings.
void UnitDetailsUI::ShowLevel() {
  const ArmyToken shown = Displayed();
  SetNumber(m_LevelTextField, shown.Level());
  UIUtils::SetActive(m_xpView, shown.IsAtLastLevel() || shown.Experience() > 0);
  UIUtils::SetActive(m_nextLevelPreviewToggle, !shown.IsAtLastLevel());
  if (!m_xpProvided || !m_allowTownXPUpdate || !shown.IsOwned()) return;
  m_xpProvidedValue = std::max(shown.Experience(), 0);
  SetNumber(m_xpProvided, m_xpProvidedValue);
  UIUtils::SetActive(m_xpProvided, true);
}

void UnitDetailsUI::ShowAsNotFound() {
  UIUtils::SetActive(m_upgradePanel, false);
  if (!m_tokensProgressBarText) return;
  UIUtils::SetActive(m_tokensProgressBarText->Owner().Parent(), true);
  UIUtils::SetText(m_tokensProgressBarText, m_notFoundText);
  m_tokensProgressBarFill->SetFillAmount(0);
}

void UnitDetailsUI::DisplayTower(DefenseTowerUnitData* a_tower) {
  ShowTower(a_tower, a_tower ? BuildingManager::Get().FindTowerData(a_tower->TowerDataTemplateID).Get() : nullptr);
}
void UnitDetailsUI::DisplayTower(TowerDataTemplate* a_towerTemplate) {
  ShowTower(nullptr, a_towerTemplate);
}

void UnitDetailsUI::DisplayBuilding(BuildingRenderBehavior* a_building) {
  auto* tower = a_building ? As<TowerDataTemplate>(a_building->Template()) : nullptr;
  if (tower) DisplayAsOwned(*tower);
}

void UnitDetailsUI::DisplayAsOwned(UnitTemplate& a_unit) {
  const TownInstance* home = Current::PlayerTown();
  const TownData* town = home ? home->Data.Get() : nullptr;
  CitizenData* owned = town ? town->GetCitizenDataByID(a_unit.UnitTemplateID) : nullptr;
  owned ? DisplayCitizen(owned, false) : DisplayCitizen(&a_unit, false);
}
void UnitDetailsUI::DisplayAsOwned(TowerDataTemplate& a_tower) {
  const TownInstance* home = Current::PlayerTown();
  const TownData* town = home ? home->Data.Get() : nullptr;
  DefenseTowerUnitData* owned = town ? town->GetTowerDataByID(a_tower.TemplateID) : nullptr;
  owned ? DisplayTower(owned) : DisplayTower(&a_tower);
}

void UnitDetailsUI::ShowTower(DefenseTowerUnitData* a_tower, TowerDataTemplate* a_template) {
  const Ref<DefenseTowerUnitData> tower = a_tower;
  const Ref<TowerDataTemplate> shown = a_template;
  ResetPanel();
  PreparePanel();
  m_citizenData = nullptr;
  m_citizenTemplate = nullptr;
  m_displayingTower = tower;
  m_towerTemplate = shown;
  UIUtils::SetActive(m_equippedCrystals, false);
  if (m_statPanelRect) m_statPanelRect->SetAt(m_statPanelWithoutArtifactsPos);
  if (!shown) return;

  ShowKind();
  UpdateTowerDisplay();
  BuildTabs();
}

void UnitDetailsUI::UpdateTowerDisplay() {
  ShowLevel();
  ShowCleansePanel(false);
  BuildStats();
  if (m_displayingTower) {
    UIUtils::SetActive(m_upgradePanel, true);
    StartTokenBar(c_barTime, true, 0);
    if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->UpdateTower(m_displayingTower.Get());
  } else {
    ShowAsNotFound();
  }
}

void UnitDetailsUI::UpdateDisplayed() {
  if (m_citizenTemplate) {
    UpdateUnitAttributes(m_showExhaustion);
  } else if (m_towerTemplate) {
    UpdateTowerDisplay();
  }
}

void UnitDetailsUI::ShowUpgrade(UnitTemplate* /*a_unit*/, int32_t /*a_level*/, bool /*a_show*/) {
  UIUtils::SetActive(m_levelUpgradeText, true);
}
void UnitDetailsUI::ShowUpgrade(TowerDataTemplate* /*a_tower*/, int32_t /*a_level*/, bool /*a_show*/) {
  UIUtils::SetActive(m_levelUpgradeText, true);
}

// --- Portrait ---

void UnitDetailsUI::ShowPortrait(int32_t a_icon) {
  UIUtils::SetActive(m_portraitImage2D, !m_portraitImage3D);
  if (m_portraitImage3D) {
    Start(PortraitCR());
  } else {
    SpriteDisplayData::UpdateImage(m_portraitImage2D, a_icon);
  }
}

void UnitDetailsUI::ShowPortraits(bool a_show) {
  UIUtils::SetActive(m_portraitImage3D, a_show);
  if (m_inspectionUpgradeUI) m_inspectionUpgradeUI->ShowPortrait(a_show);
}

// Hides the portrait for one frame, because it still shows the previous unit or tower.
Routine UnitDetailsUI::PortraitCR() {
  if (!m_portraitImage3D) co_return;
  ShowPortraits(false);
  co_await NextFrame();
  ShowPortraits(true);
  if (!UIRenderTextureCamera::HasInstance()) co_return;
  UIRenderTextureCamera* camera = UIRenderTextureCamera::Instance();
  if (m_towerTemplate) {
    camera->SetupUnitView(m_towerTemplate.Get(), false, false);
  } else {
    camera->SetupUnitView(m_citizenTemplate.Get(), true, false, false);
  }
}

// --- Tabs ---

static void ShowTab(const UnitDetailsUI::Tab& a_tab, bool a_isPicked) {
  UIUtils::SetActive(a_tab.Active, a_isPicked);
  UIUtils::SetActive(a_tab.Inactive, !a_isPicked);
}
static void HideTab(const UnitDetailsUI::Tab& a_tab) {
  UIUtils::SetActive(a_tab.Active, false);
  UIUtils::SetActive(a_tab.Inactive, false);
}
static void NameTab(const UnitDetailsUI::Tab& a_tab, const Ref<LocalizationText>& a_title, const Ref<Sprite>& a_icon) {
  UIUtils::SetText(a_tab.ActiveTitle, a_title);
  UIUtils::SetText(a_tab.InactiveTitle, a_title);
  if (a_tab.ActiveIcon) a_tab.ActiveIcon->SetSprite(a_icon);
  if (a_tab.InactiveIcon) a_tab.InactiveIcon->SetSprite(a_icon);
}

void UnitDetailsUI::BuildTabs() {
  SetStatSource(StatSource::Unit);
  ShowTab(m_unitTab, true);
  const bool isUnit = m_citizenTemplate != nullptr;
  NameTab(m_unitTab, isUnit ? m_goonTabTitleLT : m_towerTabTitleLT, isUnit ? m_goonTabSprite : m_towerTabSprite);
  for (const Tab* tab : {&m_tabA, &m_tabB, &m_minionTab1, &m_minionTab2}) HideTab(*tab);

  if (m_hasPower) {
    ShowTab(m_tabA, false);
    NameTab(m_tabA, m_powerTabTitleLT, m_powerTabSprite);
  }
  if (m_numMinions == 0) return;
  if (m_hasPower && (m_numMinions > 1 || m_summonedCreature_Secondary)) {
    ShowTab(m_minionTab1, false);
    ShowTab(m_minionTab2, false);
    return;
  }
  const bool hasTwo = !m_hasPower && m_numMinions >= 2 && m_summonedCreature_Secondary;
  if (!m_hasPower) {
    ShowTab(m_tabA, false);
    NameTab(m_tabA, m_minionTabTitleLT, m_minionTabSprite);
  }
  if (m_hasPower || hasTwo) {
    ShowTab(m_tabB, false);
    NameTab(m_tabB, m_minionTabTitleLT, m_minionTabSprite);
  }
}

void UnitDetailsUI::SetStatSource(StatSource a_source) {
  m_currStatSource = a_source;
  m_statsList->SetCurrentStatSource(a_source);
}

void UnitDetailsUI::SelectTab(const Tab& a_tab, StatSource a_source) {
  ShowTab(m_unitTab, false);
  ShowTab(a_tab, true);
  for (const Tab* tab : {&m_tabA, &m_tabB, &m_minionTab1, &m_minionTab2}) {
    const bool isSeen = (tab->Active && tab->Active->Active()) || (tab->Inactive && tab->Inactive->Active());
    if (isSeen && tab != &a_tab) ShowTab(*tab, false);
  }
  SetStatSource(a_source);
  UIUtils::SetActive(m_unitDescriptionText, a_source == StatSource::Unit);
  UIUtils::SetActive(m_powerDetailsGO, a_source == StatSource::Power);
  UIUtils::SetActive(m_minionDetailsGO, a_source == StatSource::Minion || a_source == StatSource::Minion2);
  m_statsList->EnableOnlyFromSameSource(nullptr);
  ClickedHideUpgradInfoButton();
}

void UnitDetailsUI::OnUnitTabClicked() {
  SelectTab(m_unitTab, StatSource::Unit);
}
void UnitDetailsUI::OnTabAClicked() {
  SelectTab(m_tabA, m_hasPower ? StatSource::Power : StatSource::Minion);
  ShowMinion(m_summonedCreature.Get(), m_summonedCreatureLevel);
}
void UnitDetailsUI::OnTabBClicked() {
  const bool isFirst = m_hasPower || m_numMinions == 1;
  SelectTab(m_tabB, isFirst ? StatSource::Minion : StatSource::Minion2);
  if (!isFirst) ShowMinion(m_summonedCreature_Secondary.Get(), m_summonedCreatureLevel_Secondary);
}
void UnitDetailsUI::OnMinionTab1Clicked() {
  SelectTab(m_minionTab1, StatSource::Minion);
  ShowMinion(m_summonedCreature.Get(), m_summonedCreatureLevel);
}
void UnitDetailsUI::OnMinionTab2Clicked() {
  SelectTab(m_minionTab2, StatSource::Minion2);
  ShowMinion(m_summonedCreature_Secondary.Get(), m_summonedCreatureLevel_Secondary);
}

// --- Preview of the next level ---

void UnitDetailsUI::ClickedShowUpgradeInfoButton() {
  if (Screens::Inspection() && !Displayed().IsAtLastLevel()) Screens::Inspection()->SetShowingNextLevelStat(true);
}
void UnitDetailsUI::ClickedHideUpgradInfoButton() {
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->SetShowingNextLevelStat(false);
}
void UnitDetailsUI::OnNextLevelStatsChanged(bool a_showing) {
  UIUtils::SetActive(m_showUpgradeInfoBtn, !a_showing);
  UIUtils::SetActive(m_hideUpgradeInfoBtn, a_showing);
  m_statsList->ShowingNextUpgradeStatsChanged(a_showing);
}

// --- Explanations ---

namespace {

struct Bubble {
  bool isAbove;
  bool isToTheRight;
  Ref<LocalizationText> title;
  Ref<LocalizationText> description;
};

// Opens a speech bubble at the tapped element.
void Explain(const Bubble& a_bubble, const Ref<Sprite>& a_icon = nullptr, const Ref<MadlibBlock>& a_words = nullptr) {
  const SceneObject* tapped = Pointers::Selected();
  if (!tapped || !tapped->Rect()) return;
  SpeechBubbleUI::EmitSpeechBubblePopup(tapped->Rect(), a_bubble.isAbove, a_bubble.isToTheRight, a_bubble.title,
                                        a_bubble.description, a_icon, a_words);
}

}  // namespace

void UnitDetailsUI::OnXpClicked() {
  const auto& description =
      m_citizenTemplate ? GameSettings::Screens().XpDescText() : GameSettings::Screens().XpTowerDescText();
  Explain({true, true, GameSettings::Screens().XpTitleText(), description}, m_xpSprite);
}
void UnitDetailsUI::OnLevelClicked() {
  const auto& description =
      m_citizenTemplate ? GameSettings::Screens().LevelDescText() : GameSettings::Screens().LevelTowerDescText();
  Explain({true, true, GameSettings::Screens().LevelTitleText(), description});
}
void UnitDetailsUI::OnTokenBarClicked() {
  Explain({true, true, GameSettings::Screens().TokenTitleText(), GameSettings::Screens().TokenDescText()});
}
void UnitDetailsUI::OnGooCostClicked() {
  const auto& description =
      m_citizenTemplate ? GameSettings::Screens().GooCostDescText() : GameSettings::Screens().GooCostTowerDescText();
  Explain({false, true, GameSettings::Screens().GooCostTitleText(), description});
}
void UnitDetailsUI::OnFactionIconClicked() {
  const auto& description =
      m_citizenTemplate ? GameSettings::Screens().FactionDescText() : GameSettings::Screens().FactionTowerDescText();
  const auto words = New<MadlibBlock>();
  if (LocalizationText* name = GameSettings::Tokens().GetTextForFaction(Displayed().Faction()))
    words->AddArg("FACTION", name->Text());
  Explain({false, false, GameSettings::Screens().FactionTitleText(), description}, nullptr, words);
}
void UnitDetailsUI::OnUpgradeClicked() {
  if (!Displayed()) return;
  Explain({false, true,
           m_citizenTemplate ? GameSettings::Screens().UnitUpgradeTitleText()
                             : GameSettings::Screens().TowerUpgradeTitleText(),
           nullptr});
}

// --- Shop and offers above this screen ---

void UnitDetailsUI::OnStoreOpened() {
  ClickedHideUpgradInfoButton();
  ShowPortraits(false);  // the shop uses the same camera
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(false, false, false);
}
void UnitDetailsUI::OnStoreClosed() {
  UpdateDisplayed();  // the player may have bought tokens
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(true, true, true);
  ShowPortraits(true);
  if (!UIRenderTextureCamera::HasInstance()) return;
  UIRenderTextureCamera* camera = UIRenderTextureCamera::Instance();
  if (m_citizenTemplate) {
    camera->SetupUnitView(m_citizenTemplate.Get(), true, false, false);
  } else if (m_towerTemplate) {
    camera->SetupUnitView(m_towerTemplate.Get(), true, false);
  }
}

void UnitDetailsUI::OnOfferTeaserClosed() {
  const PlayerData* player = PlayerData::Current();
  ArsenalUI* arsenal = ArsenalUI::Instance();
  if (player && player->SystemStatus && player->SystemStatus->m_dmOffersEnabled) {
    if (arsenal) arsenal->CloseUI(false);
    CloseUI(false);
    return;
  }
  Start(PortraitCR());
  if (arsenal) arsenal->AllowedToShowDMOffer(false);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(true, true, false);
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->OverlayAll(true, true, false);
}

}  // namespace qorv
