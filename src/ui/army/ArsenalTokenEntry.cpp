#include "ui/army/ArsenalTokenEntry.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "ui/army/ArmyToken.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/flow/InspectionScreens.h"

namespace qorv {

QORV_DESCRIBE(ArsenalTokenEntry) {
  QORV_FIELDS(m_normalPortrait, m_radiatedPortrait, m_lockedPortrait, m_RarityTintItems, m_commonBG, m_DeployGooIconGO,
              m_DeployCostTF, m_newGOTID, m_newGOParent, m_container, m_maxLevelIconObject, m_unitDragger,
              m_backsideImage, m_arsenalAnimator, m_highlight, m_factionImage, m_levelRootGO, m_levelData,
              m_LevelProgressTF, m_levelFillImage, m_constantFillPulse, m_levelUpAvailableTag, m_efficiencyGO,
              m_efficiencyFill, m_LockIcon, m_notFoundText, m_unlockRankText, m_radiatedCoverImage,
              m_radiationCleansedFX, m_towerCountGO, m_towerCountText, m_nameText);
  QORV_METHODS(OnClick, OnCleanseClicked);
}

ArsenalTokenEntry::ArsenalTokenEntry() = default;
ArsenalTokenEntry::~ArsenalTokenEntry() = default;

void ArsenalTokenEntry::OnCreated() {
  SetSelected(false);
}
void ArsenalTokenEntry::OnDisabled() {
  FinishSwapMove();
}

// --- Owned units ---

void ArsenalTokenEntry::LoadCitizenData(CitizenData* a_citData, bool /*a_preventInspection*/, bool a_showExhaustion,
                                        bool a_isNew) {
  ClearData();
  Init(a_citData);
  m_showExhaustion = a_showExhaustion;
  if (!a_citData) return;
  ShowCost(true);
  UIUtils::SetActive(m_radiationCleansedFX, false);
  m_CitizenData = a_citData;
  m_isNew = a_isNew;
  SetRadiated(a_showExhaustion && PlayerExhaustionData::IsExhausted(a_citData));
  UIUtils::SetActive(m_radiatedCoverImage, m_radiated);
  UpdateCitizenData();
}

void ArsenalTokenEntry::UpdateCitizenData() {
  SetSelected(false);
  UIUtils::SetText(m_DeployCostTF, LocSettings::Current().GenericNumber());
  UIUtils::SetMadlibArgs(m_DeployCostTF, LocSettings::GENERIC_NUMBER_MADLIB, m_CitizenData->Template()->DeploymentCost,
                         true);
  ShowOwned();
  CrystalServices::ShowEfficiencyBar(m_efficiencyGO, m_efficiencyFill, m_CitizenData.Get());
}

void ArsenalTokenEntry::ShowOwned() {
  const ArmyToken token = Token();
  ListenToTokenChanges(true);
  ShowFaction(token.Faction());
  SetNameAndLevel(token.Name().Get(), token.Level());
  SetRarity(static_cast<int32_t>(token.Rarity()));
  SetLevelProgressBars(token.Held(), token.Needed(), token.Rarity());
  SetPortraitImage(token.Picture());
  EnableNewObject(m_isNew);
  UIUtils::SetActive(m_unlockRankText, false);
  UIUtils::SetActive(m_notFoundText, false);
  ShowBackside(!token.IsUnit());
  m_initialized = true;
}

// --- Owned towers ---

void ArsenalTokenEntry::LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew) {
  ClearData();
  Init(a_tower, false);
  if (!a_tower) return;
  m_isNew = a_isNew;
  m_TowerData = a_tower;
  m_towerDataTemplate = BuildingManager::Get().FindTowerData(a_tower->TowerDataTemplateID);
  if (!m_towerDataTemplate || !Current::PlayerTown()) return;
  ShowCost(false);
  UIUtils::SetActive(m_radiatedCoverImage, false);
  UIUtils::SetActive(m_radiationCleansedFX, false);
  ShowOwned();
  SetSelected(false);
  UIUtils::SetActive(m_efficiencyGO, false);
}

