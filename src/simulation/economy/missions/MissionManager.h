// Provides the authored missions by template id.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class MissionManager : public ManagerOf<MissionManager> {
  QORV_TYPE(MissionManager, CoreManager)
 public:
  static constexpr int32_t MISSION_MANIFEST_TID = 1613499645;

  class MissionManifest : public CoreManifest {
    QORV_TYPE(MissionManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();  // throws if an id occurs twice

    std::vector<Ref<MissionTemplate>> MissionTemplates;
    std::map<int32_t, Ref<MissionTemplate>> MissionTemplateDictionary;
    std::vector<Ref<MissionGroupTemplate>> MissionGroupTemplates;
    std::map<int32_t, Ref<MissionGroupTemplate>> MissionGroupTemplateDictionary;
  };

  MissionManager();
  ~MissionManager() override;
  void InitializeManager() override;

  // Both return null if the id is unknown.
  MissionTemplate* GetMissionTemplate(int32_t a_id) const;
  MissionGroupTemplate* GetMissionGroupTemplate(int32_t a_id) const;
  static bool IsDailyTemplate(const MissionTemplate* a_template) { return a_template && a_template->Tag() == "Daily"; }
  bool IsDailyMission(int32_t a_id) const;
  const std::vector<Ref<MissionTemplate>>& GetAllMissionTemplates() const {
    return m_missionManifest->MissionTemplates;
  }
  const std::vector<Ref<MissionGroupTemplate>>& GetAllMissionGroupTemplates() const {
    return m_missionManifest->MissionGroupTemplates;
  }

  Ref<MissionManifest> m_missionManifest;  // empty if the content has none
};

}  // namespace qorv
