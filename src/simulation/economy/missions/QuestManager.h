// The quests of citizens: a battle at a point of interest with a story and a reward.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

class QuestTemplate : public Object {
  QORV_TYPE(QuestTemplate, Object)
 public:
  enum class QuestRewardType : int32_t { XP, GOLD, TP, CRATE, SAFE, NONE };
  static constexpr const char* QUEST_TABLE = "Quest";
  static constexpr const char* STRING_KEY_FORMAT = "00000";

  QuestTemplate();
  ~QuestTemplate() override;
  int32_t GetQuestUnitIcon() const { return TutorialSpriteTID; }

  int32_t TemplateID = 0;
  std::string DebugName;
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> StartText;
  Ref<LocalizationText> EndText;
  Ref<LocalizationText> TutorialText;
  int32_t TutorialSpriteTID = 0;
  int32_t TutorialSequenceTID = 0;  // tutorial for the battle; less than 1: none
  int32_t m_AudioSoundBankID = 0;   // sound bank of the voice; less than 1: none
  std::string m_AudioGroupName;
  bool m_skipIntroPanel = false;
  int32_t CitizenID = 0;
  int32_t Level = 0;  // required level of the citizen; also determines the amounts in a crate
  std::string POI;    // name of the POITemplate with the town to attack
  QuestRewardType RewardType = QuestRewardType::XP;
  int32_t Reward = 0;  // the amount, or the template id of the crate or safe
};
QORV_ENUM(QuestTemplate::QuestRewardType)

// The asset with the quests.
class QuestManifestContainer : public TemplateObject {
  QORV_TYPE(QuestManifestContainer, TemplateObject)
 public:
  QuestManifestContainer();
  ~QuestManifestContainer() override;
  std::vector<Ref<QuestTemplate>> QuestTemplates;
};

class QuestManager : public ManagerOf<QuestManager> {
  QORV_TYPE(QuestManager, CoreManager)
 public:
  static constexpr int32_t QUEST_MANIFEST_TID = 1455087182;

  class QuestManifest : public CoreManifest {
    QORV_TYPE(QuestManifest, CoreManifest)
   public:
    QuestManifest();
    ~QuestManifest() override;
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<QuestTemplate>> QuestTemplates;
    std::optional<std::map<int32_t, Ref<QuestTemplate>>> QuestDictionary;  // the first of duplicates is kept
    std::map<int32_t, std::vector<Ref<QuestTemplate>>> QuestsByCitizenID;
  };

  QuestManager();
  ~QuestManager() override;
  void InitializeManager() override;

  QuestTemplate* GetQuestTemplate(int32_t a_questID) const;
  // Returns an empty list if there are no quests.
  static const std::vector<Ref<QuestTemplate>>& QuestsOf(int32_t a_citizenID);

  Ref<QuestManifest> Manifest;
};

}  // namespace qorv
