// The loot of one purchase. Each of its products asks the game server for its goods, and reports into the bundle what
// came of it; when all have, whoever waits for the bundle gets it.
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

  // Each request ends in one of these. The rewards may be none; a crate id above 0 names the safe that was bought.
  void ReportLootRewards(Ref<LootTableRewards> a_rewards, int32_t a_crateID = -1);
  void ReportLootPlacedInStorage();
  void ReportLootError(bool a_isAnswered = true);

  bool IsFinished() const { return static_cast<int32_t>(m_lootRewards.size()) >= ExpectedCount; }
  bool HasGoods() const { return m_isStored || !m_lootRewards.empty(); }  // anything was granted or stored
  bool IsStored() const { return m_isStored; }                            // some of it waits in the mailbox
  bool IsAnswered() const { return m_isAnswered; }                        // else some may have been made all the same
  Ref<LootTableRewards> GetAllRewards() const;  // a new list; the rewards as they are, none combined

  // For whoever does not want the loot itself: once, as soon as the bundle is complete, maybe at once.
  void CallWhenFinished(std::function<void()> a_callback);

  std::function<void(LootBundle&)> DelayedLootRewardsHandler;  // called when the bundle is complete
  int32_t ExpectedCount = 0;                                   // lists of rewards that complete it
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
