// Google Play and Facebook as a test wants them: who signs in there, and how that ends. They answer at once.
//
//   ScriptedProviders providers;
//   providers[AuthenProvider::AP_FACEBOOK].ends = ScriptedProviders::Ends::Badly;
#pragma once

#include <map>
#include <string>

#include "services/login/LoginTypes.h"

namespace qorv {

struct ScriptedProviders {
  enum class Ends { Well, Badly, Canceled };
  struct Script {
    std::string id;  // of the account
    Ends ends = Ends::Well;
    bool isSignedIn = false;  // on this device
  };

  ScriptedProviders();
  ~ScriptedProviders();
  Script& operator[](AuthenProvider a_provider) { return scripts.at(a_provider); }

  static ScriptedProviders* Current();  // none: there are no such providers on this device
  std::map<AuthenProvider, Script> scripts;
};

}  // namespace qorv
