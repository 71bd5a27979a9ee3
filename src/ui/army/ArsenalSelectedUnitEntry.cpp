#include "ui/army/ArsenalSelectedUnitEntry.h"

#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/IconIdentifier.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/CommonLooks.h"

namespace qorv {

QORV_DESCRIBE(ArsenalSelectedUnitEntry) {
  QORV_FIELDS(m_PortraitImage, m_AddPromptGO, m_viewAnimator, m_deployCostText, m_gooCostIconGO, m_tokenEntry,
              m_baseLevelGO, m_progressBarPulseObject, m_radiationCleansedFX, m_slotButton, m_container, m_lockTootip,
              m_highlightObject, m_backPanel, m_lockedPanelTintColor, m_unitDragger, m_tiredShade);
  QORV_METHODS(ClickedOnSlot, EmitLockedQuestText);
}

static constexpr const char* c_radiated = "bIsRadiated";

ArsenalSelectedUnitEntry::ArsenalSelectedUnitEntry() = default;
ArsenalSelectedUnitEntry::~ArsenalSelectedUnitEntry() = default;

void ArsenalSelectedUnitEntry::OnCreated() {
  ClearDisplay();
}

// --- Content ---

void ArsenalSelectedUnitEntry::ClearOldData() {
  m_citizenData = nullptr;
  m_TowerUnitData = nullptr;
  ClearDisplay();
  SetToGrayScale(false);
}

void ArsenalSelectedUnitEntry::ClearDisplay() {
  if (m_PortraitImage) {
    m_PortraitImage->SetSprite(nullptr);
    m_PortraitImage->SetEnabled(false);
    UIUtils::SetActive(m_AddPromptGO, false);
  }
  ShowLevel(false);
  UIUtils::SetActive(m_progressBarPulseObject, false);
  if (m_tokenEntry) m_tokenEntry->ClearData();
  ShowCost(false, false, 0);
  SetLocked(false);
  UIUtils::SetBool(m_viewAnimator, c_radiated, false);
}

void ArsenalSelectedUnitEntry::LoadData(CitizenData* a_citizenData, bool a_locked, bool a_showExhaustion) {
  ClearOldData();
  m_showExhaustion = a_showExhaustion;
  m_citizenData = a_citizenData;
  SetLocked(a_locked);
  RefreshCitizen();
}

void ArsenalSelectedUnitEntry::RefreshCitizen() {
  if (m_citizenData) {
    const UnitTemplate& unit = *m_citizenData->Template();
    ShowCost(true, true, unit.DeploymentCost);
    ShowPortrait(unit.GetIcon());
    if (m_tokenEntry) m_tokenEntry->LoadCitizenData(m_citizenData.Get(), true, true, m_citizenData->IsNew());
  }
  ShowLevel(m_citizenData != nullptr);
  const bool hasNextLevel = m_citizenData && m_citizenData->GetRewardTokensToLevelUp() >= 0;
  UIUtils::SetActive(m_progressBarPulseObject, hasNextLevel && m_citizenData->HasTokensToLevelUp());
  UpdateRadiation();
}

void ArsenalSelectedUnitEntry::LoadData(DefenseTowerUnitData* a_tower) {
  ClearOldData();
  m_TowerUnitData = a_tower;
  RefreshTower();
}

void ArsenalSelectedUnitEntry::RefreshTower() {
  const Ref<TowerDataTemplate> type =
      m_TowerUnitData ? BuildingManager::Get().FindTowerData(m_TowerUnitData->TowerDataTemplateID) : nullptr;
  ShowCost(type != nullptr, false, 0);
  ShowLevel(m_TowerUnitData != nullptr);
  const bool isLocked = m_tokenEntry && !m_tokenEntry->IsUnlocked();
  if (m_tokenEntry && (m_TowerUnitData || !isLocked)) {
    m_tokenEntry->LoadDefenseTowerData(m_TowerUnitData.Get(), m_TowerUnitData && m_TowerUnitData->IsNew());
  }
  const PlayerInstance* player = Current::Player();
  const int32_t needed = type && player && player->Town ? m_TowerUnitData->GetRewardTokensToLevelUp(*player->Town) : -1;
  UIUtils::SetActive(m_progressBarPulseObject, needed >= 0 && m_TowerUnitData->UpgradeTokens >= needed);
  if (type) {
    ShowPortrait(type->GetInspectionIcon());
  } else {
    UIUtils::SetEnabled(m_PortraitImage, false);
    UIUtils::SetActive(m_AddPromptGO, !m_TowerUnitData && !isLocked);
  }
}

void ArsenalSelectedUnitEntry::LoadLockedTowerSlot(int32_t a_ndx) {
  ClearOldData();
  SetToGrayScale(true);
  if (m_tokenEntry) {
    m_tokenEntry->LoadDefenseTowerData(static_cast<DefenseTowerUnitData*>(nullptr), false);
    m_tokenEntry->LockTowerSlot(TownDataManager::Get().GetUnlockLevel(a_ndx));
  }
  UIUtils::SetActive(m_radiationCleansedFX, false);
}

void ArsenalSelectedUnitEntry::LoadData(BuildingInstance* a_building) {
  ClearOldData();
  m_buildingInstance = a_building;
  if (a_building) {
    ShowCost(true, false, 0);
    LoadData(a_building->AppearanceTemplate());
    if (m_tokenEntry) m_tokenEntry->LoadBuildingAppearanceTemplate(a_building->AppearanceTemplate());
  }
  ShowLevel(a_building);
}

void ArsenalSelectedUnitEntry::LoadData(BuildingAppearanceTemplate* a_buildingTemplate) {
  if (a_buildingTemplate) ShowPortrait(a_buildingTemplate->GetIcon());
}

int32_t ArsenalSelectedUnitEntry::GetUnitID() const {
  if (m_TowerUnitData) return m_TowerUnitData->TowerDataTemplateID;
  return m_citizenData ? m_citizenData->TemplateID() : -1;
}

// --- Display ---

void ArsenalSelectedUnitEntry::ShowPortrait(int32_t a_spriteTID) {
  if (!m_PortraitImage) return;
  m_PortraitImage->SetEnabled(true);
  SpriteDisplayData::UpdateImage(m_PortraitImage, a_spriteTID);
  UIUtils::SetActive(m_AddPromptGO, false);
}

void ArsenalSelectedUnitEntry::ShowCost(bool a_show, bool a_hasEnergy, int32_t a_cost) {
  if (!m_deployCostText) return;
  UIUtils::SetActive(m_deployCostText->Owner().Parent(), a_show);
  UIUtils::SetActive(m_gooCostIconGO, a_hasEnergy);
  const std::string text = a_hasEnergy ? std::to_string(a_cost) : "";
  UIUtils::SetMadlibArgs(m_deployCostText, LocSettings::GENERIC_NUMBER_MADLIB, text, true);
}

void ArsenalSelectedUnitEntry::SetToGrayScale(bool a_on) {
  if (m_amGray == a_on) return;
  m_amGray = a_on;
  if (!m_backPanel) return;
  const bool hasFlow = a_on && Screens::Looks();
  m_backPanel->SetMaterial(hasFlow ? Screens::Looks()->GrayMaterial() : nullptr);
  m_backPanel->SetColor(a_on ? m_lockedPanelTintColor : Color(1, 1, 1, 1));
}

Ref<Sprite> ArsenalSelectedUnitEntry::GetPortrait() const {
  return m_PortraitImage ? m_PortraitImage->GetSprite() : nullptr;
}

void ArsenalSelectedUnitEntry::SetLocked(bool a_locked) {
  m_locked = a_locked;
  UIUtils::SetActive(m_lockTootip, a_locked);
}

void ArsenalSelectedUnitEntry::EmitLockedQuestText() {
  LocalizationText* name = m_citizenData ? m_citizenData->Template()->DisplayName() : nullptr;
  if (!m_lockTootip || !name) return;
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", name->Text());
  m_lockTootip->EmitTooltipWithMadlibs(arguments);
}

ArsenalUI* ArsenalSelectedUnitEntry::ArsenalUI() const {
  return m_tokenEntry ? m_tokenEntry->ArsenalUI() : nullptr;
}
void ArsenalSelectedUnitEntry::SetArsenalUI(qorv::ArsenalUI* a_arsenal) {
  if (m_tokenEntry) m_tokenEntry->SetArsenalUI(a_arsenal);
}

void ArsenalSelectedUnitEntry::SetSelected(bool a_selected) {
  if (m_tokenEntry) m_tokenEntry->SetSelected(a_selected);
}

void ArsenalSelectedUnitEntry::ShowHighlight(bool a_show) {
  UIUtils::SetBool(m_viewAnimator, "Highlight", a_show);
  if (!m_amGray) UIUtils::SetActive(m_highlightObject, a_show);
}

void ArsenalSelectedUnitEntry::Slam() {
  UIUtils::SetTrigger(m_viewAnimator, "tSlam");
}

void ArsenalSelectedUnitEntry::ShowLevel(bool a_show) {
  UIUtils::SetActive(m_baseLevelGO, a_show);
}

// --- Exhaustion ---

void ArsenalSelectedUnitEntry::UpdateRadiation() {
  SetRadiatedObject(PlayerExhaustionData::IsExhausted(m_citizenData.Get()));
}

void ArsenalSelectedUnitEntry::SetRadiatedObject(bool a_enable) {
  UIUtils::SetBool(m_viewAnimator, c_radiated, m_showExhaustion && a_enable);
  UIUtils::SetActive(m_tiredShade, ArsenalUI() && ArsenalUI()->RequiresRestedUnits());
}

bool ArsenalSelectedUnitEntry::IsShowingRadiation() const {
  return UIUtils::GetBool(m_viewAnimator, c_radiated) || (m_tokenEntry && m_tokenEntry->IsShowingRadiation());
}

void ArsenalSelectedUnitEntry::TriggerRadiationCleansedFX() {
  UIUtils::SetActive(m_radiationCleansedFX, true);
  UIUtils::SetBool(m_viewAnimator, c_radiated, false);
}

}  // namespace qorv
