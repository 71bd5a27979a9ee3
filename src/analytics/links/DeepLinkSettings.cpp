#include "analytics/links/DeepLinkSettings.h"

#include <algorithm>

#include "analytics/links/DeepLinkDataManager.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(DeepLinkSettings::DeepLinkClientData) {
  QORV_FIELDS(m_deepLinkTypeId, m_debugNote, m_results);
}
QORV_DESCRIBE(DeepLinkSettings) {
  QORV_FIELDS(m_deepLinkClientData);
}

DeepLinkSettings::DeepLinkSettings() = default;
DeepLinkSettings::~DeepLinkSettings() = default;

ServerShared::ResultList* DeepLinkSettings::GetResultsForDestination(const std::string& a_destination) const {
  const DeepLinkDataTemplate* link = DeepLinkDataManager::Get().GetDeepLinkDataTemplate(a_destination);
  if (!link) return nullptr;
  const auto found = std::ranges::find(m_deepLinkClientData, link->m_id, &DeepLinkClientData::m_deepLinkTypeId);
  return found == m_deepLinkClientData.end() ? nullptr : found->m_results.Get();
}

}  // namespace qorv
