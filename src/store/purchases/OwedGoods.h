// Goods that were paid for, or given by mail, and that the game server had not confirmed when the last run of the
// program ended. The device's store has forgotten the purchase by then.
#pragma once

namespace qorv {

struct OwedGoods {
  // Asks for them again under their reference; the server makes nothing twice. When something has come, the player is
  // loaded anew, and a notice says what it was. What goes on by itself, since the device's store still lists it, is
  // left to that.
  static void AskAgain();
};

}  // namespace qorv
