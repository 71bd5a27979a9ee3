// What the model asks about the player's sign-in.
#pragma once

#include <string>

namespace qorv {

class LoginPort {
 public:
  virtual ~LoginPort() = default;

  virtual bool HasLoggedIn() const { return false; }
  // The id by which other players and the game server know the player; empty before the login.
  virtual std::string HandleID() const { return {}; }

  static LoginPort& Installed();  // never none
  static void Install(LoginPort* a_port);
};

}  // namespace qorv
