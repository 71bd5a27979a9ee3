/*
 * Grants the rewards of several lists through one participant, adding purchase data with a new
 * transaction id for each list before its rewards are granted. Afterwards the missions are told
 * once for all lists together.
 */
#include "simulation/economy/rewards/GrantRewardLists.h"

#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"

namespace qorv {

void GrantRewardLists(const RewardLists& a_lists, const std::string& a_details) {
  GameInstance* game = Current::Game();
  // Shared by all lists, so that the first PurchaseInfo is used for all.
  const auto grant = New<GameEventParticipant>(game);
  for (const auto& [id, rewards] : a_lists) {
    const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
    info->templateId = static_cast<uint32_t>(id);
    info->transactionReferenceNumber = GenerateTransactionID();
    info->gameDetails = a_details;
    grant->AddData(New<LootTablePurchaseData>(info));
    // The purchase data are already added at this point, so a list without rewards can still
    // supply the first PurchaseInfo.
    if (!rewards) continue;
    for (const Ref<LootTableReward>& reward : rewards->Rewards) reward->Grant(*grant);
  }

  // This follows the grants so that the missions are told after the rewards have been given.
  TellMissions({TownOfPlayer()}, ToldTo::Missions);
}

}  // namespace qorv