// --- Units and towers that are not owned ---

void ArsenalTokenEntry::LoadCitizenData(UnitTemplate* a_template, bool /*a_preventInspection*/,
                                        int32_t /*a_exhuastionIndex*/) {
  ClearData();
  if (!a_template) return;
  m_showExhaustion = true;
  m_LockedUnitTemplate = a_template;
  LoadNotFound(a_template->LootLevel);
}

void ArsenalTokenEntry::LoadDefenseTowerData(TowerDataTemplate* a_towerTemplate) {
  ClearData();
  if (!a_towerTemplate) return;
  m_towerDataTemplate = a_towerTemplate;
  LoadNotFound(a_towerTemplate->m_lootLevel);
}

// Displays the rank from which it can be found, or that it has not been found yet if the player has that rank.
void ArsenalTokenEntry::LoadNotFound(int32_t a_lootLevel) {
  const ArmyToken token = Token();
  ShowCost(false);
  UIUtils::SetActive(m_radiationCleansedFX, false);
  UIUtils::SetActive(m_radiatedCoverImage, false);
  SetSelected(false);
  SetRarity(static_cast<int32_t>(token.Rarity()));
  SetPortraitImage(token.Picture());
  SetPortraitGreyScale();
  SetNameAndLevel(token.Name().Get(), 0);
  ShowBackside(!token.IsUnit());
  ShowFaction(token.Faction());
  EnableNewObject(false);
  const PlayerData* player = PlayerData::Current();
  const bool isOutOfReach = player && player->PvP && player->PvP->CurrentBandID() < a_lootLevel;
  UIUtils::SetActive(m_unlockRankText, isOutOfReach);
  UIUtils::SetMadlibArgs(m_unlockRankText, "RANK", a_lootLevel, true);
  UIUtils::SetActive(m_notFoundText, !isOutOfReach);
  UIUtils::SetActive(m_efficiencyGO, false);
  m_initialized = true;
}

// --- Other content ---

void ArsenalTokenEntry::LoadBuildingAppearanceTemplate(BuildingAppearanceTemplate* a_bldg) {
  if (!a_bldg) return;
  ClearData();
  m_towerDataTemplate = BuildingManager::Get().FindTowerData(a_bldg->m_buildingTemplateID);
  m_bldgAppearanceTemplate = a_bldg;
  ShowCost(false);
  UIUtils::SetActive(m_radiatedCoverImage, false);
  UIUtils::SetActive(m_radiationCleansedFX, false);
  SetPortraitImage(a_bldg->GetIcon());
  SetNameAndLevel(a_bldg->m_displayName.Get(), 0);
  if (!m_RarityTintItems.empty()) UIUtils::SetActive(m_RarityTintItems.front(), false);
  SetSelected(false);
  m_initialized = true;
}

void ArsenalTokenEntry::LockTowerSlot(int32_t a_unlockLevel) {
  UIUtils::SetActive(m_unlockRankText, true);
  UIUtils::SetMadlibArgs(m_unlockRankText, "Level", a_unlockLevel, true);
  m_locked = true;
  UIUtils::SetActive(m_LockIcon, true);
}

void ArsenalTokenEntry::ClearData() {
  Clear();
  ListenToTokenChanges(false);
  m_initialized = false;
  m_CitizenData = nullptr;
  SetRadiated(false);
  m_locked = false;
  UIUtils::SetActive(m_LockIcon, false);
  UIUtils::SetActive(m_notFoundText, false);
  UIUtils::SetActive(m_unlockRankText, false);
  EnableNewObject(false);
  UIUtils::SetActive(m_maxLevelIconObject, false);
  m_LockedUnitTemplate = nullptr;
  m_bldgAppearanceTemplate = nullptr;
  m_TowerData = nullptr;
  m_towerDataTemplate = nullptr;
  TintRarityGraphics(0);
  UIUtils::SetActive(m_towerCountGO, false);
  UIUtils::SetActive(m_levelUpAvailableTag, false);
  UIUtils::SetActive(m_levelRootGO, false);
  UIUtils::SetActive(m_commonBG, false);
  UIUtils::SetActive(m_nameText, false);
  ShowCost(false);
}

