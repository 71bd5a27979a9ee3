#include "services/friends/CloseFriendsBenefitManager.h"

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsBenefitTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_friendMustBeOnline, m_requirements, m_results, m_limit, m_benefitInterval,
              m_chainLifetime);
}
QORV_DESCRIBE(CloseFriendsBenefitManifestContainer) {
  QORV_FIELDS(Templates);
}
QORV_DESCRIBE(CloseFriendsBenefitManager) {}
QORV_DESCRIBE(CloseFriendsBenefitManager::CloseFriendsBenefitManifest) {
  type.In<CloseFriendsBenefitManager>();
  QORV_FIELDS(Templates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE_PLAIN(CloseFriendsEventSourceData)

CloseFriendsBenefitTemplate::CloseFriendsBenefitTemplate() = default;
CloseFriendsBenefitTemplate::~CloseFriendsBenefitTemplate() = default;

TimeSpan CloseFriendsBenefitTemplate::GetChainLifetime(int32_t a_chainIndex) const {
  return TimeSpan::FromMinutes(m_chainLifetime.at(static_cast<size_t>(a_chainIndex)));
}

bool CloseFriendsBenefitTemplate::Contains(int32_t a_chainIndex, const TypeInfo& a_result) const {
  const ServerShared::ResultList* results = m_results.at(static_cast<size_t>(a_chainIndex)).Get();
  for (int32_t i = 0; results && i < results->GetResultCount(); ++i) {
    const ServerShared::Result* result = results->GetResult(i);
    if (result && result->Type().Is(a_result)) return true;
  }
  return false;
}
bool CloseFriendsBenefitTemplate::IsLootBenefit(int32_t a_chainIndex) const {
  return Contains<ResCFGrantLootBundle>(a_chainIndex);
}
bool CloseFriendsBenefitTemplate::IsDMBenefit(int32_t a_chainIndex) const {
  return Contains<ResCFShowDMOffer>(a_chainIndex);
}

bool CloseFriendsBenefitManager::CloseFriendsBenefitManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, Templates, a_asset, &CloseFriendsBenefitManifestContainer::Templates);
}
void CloseFriendsBenefitManager::CloseFriendsBenefitManifest::OnPostLoad() {
  Dictionary.emplace();
  for (const auto& benefit : Templates) Dictionary->emplace(benefit->m_templateID, benefit);
}

CloseFriendsBenefitManager::CloseFriendsBenefitManager() {
  InitializeManager();
}
CloseFriendsBenefitManager::~CloseFriendsBenefitManager() = default;

void CloseFriendsBenefitManager::InitializeManager() {
  Manifest = LoadManifestJSON<CloseFriendsBenefitManifest>(MANIFEST_TID);
}

CloseFriendsBenefitTemplate* CloseFriendsBenefitManager::FindBenefit(int32_t a_templateID) const {
  if (!Manifest) return nullptr;
  if (!Manifest->Dictionary) Manifest->OnPostLoad();
  return FindIn(*Manifest->Dictionary, a_templateID);
}

}  // namespace qorv
