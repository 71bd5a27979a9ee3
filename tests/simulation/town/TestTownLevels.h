// Creates a TownDataManager with the given number of levels. a_fill sets their values.
//
//   const Ref<TownDataManager> levels = TestTownLevels(3, [](TownDataTemplate& a_level) { ... });
#pragma once

#include "engine/content/Content.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"

namespace qorv {

template <class Fill>
Ref<TownDataManager> TestTownLevels(int32_t a_count, const Fill& a_fill) {
  const auto content = New<TownDataManifestContainer>();
  content->PlayerDeploymentZoneTemplate = New<PlayerDeploymentZoneTemplate>();
  for (int32_t level = 1; level <= a_count; ++level) {
    const auto& added = content->TownDataTemplates.emplace_back(New<TownDataTemplate>());
    added->m_townHallLevel = level;
    added->m_XP = (level - 1) * 100;
    a_fill(*added);
  }
  Content::Add("TownLevels", TownDataManager::TOWN_DATA_MANIFEST_TID, content);
  return New<TownDataManager>();
}

}  // namespace qorv
