/*
 * Looks up quests by their id or by the citizen they belong to. The constructor loads the
 * manifest, whose OnPostLoad builds two indexes from the loaded list. OnPostLoad is registered
 * with the JSON description, and the lookups call it themselves if QuestDictionary has no value
 * yet, so that optional tells whether both indexes exist. The quests are shared by reference
 * between the list and the indexes.
 */
#include "simulation/economy/missions/QuestManager.h"

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QuestTemplate::QuestRewardType) {
  type.In<QuestTemplate>();
  QORV_MEMBERS(QuestTemplate::QuestRewardType, XP, GOLD, TP, CRATE, SAFE, NONE);
}
QORV_DESCRIBE(QuestTemplate) {
  QORV_FIELDS(TemplateID, DebugName, DisplayName, StartText, EndText, TutorialText, TutorialSpriteTID,
              TutorialSequenceTID, m_AudioSoundBankID, m_AudioGroupName, m_skipIntroPanel, CitizenID, Level, POI,
              RewardType, Reward);
}
QORV_DESCRIBE(QuestManifestContainer) {
  QORV_FIELDS(QuestTemplates);
}
QORV_DESCRIBE(QuestManager) {}
QORV_DESCRIBE(QuestManager::QuestManifest) {
  type.In<QuestManager>();
  QORV_FIELDS(QuestTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

QuestTemplate::QuestTemplate() = default;
QuestTemplate::~QuestTemplate() = default;
QuestManifestContainer::QuestManifestContainer() = default;
QuestManifestContainer::~QuestManifestContainer() = default;
QuestManager::QuestManifest::QuestManifest() = default;
QuestManager::QuestManifest::~QuestManifest() = default;

bool QuestManager::QuestManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, QuestTemplates, a_asset, &QuestManifestContainer::QuestTemplates);
}

void QuestManager::QuestManifest::OnPostLoad() {
  // Both indexes start empty, so a repeated call replaces them instead of listing a citizen's
  // quests twice. References returned earlier by QuestsOf are no longer valid after that.
  QuestDictionary.emplace();
  QuestsByCitizenID.clear();
  for (const Ref<QuestTemplate>& quest : QuestTemplates) {
    // emplace leaves an existing entry alone, while push_back below still adds a second quest with
    // the same TemplateID to its citizen's list.
    QuestDictionary->emplace(quest->TemplateID, quest);
    QuestsByCitizenID[quest->CitizenID].push_back(quest);
  }
}

QuestManager::QuestManager() {
  InitializeManager();
}
QuestManager::~QuestManager() = default;

void QuestManager::InitializeManager() {
  Manifest = LoadManifestJSON<QuestManifest>(QUEST_MANIFEST_TID);
}

QuestTemplate* QuestManager::GetQuestTemplate(int32_t a_questID) const {
  if (!Manifest) return nullptr;
  if (!Manifest->QuestDictionary) Manifest->OnPostLoad();
  return FindIn(*Manifest->QuestDictionary, a_questID);
}

const std::vector<Ref<QuestTemplate>>& QuestManager::QuestsOf(int32_t a_citizenID) {
  // The method returns a reference, so the empty list must outlive the call.
  static const std::vector<Ref<QuestTemplate>> s_none;
  const auto& manifest = Get().Manifest;
  if (!manifest) return s_none;
  if (!manifest->QuestDictionary) manifest->OnPostLoad();
  // find adds no entry for an unknown citizen, as operator[] would.
  const auto found = manifest->QuestsByCitizenID.find(a_citizenID);
  return found == manifest->QuestsByCitizenID.end() ? s_none : found->second;
}

}  // namespace qorv
