// Adds goods that the game server has granted to the player's data, and informs live events about opened safes.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;
class PurchaseInfo;

struct GrantToPlayer {
  static void Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info);
  static void TellEventsOfSafe(int32_t a_safeID);  // does nothing if the safe is unknown
};

}  // namespace qorv
