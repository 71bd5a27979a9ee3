// Checks that nothing of an account remains after the player has switched to another one: no data is visible, and no
// request is sent in its name.
//
//   const FormerAccount former;
//   ...  // signs in with another account and loads its town
//   EXPECT_EQ(former.Traces(server), "");
#pragma once

#include <string>

#include "driver/servers/LocalServer.h"

namespace qorv {

class FormerAccount {
 public:
  FormerAccount();  // remembers the current account and gives it a profile picture

  // Returns a description of all remains, or an empty string. Opens and closes the screens that show the player's data;
  // must be called from his town.
  std::string Traces(const LocalServer& a_server) const;

 private:
  std::string TracesOnScreen() const;
  std::string Requests(const LocalServer& a_server) const;

  std::string m_handle;
  std::string m_name;
};

}  // namespace qorv
