#include "ui/safes/RewardSummaryUnitPanel.h"

#include "assets/AssetCacher.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/UIUtils.h"
#include "ui/safes/LevelProgress.h"

namespace qorv {

QORV_DESCRIBE(RewardSummaryUnitPanel) {
  QORV_FIELDS(m_commonBG, m_newGOTID, m_newGOParent, m_levelRootGO, m_levelData, m_levelProgressTF, m_levelFillImage,
              m_levelUpAvailableTag, m_gooBuildingPortrait);
}

RewardSummaryUnitPanel::RewardSummaryUnitPanel() = default;
RewardSummaryUnitPanel::~RewardSummaryUnitPanel() = default;

void RewardSummaryUnitPanel::LoadCitizenData(Ref<CitizenData> a_citizen, bool a_isNew) {
  ClearData();
  UIUtils::SetActive(m_gooBuildingPortrait, false);
  const UnitTemplate* unit = a_citizen ? a_citizen->Template() : nullptr;
  if (!unit) return;
  Init(unit->Rarity);
  m_CitizenData = std::move(a_citizen);
  m_isNew = a_isNew;
  m_CitizenData->TokenChangedEvent.Add(this, &RewardSummaryUnitPanel::UpdateTokenAmount);
  UnitDetailsUI::OnShowUpgrade.Add(this, &RewardSummaryUnitPanel::ShowRaised);
  UpdateCitizenData(*m_CitizenData);
}

void RewardSummaryUnitPanel::UpdateCitizenData(const CitizenData& a_citizen) {
  UIUtils::SetActive(m_gooBuildingPortrait, false);
  if (!m_CitizenData || a_citizen.TemplateID() != m_CitizenData->TemplateID()) return;
  const UnitTemplate& unit = *a_citizen.Template();
  ShowLevel(a_citizen.Level());
  SetRarity(unit.Rarity);
  SetLevelProgressBars(LevelProgress::Of(a_citizen));
  ShowPortrait(m_portrait, unit.GetIcon());
  EnableNewObject(m_isNew);
}

void RewardSummaryUnitPanel::LoadDefenseTowerData(Ref<DefenseTowerUnitData> a_tower, bool a_isNew) {
  ClearData();
  UIUtils::SetActive(m_gooBuildingPortrait, false);
  if (!a_tower) return;
  const Ref<TowerDataTemplate> kind = BuildingManager::Get().FindTowerData(a_tower->TowerDataTemplateID);
  if (!kind) return;
  Init(kind->m_rarity);
  m_TowerData = std::move(a_tower);
  m_isNew = a_isNew;
  m_TowerData->TokenChangedEvent.Add(this, &RewardSummaryUnitPanel::UpdateTokenAmount);
  UnitDetailsUI::OnShowUpgrade.Add(this, &RewardSummaryUnitPanel::ShowRaised);
  ShowPortrait(m_portrait, kind->GetInspectionIcon());
  EnableNewObject(m_isNew);
  ShowLevel(m_TowerData->Level);
  SetRarity(kind->m_rarity);
  SetLevelProgressBars(Progress());
}

LevelProgress RewardSummaryUnitPanel::Progress() const {
  if (m_CitizenData) return LevelProgress::Of(*m_CitizenData);
  return m_TowerData ? LevelProgress::Of(*m_TowerData) : LevelProgress();
}

void RewardSummaryUnitPanel::UpdateTokenAmount(int32_t a_tokenCount) {
  LevelProgress progress = Progress();
  progress.tokens = a_tokenCount;
  if (!m_CitizenData && !m_TowerData) progress.toLevel = a_tokenCount;
  SetLevelProgressBars(progress);
}

// Called when the player levels up a unit or tower in its details, which a tap on this panel opens.
void RewardSummaryUnitPanel::ShowRaised(bool /*a_starts*/) {
  ShowLevel(m_CitizenData ? m_CitizenData->Level() : m_TowerData ? m_TowerData->Level : 0);
  SetLevelProgressBars(Progress());
}

void RewardSummaryUnitPanel::SetLevelProgressBars(const LevelProgress& a_progress) {
  a_progress.Show({m_levelFillImage, m_levelRootGO, m_levelProgressTF, m_levelUpAvailableTag});
}

void RewardSummaryUnitPanel::ShowLevel(int32_t a_level) {
  if (!m_levelData) return;
  m_levelData->SetText(std::to_string(a_level));
  UIUtils::SetActive(m_levelRootGO ? m_levelRootGO : Ref(m_levelData->Owner().Parent()), a_level > 0);
}

void RewardSummaryUnitPanel::SetAsNew() {
  m_isNew = true;
  EnableNewObject(true);
}

void RewardSummaryUnitPanel::EnableNewObject(bool a_enable) {
  if (a_enable && !m_newObject && m_newGOTID != 0) {
    m_newObject = AssetCacher::Get().InstantiateSceneObject(m_newGOTID, m_newGOParent.Get());
  }
  UIUtils::SetActive(m_newObject, a_enable);
}

void RewardSummaryUnitPanel::SetRarityBGActive(bool a_active) {
  UIUtils::SetActive(m_commonBG, a_active);
}
void RewardSummaryUnitPanel::SetRarity(Enums::RARITY a_rarity) {
  SetRarityBGActive(a_rarity != Enums::RARITY::COMMON);
}
void RewardSummaryUnitPanel::ClearLevelUpTag() {
  UIUtils::SetActive(m_levelUpAvailableTag, false);
}

UnitTemplate* RewardSummaryUnitPanel::GetCitizenTemplate() const {
  return m_CitizenData ? m_CitizenData->Template() : nullptr;
}

void RewardSummaryUnitPanel::ClearData() {
  Clear();
  UnitDetailsUI::OnShowUpgrade.Remove(this, &RewardSummaryUnitPanel::ShowRaised);
  if (m_CitizenData) m_CitizenData->TokenChangedEvent.Remove(this, &RewardSummaryUnitPanel::UpdateTokenAmount);
  if (m_TowerData) m_TowerData->TokenChangedEvent.Remove(this, &RewardSummaryUnitPanel::UpdateTokenAmount);
  m_CitizenData = nullptr;
  m_TowerData = nullptr;
  EnableNewObject(false);
  ClearLevelUpTag();
}

}  // namespace qorv