void ArsenalTokenEntry::RefreshSelf() {
  if (m_CitizenData) {
    UpdateCitizenData();
  } else if (m_TowerData) {
    const Ref<DefenseTowerUnitData> tower = m_TowerData;
    LoadDefenseTowerData(tower.Get(), false);
  }
}

void ArsenalTokenEntry::Init(UnitTemplate* a_unitTemplate, bool a_showRarity, bool a_setPortrait) {
  TokenView::Init(a_unitTemplate, a_showRarity, false);
  if (a_unitTemplate && a_setPortrait) SetPortraitImage(a_unitTemplate->GetIcon());
}
void ArsenalTokenEntry::Init(TowerDataTemplate* a_towerTemplate, bool a_showRarity, bool a_setPortrait) {
  TokenView::Init(a_towerTemplate, a_showRarity, false);
  if (a_towerTemplate && a_setPortrait) SetPortraitImage(a_towerTemplate->GetInspectionIcon());
}

// --- Display ---

void ArsenalTokenEntry::SetPortraitImage(int32_t a_spriteTID) {
  for (const Ref<Picture>& portrait : {m_normalPortrait, m_radiatedPortrait, m_lockedPortrait}) {
    SpriteDisplayData::UpdateImage(portrait, a_spriteTID);
  }
}

void ArsenalTokenEntry::SetRadiated(bool a_radiated) {
  m_radiated = a_radiated;
  UIUtils::SetActive(m_normalPortrait, !a_radiated);
  UIUtils::SetActive(m_radiatedPortrait, a_radiated);
  UIUtils::SetActive(m_lockedPortrait, false);
}

void ArsenalTokenEntry::SetPortraitGreyScale() {
  UIUtils::SetActive(m_normalPortrait, false);
  UIUtils::SetActive(m_radiatedPortrait, false);
  UIUtils::SetActive(m_lockedPortrait, true);
  m_amGray = true;
  UIUtils::SetActive(m_commonBG, false);
}

void ArsenalTokenEntry::EnableNewObject(bool a_enable) {
  if (a_enable && !m_newObject && m_newGOParent) {
    m_newObject = AssetCacher::Get().InstantiateSceneObject(m_newGOTID, m_newGOParent.Get());
  }
  UIUtils::SetActive(m_newObject, a_enable);
}

void ArsenalTokenEntry::TintRarityGraphics(int32_t a_rarity) {
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(GameSettings::Tokens().GetRarityColorTint(a_rarity));
  }
}

void ArsenalTokenEntry::SetRarity(int32_t a_rarity) {
  m_rarity = static_cast<Enums::RARITY>(a_rarity);
  TintRarityGraphics(a_rarity);
  UIUtils::SetActive(m_commonBG, true);
  const int32_t copies =
      m_towerDataTemplate && m_TowerData ? m_towerDataTemplate->m_maxCopies : 0;  // below 0: no limit
  UIUtils::SetActive(m_towerCountGO, copies > 0);
  UIUtils::SetMadlibArgs(m_towerCountText, LocSettings::GENERIC_NUMBER_MADLIB, copies, true);
}

void ArsenalTokenEntry::SetNameAndLevel(LocalizationText* a_name, int32_t a_level) {
  UIUtils::SetText(m_nameText, a_name);
  UIUtils::SetActive(m_nameText, m_showName && a_name);
  UIUtils::SetMadlibArgs(m_levelData, LocSettings::GENERIC_NUMBER_MADLIB, a_level, true);
  UIUtils::SetActive(m_levelRootGO, a_level > 0);
}

