// The amounts that a safe or crate gives, depending on the level of its source, and the distribution of tokens while it
// is opened.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

class LogSubSystem;
class RandomManager;
class SyncedExpirationDate;
class TokenPurchaseData;
namespace ServerShared {
class EventParticipant;
}

class LootAmountsTemplate : public Object {
  QORV_TYPE(LootAmountsTemplate, Object)
 public:
  class EventCurrencyRange : public Object {
    QORV_TYPE(EventCurrencyRange, Object)
   public:
    int32_t m_eventID = 0;  // -1: all events without an entry of their own
    int32_t m_min = 0;
    int32_t m_max = 0;
  };

  std::vector<int32_t> GetTokenAmounts() const {
    return {m_totalTokens, m_rareTokens, m_epicTokens, m_legendaryTokens};
  }
  std::vector<int32_t> GetResourceRange(Enums::RTYPE a_type) const;
  EventCurrencyRange* GetEventCurrencyRange(int32_t a_eventID) const;
  std::string ToString() const override;

  int32_t m_templateID = 0;
  int32_t m_level = 0;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  int32_t m_unlockTime = 0;  // seconds
  int32_t m_unlockCost = 0;
  int32_t m_totalTokens = 0;
  int32_t m_rareTokens = 0;
  int32_t m_epicTokens = 0;
  int32_t m_legendaryTokens = 0;
  int32_t m_crystals = 0;
  int32_t m_worldCrisis = 0;
  std::vector<int32_t> m_minResources;  // index: RTYPE
  std::vector<int32_t> m_maxResources;
  std::string m_lootCategory;
  std::vector<Ref<EventCurrencyRange>> m_eventCurrencies;
};

class RewardTokenPool : public Object {
  QORV_TYPE(RewardTokenPool, Object)
 public:
  // Every amount is at least 1.
  RewardTokenPool(const std::vector<int32_t>& a_tokenAmounts, int32_t a_remaingCrystals, float a_percent);

  void UnitRewarded(Enums::RARITY a_rarity, int32_t a_templateID);
  bool CanRewardCrystal() const { return m_remainingCrystals != 0; }
  void CrystalRewarded() { --m_remainingCrystals; }
  bool MaxTokensRewardedForRarity(Enums::RARITY a_rarity) const { return RemainingTokens(a_rarity) < 1; }
  int32_t RemainingTokens(Enums::RARITY a_rarity) const;
  int32_t GetAdditionalTokens(RandomManager& a_random, Enums::RARITY a_rarity, int32_t a_templateID);

 private:
  std::map<Enums::RARITY, std::vector<int32_t>> m_units;  // rewarded template ids that still get additional tokens
  std::map<Enums::RARITY, int32_t> m_remainingTokens;
  int32_t m_remainingCrystals;
};

class LootAmountsData : public Object {
  QORV_TYPE(LootAmountsData, Object)
 public:
  LootAmountsData(Ref<LootAmountsTemplate> a_template, float a_percent);

  Ref<LootAmountsTemplate> Template;
  Ref<RewardTokenPool> TokenPool;
};

// Fixes the amount of a reward. The token pool is not used then.
class OverrideLootAmountEventData : public ServerShared::EventData {
  QORV_TYPE(OverrideLootAmountEventData, ServerShared::EventData)
 public:
  OverrideLootAmountEventData() = default;
  explicit OverrideLootAmountEventData(int32_t a_amount) : m_amount(a_amount) {}
  Ref<EventData> Clone() const override { return New<OverrideLootAmountEventData>(m_amount); }
  int32_t m_amount = 0;
};

// Gives a token of a random unit or tower that is unlocked at the level of the source.
class GeneratedLootTableTemplate : public Object {
  QORV_TYPE(GeneratedLootTableTemplate, Object)
 public:
  enum class LootType : int32_t { UNIT, TOWER, CRYSTAL, GUARDTOWER };
  static LogSubSystem& SubSys;

  class LevelData : public Object {
    QORV_TYPE(LevelData, Object)
   public:
    std::vector<int32_t> m_templateIDs;
  };

  std::vector<int32_t> GetTemplatesForLevel(int32_t a_level) const;  // highest level first
  bool HasValidTemplatesToAward(int32_t a_level, const std::optional<std::set<int32_t>>& a_awardedItems) const;
  int32_t Roll(RandomManager& a_rnd, int32_t a_level, const std::optional<std::set<int32_t>>& a_awardedItems) const;
  void GetGeneratedLootReward(ServerShared::EventParticipant& a_part) const;

  std::string m_debugName;
  int32_t m_templateID = 0;
  LootType m_lootType = LootType::UNIT;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  std::vector<Enums::FACTION> m_factions;
  std::vector<Ref<LevelData>> m_levelData;  // index: level; entry 0 is not used
};
QORV_ENUM(GeneratedLootTableTemplate::LootType)

// The response of the server for the token store.
class AvalibleTokensResponse : public Object {
  QORV_TYPE(AvalibleTokensResponse, Object)
 public:
  AvalibleTokensResponse();
  ~AvalibleTokensResponse() override;
  std::vector<Ref<TokenPurchaseData>> TokenPurchaseInfo;
  Ref<SyncedExpirationDate> ServerResetTime;
};

}  // namespace qorv
