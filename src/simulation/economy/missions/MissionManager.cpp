#include "simulation/economy/missions/MissionManager.h"

#include <stdexcept>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

QORV_DESCRIBE(MissionManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(MissionManager::MissionManifest) {
  type.In<MissionManager>();
  QORV_FIELDS(MissionTemplates, MissionGroupTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

bool MissionManager::MissionManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<MissionManifestContainer>(a_asset);
  if (!container) return false;
  MissionTemplates = container->MissionTemplates;
  MissionGroupTemplates = container->MissionGroupTemplates;
  OnPostLoad();
  return true;
}

template <class T>
static void Index(const std::vector<Ref<T>>& a_templates, std::map<int32_t, Ref<T>>& a_dictionary) {
  a_dictionary.clear();
  for (const Ref<T>& mission : a_templates) {
    if (a_dictionary.emplace(mission->m_templateID, mission).second) continue;
    throw std::invalid_argument("Duplicate mission id " + std::to_string(mission->m_templateID));
  }
}

void MissionManager::MissionManifest::OnPostLoad() {
  for (const Ref<MissionTemplate>& mission : MissionTemplates) {
    if (mission->m_results) mission->m_results->OnPostLoad();
  }
  Index(MissionTemplates, MissionTemplateDictionary);
  Index(MissionGroupTemplates, MissionGroupTemplateDictionary);
}

MissionManager::MissionManager() {
  InitializeManager();
}
MissionManager::~MissionManager() = default;

void MissionManager::InitializeManager() {
  m_missionManifest = LoadManifestJSON<MissionManifest>(MISSION_MANIFEST_TID);
  if (!m_missionManifest) m_missionManifest = New<MissionManifest>();
}

MissionTemplate* MissionManager::GetMissionTemplate(int32_t a_id) const {
  return FindIn(m_missionManifest->MissionTemplateDictionary, a_id);
}

MissionGroupTemplate* MissionManager::GetMissionGroupTemplate(int32_t a_id) const {
  return FindIn(m_missionManifest->MissionGroupTemplateDictionary, a_id);
}

bool MissionManager::IsDailyMission(int32_t a_id) const {
  if (const MissionGroupTemplate* group = GetMissionGroupTemplate(a_id)) return IsDailyTemplate(group);
  return IsDailyTemplate(GetMissionTemplate(a_id));
}

}  // namespace qorv