void ArsenalTokenEntry::SetShowName(bool a_show) {
  m_showName = a_show;
  UIUtils::SetActive(m_nameText, a_show);
}

void ArsenalTokenEntry::ShowCost(bool a_show) {
  UIUtils::SetActive(m_DeployGooIconGO, a_show);
  UIUtils::SetActive(m_DeployCostTF, a_show);
}

void ArsenalTokenEntry::ShowFaction(Enums::FACTION a_faction) {
  SpriteDisplayData::UpdateImage(m_factionImage, GameSettings::Tokens().GetIconForFaction(a_faction, false));
}

void ArsenalTokenEntry::ShowBackside(bool a_isTower) {
  if (!m_backsideImage || !m_arsenalUI) return;
  m_backsideImage->SetSprite(a_isTower ? m_arsenalUI->TowerBacksideSprite() : m_arsenalUI->UnitBacksideSprite());
}

void ArsenalTokenEntry::SetLevelProgressBars(int32_t a_held, int32_t a_needed, Enums::RARITY a_rarity) {
  m_isMaxed = a_needed < 1;
  const bool isFull = a_held >= a_needed;
  if (m_levelFillImage) {
    m_levelFillImage->SetFillAmount(m_isMaxed ? 1 : static_cast<float>(a_held) / static_cast<float>(a_needed));
    const QorvUISettings& screens = GameSettings::Screens();
    const Color32 color = m_isMaxed ? screens.XPBarMaxedColor()
                          : isFull  ? screens.XPBarFullColor()
                                    : screens.XPBarNormalColor();
    m_levelFillImage->SetColor(Color(color));
  }
  UIUtils::SetActive(m_constantFillPulse, false);
  UIUtils::SetActive(m_levelRootGO, true);
  const RarityInfoTemplate* info = m_isMaxed ? LevelInfoManager::Get().GetInfoForRarity(a_rarity) : nullptr;
  UIUtils::SetMadlibArgs(m_LevelProgressTF, "AMT", a_held, false);
  UIUtils::SetMadlibArgs(m_LevelProgressTF, "TOTAL", info ? info->m_overflowAmount : a_needed, true);
  UIUtils::SetActive(m_levelUpAvailableTag, isFull && !m_isMaxed);
  UIUtils::SetActive(m_maxLevelIconObject, m_isMaxed);
}

void ArsenalTokenEntry::SetSelected(bool a_selected) {
  const bool isFull = m_levelFillImage && m_levelFillImage->FillAmount() >= 1 && !m_isMaxed;
  UIUtils::SetActive(m_constantFillPulse, !a_selected && isFull);
}

// Removes the listener first, so that it is never registered twice.
void ArsenalTokenEntry::ListenToTokenChanges(bool a_listens) {
  Event<int32_t>* changed = Token().TokenChanged();
  if (!changed) return;
  changed->Remove(this, &ArsenalTokenEntry::UpdateTokenAmount);
  if (a_listens) changed->Add(this, &ArsenalTokenEntry::UpdateTokenAmount);
}

void ArsenalTokenEntry::UpdateTokenAmount(int32_t a_count) {
  const ArmyToken token = Token();
  if (token.IsOwned()) SetLevelProgressBars(a_count, token.Needed(), token.Rarity());
}

// --- Queries and actions ---

ArmyToken ArsenalTokenEntry::Token() const {
  UnitTemplate* unit = GetCitizenTemplate();
  return unit ? ArmyToken(m_CitizenData.Get(), unit) : ArmyToken(m_TowerData.Get(), m_towerDataTemplate.Get());
}

UnitTemplate* ArsenalTokenEntry::GetCitizenTemplate() const {
  return m_CitizenData ? m_CitizenData->Template() : m_LockedUnitTemplate.Get();
}

