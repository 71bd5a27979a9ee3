// Asks the player to agree to the privacy policy, or lets him take that back.
#pragma once

namespace qorv {

struct PrivacyPolicyView {
  static void OpenOptOut();
};

}  // namespace qorv
