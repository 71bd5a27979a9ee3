/*
 * Collects rewards in lists and grants single rewards under a guard. AddReward folds a new reward
 * into a matching one, whereas MergeLootRewards only appends, so a merged list can hold several
 * rewards that could be combined.
 */
#include "simulation/economy/rewards/LootTableRewards.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonMayBeUnknown.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

QORV_DESCRIBE(LootTableReward) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonMayBeUnknown>());
  type.Add("m_amount", &Self::Amount);
}
QORV_DESCRIBE(LootTableRewards) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Rewards);
  // The count follows from Rewards, so the setter accepts a value and drops it.
  type.Property("Count", &Self::Count, [](Self&, int32_t) {});
  type.Method("RemoveMissing", &Self::RemoveMissing).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(LootTablePurchaseData) {
  type.Namespace("QorvSim.Common");
}

void LootTableReward::Grant(ServerShared::EventParticipant& a_part) {
  Guarded(this, "granting a reward", [&] { GrantReward(a_part); });
}

LootTableReward* LootTableRewards::At(int32_t a_index) const {
  return a_index < 0 || a_index >= Count() ? nullptr : Rewards[static_cast<size_t>(a_index)].Get();
}

void LootTableRewards::AddReward(Ref<LootTableReward> a_reward) {
  for (const Ref<LootTableReward>& reward : Rewards) {
    // The new reward decides whether it fits, and the one in the list takes over its amount. With
    // 5 in the list and 3 added, the base Combine leaves one entry of 8.
    if (reward->Type().Is(a_reward->Type()) && a_reward->CanCombineWith(*reward)) return reward->Combine(*a_reward);
  }
  Rewards.push_back(std::move(a_reward));
}

void LootTableRewards::MergeLootRewards(const LootTableRewards* a_otherRewards) {
  if (!a_otherRewards) return;
  // The copy keeps the source iterators valid when a list is merged into itself, where insert may
  // move the elements.
  const std::vector<Ref<LootTableReward>> others = a_otherRewards->Rewards;
  Rewards.insert(Rewards.end(), others.begin(), others.end());
}

LootTablePurchaseData::LootTablePurchaseData(Ref<qorv::PurchaseInfo> a_purchaseInfo)
    : m_purchaseInfo(std::move(a_purchaseInfo)) {}
LootTablePurchaseData::~LootTablePurchaseData() = default;

qorv::PurchaseInfo* LootTablePurchaseData::PurchaseInfo() const {
  return m_purchaseInfo.Get();
}

Ref<ServerShared::EventData> LootTablePurchaseData::Clone() const {
  return New<LootTablePurchaseData>(m_purchaseInfo);
}

}  // namespace qorv
