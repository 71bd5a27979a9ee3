#include "services/login/LoginManager.h"

#include "foundation/types/Describe.h"
#include "net/PersistManager.h"
#include "net/PingService.h"
#include "net/QVWWW.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "store/catalog/CatalogManager.h"

namespace qorv {

QORV_DESCRIBE(LoginManager) {
  type.Implements<ILoginManager>();
}

void LoginManager::OnCreated() {
  MonoSingleton::OnCreated();
  LoginIDs::Install();
  QVWWW::ClientOutOfDateEvent.Add(this, &LoginManager::OnClientOutOfDate);
  QVWWW::DataOutOfDateEvent.Add(this, &LoginManager::OnDataOutOfDate);
  QVWWW::DeviceBannedEvent.Add(this, &LoginManager::OnDeviceBanned);
  QVWWW::InvalidTokenEvent.Add(this, &LoginManager::OnInvalidToken);
}

void LoginManager::OnStarted() {
  LoginClient::Instance()->OnLogin().Add(this, &LoginManager::OnLoginComplete);
  StartLogin(false);
}

void LoginManager::OnDestroyed() {
  if (LoginClient::HasInstance()) LoginClient::Instance()->OnLogin().Remove(this, &LoginManager::OnLoginComplete);
  QVWWW::ClientOutOfDateEvent.Remove(this, &LoginManager::OnClientOutOfDate);
  QVWWW::DataOutOfDateEvent.Remove(this, &LoginManager::OnDataOutOfDate);
  QVWWW::DeviceBannedEvent.Remove(this, &LoginManager::OnDeviceBanned);
  QVWWW::InvalidTokenEvent.Remove(this, &LoginManager::OnInvalidToken);
  MonoSingleton::OnDestroyed();
}

void LoginManager::StartLogin(bool a_resetCID) {
  LoginClient::Instance()->Login(true, a_resetCID);
}
void LoginManager::ResetLogin() {
  LoginClient::Instance()->Logoff(true);
}
void LoginManager::Logout(bool a_usePreviousIDs) {
  if (a_usePreviousIDs) {
    LoginClient::Instance()->RevertToPreviousLogin();
  } else {
    LoginClient::Instance()->Logoff(false);
  }
}
void LoginManager::CancelLoginAttempt() {
  if (!m_hasLoggedIn) ResetLogin();
}

void LoginManager::AttemptOnline(std::function<void()> a_onComplete) {
  if (LoginClient::Instance()->GetLoginState() == LoginResult::LR_NETWORK_UNAVAILABLE) StartLogin(false);
  if (a_onComplete) a_onComplete();
}

void LoginManager::OnLoginComplete(const LoginDetails& a_details) {
  switch (a_details.Result) {
    case LoginResult::LR_BANNED:
      OnDeviceBanned();
      return;
    case LoginResult::LR_DISABLED_CID:
    case LoginResult::LR_INVALID_CID:
    case LoginResult::LR_DISABLED_PROFILE:
      m_isPlayerInvalid = true;
      return;
    case LoginResult::LR_CLIENT_OUT_OF_DATE:
      OnClientOutOfDate();
      return;
    case LoginResult::LR_DATA_OUT_OF_DATE:
      OnDataOutOfDate();
      return;
    // Without an answer the game goes on with what this device knows of the account; the start of the game tries again.
    default:
      break;
  }
  const bool isAnother = m_currentPID != a_details.PID && !m_currentPID.empty();
  m_currentPID = a_details.PID;
  if (!std::exchange(m_hasLoggedIn, true)) Start(StartStoreCR());
  PersistManager::Instance()->StartPersistence(isAnother, nullptr);
}

Routine LoginManager::StartStoreCR() {
  co_await While([] { return !QorvCurrencyManager::Instance(); });
  CatalogManager::Instance()->StartStore();
}

void LoginManager::OnClientOutOfDate() {
  m_isClientOutOfDatePending = true;
  m_isClientOutOfDate = true;
}

void LoginManager::PingServer(std::function<void(PingService&, ReachabilityStatus)> a_callback) {
  Start(PingServerCR(std::move(a_callback)));
}
Routine LoginManager::PingServerCR(std::function<void(PingService&, ReachabilityStatus)> a_callback) {
  const Ref<PingService> ping = New<PingService>();
  ping->Ping();
  co_await While([&] { return !ping->IsDone(); });
  if (a_callback) a_callback(*ping, Reachability::CurrentStatus());
}

}  // namespace qorv
