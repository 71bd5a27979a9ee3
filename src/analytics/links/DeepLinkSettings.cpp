#include "analytics/links/DeepLinkSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(DeepLinkData) {
  QORV_FIELDS(m_typeID, m_destination);
}
QORV_DESCRIBE(DeepLinkDataManager) {}
QORV_DESCRIBE_STRUCT(DeepLinkSettings::TypeResults) {
  QORV_FIELDS(m_typeID, m_results);
}
QORV_DESCRIBE(DeepLinkSettings) {
  QORV_FIELDS(m_results);
}

static Ref<DeepLinkDataManager> s_instance;

DeepLinkDataManager::DeepLinkDataManager() {
  s_instance = this;
  InitializeManager();
}
DeepLinkDataManager* DeepLinkDataManager::Instance() {
  return s_instance.Get();
}
const DeepLinkData* DeepLinkDataManager::Find(const std::string& a_destination) const {
  const auto found = std::ranges::find(Links, a_destination, &DeepLinkData::m_destination);
  return found == Links.end() ? nullptr : &*found;
}

DeepLinkSettings::DeepLinkSettings() = default;
DeepLinkSettings::~DeepLinkSettings() = default;

ServerShared::ResultList* DeepLinkSettings::GetResultsForDestination(const std::string& a_destination) const {
  const DeepLinkDataManager* links = DeepLinkDataManager::Instance();
  const DeepLinkData* link = links ? links->Find(a_destination) : nullptr;
  if (!link) return nullptr;
  const auto found = std::ranges::find(m_results, link->m_typeID, &TypeResults::m_typeID);
  return found == m_results.end() ? nullptr : found->m_results.Get();
}

}  // namespace qorv
