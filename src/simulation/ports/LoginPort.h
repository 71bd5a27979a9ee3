// What the model asks about the player's sign-in.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Port.h"

namespace qorv {

struct PlayerName {
  std::string handleID;
  std::string userName;
};

class LoginPort : public PortOf<LoginPort> {
 public:
  virtual ~LoginPort() = default;

  virtual bool HasLoggedIn() const { return false; }
  virtual bool IsInDisconnectedState() const { return false; }
  virtual bool HasLoginManager() const { return false; }
  virtual bool HasPreviousLogin() const { return false; }    // in this run of the program
  virtual bool IsAuthenticated() const { return false; }     // with an account of another service
  virtual std::string StoredHandleID() const { return {}; }  // of the player whose data lies on this device
  virtual void MarkFirstLoginWithoutTown() {}                // when this device has never seen the player's town
  virtual void RevertToPreviousLogin() {}
  // Until it is confirmed, the next start leads to the account before.
  virtual void HoldLogin() {}
  virtual void ConfirmLogin() {}
  // The program ended before the player had chosen, and has led him to the other town.
  virtual bool IsUndecided() const { return false; }
  virtual void LoadLocalPlayerAvatar() {}
  // The id by which other players and the game server know the player; empty before the login.
  virtual std::string HandleID() const { return {}; }
  // All players of that name.
  virtual void FindPlayers(const std::string& /*a_name*/,
                           std::function<void(const std::vector<PlayerName>&)> /*a_onFound*/) {}

  static LoginPort& None();
};

}  // namespace qorv
