// Adds goods that the game server has granted to the player's data, and informs live events about opened safes.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;
class PurchaseInfo;

struct GrantToPlayer {
  static void Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info);
  // Creates the reward for tokens of the unit or tower with this resource id, but does not grant it. Returns null if
  // there is no such unit or tower.
  static Ref<LootTableRewards> CreateTokenRewards(const std::string& a_resourceID, int32_t a_amount);
  static void TellEventsOfSafe(int32_t a_safeID);  // does nothing if the safe is unknown
};

}  // namespace qorv
