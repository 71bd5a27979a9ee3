// Gives the player's copy what the game server has granted, and tells live events of an opened safe.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;
class PurchaseInfo;

struct GrantToPlayer {
  static void Rewards(LootTableRewards& a_rewards, const Ref<PurchaseInfo>& a_info);
  static void TellEventsOfSafe(int32_t a_safeID);  // live events; nothing for an unknown safe
};

}  // namespace qorv
