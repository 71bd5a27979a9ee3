/*
 * Gathers the results of a purchase until the number of reward lists reaches ExpectedCount.
 * Rewards add a list, while stored goods and errors lower the expected number: with 3 expected,
 * two lists and one error give 2 of 2. ExpectedCount must be set before the first report.
 */
#include "store/shop/goods/LootBundle.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"

namespace qorv {

QORV_DESCRIBE(LootBundle) {}

LootBundle::LootBundle() = default;
LootBundle::~LootBundle() = default;

void LootBundle::ReportLootRewards(Ref<LootTableRewards> a_rewards, int32_t a_crateID) {
  if (a_rewards) {
    m_lootRewards.push_back(std::move(a_rewards));
    if (a_crateID > 0) PurchasedCrateID = a_crateID;
  }
  CheckIsFinished();
}

void LootBundle::ReportLootPlacedInStorage() {
  m_isStored = true;
  --ExpectedCount;
  CheckIsFinished();
}

void LootBundle::ReportLootError(bool a_isAnswered) {
  // Once false, this stays false, whatever later reports say.
  m_isAnswered = m_isAnswered && a_isAnswered;
  --ExpectedCount;
  CheckIsFinished();
}

Ref<LootTableRewards> LootBundle::GetAllRewards() const {
  auto all = New<LootTableRewards>();
  for (const auto& rewards : m_lootRewards) all->MergeLootRewards(rewards.Get());
  return all;
}

void LootBundle::CallWhenFinished(std::function<void()> a_callback) {
  m_listeners.push_back(std::move(a_callback));
  if (IsFinished()) TellListeners();
}

void LootBundle::TellListeners() {
  // The member is emptied before the calls, so a callback runs only once and may register another
  // one.
  for (const auto& listener : std::exchange(m_listeners, {})) Guarded(this, "a callback for purchased goods", listener);
}

void LootBundle::CheckIsFinished() {
  if (!IsFinished()) return;
  // Keeps the bundle alive if a callback releases the last other reference.
  const Ref<LootBundle> alive(this);
  TellListeners();
  if (!DelayedLootRewardsHandler) return;
  const auto handler = DelayedLootRewardsHandler;  // copied, because the handler may release the bundle
  handler(*this);
}

}  // namespace qorv
