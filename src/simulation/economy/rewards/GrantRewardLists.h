// Grants lists of rewards that the game server has rolled, and notifies the missions.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace qorv {

class LootTableRewards;

// Template ids with their rewards, which may be null.
using RewardLists = std::vector<std::pair<int32_t, const LootTableRewards*>>;

// The ledger books all rewards with the PurchaseInfo of the first list.
void GrantRewardLists(const RewardLists& a_lists, const std::string& a_details);

}  // namespace qorv
