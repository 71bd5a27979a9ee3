// The loot of one purchase. Each product requests its goods from the game server and reports the result here. When all
// results have arrived, the callbacks are called.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;

class LootBundle final : public Object {
  QORV_TYPE(LootBundle, Object)
 public:
  LootBundle();
  ~LootBundle() override;

  // Each request must call exactly one of these. a_rewards must not be null, or the bundle is never complete. If
  // a_crateID is positive, it is the template id of the purchased safe.
  void ReportLootRewards(Ref<LootTableRewards> a_rewards, int32_t a_crateID = -1);
  void ReportLootPlacedInStorage();
  void ReportLootError(bool a_isAnswered = true);

  bool IsFinished() const { return static_cast<int32_t>(m_lootRewards.size()) >= ExpectedCount; }
  bool HasGoods() const { return m_isStored || !m_lootRewards.empty(); }  // true if anything was granted or stored
  bool IsStored() const { return m_isStored; }  // true if some of the goods are in the mailbox
  // If false, the server may have created goods although there was no response.
  bool IsAnswered() const { return m_isAnswered; }
  Ref<LootTableRewards> GetAllRewards() const;  // returns a new list; equal rewards are not combined

  // Calls a_callback once when the bundle is complete, possibly immediately.
  void CallWhenFinished(std::function<void()> a_callback);

  std::function<void(LootBundle&)> DelayedLootRewardsHandler;  // called when the bundle is complete
  int32_t ExpectedCount = 0;                                   // number of reward lists in a complete bundle
  int32_t PurchasedCrateID = -1;

 private:
  void CheckIsFinished();
  void TellListeners();

  std::vector<Ref<LootTableRewards>> m_lootRewards;
  std::vector<std::function<void()>> m_listeners;
  bool m_isStored = false;
  bool m_isAnswered = true;
};

}  // namespace qorv
