// What the login client tells its listeners after each attempt.
#pragma once

#include <map>
#include <string>

#include "services/login/LoginTypes.h"

namespace qorv {

struct LoginDetails {
  std::map<AuthenProvider, LoginResult> Providers;  // at least one
  LoginResult Result = LoginResult::LR_UNKNOWN_ERROR;
  std::string CID;
  std::string PID;
  bool PendingData = false;  // the servers hold data of the player that this device has not taken over
};

}  // namespace qorv
