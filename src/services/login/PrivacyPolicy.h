// Where the player has to agree to the privacy policy, and where it can be read.
#pragma once

#include <map>
#include <string>

namespace qorv {

struct PrivacyPolicy {
  // By country codes; 1 and more: the player can take his consent back.
  static const std::map<std::string, int32_t>& GetRequiredRegionsInfo();
  static std::string GetPrivacyPolicyURL();  // in the player's language; empty when there is none
};

}  // namespace qorv
