#include "services/login/QorvLoginManager.h"

#include "client/start/CreateQorvGameManagers.h"
#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

QORV_DESCRIBE(QorvLoginManager) {}

namespace {

class Port final : public LoginPort {
  static QorvLoginManager* Manager() { return LoginManager::HasInstance() ? QorvLoginManager::Instance() : nullptr; }

  bool HasLoggedIn() const override { return Manager() && Manager()->HasLoggedIn(); }
  bool IsInDisconnectedState() const override { return Manager() && Manager()->IsInDisconnectedState(); }
  bool HasLoginManager() const override { return Manager() != nullptr; }
  bool HasPreviousLogin() const override { return Manager() && !Manager()->IsFirstLogin(); }
  bool IsAuthenticated() const override { return QorvLoginManager::IsAuthenticated(); }
  void MarkFirstLoginWithoutTown() override {
    if (LocalClientUser* user = QorvUserManager::LocalClientUser()) user->FirstLogin = true;
  }
  void RevertToPreviousLogin() override {
    if (LoginClient::HasInstance()) LoginClient::Instance()->RevertToPreviousLogin();
  }
  void LoadLocalPlayerAvatar() override {
    if (QorvUserManager::HasInstance()) QorvUserManager::Instance()->LoadLocalPlayerAvatar(nullptr);
  }
  std::string HandleID() const override { return QorvUserManager::LocalPlayerHandleID(); }
};

}  // namespace

QorvLoginManager* QorvLoginManager::Instance() {
  return dynamic_cast<QorvLoginManager*>(LoginManager::Instance());
}

void QorvLoginManager::OnCreated() {
  LoginManager::OnCreated();
  static Port port;
  LoginPort::Install(&port);
}

bool QorvLoginManager::HasReceievedLoginResponse() const {
  return HasLoggedIn() || InvalidTokenState() || IsClientOutOfDate() || IsDataOutOfDate() || IsPlayerBanned();
}
bool QorvLoginManager::IsInDisconnectedState() const {
  return !HasLoggedIn() || InvalidTokenState() || IsClientOutOfDate() || IsClientOutOfDatePending() ||
         IsDataOutOfDate() || IsPlayerBanned() || IsPlayerInvalid();
}
bool QorvLoginManager::IsClientLoaded() const {
  return QorvSimClient::Instance() && CreateQorvGameManagers::Loaded();
}
bool QorvLoginManager::IsAuthenticated() {
  return LoginClient::HasInstance() && LoginClient::Instance()->IsLoggedIn();
}

}  // namespace qorv
