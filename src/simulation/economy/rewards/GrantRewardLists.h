// Gives the player lists of rewards that the game server has rolled, each for a template that something named, and
// tells the missions.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace qorv {

class LootTableRewards;

using RewardLists = std::vector<std::pair<int32_t, const LootTableRewards*>>;  // by their templates; lists may be none

// Under one heading of the ledger: that of the first list.
void GrantRewardLists(const RewardLists& a_lists, const std::string& a_details);

}  // namespace qorv
