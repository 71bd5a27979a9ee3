// The limits for requesting and donating tokens, and the rewards for donors. All values come from assets.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class TokenGiftingLimitTemplate : public Object {
  QORV_TYPE(TokenGiftingLimitTemplate, Object)
 public:
  int32_t m_templateID = 0;
  std::string m_debugName;
  int32_t m_pvpBandID = 0;
  Enums::RARITY m_tokenRarity = Enums::RARITY::STARTER;
  int32_t m_maxDonateAmount = 0;  // per player and request
  int32_t m_maxRequestAmount = 0;
};

class TokenGiftingRewardTemplate : public Object {
  QORV_TYPE(TokenGiftingRewardTemplate, Object)
 public:
  int32_t m_templateID = 0;
  std::string m_debugName;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  // per donated token:
  int32_t m_xpAmount = 0;
  int32_t m_goldAmount = 0;
  int32_t m_weight = 0;  // counted towards the daily limit
};

// The assets with the limits and rewards.
class TokenGiftingLimitManifestContainer : public TemplateObject {
  QORV_TYPE(TokenGiftingLimitManifestContainer, TemplateObject)
 public:
  std::vector<Ref<TokenGiftingLimitTemplate>> TemplateList;
};
class TokenGiftingRewardManifestContainer : public TemplateObject {
  QORV_TYPE(TokenGiftingRewardManifestContainer, TemplateObject)
 public:
  std::vector<Ref<TokenGiftingRewardTemplate>> TemplateList;
};

class TokenGiftingManager final : public ManagerOf<TokenGiftingManager> {
  QORV_TYPE(TokenGiftingManager, CoreManager)
 public:
  static constexpr int32_t TOKEN_GIFTING_LIMIT_MANIFEST_TID = 1870235373;
  static constexpr int32_t TOKEN_GIFTING_REWARD_MANIFEST_TID = 260007453;

  // If several rows match, all lookups return the first one.
  class TokenGiftingLimitManifest : public CoreManifest {
    QORV_TYPE(TokenGiftingLimitManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<TokenGiftingLimitTemplate>> TemplateList;
    std::map<int32_t, Ref<TokenGiftingLimitTemplate>> TemplateDictionary;
  };
  class TokenGiftingRewardManifest : public CoreManifest {
    QORV_TYPE(TokenGiftingRewardManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<TokenGiftingRewardTemplate>> TemplateList;
    std::map<int32_t, Ref<TokenGiftingRewardTemplate>> TemplateDictionary;
  };

  TokenGiftingManager();
  ~TokenGiftingManager() override;
  void InitializeManager() override;

  // Return 0 if there is no row for the player's PvP band and the rarity of the token.
  int32_t GetRequestLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
  int32_t GetDonationLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
  // Returns how much a_tokenCount tokens count towards the daily limit. Without a reward for the rarity each token
  // counts as 1.
  int32_t GetWeightedDailyLimit(Enums::RARITY a_rarity, int32_t a_tokenCount) const;
  // Each may return null.
  TokenGiftingRewardTemplate* GetGiftingReward(Enums::RARITY a_rarity) const;
  TokenGiftingLimitTemplate* GetTokenGiftingLimitTemplate(int32_t a_templateID) const;
  TokenGiftingRewardTemplate* GetTokenGiftingRewardTemplate(int32_t a_templateID) const;

  Ref<TokenGiftingLimitManifest> TokenLimitManifest;
  Ref<TokenGiftingRewardManifest> GiftingRewardManifest;

 private:
  const TokenGiftingLimitTemplate* FindLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
};

}  // namespace qorv
