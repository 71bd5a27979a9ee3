#include "simulation/guild/TokenGiftingManager.h"

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(TokenGiftingLimitTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_pvpBandID, m_tokenRarity, m_maxDonateAmount, m_maxRequestAmount);
}
QORV_DESCRIBE(TokenGiftingRewardTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_rarity, m_xpAmount, m_goldAmount, m_weight);
}
QORV_DESCRIBE(TokenGiftingLimitManifestContainer) {
  QORV_FIELDS(TemplateList);
}
QORV_DESCRIBE(TokenGiftingRewardManifestContainer) {
  QORV_FIELDS(TemplateList);
}
QORV_DESCRIBE(TokenGiftingManager) {}
QORV_DESCRIBE(TokenGiftingManager::TokenGiftingLimitManifest) {
  type.In<TokenGiftingManager>();
  QORV_FIELDS(TemplateList);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(TokenGiftingManager::TokenGiftingRewardManifest) {
  type.In<TokenGiftingManager>();
  QORV_FIELDS(TemplateList);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

TokenGiftingManager::TokenGiftingManager() {
  InitializeManager();
}
TokenGiftingManager::~TokenGiftingManager() = default;

void TokenGiftingManager::InitializeManager() {
  TokenLimitManifest = LoadManifestJSON<TokenGiftingLimitManifest>(TOKEN_GIFTING_LIMIT_MANIFEST_TID);
  GiftingRewardManifest = LoadManifestJSON<TokenGiftingRewardManifest>(TOKEN_GIFTING_REWARD_MANIFEST_TID);
}

// --- Manifests ---

bool TokenGiftingManager::TokenGiftingLimitManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, TemplateList, a_asset, &TokenGiftingLimitManifestContainer::TemplateList);
}
void TokenGiftingManager::TokenGiftingLimitManifest::OnPostLoad() {
  TemplateDictionary.clear();
  for (const auto& row : TemplateList) TemplateDictionary.emplace(row->m_templateID, row);
}
bool TokenGiftingManager::TokenGiftingRewardManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, TemplateList, a_asset, &TokenGiftingRewardManifestContainer::TemplateList);
}
void TokenGiftingManager::TokenGiftingRewardManifest::OnPostLoad() {
  TemplateDictionary.clear();
  for (const auto& row : TemplateList) TemplateDictionary.emplace(row->m_templateID, row);
}

// --- Lookups ---

const TokenGiftingLimitTemplate* TokenGiftingManager::FindLimit(int32_t a_pvpBandID,
                                                                Enums::RARITY a_tokenRarity) const {
  if (!TokenLimitManifest) return nullptr;
  for (const Ref<TokenGiftingLimitTemplate>& row : TokenLimitManifest->TemplateList) {
    if (row->m_pvpBandID == a_pvpBandID && row->m_tokenRarity == a_tokenRarity) return row.Get();
  }
  return nullptr;
}
int32_t TokenGiftingManager::GetRequestLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const {
  const TokenGiftingLimitTemplate* row = FindLimit(a_pvpBandID, a_tokenRarity);
  return row ? row->m_maxRequestAmount : 0;
}
int32_t TokenGiftingManager::GetDonationLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const {
  const TokenGiftingLimitTemplate* row = FindLimit(a_pvpBandID, a_tokenRarity);
  return row ? row->m_maxDonateAmount : 0;
}

TokenGiftingRewardTemplate* TokenGiftingManager::GetGiftingReward(Enums::RARITY a_rarity) const {
  if (!GiftingRewardManifest) return nullptr;
  for (const Ref<TokenGiftingRewardTemplate>& row : GiftingRewardManifest->TemplateList) {
    if (row->m_rarity == a_rarity) return row.Get();
  }
  return nullptr;
}
int32_t TokenGiftingManager::GetWeightedDailyLimit(Enums::RARITY a_rarity, int32_t a_tokenCount) const {
  const TokenGiftingRewardTemplate* reward = GetGiftingReward(a_rarity);
  return reward ? a_tokenCount * reward->m_weight : a_tokenCount;
}

TokenGiftingLimitTemplate* TokenGiftingManager::GetTokenGiftingLimitTemplate(int32_t a_templateID) const {
  return TokenLimitManifest ? FindIn(TokenLimitManifest->TemplateDictionary, a_templateID) : nullptr;
}
TokenGiftingRewardTemplate* TokenGiftingManager::GetTokenGiftingRewardTemplate(int32_t a_templateID) const {
  return GiftingRewardManifest ? FindIn(GiftingRewardManifest->TemplateDictionary, a_templateID) : nullptr;
}

}  // namespace qorv
