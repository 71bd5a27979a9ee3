// Implements StartupPort for code that runs before the game exists: login, privacy policy and console.
#pragma once

#include "assets/ports/StartupPort.h"

namespace qorv {

class StartupClient final : public StartupPort {
 public:
  static void Install();  // call this before the first scene is loaded

  Loading PrivacyPolicySettings() override;
  bool IsConsentRequired() override;
  void BeginLogin() override;
  bool HasLoggedIn() override;
  bool IsConsoleEnabled() override;
};

}  // namespace qorv
