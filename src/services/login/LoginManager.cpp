#include "services/login/LoginManager.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "analytics/events/Analytics.h"
#include "analytics/marketing/MonetizationData.h"
#include "assets/patching/AssetFactoryPatcher.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/PingService.h"
#include "net/QVWWW.h"
#include "platform/instances/CoreManagers.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/Ledger.h"
#include "storage/PersistClient.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"

namespace qorv {

QORV_DESCRIBE(LoginManager) {
  type.Implements<ILoginManager>();
  QORV_FIELDS(m_maxRecommendedFriends, m_messageAuthenticatorInUse, m_messageCannotOpenCSRTicket,
              m_messageInternalError, m_messageInvalidUserAccount, m_messageMultipleLoginError,
              m_messageNetworkUnavailable, m_messageOutOfDateClient, m_messageOutOfDateData, m_messagePendingData,
              m_messagePlayerBanned, m_messageSignInCanceled, m_messageSignInDisabled, m_messageUnableToContactServers);
}

static LogSubSystem& SubSys = LogSubSystem::Create("LOGIN", LogLevel::All);

LoginManager::LoginManager() = default;
LoginManager::~LoginManager() = default;

void LoginManager::OnCreated() {
  MonoSingleton::OnCreated();
  LoginIDs::Install();
}

void LoginManager::OnStarted() {
  QVWWW::ClientOutOfDateEvent.Add(this, &LoginManager::OnClientOutOfDate);
  QVWWW::DataOutOfDateEvent.Add(this, &LoginManager::OnDataOutOfDate);
  QVWWW::DeviceBannedEvent.Add(this, &LoginManager::OnDeviceBanned);
  QVWWW::InvalidTokenEvent.Add(this, &LoginManager::OnInvalidToken);
  LocalPlayerHandle::RecommendedFriendLimit = m_maxRecommendedFriends;
  LoginClient::Get().OnLogin().Add(this, &LoginManager::OnLoginComplete);
  LoginClient::Get().Open(false);
  const std::string cid = LoginIDs::CID();
  m_isFirstLoginAfterInstall = cid.empty() && s_isNewInstall;
  const bool resetCID = cid == LoginIDs::RESET;
  if (resetCID) LoginIDs::SetCID("");
  StartLogin(resetCID);
}

// --- Logout and connection ---

void LoginManager::Logout(std::function<void()> a_performLogout) {
  const auto logout = [a_performLogout = std::move(a_performLogout)] {
    a_performLogout();
    LoadingOverlay::Pop(GetLoadingScreenID());
  };
  if (IPersistManager* storage = CoreManagers::PersistManager()) return storage->FlushImmediate(logout);
  logout();
}
void LoginManager::ResetCID() {
  LoginIDs::SetCID(LoginIDs::RESET);
}

void LoginManager::AttemptOnline(std::function<void()> a_onComplete) {
  if (a_onComplete) m_onAttemptOnlineFinished.push_back(std::move(a_onComplete));
  if (std::exchange(m_attemptingOnline, true)) return;
  if (LoginClient::Get().GetLoginState() == LoginResult::LR_NETWORK_UNAVAILABLE) {
    StartLogin(false);
  } else {
    NotifyAttemptOnlineComplete();
  }
}
void LoginManager::NotifyAttemptOnlineComplete() {
  if (!std::exchange(m_attemptingOnline, false)) return;
  for (const auto& onFinished : std::exchange(m_onAttemptOnlineFinished, {})) onFinished();
}

void LoginManager::PingServer(std::function<void(PingService&, ReachabilityStatus)> a_callback) {
  Start(PingServerCR(std::move(a_callback)));
}
Routine LoginManager::PingServerCR(std::function<void(PingService&, ReachabilityStatus)> a_callback) {
  const Ref<PingService> ping = New<PingService>();
  ping->Ping();
  do {  // at least one frame: a_callback must not run inside PingServer
    co_await NextFrame();
  } while (!ping->IsDone());
  const auto answer = [ping, a_callback = std::move(a_callback)](bool a_isReached) {
    if (a_callback) a_callback(*ping, a_isReached ? Reachability::CurrentStatus() : ReachabilityStatus::No_Connection);
  };
  const bool isMissing = m_status != LoginResult::LR_OK && !LoginClient::Get().LocalUser().playerHandle();
  if (!ping->IsSuccessful() || !IsFullConnection(Reachability::CurrentStatus()) || !isMissing) {
    answer(true);
    co_return;
  }
  LocalPlayerHandle::DownloadPlayerHandle([self = Ref<LoginManager>(this), answer](PlayerHandleResult a_result) {
    const bool isLoaded = a_result == PlayerHandleResult::Success;
    if (self && isLoaded) self->OnPlayerHandleDownloaded();
    answer(isLoaded);
  });
}

// --- Results of logins ---

MessageBox* LoginManager::Keep(MessageBox* a_box) {
  if (a_box) a_box->KeepUntilAnswered();
  return a_box;
}

void LoginManager::OnLoginComplete(const LoginDetails& a_details) {
  if (NeedToResetCID(a_details)) return;
  m_status = a_details.Result;
  std::vector<std::string> names;
  for (const auto& [provider, state] : a_details.Providers) names.push_back(Enum_Extension::GetDescription(provider));
  // The CID is not logged, because it gives access to the account.
  log::Final(SubSys.Status() + fmt::format("LoginComplete: Result={} AuthProviders={} SupportID={} PID={}",
                                           Value(a_details.Result).ToText(), fmt::join(names, ","),
                                           LoginIDs::SupportID(), a_details.PID));
  const auto isHandled = [this](const auto& a_state) { return HandleResult(a_state.second); };
  if (std::ranges::any_of(a_details.Providers, isHandled)) {
    // The previous account stays signed in.
    if (m_hasLoggedIn && !LoginClient::Get().IsLoggingIn()) Account::IsLeaving = false;
    NotifyAttemptOnlineComplete();
  } else {
    ProcessNewLogin(a_details.PendingData);
  }
}

bool LoginManager::HandleResult(LoginResult a_result) {
  using enum LoginResult;
  switch (a_result) {
    case LR_NETWORK_UNAVAILABLE:
    case LR_LOGIN_REQUIRED:
    case LR_QUARANTINED:
    case LR_UNKNOWN_ERROR:
      return m_attemptingOnline;
    case LR_CONNECTING:
    case LR_FAIL:
      if (!m_hasLoggedIn) return false;
      Keep(MessageBox::OK(m_messageUnableToContactServers, [this, a_result] { LogoutAutomatic(false, a_result); }));
      return true;
    case LR_BANNED:
      OnDeviceBanned();
      return true;
    case LR_DISABLED_CID:
    case LR_INVALID_CID:
    case LR_DISABLED_PROFILE:
      if (!std::exchange(m_isPlayerInvalid, true)) MessageBox::Quit(m_messageInvalidUserAccount);
      return true;
    case LR_CANCELED:
      if (m_hasLoggedIn) {
        CancelLoginAttempt();
      } else {
        Keep(MessageBox::OK(m_messageSignInCanceled, [this] { CancelLoginAttempt(); }));
      }
      return true;
    case LR_INTERNAL_ERROR:
      if (m_isPlayerBanned || m_invalidTokenState) return true;
      if (m_hasLoggedIn) LogoutAutomatic(false, a_result);
      return m_hasLoggedIn;
    case LR_CLIENT_OUT_OF_DATE:
      OnClientOutOfDate();
      return true;
    case LR_DATA_OUT_OF_DATE:
      OnDataOutOfDate();
      return true;
    case LR_AUTHENTICATOR_IN_USE:
      Keep(MessageBox::OK(m_messageAuthenticatorInUse));
      return true;
    case LR_AUTHENTICATOR_DISABLED:
      Keep(MessageBox::OK(m_messageSignInDisabled, [this] { CancelLoginAttempt(); }));
      return true;
    default:
      return false;
  }
}

// After a new installation on a device that already has an account, the player gets a new account, unless he has paid.
bool LoginManager::NeedToResetCID(const LoginDetails& a_details) {
  const LoginResult* anonymous = a_details.Of(AuthenProvider::AP_ANON);
  if (!anonymous || *anonymous != LoginResult::LR_OK || LoginClient::Get().IsLoggedIn()) return false;
  if (!std::exchange(m_isFirstLoginAfterInstall, false)) return false;
  if (!ResetCIDOnUninstall() || LoginClient::Get().LocalUser().FirstLogin()) return false;
  const auto money = MonetizationData::GetFromCID(a_details.CID);
  if (money && money->PaidUser()) return false;
  ResetLogin();
  return true;
}

void LoginManager::ProcessNewLogin(bool a_hasPendingData) {
  const std::string cid = LoginIDs::CID();
  const bool cidHasChanged = std::exchange(m_cachedCID, cid) != cid;
  if (cidHasChanged) Analytics::Get().Init();
  if (IMarketingManager* marketing = CoreManagers::MarketingManager()) {
    if (cidHasChanged) marketing->Init();
    marketing->PostLoginEvent();
  }
  if (!a_hasPendingData) return FinalizeLogin(cidHasChanged);
  const auto answer = [this, cid, cidHasChanged](void (PersistClient::*a_answer)(const std::string&)) {
    return [this, cid, cidHasChanged, a_answer] {
      (PersistClient::Get().*a_answer)(cid);
      FinalizeLogin(cidHasChanged);
    };
  };
  Keep(MessageBox::YesNo(m_messagePendingData, answer(&PersistClient::AcceptPendingData),
                         answer(&PersistClient::RejectPendingData)));
}

void LoginManager::FinalizeLogin(bool a_cidHasChanged) {
  const auto onStarted = [this, a_cidHasChanged] {
    m_hasLoggedIn = true;
    Start(WaitForClient(a_cidHasChanged));
    NotifyAttemptOnlineComplete();
  };
  const bool isAnother = LoginIDs::PID() != m_currentPID;
  BeforePersistence();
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
  // The store is started only once, even if several logins wait for it.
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

// --- Outdated client or data ---

void LoginManager::OnClientOutOfDate() {
  if (!std::exchange(m_isClientOutOfDatePending, true)) VerifyClientVersion();
}
void LoginManager::VerifyClientVersion() {
  if (!m_isClientOutOfDatePending || m_isClientOutOfDate || !m_versionCriticalSections.empty()) return;
  m_isClientOutOfDate = true;
  ShowClientOutOfDate();
  LogoutAutomatic(false, LoginResult::LR_CLIENT_OUT_OF_DATE);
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
void LoginManager::ShowClientOutOfDate() {
  Keep(MessageBox::OK(m_messageOutOfDateClient, &AssetFactoryPatcher::QuitForUpdate));
}

void LoginManager::OnDataOutOfDate() {
  if (std::exchange(m_isDataOutOfDate, true)) return;
  ShowDataOutOfDate();
  LogoutAutomatic(false, LoginResult::LR_DATA_OUT_OF_DATE);
}
void LoginManager::ShowDataOutOfDate() {
  MessageBox::Quit(m_messageOutOfDateData);
}

// --- Invalid tokens and banned players ---

void LoginManager::OnInvalidToken() {
  if (std::exchange(m_invalidTokenState, true)) return;
  MessageBox::Quit(m_messageMultipleLoginError);
  LogoutAutomatic(false, LoginResult::LR_UNKNOWN_ERROR);
}

void LoginManager::OnDeviceBanned() {
  if (std::exchange(m_isPlayerBanned, true)) return;
  if (ICustomerSupportManager* support = CoreManagers::CustomerSupportManager()) {
    support->SetCallbacks([this] { OnCustomerSupportError(); },
                          [this](bool a_hasError) {
                            if (!a_hasError) NotifyPlayerBanned();
                          });
  }
  NotifyPlayerBanned();
}
void LoginManager::NotifyPlayerBanned() {
  if (!m_bannedQuitMessage) m_bannedQuitMessage = MessageBox::Quit();
  const auto writeToSupport = [this] {
    ICustomerSupportManager* support = CoreManagers::CustomerSupportManager();
    if (!support || !support->CreateSupportTicket()) OnCustomerSupportError();
  };
  Keep(MessageBox::HelpClose(m_messagePlayerBanned, writeToSupport));
}
void LoginManager::OnCustomerSupportError() {
  Keep(MessageBox::OK(m_messageCannotOpenCSRTicket, [this] { NotifyPlayerBanned(); }));
}

}  // namespace qorv
