#include "ui/guild/TokenActionsUI.h"

#include "client/town/TownClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/guild/TokenRequestPickerUI.h"

namespace qorv {

QORV_DESCRIBE(TokenActionsUI) {
  QORV_FIELDS(m_UseButton, m_UseButtonTooltipEmitter, m_InspectButton, m_UpgradeButtonGO, m_CleanseButton,
              m_RequestTokensButtonGO, m_cleanseButtonCostText, m_DeployGooIconGO, m_DeployCostTF, m_radiatedCoverImage,
              m_preventInspection);
  QORV_METHODS(OnInspectButton, OnUpgradeButton, OnRequestButton, OnCloseButton, OnEquipButton, OnCleanseClicked);
}

TokenActionsUI::TokenActionsUI() = default;
TokenActionsUI::~TokenActionsUI() = default;

// --- Content ---

void TokenActionsUI::ClearData() {
  DonationsReceivedTokenPanel::ClearData();
  m_bldgAppearanceTemplate = nullptr;
}

void TokenActionsUI::ShowCost(int32_t a_cost) {
  UIUtils::SetActive(m_DeployGooIconGO, a_cost >= 0);
  if (m_DeployCostTF) m_DeployCostTF->SetText(a_cost < 0 ? "" : std::to_string(a_cost));
}

void TokenActionsUI::LoadCitizenData(CitizenData* a_citizen, bool a_preventInspection, bool a_showExhaustion,
                                     bool a_isNew) {
  DonationsReceivedTokenPanel::LoadCitizenData(a_citizen, a_preventInspection, a_showExhaustion, a_isNew);
  UIUtils::SetActive(m_radiatedCoverImage, a_showExhaustion && PlayerExhaustionData::IsExhausted(a_citizen));
}
void TokenActionsUI::UpdateCitizenData(CitizenData* a_citizen, bool a_unused) {
  DonationsReceivedTokenPanel::UpdateCitizenData(a_citizen, a_unused);
  if (m_CitizenData) {
    ShowCost(m_CitizenData->Template()->DeploymentCost);
  } else if (m_LockedUnitTemplate) {
    SetSelected(false);
    SetRarity(static_cast<int32_t>(m_LockedUnitTemplate->Rarity));
    UIUtils::SetActive(m_levelRootGO, false);
    ShowLockedPortrait(m_LockedUnitTemplate->GetIcon());
  }
}

void TokenActionsUI::LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew) {
  DonationsReceivedTokenPanel::LoadDefenseTowerData(a_tower, a_isNew);
  ShowCost(-1);
  UIUtils::SetActive(m_radiatedCoverImage, false);
}
void TokenActionsUI::LoadDefenseTowerData(TowerDataTemplate* a_template) {
  ClearData();
  if (!a_template) return;
  m_towerDataTemplate = a_template;
  ShowCost(-1);
  UIUtils::SetActive(m_radiatedCoverImage, false);
  SetNameAndLevel(a_template->DisplayName->Text(), 0);
  SetSelected(false);
  SetRarity(static_cast<int32_t>(a_template->m_rarity));
  UIUtils::SetActive(m_levelRootGO, false);
  ShowLockedPortrait(a_template->GetInspectionIcon());
}

void TokenActionsUI::UpdateBuildingInfo(BuildingAppearanceTemplate* a_appearance) {
  if (!a_appearance || a_appearance != m_bldgAppearanceTemplate) return;
  SetNameAndLevel(a_appearance->m_displayName->Text(), -1);
  if (!m_RarityTintItems.empty()) UIUtils::SetActive(m_RarityTintItems.front(), false);
  if (!m_TowerData) UIUtils::SetActive(m_levelRootGO, false);
  RefreshSelection();
}

UnitTemplate* TokenActionsUI::GetCitizenTemplate() const {
  return m_CitizenData ? m_CitizenData->Template() : m_LockedUnitTemplate.Get();
}

// --- Buttons and their visibility ---

