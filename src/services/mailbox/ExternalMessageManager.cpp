#include "services/mailbox/ExternalMessageManager.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ExternalMessageManifestContainer) {
  QORV_FIELDS(ExternalMessageRewardTemplates);
}
QORV_DESCRIBE(ExternalMessageManager::ExternalMessageManifest) {
  type.In<ExternalMessageManager>();
}
QORV_DESCRIBE(ExternalMessageManager) {
  type.Namespace("QorvSim.Common");
}

ExternalMessageManager::ExternalMessageManager() {
  InitializeManager();
}
void ExternalMessageManager::InitializeManager() {
  m_externalMessageManifest = LoadManifestJSON<ExternalMessageManifest>(EXTERNAL_MESSAGE_MANIFEST_TID);
}

bool ExternalMessageManager::ExternalMessageManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* authored = As<ExternalMessageManifestContainer>(a_asset);
  if (!authored) return false;
  ExternalMessageTemplates = authored->ExternalMessageRewardTemplates;
  OnPostLoad();
  return true;
}
void ExternalMessageManager::ExternalMessageManifest::OnPostLoad() {
  ExternalMessageTemplateDictionary.clear();
  for (const Ref<ExternalMessageRewardTemplate>& reward : ExternalMessageTemplates) {
    if (ExternalMessageTemplateDictionary.try_emplace(reward->m_templateId, reward).second) continue;
    throw std::invalid_argument("Duplicate message reward id " + std::to_string(reward->m_templateId));
  }
}

const ExternalMessageManager::Templates& ExternalMessageManager::GetAllExternalMessageTemplates() const {
  static const Templates none;
  return m_externalMessageManifest ? m_externalMessageManifest->ExternalMessageTemplates : none;
}
Ref<ExternalMessageRewardTemplate> ExternalMessageManager::GetExternalMessageTemplate(int32_t a_templateID) const {
  if (!m_externalMessageManifest) return nullptr;
  const auto& rewards = m_externalMessageManifest->ExternalMessageTemplateDictionary;
  const auto found = rewards.find(a_templateID);
  return found == rewards.end() ? nullptr : found->second;
}

template <class Test>
static Ref<ExternalMessageRewardTemplate> First(const ExternalMessageManager::Templates& a_templates, Test a_test) {
  const auto found = std::ranges::find_if(a_templates, a_test);
  return found == a_templates.end() ? nullptr : *found;
}
Ref<ExternalMessageRewardTemplate> ExternalMessageManager::GetRewardTemplateFromGoal(int32_t a_progress) const {
  return First(GetAllExternalMessageTemplates(), [&](const auto& a_reward) { return a_reward->m_goal == a_progress; });
}
Ref<ExternalMessageRewardTemplate> ExternalMessageManager::GetRewardTemplateForReceiver() const {
  return First(GetAllExternalMessageTemplates(), [](const auto& a_reward) { return !a_reward->m_senderReward; });
}

}  // namespace qorv
