// Information about the player's sign-in, and the functions that change it.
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
  virtual bool HasPreviousLogin() const { return false; }    // since the program was started
  virtual bool IsAuthenticated() const { return false; }     // through an external account, such as a social network
  virtual std::string StoredHandleID() const { return {}; }  // id of the player whose data are stored on this device
  // Marks the first sign-in if this device has never loaded the player's town.
  virtual void MarkFirstLoginWithoutTown() {}
  virtual void RevertToPreviousLogin() {}
  // KeepPreviousLogin: until ConfirmLogin is called, the next start signs in to the previous account.
  virtual void KeepPreviousLogin() {}
  virtual void ConfirmLogin() {}
  virtual bool IsPreviousAccount() const { return false; }  // true after the return to the previous account
  virtual bool IsOffline() const { return false; }          // the last login had no connection
  // True if the program ended before the player had chosen one of two accounts.
  virtual bool IsUndecided() const { return false; }
  virtual void LoadLocalPlayerAvatar() {}
  // The id of the player for other players and the game server. Empty before the sign-in.
  virtual std::string HandleID() const { return {}; }
  // Finds all players with this name.
  virtual void FindPlayers(const std::string& /*a_name*/,
                           std::function<void(const std::vector<PlayerName>&)> /*a_onFound*/) {}
};

}  // namespace qorv
