#include "client/start/StartupClient.h"

#include "analytics/marketing/MarketingManager.h"
#include "console/CSRManager.h"
#include "services/login/LoginManager.h"
#include "services/login/PrivacyPolicy.h"

namespace qorv {

void StartupClient::Install() {
  static StartupClient client;
  static const StartupPort::Installation s_installed(client);
}

StartupPort::Loading StartupClient::PrivacyPolicySettings() {
  const PrivacyPolicy* policy = PrivacyPolicy::Instance();
  if (!policy || policy->HasFailed()) return Loading::Failed;
  return policy->IsInitialized() ? Loading::Done : Loading::Going;
}
bool StartupClient::IsConsentRequired() {
  bool isRequired = false;
  PrivacyPolicy::HasOptedIn(isRequired);
  return isRequired;
}

// LoginManager starts the login after it was created. If the creation of a manager failed earlier, it is tried again.
void StartupClient::BeginLogin() {
  LoginManager::SetHasError(false);
  LoginManager::Get().VerifyCreate();
  MarketingManager::SetHasError(false);
  MarketingManager::Get().VerifyCreate();
}
bool StartupClient::HasLoggedIn() {
  return LoginManager::HasInstance() && LoginManager::Instance()->HasLoggedIn();
}

bool StartupClient::IsConsoleEnabled() {
  return CSRManager::IsSwitchedOn();
}

}  // namespace qorv
