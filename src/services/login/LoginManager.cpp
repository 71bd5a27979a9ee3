#include "services/login/LoginManager.h"

#include <algorithm>

#include "analytics/events/Analytics.h"
#include "client/start/CoreManagers.h"
#include "foundation/types/Describe.h"
#include "net/PingService.h"
#include "net/QVWWW.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/Ledger.h"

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
  ProcessNewLogin();
}

void LoginManager::ProcessNewLogin() {
  const std::string cid = LoginIDs::CID();
  const bool cidHasChanged = std::exchange(m_cachedCID, cid) != cid;
  if (cidHasChanged) Analytics::Instance()->Init();
  if (IMarketingManager* marketing = CoreManagers::MarketingManager()) {
    if (cidHasChanged) marketing->Init();
    marketing->PostLoginEvent();
  }
  FinalizeLogin(cidHasChanged);
}

void LoginManager::FinalizeLogin(bool a_cidHasChanged) {
  const auto onStarted = [this, a_cidHasChanged] {
    m_hasLoggedIn = true;
    Start(WaitForClient(a_cidHasChanged));
  };
  const bool isAnother = LoginIDs::PID() != m_currentPID;
  if (IPersistManager* storage = CoreManagers::PersistManager()) {
    storage->StartPersistence(isAnother, onStarted);
  } else {
    onStarted();
  }
  m_currentPID = LoginIDs::PID();
}

Routine LoginManager::WaitForClient(bool a_cidHasChanged) {
  co_await While([this] { return !IsClientLoaded() && !m_isPlayerBanned; });
  if (m_isPlayerBanned) co_return;
  // One start, however many logins wait for it.
  if (!std::exchange(m_isStoreStarted, true)) {
    if (ICatalogManager* catalog = CoreManagers::CatalogManager()) catalog->StartStore();
  }
  co_await While([this] { return !Exchange::IsInitialized() && CoreManagers::CatalogManager() && !m_isPlayerBanned; });
  if (m_isPlayerBanned) co_return;
  if (a_cidHasChanged) {
    if (IMarketingManager* marketing = CoreManagers::MarketingManager()) marketing->SetupAdvertising();
    Ledger::UploadLedger();
  }
  if (IPersistManager* storage = CoreManagers::PersistManager()) storage->LoadPlayerData();
  if (!a_cidHasChanged) co_return;
  if (IMailboxManager* mailbox = CoreManagers::MailboxManager()) mailbox->Init();
}

void LoginManager::OnClientOutOfDate() {
  m_isClientOutOfDatePending = true;
  VerifyClientVersion();
}

void LoginManager::VerifyClientVersion() {
  if (m_isClientOutOfDatePending && m_versionCriticalSections.empty()) m_isClientOutOfDate = true;
}
void LoginManager::EnterVersionCriticalSection(int32_t a_id) {
  if (std::ranges::find(m_versionCriticalSections, a_id) == m_versionCriticalSections.end()) {
    m_versionCriticalSections.push_back(a_id);
  }
}
void LoginManager::ExitVersionCriticalSection(int32_t a_id) {
  std::erase(m_versionCriticalSections, a_id);
  VerifyClientVersion();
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
