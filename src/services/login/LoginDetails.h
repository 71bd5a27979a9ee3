// What the login client tells its listeners after each attempt.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "services/login/LoginTypes.h"

namespace qorv {

class LoginDetails {
 public:
  using States = std::vector<std::pair<AuthenProvider, LoginResult>>;

  // Throws without a provider.
  LoginDetails(States a_providers, LoginResult a_result, std::string a_cid, std::string a_pid, bool a_pendingData);

  const States Providers;  // who took part in the attempt, in its order
  const LoginResult Result;
  const std::string CID;
  const std::string PID;
  const bool PendingData;  // the servers hold data of the player that this device has not taken over

  // For one that took no part: none.
  const LoginResult* Of(AuthenProvider a_providerID) const;
};

}  // namespace qorv
