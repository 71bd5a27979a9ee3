#include "simulation/town/TownDataManager.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/town/TownDataTemplate.h"

namespace qorv {

QORV_DESCRIBE(TownDataTemplate::BuildingTemplateData) {
  type.In<TownDataTemplate>();
  QORV_FIELDS(BuildingTemplateId, BuildingTemplateIndex);
}
QORV_DESCRIBE(TownDataTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_townHallLevel, m_pvpCost, m_XP, m_maxActiveCitizens, m_maxQuestsDisplayed, m_additionalAttackerSlots,
              m_additionalDefenseSlots, m_additionalWallPieces, m_additionalGatePieces, m_minOpponentLevel,
              m_maxOpponentLevel, m_awardedSafeID, m_buildingTemplateDatas, m_citizensAdded, m_towersAdded,
              m_totalTowerPts, m_totalConstructionPts);
}
QORV_DESCRIBE(TownDataManifestContainer) {
  QORV_FIELDS(Version, EventsUnlockLevel, TownDataTemplates, PlayerDeploymentZoneTemplate);
}
QORV_DESCRIBE(TownDataManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TownDataManager::TownDataManifest) {
  type.In<TownDataManager>();
  QORV_FIELDS(Version, EventsUnlockLevel, TownDataTemplates, PlayerDeploymentZoneTemplate);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

int32_t TownDataTemplate::GetBuildingTemplateIndex(int32_t a_templateId) const {
  const auto found = std::ranges::find(m_buildingTemplateDatas, a_templateId,
                                       [](const auto& a_entry) { return a_entry->BuildingTemplateId; });
  return found == m_buildingTemplateDatas.end() ? -1 : (*found)->BuildingTemplateIndex;
}

TownDataManifestContainer::TownDataManifestContainer() = default;
TownDataManifestContainer::~TownDataManifestContainer() = default;
TownDataManager::TownDataManifest::TownDataManifest() = default;
TownDataManager::TownDataManifest::~TownDataManifest() = default;

bool TownDataManager::TownDataManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<TownDataManifestContainer>(a_asset);
  if (!container) return false;
  Version = container->Version;
  EventsUnlockLevel = container->EventsUnlockLevel;
  TownDataTemplates = container->TownDataTemplates;
  PlayerDeploymentZoneTemplate = container->PlayerDeploymentZoneTemplate;
  OnPostLoad();
  return true;
}

void TownDataManager::TownDataManifest::OnPostLoad() {
  if (PlayerDeploymentZoneTemplate) PlayerDeploymentZoneTemplate->m_zoneContainer->ConvertToSerializedDeploymentZones();
  TownDataDictionary.emplace();
  for (const Ref<TownDataTemplate>& level : TownDataTemplates) {
    if (TownDataDictionary->emplace(level->m_townHallLevel, level).second) continue;
    throw std::invalid_argument("Duplicate town level " + std::to_string(level->m_townHallLevel));
  }
}

TownDataManager::TownDataManager() {
  InitializeManager();
  std::vector<int32_t> ranges;
  for (const Ref<TownDataTemplate>& level : Templates()) {
    ranges.push_back(level->m_XP);
    m_maxTowerSlots += level->m_additionalDefenseSlots;
  }
  if (!ranges.empty()) Experience::SetDefaultRanges(std::move(ranges));
}
TownDataManager::~TownDataManager() = default;

void TownDataManager::InitializeManager() {
  m_towndataManifest = LoadManifestJSON<TownDataManifest>(TOWN_DATA_MANIFEST_TID);
}

const std::vector<Ref<TownDataTemplate>>& TownDataManager::Templates() const {
  static const std::vector<Ref<TownDataTemplate>> s_none;
  return m_towndataManifest ? m_towndataManifest->TownDataTemplates : s_none;
}

TownDataTemplate* TownDataManager::FindTownData(int32_t a_level) const {
  if (!m_towndataManifest) return nullptr;
  if (!m_towndataManifest->TownDataDictionary) m_towndataManifest->OnPostLoad();
  return FindIn(*m_towndataManifest->TownDataDictionary, a_level);
}

int32_t TownDataManager::MaxTownLevel() const {
  return static_cast<int32_t>(Templates().size());
}

int32_t TownDataManager::GetUnlockLevel(int32_t a_slotIdx) const {
  if (a_slotIdx >= m_maxTowerSlots) return -1;
  int32_t slots = 0;
  for (const Ref<TownDataTemplate>& level : Templates()) {
    slots += level->m_additionalDefenseSlots;
    if (a_slotIdx < slots) return level->m_townHallLevel;
  }
  return -1;
}

std::vector<int32_t> TownDataManager::GetAvailableFodder(int32_t a_townLevel) const {
  std::vector<int32_t> result;
  for (int32_t i = 0; i < std::min(a_townLevel, MaxTownLevel()); ++i) {
    for (const auto& entry : Templates()[static_cast<size_t>(i)]->m_buildingTemplateDatas) {
      if (std::ranges::find(result, entry->BuildingTemplateId) == result.end()) {
        result.push_back(entry->BuildingTemplateId);
      }
    }
  }
  return result;
}

std::vector<int32_t> TownDataManager::GetAllFodder() const {
  return GetAvailableFodder(MaxTownLevel());
}

int32_t TownDataManager::GetFodderUnlockLevel(int32_t a_templateID) const {
  for (const Ref<TownDataTemplate>& level : Templates()) {
    if (level->ContainsBuildingTemplate(a_templateID)) return level->m_townHallLevel;
  }
  return -1;
}

PlayerDeploymentZoneTemplate* TownDataManager::GetPlayerDeploymentZoneTemplate() const {
  return m_towndataManifest ? m_towndataManifest->PlayerDeploymentZoneTemplate.Get() : nullptr;
}

}  // namespace qorv
