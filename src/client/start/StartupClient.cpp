#include "client/start/StartupClient.h"

#include "analytics/marketing/MarketingManager.h"
#include "console/CSRManager.h"
#include "services/login/LoginManager.h"

namespace qorv {

void StartupClient::Install() {
  static StartupClient client;
  StartupPort::Install(&client);
}

StartupPort::Loading StartupClient::PrivacyPolicySettings() {
  return Loading::Done;
}
bool StartupClient::IsConsentRequired() {
  return false;
}

// The managers begin by themselves. One that could not be made is tried again.
void StartupClient::BeginLogin() {
  LoginManager::SetHasError(false);
  LoginManager::Instance()->VerifyCreate();
  MarketingManager::SetHasError(false);
  MarketingManager::Instance()->VerifyCreate();
}
bool StartupClient::HasLoggedIn() {
  return LoginManager::HasInstance() && LoginManager::Instance()->HasLoggedIn();
}

bool StartupClient::IsConsoleEnabled() {
  return CSRManager::IsSwitchedOn();
}

}  // namespace qorv
