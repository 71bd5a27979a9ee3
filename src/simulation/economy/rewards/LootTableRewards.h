// What was won: tokens, resources, experience, safes, crystals. The game server sends such lists, and rules of content
// make them; granting applies them to the player's copy. Screens read the rewards afterwards, since granting notes in
// them what was new.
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
  // Grants it, unless this client cannot give it: that is logged, and stops no other reward.
  void Grant(ServerShared::EventParticipant& a_part);
  virtual Enums::LOOTSORTORDER GetSortOrder() const { return Enums::LOOTSORTORDER::NONE; }
  virtual int32_t GetIcon() const = 0;  // a template id; 0: none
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
  LootTableReward* At(int32_t a_index) const;  // none outside of the list
  // The first reward that it can combine with takes it in.
  void AddReward(Ref<LootTableReward> a_reward);
  void MergeLootRewards(const LootTableRewards* a_otherRewards);  // combines none
  void Clear() { Rewards.clear(); }

 private:
  void RemoveMissing() { std::erase(Rewards, nullptr); }
};

// Gold before tokens before boosters.
struct LootRewardComparer {
  static int Compare(const LootTableReward& a_x, const LootTableReward& a_y) {
    return static_cast<int>(a_x.GetSortOrder()) - static_cast<int>(a_y.GetSortOrder());
  }
};

// Under which heading the ledger books what is granted.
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
