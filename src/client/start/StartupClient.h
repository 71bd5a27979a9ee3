// Answers what the start of the program asks before there is a game: about the account, the privacy policy and the
// console.
#pragma once

#include "assets/ports/StartupPort.h"

namespace qorv {

class StartupClient final : public StartupPort {
 public:
  static void Install();  // before the first scene

  Loading PrivacyPolicySettings() override;
  bool IsConsentRequired() override;
  void BeginLogin() override;
  bool HasLoggedIn() override;
  bool IsConsoleEnabled() override;
};

}  // namespace qorv
