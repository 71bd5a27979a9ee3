#include "ui/town/LevelGains.h"

#include <algorithm>

#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/land/TowerDeploymentManager.h"

namespace qorv {

namespace {

constexpr int32_t c_plainBuilding = 1;  // template id of the building whose health represents all others
constexpr int32_t c_lastLevelOfHealth = 13;

int32_t HealthGain(int32_t a_from, int32_t a_to) {
  const Ref<BuildingTemplate> plain = BuildingManager::Get().FindBuilding(c_plainBuilding);
  if (!plain || a_from < 1 || a_to < 2 || a_to > c_lastLevelOfHealth) return 0;
  const auto before = static_cast<float>(plain->GetHealthForLevel(a_from));
  const auto after = static_cast<float>(plain->GetHealthForLevel(a_to));
  return before > 0 && after > before ? static_cast<int32_t>((after - before) / before * 100) : 0;
}

int32_t ZonesGained(int32_t a_first, int32_t a_last) {
  const auto& manifest = TowerDeploymentManager::Get().Manifest;
  if (!manifest) return 0;
  int32_t zones = 0;
  for (const Ref<TowerDeploymentArea>& area : manifest->DeploymentAreas) {
    for (int32_t level = a_first; level <= a_last; ++level) {
      const auto index = static_cast<size_t>(level - 1);
      if (index < area->m_levels.size() && !area->m_levels[index].m_addedTiles.empty()) ++zones;
    }
  }
  return zones;
}

}  // namespace

LevelGains LevelGains::Between(int32_t a_from, int32_t a_to) {
  LevelGains gains;
  const TownDataManager& towns = TownDataManager::Get();
  if (a_to <= a_from) return gains;
  // The levels of the player's record are not limited to existing ones.
  const int32_t first = std::max(a_from, 0) + 1;
  const int32_t last = std::min(a_to, towns.MaxTownLevel());
  for (int32_t level = first; level <= last; ++level) {
    const TownDataTemplate* town = towns.FindTownData(level);
    if (!town) continue;
    gains.towerSlots += town->m_additionalDefenseSlots;
    gains.wallPieces += town->m_additionalWallPieces;
    for (const Ref<TownDataTemplate::BuildingTemplateData>& building : town->m_buildingTemplateDatas) {
      gains.buildings += building->BuildingTemplateIndex;
    }
  }
  gains.buildingHealth = HealthGain(a_from, a_to);
  gains.towerZones = ZonesGained(first, last);
  const TownDataTemplate* before = towns.FindTownData(a_from);
  if (const TownDataTemplate* after = towns.FindTownData(a_to)) {
    gains.towerPoints = after->m_totalTowerPts - (before ? before->m_totalTowerPts : 0);
    gains.constructionPoints = after->m_totalConstructionPts - (before ? before->m_totalConstructionPts : 0);
  }
  return gains;
}

}  // namespace qorv
