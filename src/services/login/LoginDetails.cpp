#include "services/login/LoginDetails.h"

#include <algorithm>
#include <stdexcept>

namespace qorv {

LoginDetails::LoginDetails(States a_providers, LoginResult a_result, std::string a_cid, std::string a_pid,
                           bool a_pendingData)
    : Providers(std::move(a_providers)),
      Result(a_result),
      CID(std::move(a_cid)),
      PID(std::move(a_pid)),
      PendingData(a_pendingData) {
  if (Providers.empty()) throw std::invalid_argument("a_providers");
}

const LoginResult* LoginDetails::Of(AuthenProvider a_providerID) const {
  const auto found = std::ranges::find(Providers, a_providerID, &States::value_type::first);
  return found == Providers.end() ? nullptr : &found->second;
}

}  // namespace qorv
