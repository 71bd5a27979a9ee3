#include "services/login/PrivacyPolicy.h"

namespace qorv {

const std::map<std::string, int32_t>& PrivacyPolicy::GetRequiredRegionsInfo() {
  static const std::map<std::string, int32_t> none;
  return none;
}
std::string PrivacyPolicy::GetPrivacyPolicyURL() {
  return "";
}

}  // namespace qorv
