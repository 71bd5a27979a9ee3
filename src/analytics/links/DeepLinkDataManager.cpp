#include "analytics/links/DeepLinkDataManager.h"

#include <algorithm>

#include "analytics/notices/PNMessageTemplate.h"
#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"
#include "services/friends/QorvUserManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DeepLinkDataTemplate::DeepLinkExtraData) {
  QORV_MEMBERS(DeepLinkDataTemplate::DeepLinkExtraData, None, PlayerId, EventId);
}
QORV_DESCRIBE(DeepLinkDataTemplate) {
  QORV_FIELDS(m_id, m_extraDataType, m_debugNote, m_deepLinkDestination);
}
QORV_DESCRIBE(DeepLinkManifestContainer) {
  type.With(New<CreateETLObjectTypeAttribute>("DeepLinkManifestContainer"));
  QORV_FIELDS(DeepLinkDataTemplates);
}
QORV_DESCRIBE(DeepLinkDataManager::DeepLinkDataManifest) {
  type.In<DeepLinkDataManager>();
  QORV_FIELDS(DeepLinkData);
}
QORV_DESCRIBE(DeepLinkDataManager) {}

std::string DeepLinkDataTemplate::GenerateDeepLinkPN(const PNMessageTemplate& a_message) const {
  switch (m_extraDataType) {
    case DeepLinkExtraData::PlayerId:
      return m_deepLinkDestination + DEEP_LINK_SEPARATOR + QorvUserManager::LocalPlayerHandleID();
    case DeepLinkExtraData::EventId:
      return m_deepLinkDestination + DEEP_LINK_SEPARATOR + a_message.GetExtraDeepLinkData();
    default:
      return m_deepLinkDestination;
  }
}

bool DeepLinkDataManager::DeepLinkDataManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<DeepLinkManifestContainer>(a_asset);
  if (!container) return false;
  DeepLinkData = container->DeepLinkDataTemplates;
  return true;
}

DeepLinkDataManager::DeepLinkDataManager() {
  InitializeManager();
}
void DeepLinkDataManager::InitializeManager() {
  Manifest = LoadManifestJSON<DeepLinkDataManifest>(DEEP_LINK_DATA_MANIFEST_TID);
}

template <class Key, class Member>
static const DeepLinkDataTemplate* Find(const DeepLinkDataManager::DeepLinkDataManifest* a_manifest, const Key& a_key,
                                        Member a_member) {
  if (!a_manifest) return nullptr;
  const auto found = std::ranges::find(a_manifest->DeepLinkData, a_key,
                                       [a_member](const auto& a_link) { return (*a_link).*a_member; });
  return found == a_manifest->DeepLinkData.end() ? nullptr : found->Get();
}
const DeepLinkDataTemplate* DeepLinkDataManager::GetDeepLinkDataTemplate(int32_t a_id) const {
  return Find(Manifest.Get(), a_id, &DeepLinkDataTemplate::m_id);
}
const DeepLinkDataTemplate* DeepLinkDataManager::GetDeepLinkDataTemplate(const std::string& a_destination) const {
  return Find(Manifest.Get(), a_destination, &DeepLinkDataTemplate::m_deepLinkDestination);
}

}  // namespace qorv
