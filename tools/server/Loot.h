// What safes and crates hold.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class LootAmountsTemplate;
class LootTableRewards;
class PlayerGame;
class SafeTemplate;

struct Loot {
  // Each table of the safe once, with the amounts for its level.
  static Ref<LootTableRewards> Roll(PlayerGame& a_game, const SafeTemplate& a_safe, LootAmountsTemplate& a_amounts);
  // As the client does when it hears of them.
  static void Grant(PlayerGame& a_game, LootTableRewards& a_rewards);
};

}  // namespace qorv
