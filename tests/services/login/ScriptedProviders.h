// Replaces Google Play and Facebook. Tests set which account signs in and how the login ends. Callbacks are called
// immediately.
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
    std::string id;  // account id
    Ends ends = Ends::Well;
    bool isSignedIn = false;  // on this device
  };

  ScriptedProviders();
  ~ScriptedProviders();
  Script& operator[](AuthenProvider a_provider) { return scripts.at(a_provider); }

  static ScriptedProviders* Current();  // null if the test does not use scripted providers
  std::map<AuthenProvider, Script> scripts;
};

}  // namespace qorv
