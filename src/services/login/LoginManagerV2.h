// The LoginManager for the login protocol of this build, AuthV2.
#pragma once

#include "services/login/LoginManager.h"

namespace qorv {

class LoginManagerV2 : public LoginManager {
  QORV_TYPE(LoginManagerV2, LoginManager)
 public:
  void StartLogin(bool a_resetCID) override;
  void ResetLogin() override;
  void Logout(bool a_usePreviousIDs) override;
  void CancelLoginAttempt() override;

  void OnStarted() override;

 protected:
  void LogoutAutomatic(bool /*a_usePreviousIDs*/, LoginResult /*a_error*/) override {}

 private:
  void OnAuthenticatorsUpdated() { ProcessNewLogin(false); }
};

}  // namespace qorv
