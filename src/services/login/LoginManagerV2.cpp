#include "services/login/LoginManagerV2.h"

#include "foundation/types/Describe.h"
#include "net/PersistManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"

namespace qorv {

QORV_DESCRIBE(LoginManagerV2) {}

void LoginManagerV2::OnStarted() {
  ClientSocial::OnAuthenticatorsUpdated.Add(this, &LoginManagerV2::OnAuthenticatorsUpdated);
  LoginManager::OnStarted();
}

void LoginManagerV2::StartLogin(bool a_resetCID) {
  LoginClient::Get().Login(true, a_resetCID);
}
void LoginManagerV2::ResetLogin() {
  LoginClient::Get().Logoff(true);
}
void LoginManagerV2::Logout(bool a_usePreviousIDs) {
  LoginManager::Logout([a_usePreviousIDs] {
    LoginClient* client = LoginClient::Instance();
    a_usePreviousIDs ? client->RevertToPreviousLogin() : client->Logoff(false);
  });
}
void LoginManagerV2::CancelLoginAttempt() {
  if (HasLoggedIn() && LoginClient::Get().HasFallback()) return;  // the previous account is signed in again
  if (PersistManager* storage = PersistManager::Instance()) storage->SuppressConflictWarning = true;
  ResetLogin();
}

}  // namespace qorv
