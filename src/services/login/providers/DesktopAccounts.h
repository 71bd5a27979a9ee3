// Google Play and the social network as a desktop has them: three people, Anna, Ben and Cleo, who are friends of each
// other. Whoever signs in is asked who he is; from then on he is signed in by himself, until he signs out. While the
// game starts nobody is asked: whom the desktop does not know is not signed in.
//
// Their tokens are the id of the account, "|", and a secret that is a new one each time.
#pragma once

#include <string>
#include <vector>

#include "services/login/LoginTypes.h"

namespace qorv {

class FacebookSDK;

struct DesktopAccounts {
  struct Account {
    std::string id;  // "anna"
    std::string name;
    std::string picture;  // a resource
  };
  static const std::vector<Account>& All();
  static const Account* Find(const std::string& a_id);  // may be none

  // In the place of the phone's plug-in for Google Play, unless that was done already.
  static void Install();
  static FacebookSDK& Facebook();

  // Whom the desktop knows; empty: nobody. Tests sign people in with it.
  static std::string SignedIn(AuthenProvider a_providerID);
  static void SetSignedIn(AuthenProvider a_providerID, const std::string& a_id);
};

}  // namespace qorv
