#include "ui/combat/BattleSquadEntry.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/IconIdentifier.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorld_Level.h"
#include "ui/combat/UnitTypeDetails.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/flow/CommonLooks.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/PowerButtons.h"

namespace qorv {

QORV_DESCRIBE(BattleSquadEntry) {
  QORV_FIELDS(m_portraitIcon, m_greyPortraitIcon, m_levelPanel, m_levelText, m_deployCostText, m_deployEnergyIcon,
              m_highlight_Ready, m_highlight_NotReady, m_powerAttachPoint, m_infoButtonObj, m_backgroundImage,
              m_animator, m_lockObject, m_radiatedObject, m_cleanseRadiationFX, m_efficiencyGO, m_efficiencyFill,
              m_citNameText, m_activePowerInfoBtn, m_unitTypeDetails, m_defaultMaterial, m_foeColor, m_powerTID);
  QORV_METHODS(ClickOnArmyElement, ShowClickAllBlocker);
}

static constexpr float c_nameFade = 0.15f;  // seconds
static constexpr int32_t c_pooledPowers = 4;

BattleSquadEntry::BattleSquadEntry() = default;
BattleSquadEntry::~BattleSquadEntry() = default;

// --- Lifecycle ---

void BattleSquadEntry::OnCreated() {
  if (m_citNameText) m_citNameText->FadeTo(0, 0);
  SetAvailableGooLevel(10);
  SetGrayscale(false, true);
  if (m_backgroundImage) m_button = m_backgroundImage->Get<Button>();
}

void BattleSquadEntry::OnEnabled() {
  if (CombatManager* combat = Current::Combat())
    combat->OnCurrentStageChanged.Add(this, &BattleSquadEntry::OnStageChanged);
  CheckInteractiveState();
}

void BattleSquadEntry::OnDisabled() {
  CombatManager* combat = Current::Combat();
  if (combat) combat->OnCurrentStageChanged.Remove(this, &BattleSquadEntry::OnStageChanged);
  if (!combat || !combat->InCombat()) DestroyAbilityButton();
}

void BattleSquadEntry::OnDestroyed() {
  DestroyAbilityButton();
}

// --- Content ---

void BattleSquadEntry::ShowParts(bool a_show) {
  for (const Ref<Picture>& part : {m_portraitIcon, m_greyPortraitIcon, m_levelPanel, m_deployEnergyIcon}) {
    UIUtils::SetActive(part, a_show);
  }
  UIUtils::SetActive(m_deployCostText, a_show);
}

void BattleSquadEntry::ShowUnit(const UnitTemplate& a_template, int32_t a_level) {
  ShowParts(true);
  SpriteDisplayData::UpdateImage(m_portraitIcon, a_template.GetIcon());
  SpriteDisplayData::UpdateImage(m_greyPortraitIcon, a_template.GetIcon());
  if (m_levelPanel) m_levelPanel->SetColor(RarityTint(a_template.Rarity));
  if (m_levelText) m_levelText->SetText(std::to_string(a_level));
  m_energyCost = a_template.DeploymentCost;
  if (m_deployCostText) m_deployCostText->SetText(std::to_string(m_energyCost));
}

void BattleSquadEntry::LoadCitizenData(CitizenData* a_citizen, const std::vector<int32_t>& /*a_towers*/,
                                       int32_t a_slotNumber) {
  m_citizenData = a_citizen;
  m_replayUnitTemplate = nullptr;
  DestroyAbilityButton();
  if (a_citizen) {
    const UnitTemplate& unit = *a_citizen->Template();
    ShowUnit(unit, a_citizen->Level());
    UIUtils::SetActive(m_infoButtonObj, Screens::Fight() && Screens::Fight()->IsScouting());
    if (m_citNameText) m_citNameText->SetText(unit.DisplayName() ? unit.DisplayName()->Text() : "");
    UIUtils::SetActive(m_activePowerInfoBtn, unit.ActivePowerTID != 0);
    if (m_unitTypeDetails) {  // also if no towers are known, because the info button opens it
      m_unitTypeDetails->SetupUnitVsTowersRecommendations(a_citizen->Template());
      m_unitTypeDetails->SetCrystalSetDetails(a_citizen);
    }
    ShowLock(a_slotNumber);
  } else {
    ShowParts(false);
    UIUtils::SetActive(m_infoButtonObj, false);
    UIUtils::SetActive(m_activePowerInfoBtn, false);
  }
  UpdateEfficiencyBar();
  if (m_powerTID != 0) PrefillHelper::CacheAndPrefill(m_powerTID, c_pooledPowers);
}

// A quest may lock its unit into a slot.
void BattleSquadEntry::ShowLock(int32_t a_slotNumber) {
  const TownArmyList* army = Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr;
  const bool isLocked = army && army->IsSlotLocked(a_slotNumber);
  UIUtils::SetActive(m_lockObject, isLocked);
  IconIdentifier* tooltip = isLocked && m_lockObject ? m_lockObject->GetInChildren<IconIdentifier>(true) : nullptr;
  LocalizationText* name = m_citizenData->Template()->DisplayName();
  if (!tooltip || !name) return;
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", name->Text());
  tooltip->SetMadlibs(arguments);
}

void BattleSquadEntry::LoadReplayCitizenTemplate(UnitTemplate* a_template, int32_t a_level, int32_t /*a_slotNumber*/) {
  m_citizenData = nullptr;
  m_replayUnitTemplate = a_template;
  DestroyAbilityButton();
  ShowUnit(*a_template, a_level);
  if (m_backgroundImage) m_backgroundImage->SetColor(m_foeColor);
  UIUtils::SetActive(m_infoButtonObj, false);
  if (m_citNameText) m_citNameText->SetText("");
  UIUtils::SetActive(m_activePowerInfoBtn, false);
  UIUtils::SetActive(m_lockObject, false);
  UpdateEfficiencyBar();
  auto* group = Owner().GetOrAdd<FadeGroup>();
  group->SetInteractive(false);
  group->SetBlocksHits(false);
}

void BattleSquadEntry::UpdateEfficiencyBar() {
  CrystalServices::ShowEfficiencyBar(m_efficiencyGO, m_efficiencyFill, m_citizenData.Get());
}

void BattleSquadEntry::SetRadiated(bool a_radiated) {
  if (m_radiatedObject && m_radiatedObject->Active() && !a_radiated) UIUtils::SetActive(m_cleanseRadiationFX, true);
  UIUtils::SetActive(m_radiatedObject, a_radiated);
}

// --- Energy ---

void BattleSquadEntry::SetAvailableGooLevel(float a_energy) {
  if (!m_greyPortraitIcon) return;
  const auto cost = static_cast<float>(m_energyCost);
  m_greyPortraitIcon->SetFillAmount(m_energyCost == 0 ? 0 : 1 - std::min(cost, a_energy) / cost);
}

void BattleSquadEntry::PlayerEnergyUpdate(int32_t a_energy, bool a_startingCombat) {
  const TownClientManager* town = TownClientManager::Instance();
  if (!a_startingCombat && m_isGreyscale && a_energy >= m_energyCost && town && AudioManager::HasInstance()) {
    AudioManager::Instance()->Play(Selected() ? town->m_selectedUnitAvailableSound : town->m_unitAvailableSound);
  }
  SetGrayscale(m_energyCost > a_energy, false);
}

void BattleSquadEntry::SetGrayscale(bool a_value, bool a_force) {
  if (a_value == m_isGreyscale && !a_force) return;
  m_isGreyscale = a_value;
  if (!m_deployEnergyIcon) return;
  if (m_backgroundImage) {
    m_backgroundImage->SetMaterial(a_value && Screens::Looks() ? Ref<Material>(Screens::Looks()->GrayMaterial())
                                                               : m_defaultMaterial);
  }
  if (Selected()) ShowFrame(true);
}

// --- Selection ---

bool BattleSquadEntry::Selected() const {
  return m_highlight_Ready && m_highlight_NotReady && (m_highlight_Ready->Active() || m_highlight_NotReady->Active());
}

void BattleSquadEntry::ShowFrame(bool a_show) {
  UIUtils::SetActive(m_highlight_Ready, a_show && !m_isGreyscale);
  UIUtils::SetActive(m_highlight_NotReady, a_show && m_isGreyscale);
}

void BattleSquadEntry::SetSelected(bool a_selected) {
  ShowFrame(a_selected);
  if (m_citNameText) m_citNameText->FadeTo(a_selected ? 1 : 0, c_nameFade);
  SetRaised(a_selected);
}

void BattleSquadEntry::SetRaised(bool a_raised) {
  UIUtils::SetBool(m_animator, "Selected", a_raised);
  UIUtils::SetBool(m_animator, "InitialSelection", true);
}

// Ignored during a drag, so that another finger cannot change which unit is deployed.
void BattleSquadEntry::ClickOnArmyElement() {
  if (Screens::Fight() && Screens::Fight()->UnitBeingDragged()) return;
  if (PowerButtons* powers = Screens::Powers()) powers->DeselectPower();
  if (FightScreens* fight = Screens::Fight()) fight->UpdateEnergyCostPreview(m_energyCost);
  del_SatBtnClicked.Raise(this);
}

// Disables the button during a drag. Otherwise, releasing the finger over the bar would select a unit.
void BattleSquadEntry::CheckInteractiveState() {
  const CombatManager* combat = Current::Combat();
  if (!combat || !combat->InCombat() || !InputManager::HasInstance()) return;
  const bool isDragging = InputManager::Instance()->ExternalDraggedObject() != nullptr;
  UIUtils::SetInteractive(m_button, !isDragging);
  BattleSquadPanel* bar = Screens::Fight() ? Screens::Fight()->ArmyBar() : nullptr;
  if (isDragging && bar) bar->NeedsButtonReset = true;
}

// --- Power ---

void BattleSquadEntry::ShowCitizenAbility() {
  if (!m_citizenData) return;
  UIUtils::SetActive(m_lockObject, false);
  ShowCitizenAbility(m_citizenData->Template()->ActivePowerTID);
}

void BattleSquadEntry::ShowCitizenAbility(int32_t a_powerTID) {
  if (!m_citizenData || m_abilityBntScript || m_powerTID == 0 || a_powerTID == 0) return;
  m_abilityBntScript = GameObjectPool::GetFromPool<CombatHUDAbilityButton>(m_powerTID);
  if (!m_abilityBntScript) return;
  SceneObject& button = m_abilityBntScript->Owner();
  button.SetActive(true);
  button.SetParent(m_powerAttachPoint.Get(), Keep::Local);
  m_abilityBntScript->SetBattleSquadEntry(this);
  m_abilityBntScript->Initialize(a_powerTID, m_citizenData->Template()->GetActivePowerIcon());
  if (PowerButtons* powers = Screens::Powers()) powers->AddPowerUI(m_abilityBntScript);
}

void BattleSquadEntry::DestroyAbilityButton() {
  if (!m_abilityBntScript) return;
  if (PowerButtons* powers = Screens::Powers()) powers->RemovePowerUI(m_abilityBntScript.Get());
  GameObjectPool::ReleaseToPool(m_abilityBntScript.Get());
  m_abilityBntScript = nullptr;
}

// --- Details that are only visible before the fight ---

void BattleSquadEntry::SetInfoButtonActive(bool a_active) {
  UIUtils::SetActive(m_infoButtonObj, a_active);
  if (!a_active) HideQuickDetails();
}

void BattleSquadEntry::ShowClickAllBlocker() {
  if (CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr) hud->ShowClickAllBlocker();
}

void BattleSquadEntry::HideQuickDetails() {
  UIUtils::SetActive(m_unitTypeDetails, false);
}

static void AnimateAway(const Ref<SceneObject>& a_object) {
  Animator* animator = a_object ? a_object->Get<Animator>() : nullptr;
  if (animator) {
    animator->SetEnabled(true);
  } else {
    UIUtils::SetActive(a_object, false);
  }
}

void BattleSquadEntry::HideLevelAndEffciency() {
  AnimateAway(m_efficiencyGO);
  if (m_levelPanel) AnimateAway(&m_levelPanel->Owner());
}

void BattleSquadEntry::HideLevel() {
  UIUtils::SetActive(m_levelPanel, false);
}

void BattleSquadEntry::PlayReveal() {
  UIUtils::Play(m_animator, "ArmyListElement_tutorial_02");
}

}  // namespace qorv
