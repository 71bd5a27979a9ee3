// The game's login manager: what the rest of the client and the model ask about the sign-in.
#pragma once

#include "services/login/LoginManager.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class QorvLoginManager final : public LoginManager {
  QORV_TYPE(QorvLoginManager, LoginManager)
 public:
  // Made at first use; from then on the program signs in. May be none.
  static QorvLoginManager* Instance();

  bool HasReceievedLoginResponse() const;  // whatever it was
  bool IsInDisconnectedState() const;
  bool IsFirstLogin() const { return CurrentPID().empty(); }
  static bool IsAuthenticated();  // with an account of another service
  bool IsClientLoaded() const override;

  void OnCreated() override;

  AuthenProvider LastLoggedInProvider = AuthenProvider::AP_UNSUPPORTED;
};

}  // namespace qorv