int32_t ArsenalTokenEntry::GetUnitID() const {
  if (m_TowerData) return m_TowerData->TowerDataTemplateID;
  if (const UnitTemplate* unit = GetCitizenTemplate()) return unit->UnitTemplateID;
  if (m_towerDataTemplate) return m_towerDataTemplate->TemplateID;
  return m_bldgAppearanceTemplate ? m_bldgAppearanceTemplate->m_templateID : -1;
}

bool ArsenalTokenEntry::IsShowingRadiation() const {
  return m_radiatedCoverImage && m_radiatedCoverImage->Shown();
}

int32_t ArsenalTokenEntry::CleanseCost() const {
  return PlayerExhaustionData::CleanseCost(m_CitizenData.Get());
}

UnitDetailsUI* ArsenalTokenEntry::OnInspectClicked() {
  if (!Screens::Inspection()) return nullptr;
  InspectionScreens& inspection = *Screens::Inspection();
  const bool showsExhaustion = m_arsenalUI && m_arsenalUI->ShowExhaustion();
  UnitDetailsUI* details = nullptr;
  if (m_CitizenData) {
    details = inspection.ShowGenericInspectionPanel(m_CitizenData.Get(), showsExhaustion);
  } else if (m_LockedUnitTemplate) {
    details = inspection.ShowGenericInspectionPanel(m_LockedUnitTemplate.Get(), showsExhaustion);
  } else if (m_TowerData) {
    details = inspection.ShowGenericInspectionPanel(m_TowerData.Get());
  } else if (m_towerDataTemplate) {
    details = inspection.ShowGenericInspectionPanel(m_towerDataTemplate.Get());
  }
  SetAsViewed();
  return details;
}

void ArsenalTokenEntry::SetAsViewed() {
  const bool isNewTower = m_TowerData && m_TowerData->IsNew();
  const bool isNewUnit = m_CitizenData && m_CitizenData->IsNew();
  if (!isNewTower && !isNewUnit) return;
  m_isNew = false;
  EnableNewObject(false);
  if (isNewTower) {
    m_TowerData->SetIsNew(false);
    const auto action = New<MarkTowerAsViewedAction>();
    action->m_towerTemplateID = m_TowerData->TowerDataTemplateID;
    ServerActionManager::SendAction(action);
  } else {
    m_CitizenData->SetIsNew(false);
    const auto action = New<MarkCitizenAsViewedAction>();
    action->m_citizenTemplateID = m_CitizenData->TemplateID();
    ServerActionManager::SendAction(action);
  }
}

void ArsenalTokenEntry::HighlightCard(bool a_highlight) {
  UIUtils::SetBool(m_arsenalAnimator, "Highlight", a_highlight);
  UIUtils::SetActive(m_highlight, a_highlight);
}

void ArsenalTokenEntry::ShowRequestView() {
  UIUtils::SetActive(m_factionImage, true);
  ShowCost(false);
  UIUtils::SetActive(m_towerCountGO, false);
  UIUtils::SetActive(m_levelUpAvailableTag, false);
}

void ArsenalTokenEntry::TriggerRadiationCleansedFX() {
  UIUtils::SetActive(m_radiationCleansedFX, true);
  UIUtils::SetActive(m_radiatedCoverImage, false);
}

void ArsenalTokenEntry::TriggerProgressBarTextPulse() {
  if (m_LevelProgressTF) UIUtils::SetTrigger(m_LevelProgressTF->Get<Animator>(), "Pulse");
}

void ArsenalTokenEntry::SwapSmoothMove(SceneObject* a_movingTransform, float a_moveTime, SceneObject* a_newParent,
                                       Vector3 a_startPosition) {
  Owner().SetActive(true);
  FinishSwapMove();
  SceneObject* home = a_movingTransform ? a_movingTransform->Parent() : nullptr;
  if (!Owner().Shown() || !home || !a_newParent) return;
  a_movingTransform->SetParent(a_newParent, Keep::Local);
  a_movingTransform->SetPosition(a_startPosition);
  m_swapGlide.Begin(*this, *a_movingTransform, *home, a_moveTime);
}

}  // namespace qorv