void TokenActionsUI::RefreshSelection() {
  DonationsReceivedTokenPanel::RefreshSelection();
  const TownClientManager* town = TownClientManager::Instance();
  const bool isHome = town && town->TownMode() == TownMode::Home;
  const bool canInspect = Selected() && !m_preventInspection;
  const bool canUpgrade = canInspect && isHome && IsFull();
  const bool showsInspect = canInspect && !canUpgrade && (m_CitizenData || m_TowerData);
  UIUtils::SetActive(m_UpgradeButtonGO, canUpgrade);
  UIUtils::SetActive(m_InspectButton, showsInspect);
  UIUtils::SetActive(m_RequestTokensButtonGO, m_tokenRequestView != nullptr);
  RefreshCleanseButton();

  const bool asks = m_RequestTokensButtonGO && m_RequestTokensButtonGO->Owner().Active();
  const bool isTired = m_CleanseButton && m_CleanseButton->Owner().Active();
  const FightScreens* fight = Screens::Fight();
  const auto place = fight ? fight->CombatLocation().Type : Location::LOCATIONTYPE{};
  const bool needsRested = fight && fight->IsScouting() &&
                           (place == Location::LOCATIONTYPE::SUPPLYRUN || place == Location::LOCATIONTYPE::EVENT);
  const bool canUse = (Selected() || canUpgrade) && !m_equipped && !(isTired && needsRested);
  UIUtils::SetActive(m_UseButton, !asks && (showsInspect || canUpgrade));
  UIUtils::SetInteractive(m_UseButton, canUse);
  UIUtils::SetActive(m_UseButtonTooltipEmitter, m_UseButton && !canUse);
}

void TokenActionsUI::RefreshCleanseButton() {
  const bool asks = m_RequestTokensButtonGO && m_RequestTokensButtonGO->Owner().Active();
  UIUtils::SetActive(m_CleanseButton, !asks && PlayerExhaustionData::IsExhausted(m_CitizenData.Get()));
  UIUtils::SetMadlibArgs(m_cleanseButtonCostText, LocSettings::GENERIC_NUMBER_MADLIB,
                         Value(PlayerExhaustionData::CleanseCost(m_CitizenData.Get())), true);
}

void TokenActionsUI::SetRequestButtonActive(bool a_active) {
  UIUtils::SetInteractive(m_RequestTokensButtonGO, a_active);
}

void TokenActionsUI::SetAsViewed() {
  if (m_TowerData && m_TowerData->IsNew()) {
    m_TowerData->SetIsNew(false);
    const auto action = New<MarkTowerAsViewedAction>();
    action->m_towerTemplateID = m_TowerData->TowerDataTemplateID;
    ServerActionManager::SendAction(action);
  }
  if (m_CitizenData && m_CitizenData->IsNew()) {
    m_CitizenData->SetIsNew(false);
    const auto action = New<MarkCitizenAsViewedAction>();
    action->m_citizenTemplateID = m_CitizenData->TemplateID();
    ServerActionManager::SendAction(action);
  }
}

void TokenActionsUI::OnInspectClicked() {
  if (!Screens::Inspection()) return;
  InspectionScreens& inspection = *Screens::Inspection();
  UnitDetailsUI* details = m_CitizenData ? inspection.ShowGenericInspectionPanel(m_CitizenData.Get(), true)
                           : m_LockedUnitTemplate
                               ? inspection.ShowGenericInspectionPanel(m_LockedUnitTemplate.Get(), true)
                           : m_TowerData         ? inspection.ShowGenericInspectionPanel(m_TowerData.Get())
                           : m_towerDataTemplate ? inspection.ShowGenericInspectionPanel(m_towerDataTemplate.Get())
                                                 : nullptr;
  if (details && m_tokenRequestView) {
    details->del_windowClosed = [picker = m_tokenRequestView] {
      if (picker) picker->RefreshCurrentUnit();
    };
    m_tokenRequestView->ShowTitle(false);
    m_tokenRequestView->ShowUnitActionsPopup(false);
  }
  SetAsViewed();
}

void TokenActionsUI::OnInspectButton() {
  if (m_tokenRequestView) OnInspectClicked();
}
void TokenActionsUI::OnRequestButton() {
  if (m_tokenRequestView) m_tokenRequestView->OnUnitActionRequestTokensClicked();
}
void TokenActionsUI::OnCloseButton() {
  if (m_tokenRequestView) m_tokenRequestView->ShowUnitActionsPopup(false);
}

}  // namespace qorv
