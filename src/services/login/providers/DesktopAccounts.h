// Replaces Google Play and Facebook on desktops. There are three accounts, which are friends of each other: Anna, Ben
// and Cleo. The player is asked once which account to use, and stays signed in until he signs out or chooses another
// account. While the game starts, he is signed in with the account that he has chosen before. If he has signed out, he
// is only asked then if the last login used that provider.
//
// Access tokens consist of the account id, "|", and a random text that changes each time.
#pragma once

#include <string>
#include <vector>

#include "services/login/LoginTypes.h"

namespace qorv {

class FacebookSDK;

struct DesktopAccounts {
  struct Account {
    std::string id;  // such as "anna"
    std::string name;
    std::string picture;  // resource path
  };
  static const std::vector<Account>& All();
  static const Account* Find(const std::string& a_id);  // may be null

  // Replaces the native plug-in for Google Play. Does nothing if it has already been replaced.
  static void Install();
  static FacebookSDK& Facebook();

  // The id of the account that is signed in, or an empty string. Tests can call SetSignedIn to sign in without the
  // question.
  static std::string SignedIn(AuthenProvider a_providerID);
  static void SetSignedIn(AuthenProvider a_providerID, const std::string& a_id);
};

}  // namespace qorv
