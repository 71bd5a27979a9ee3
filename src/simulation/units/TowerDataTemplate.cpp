#include "simulation/units/TowerDataTemplate.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatDisplayDataContainer.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerActivateMethod.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

QORV_DESCRIBE(TowerDataTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(SupportBuildingTemplateID, AttackTintCurveName, m_displayAttackRange, m_isTokenResource,
              m_tokenResourceID, m_healthAtLevel, m_cooldown, m_minRange, m_maxRange, m_numTargets, m_maxRotSpeed,
              m_slotType, m_towerActivateMethod, m_targetTypes, ActivateEffectData, AttackEffectData, DeathEffectData,
              ScoutingEffectData, m_activeEffectID, m_persistantActiveFXID, m_DeathAudioSoundBankID,
              m_DeathAudioGroupName, m_structureCount, m_targetText, m_showRadiusText, DMPortraitTID,
              PlayScoutingEffectInMoveMode, m_rarity, m_faction, m_lootLevel, m_numCopies, IdleUnitID,
              m_secondaryUnitType, m_secondaryUnitID);
}
QORV_DESCRIBE_ENUM(TowerDataTemplate::SecondaryUnitType) {
  type.In<TowerDataTemplate>();
  QORV_MEMBERS(TowerDataTemplate::SecondaryUnitType, NONE, UNIT, BUILDING, TOWER);
}

LogSubSystem& TowerDataTemplate::SubSys = LogSubSystem::Create("TowerDataTemplate", LogLevel::All, LogLevel::Status);

TowerDataTemplate::TowerDataTemplate() = default;
TowerDataTemplate::~TowerDataTemplate() = default;

TowerActivateMethod* TowerDataTemplate::ActivateMethod() const {
  return m_towerActivateMethod.Get();
}

const TowerDataTemplate::PresentationEffects& TowerDataTemplate::EffectList::Get(int32_t a_id) {
  if (!cached && a_id > 0) {
    DelayedEffectManager::Find(a_id, effects);
    cached = true;
  }
  return effects;
}
const TowerDataTemplate::PresentationEffects& TowerDataTemplate::ActiveEffect() const {
  return m_activeEffect.Get(m_activeEffectID);
}
const TowerDataTemplate::PresentationEffects& TowerDataTemplate::PersistantActiveFX() const {
  return m_persistantActiveFX.Get(m_persistantActiveFXID);
}

// --- Placement ---

static Ref<BuildingTemplate> FindBuilding(int32_t a_templateID) {
  return BuildingManager::Get().FindBuilding(a_templateID);
}
static Ref<TowerDataTemplate> FindTower(int32_t a_templateID) {
  return BuildingManager::Get().FindTowerData(a_templateID);
}

PlacementType TowerDataTemplate::LinkedBuildingPlacementType() const {
  const Ref<BuildingTemplate> support = FindBuilding(SupportBuildingTemplateID);
  return support ? support->m_placementType : PlacementType::None;
}
int32_t TowerDataTemplate::LinkedBuildingPlacementCost() const {
  const Ref<BuildingTemplate> support = FindBuilding(SupportBuildingTemplateID);
  return support ? support->PlacementCost() * std::max(m_numCopies, 1) : 0;
}

// --- Levels ---

int32_t TowerDataTemplate::GetHealthForLevel(int32_t a_level) const {
  if (m_healthAtLevel.empty()) return 0;
  const int64_t last = static_cast<int64_t>(m_healthAtLevel.size()) - 1;
  return m_healthAtLevel[static_cast<size_t>(std::clamp<int64_t>(int64_t{a_level} - 1, 0, last))];
}
int32_t TowerDataTemplate::GetDamageForLevel(int32_t a_level) const {
  if (m_healthAtLevel.empty()) return 0;
  if (!AttackEffectData.empty()) return AttackEffectData.front()->GetDamageForLevel(a_level);
  return ActivateEffectData.empty() ? 0 : ActivateEffectData.front()->GetDamageForLevel(a_level);
}
int32_t TowerDataTemplate::GetDPSForLevel(int32_t a_level) const {
  if (m_cooldown == FixedValue::ZERO) return 0;
  return (FixedValue(GetDamageForLevel(a_level)) / m_cooldown).ToInt();
}
int32_t TowerDataTemplate::GetMaxLevel() const {
  const LevelInfoTemplate* levels =
      m_rarity != Enums::RARITY::NONE ? LevelInfoManager::Get().FindTowerLevelInfo(m_rarity) : nullptr;
  return levels ? levels->GetMaxLevel() : -1;
}

