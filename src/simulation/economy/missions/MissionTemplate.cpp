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
  QORV_FIELDS(m_templateID, Description, DisplayName, m_goal, m_results, m_tag, m_rewardType, m_reward);
}
QORV_DESCRIBE(MissionGroupTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_missionIDs, m_duration, m_iconTID);
}
QORV_DESCRIBE(MissionManifestContainer) {
  QORV_FIELDS(MissionTemplates, MissionGroupTemplates);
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
