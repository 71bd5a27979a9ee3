// The account that a player has left: nothing of it is seen any more, and no request goes out in its name.
//
//   const FormerAccount former;
//   ...  // another one is signed in, with its town
//   EXPECT_EQ(former.Traces(server), "");
#pragma once

#include <string>

#include "server/LocalServer.h"

namespace qorv {

class FormerAccount {
 public:
  FormerAccount();  // the one that plays now; it gets a picture

  // In words; opens the screens that tell of the player, from his town, and closes them again.
  std::string Traces(const LocalServer& a_server) const;

 private:
  std::string TracesOnScreen() const;
  std::string Requests(const LocalServer& a_server) const;

  std::string m_handle;
  std::string m_name;
};

}  // namespace qorv
