// The result of a login, as reported by LoginClient::OnLogin.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "services/login/LoginTypes.h"

namespace qorv {

class LoginDetails {
 public:
  using States = std::vector<std::pair<AuthenProvider, LoginResult>>;

  // Throws if a_providers is empty.
  LoginDetails(States a_providers, LoginResult a_result, std::string a_cid, std::string a_pid, bool a_pendingData);

  const States Providers;  // the providers that were used, in order
  const LoginResult Result;
  const std::string CID;
  const std::string PID;
  const bool PendingData;  // the server has data of the player that this device has not accepted yet

  // Returns null if the provider was not used.
  const LoginResult* Of(AuthenProvider a_providerID) const;
};

}  // namespace qorv
