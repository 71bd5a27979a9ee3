// Goods that were paid for, or given by mail, and that the game server has not confirmed, mostly because the last run
// of the program ended before. The device's store has forgotten the purchase by then.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;

struct OwedGoods {
  // Asks for them again under their reference; the server makes nothing twice. When something has come, the player is
  // loaded anew, and a notice says what it was. What goes on by itself, since the device's store still lists it, is
  // left to that.
  static void AskAgain();
  // The same for a purchase of this run whose answer the client was cut off from: once a_player was loaded anew. At the
  // latest the next start asks.
  static void AskWhenReloaded(const std::string& a_transRefNum, const Ref<PlayerData>& a_player);
};

}  // namespace qorv
