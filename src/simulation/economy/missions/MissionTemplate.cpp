#include "simulation/economy/missions/MissionTemplate.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(MissionRewardType) {
  QORV_MEMBERS(MissionRewardType, None, Gold, Food, TP, Crate, XP);
}
QORV_DESCRIBE(MissionTemplate) {
  type.Namespace("QorvSim.Common");
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("Description", &Self::Description);
  type.Add("DisplayName", &Self::DisplayName);
  type.Add("m_goal", &Self::m_goal);
  type.Add("m_results", &Self::m_results);
  type.Add("m_tag", &Self::m_tag);
  type.Add("m_rewardType", &Self::m_rewardType);
  type.Add("m_reward", &Self::m_reward);
}
QORV_DESCRIBE(MissionGroupTemplate) {
  type.Namespace("QorvSim.Common");
  type.Add("m_missionIDs", &Self::m_missionIDs);
  type.Add("m_duration", &Self::m_duration);
  type.Add("m_iconTID", &Self::m_iconTID);
}
QORV_DESCRIBE(MissionManifestContainer) {
  type.Add("MissionTemplates", &Self::MissionTemplates);
  type.Add("MissionGroupTemplates", &Self::MissionGroupTemplates);
}

MissionTemplate::MissionTemplate() = default;
MissionTemplate::~MissionTemplate() = default;
MissionTemplate::MissionTemplate(int32_t a_templateID, int32_t a_goal, std::string a_tag,
                                 MissionRewardType a_rewardType, int32_t a_reward)
    : m_templateID(a_templateID),
      m_goal(a_goal),
      m_tag(std::move(a_tag)),
      m_rewardType(a_rewardType),
      m_reward(a_reward) {}

Enums::RTYPE MissionTemplate::ConvertRewardTypeToRtype(MissionRewardType a_type) {
  switch (a_type) {
    case MissionRewardType::Gold:
      return Enums::RTYPE::GOLD;
    case MissionRewardType::Food:
      return Enums::RTYPE::FOOD;
    case MissionRewardType::TP:
      return Enums::RTYPE::TP;
    default:
      return Enums::RTYPE::NONE;
  }
}

int32_t MissionGroupTemplate::GetMissionTemplateID(int32_t a_index) const {
  return a_index >= 0 && a_index < Count() ? m_missionIDs[static_cast<size_t>(a_index)] : -1;
}

}  // namespace qorv
