// The requirements, unlocked content and limits of one town level.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class TownDataTemplate : public Object {
  QORV_TYPE(TownDataTemplate, Object)
 public:
  class BuildingTemplateData : public Object {
    QORV_TYPE(BuildingTemplateData, Object)
   public:
    BuildingTemplateData() = default;
    BuildingTemplateData(int32_t a_id, int32_t a_index) : BuildingTemplateId(a_id), BuildingTemplateIndex(a_index) {}
    int32_t BuildingTemplateId = 0;
    int32_t BuildingTemplateIndex = 0;  // how many of them this level unlocks
  };

  bool ContainsBuildingTemplate(int32_t a_templateId) const { return GetBuildingTemplateIndex(a_templateId) != -1; }
  int32_t GetBuildingTemplateIndex(int32_t a_templateId) const;  // -1 if this level does not unlock it

  int32_t m_townHallLevel = 0;
  int32_t m_pvpCost = 0;
  int32_t m_XP = 0;  // required experience
  int32_t m_maxActiveCitizens = 0;
  int32_t m_maxQuestsDisplayed = 0;
  int32_t m_additionalAttackerSlots = 0;
  int32_t m_additionalDefenseSlots = 0;
  int32_t m_additionalWallPieces = 0;
  int32_t m_additionalGatePieces = 0;
  int32_t m_minOpponentLevel = 0;
  int32_t m_maxOpponentLevel = 0;
  int32_t m_awardedSafeID = -1;
  std::vector<Ref<BuildingTemplateData>> m_buildingTemplateDatas;
  std::vector<int32_t> m_citizensAdded;
  std::vector<int32_t> m_towersAdded;
  int32_t m_totalTowerPts = 0;
  int32_t m_totalConstructionPts = 0;
};

}  // namespace qorv
