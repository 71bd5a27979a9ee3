// How many tokens members may ask for and give, and what those who give get. All of it is set in the content.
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
  int32_t m_maxDonateAmount = 0;  // of one player for one request
  int32_t m_maxRequestAmount = 0;
};

class TokenGiftingRewardTemplate : public Object {
  QORV_TYPE(TokenGiftingRewardTemplate, Object)
 public:
  int32_t m_templateID = 0;
  std::string m_debugName;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  // For each token:
  int32_t m_xpAmount = 0;
  int32_t m_goldAmount = 0;
  int32_t m_weight = 0;  // in the count of the day
};

// The authored assets.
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

  // In all lookups the first of equal rows counts.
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

  // By the player's band and the token's rarity. 0 where nothing is set.
  int32_t GetRequestLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
  int32_t GetDonationLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
  // What so many tokens count on a day: each for itself where nothing is set.
  int32_t GetWeightedDailyLimit(Enums::RARITY a_rarity, int32_t a_tokenCount) const;
  // Each may be none.
  TokenGiftingRewardTemplate* GetGiftingReward(Enums::RARITY a_rarity) const;
  TokenGiftingLimitTemplate* GetTokenGiftingLimitTemplate(int32_t a_templateID) const;
  TokenGiftingRewardTemplate* GetTokenGiftingRewardTemplate(int32_t a_templateID) const;

  Ref<TokenGiftingLimitManifest> TokenLimitManifest;
  Ref<TokenGiftingRewardManifest> GiftingRewardManifest;

 private:
  const TokenGiftingLimitTemplate* FindLimit(int32_t a_pvpBandID, Enums::RARITY a_tokenRarity) const;
};

}  // namespace qorv
