// Handles goods that the player has bought or received by mail, but that the game server has not confirmed. Usually,
// the last run of the program ended too early. The device's store no longer lists such a purchase.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;

struct OwedGoods {
  // Requests all owed goods again with their original reference, so the server does not create them twice. If goods
  // were created, the player's data is reloaded, and a mail tells the player about them. Purchases that the device's
  // store still lists are left out, because they are resumed automatically.
  static void RequestAgain();
  // Does the same for a purchase of this run whose response was lost, as soon as a_player was replaced by reloaded
  // data. If that does not happen, the goods are requested at the next start.
  static void RequestWhenReloaded(const std::string& a_transRefNum, const Ref<PlayerData>& a_player);
};

}  // namespace qorv
