#include "client/start/StartupClient.h"

#include "console/CSRManager.h"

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

void StartupClient::BeginLogin() {}
bool StartupClient::HasLoggedIn() {
  return true;
}

bool StartupClient::IsConsoleEnabled() {
  return CSRManager::IsSwitchedOn();
}

}  // namespace qorv
