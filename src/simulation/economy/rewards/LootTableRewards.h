// Lists of rewards: tokens, resources, experience, safes and crystals. They come from the game server or from loot
// tables. Granting a reward applies it to the player's local data and stores in the reward what was new, so that
// screens can show it afterwards.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

class PurchaseInfo;
namespace ServerShared {
class EventParticipant;
}

class LootTableReward : public Object {
  QORV_TYPE(LootTableReward, Object)
 public:
  virtual bool CanCombineWith(const LootTableReward& /*a_reward*/) const { return false; }
  virtual void Combine(const LootTableReward& a_reward) { Amount += a_reward.Amount; }
  virtual void GrantReward(ServerShared::EventParticipant& /*a_part*/) {}
  // Calls GrantReward and logs exceptions, so that an unsupported reward does not prevent the others.
  void Grant(ServerShared::EventParticipant& a_part);
  virtual Enums::LOOTSORTORDER GetSortOrder() const { return Enums::LOOTSORTORDER::NONE; }
  virtual int32_t GetIcon() const = 0;  // template id, or 0
  virtual Ref<LootTableReward> Clone() const = 0;

  int32_t Amount = 0;

 protected:
  LootTableReward() = default;
  explicit LootTableReward(int32_t a_amount) : Amount(a_amount) {}
};

class LootTableRewards : public Object {
  QORV_TYPE(LootTableRewards, Object)
 public:
  std::vector<Ref<LootTableReward>> Rewards;

  int32_t Count() const { return static_cast<int32_t>(Rewards.size()); }
  LootTableReward* At(int32_t a_index) const;  // null if there is none
  // Adds a_reward to the first reward that it can be combined with, or appends it.
  void AddReward(Ref<LootTableReward> a_reward);
  void MergeLootRewards(const LootTableRewards* a_otherRewards);  // appends without combining
  void Clear() { Rewards.clear(); }

 private:
  void RemoveMissing() { std::erase(Rewards, nullptr); }
};

// Sorts currencies before crystals, tokens, boosters and other rewards.
struct LootRewardComparer {
  static int Compare(const LootTableReward& a_x, const LootTableReward& a_y) {
    return static_cast<int>(a_x.GetSortOrder()) - static_cast<int>(a_y.GetSortOrder());
  }
};

// The PurchaseInfo that the ledger uses for granted rewards.
class LootTablePurchaseData : public ServerShared::EventData {
  QORV_TYPE(LootTablePurchaseData, ServerShared::EventData)
 public:
  explicit LootTablePurchaseData(Ref<qorv::PurchaseInfo> a_purchaseInfo);
  ~LootTablePurchaseData() override;
  Ref<EventData> Clone() const override;
  qorv::PurchaseInfo* PurchaseInfo() const;

 private:
  Ref<qorv::PurchaseInfo> m_purchaseInfo;
};

}  // namespace qorv