// --- Related units and buildings ---

static Ref<UnitTemplate> FindUnit(int32_t a_templateID) {
  return UnitManager::Get().FindUnit(a_templateID);
}
Ref<UnitTemplate> TowerDataTemplate::GetIdleUnit() const {
  return IdleUnitID < 1 ? nullptr : FindUnit(IdleUnitID);
}
Ref<UnitTemplate> TowerDataTemplate::GetSecondaryUnit() const {
  return m_secondaryUnitType == SecondaryUnitType::UNIT ? FindUnit(m_secondaryUnitID) : nullptr;
}
Ref<BuildingTemplate> TowerDataTemplate::GetSecondaryBuilding() const {
  if (m_secondaryUnitID < 1) return nullptr;
  if (m_secondaryUnitType == SecondaryUnitType::BUILDING) return FindBuilding(m_secondaryUnitID);
  if (m_secondaryUnitType == SecondaryUnitType::TOWER) return FindTower(m_secondaryUnitID);
  return nullptr;
}
Ref<BuildingDataTowerSupport> TowerDataTemplate::CreateSupportBuildingData(TownData* a_townData) const {
  const Ref<BuildingTemplate> support = FindBuilding(SupportBuildingTemplateID);
  return support ? As<BuildingDataTowerSupport>(support->CreateData(a_townData)) : nullptr;
}
Ref<BuildingDataMultiDefenseTower> TowerDataTemplate::CreateCopyTowerData(TownData* a_townData) const {
  const Ref<TowerDataTemplate> same = FindTower(TemplateID);
  return same ? As<BuildingDataMultiDefenseTower>(same->CreateData(a_townData)) : nullptr;
}

// --- Display data ---

Ref<CombatDisplayDataContainer> TowerDataTemplate::GetDisplayDataForLevel(int32_t a_level) const {
  Ref<CombatDisplayDataContainer> displayData = New<CombatDisplayDataContainer>();
  if (m_healthAtLevel.empty()) return displayData;
  for (const Effects* effects : {&ActivateEffectData, &AttackEffectData, &DeathEffectData, &ScoutingEffectData}) {
    for (const Ref<CombatEffectLevelData>& effect : *effects) {
      ProcessDisplayInformation(effect->GetResults(a_level).Get(), *displayData);
      if (const CombatResultEffectInfo* info = effect->ResultEffectInfo()) info->PopulateDisplayData(*displayData);
    }
  }
  return displayData;
}
void TowerDataTemplate::ProcessDisplayInformation(CombatEffectLevelResults* a_results,
                                                  CombatDisplayDataContainer& a_displayData) {
  if (a_results) a_results->PopulateDisplayData(a_displayData);
}

Ref<LocalizationText> TowerDataTemplate::GetTargetTypeDescription() const {
  if (TemplateID == 1019 || TemplateID == 1027) {  // these towers do not attack
    return LocSettings::Current().Nothing();
  }
  const char* key = "Ground";
  if (m_targetTypes == EMovementType::None) key = "AirAndGround";
  if (m_targetTypes == EMovementType::Air) key = "Air";
  return New<LocalizationText>("UnitTypeDescription", key);
}

std::string TowerDataTemplate::GetResourceName() const {
  return "TowerToken" + std::to_string(TemplateID);
}
std::string TowerDataTemplate::ResourceTitle() const {
  return DisplayName ? DisplayName->Text() : std::string();
}
std::string TowerDataTemplate::ResourceDescription() const {
  return Description ? Description->Text() : std::string();
}

void TowerDataTemplate::GatherPreloadStats(ICombatPreloader& a_preloader) {
  CombatEffectLevelData::GatherAttackPreloadStats(AttackEffectData, m_cooldown, m_maxRange, a_preloader, *this);
  for (const Effects* effects : {&ActivateEffectData, &DeathEffectData}) {
    for (const Ref<CombatEffectLevelData>& effect : *effects) effect->GatherPreloadStats(a_preloader, *this, -1);
  }
  CombatEffectsHelper::GatherPreloadStats(ActiveEffect(), a_preloader, this, -1);
  CombatEffectsHelper::GatherPreloadStats(PersistantActiveFX(), a_preloader, this, -1);
}

}  // namespace qorv
