// Rolls the contents of safes and crates.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrateReward;
class LootAmountsTemplate;
class LootTableRewards;
class PlayerGame;
class SafeTemplate;
class SurvivalRewardData;

struct Loot {
  // Rolls each table of the safe once, with the amounts for its level. For several safes, returns all rewards in one
  // list.
  static Ref<LootTableRewards> Roll(PlayerGame& a_game, const SafeTemplate& a_safe, LootAmountsTemplate& a_amounts,
                                    int32_t a_safes = 1);
  // Returns a crate whose loot the client will request later. Null for an unknown id.
  static Ref<CrateReward> Crate(PlayerGame& a_game, int32_t a_safeID);
  // Returns an opened crate and adds its contents to the player. Null for an unknown id.
  static Ref<CrateReward> Open(PlayerGame& a_game, int32_t a_safeID);
  // Adds a crate for a successful defence. Returns null if there is no free slot.
  static SurvivalRewardData* AddDefenseCrate(PlayerGame& a_game, Enums::SURVIVALREWARDBAND a_band, int32_t a_rank);
  // Adds the rewards to the player, as the client does when it receives them.
  static void Grant(PlayerGame& a_game, LootTableRewards& a_rewards);
  // Adds tokens of a unit or tower, given by their resource id. Throws a Refusal for an unknown id.
  static void GrantTokens(PlayerGame& a_game, const std::string& a_resource, int32_t a_amount);
};

}  // namespace qorv
