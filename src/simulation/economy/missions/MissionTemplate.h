// The authored missions. The results of a mission run for every mission event and determine its progress. A mission
// group is a mission that contains others: a chain of achievements or the daily missions.
#pragma once

#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
namespace ServerShared {
class ResultList;
}

enum class MissionRewardType : int32_t { None, Gold, Food, TP, Crate, XP };
QORV_ENUM(MissionRewardType)

class MissionTemplate : public Object {
  QORV_TYPE(MissionTemplate, Object)
 public:
  static constexpr const char* MISSION_TABLE = "Mission";
  static constexpr const char* DESCRIPTION_TABLE = "MissionDescriptions";
  static constexpr const char* STRING_KEY_FORMAT = "0000";

  MissionTemplate();
  MissionTemplate(int32_t a_templateID, int32_t a_goal, std::string a_tag, MissionRewardType a_rewardType,
                  int32_t a_reward);
  ~MissionTemplate() override;

  int32_t TemplateID() const { return m_templateID; }
  int32_t Goal() const { return m_goal; }
  const std::string& Tag() const { return m_tag; }
  MissionRewardType RewardType() const { return m_rewardType; }
  int32_t Reward() const { return m_reward; }
  bool HasReward() const { return m_rewardType != MissionRewardType::None && m_reward >= 1; }
  Enums::RTYPE RewardRType() const { return ConvertRewardTypeToRtype(m_rewardType); }
  static Enums::RTYPE ConvertRewardTypeToRtype(MissionRewardType a_type);

  int32_t m_templateID = 0;
  Ref<LocalizationText> Description;
  Ref<LocalizationText> DisplayName;
  int32_t m_goal = 0;
  Ref<ServerShared::ResultList> m_results;
  std::string m_tag;  // "Daily" for missions that the server renews
  MissionRewardType m_rewardType = MissionRewardType::None;
  int32_t m_reward = 0;
};

class MissionGroupTemplate : public MissionTemplate {
  QORV_TYPE(MissionGroupTemplate, MissionTemplate)
 public:
  MissionGroupTemplate() = default;
  MissionGroupTemplate(int32_t a_templateID, int32_t a_goal, std::string a_tag, int32_t a_duration,
                       MissionRewardType a_rewardType, int32_t a_reward, std::vector<int32_t> a_missionIDs)
      : MissionTemplate(a_templateID, a_goal, std::move(a_tag), a_rewardType, a_reward),
        m_missionIDs(std::move(a_missionIDs)),
        m_duration(a_duration) {}

  int32_t Count() const { return static_cast<int32_t>(m_missionIDs.size()); }
  int32_t GetMissionTemplateID(int32_t a_index) const;  // -1 if there is none
  int32_t Duration() const { return m_duration; }
  int32_t GetIcon() const { return m_iconTID; }

  std::vector<int32_t> m_missionIDs;
  int32_t m_duration = 0;
  int32_t m_iconTID = 0;
};

// The asset with the missions.
class MissionManifestContainer : public TemplateObject {
  QORV_TYPE(MissionManifestContainer, TemplateObject)
 public:
  std::vector<Ref<MissionTemplate>> MissionTemplates;
  std::vector<Ref<MissionGroupTemplate>> MissionGroupTemplates;
};

}  // namespace qorv
