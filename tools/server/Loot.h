// What safes and crates hold.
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
  // Each table of the safe once, with the amounts for its level; of so many safes in one list.
  static Ref<LootTableRewards> Roll(PlayerGame& a_game, const SafeTemplate& a_safe, LootAmountsTemplate& a_amounts,
                                    int32_t a_safes = 1);
  // One whose loot the client will ask for. None for an unknown one.
  static Ref<CrateReward> Crate(PlayerGame& a_game, int32_t a_safeID);
  // One that is opened at once, and what was in it granted. None for an unknown one.
  static Ref<CrateReward> Open(PlayerGame& a_game, int32_t a_safeID);
  // For a town that was defended so well: one more that waits. None when there is no room.
  static SurvivalRewardData* AddDefenseCrate(PlayerGame& a_game, Enums::SURVIVALREWARDBAND a_band, int32_t a_rank);
  // As the client does when it hears of them.
  static void Grant(PlayerGame& a_game, LootTableRewards& a_rewards);
  // Of a unit or tower, by the name of its tokens. Refuses an unknown one.
  static void GrantTokens(PlayerGame& a_game, const std::string& a_resource, int32_t a_amount);
};

}  // namespace qorv
