/*
 * Runs logins one at a time and reports each result through m_onLogin. LoginCR waits its turn,
 * checks version and connection, prepares the active ClientSocial and starts the sign-in;
 * OnAuthenticated stores the providers or returns to an earlier ClientSocial. m_isBusy is the lock
 * between logins. m_socialFallback is the account to return to after a failure, and
 * m_replacedSocial the one whose providers are logged off once the new account is settled. The
 * previous providers and CID are kept until the player confirms, keeps or reverts.
 */
#include "services/login/LoginClient.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <memory>

#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/PingService.h"
#include "net/QVWWW.h"
#include "net/Reachability.h"
#include "platform/tasks/Runnable.h"
#include "services/login/AuthenProviderFactory.h"
#include "services/login/ClientSocial.h"
#include "services/login/LocalUserAccount.h"
#include "services/login/LoginData.h"
#include "services/login/LoginIDs.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

QORV_DESCRIBE(LoginClient) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<ILoginClient>();
}

static LogSubSystem& s_clientLog = LogSubSystem::Create("LoginClient", LogLevel::All);

LoginClient::LoginClient() {
  // The static variable makes the call happen once per process, at the first construction, however
  // many clients are created.
  static const bool isSaid = (AuthenProviderFactory::SetAuthVersion("AuthV2"), true);
  static_cast<void>(isSaid);
}
LoginClient::~LoginClient() = default;

void LoginClient::OnCreated() {
  MonoSingleton::OnCreated();
  ClientSocial::OnAuthenticatorsUpdated.Add(this, &LoginClient::OnAuthenticatorsUpdated);
}
void LoginClient::OnPaused(bool a_isPaused) {
  if (ClientSocial* social = ClientSocial::Active()) social->OnApplicationPause(a_isPaused);
}

// --- State ---

LocalClientUser& LoginClient::LocalUser() const {
  // Creates an anonymous ClientSocial if there is none. Methods that only ask for the state
  // therefore test Active() first, so that asking does not create one.
  if (!ClientSocial::Active()) ClientSocial::CreateActiveSocial({AuthenProvider::AP_ANON}, false);
  return *ClientSocial::Active()->localUser();
}
LoginResult LoginClient::GetLoginState() const {
  return ClientSocial::Active() ? LocalUser().Status : LoginResult::LR_UNKNOWN_ERROR;
}
LoginResult LoginClient::GetLoginState(AuthenProvider a_providerID) const {
  const LocalUserAccount* account = ClientSocial::Active() ? LocalUser().GetAccount(a_providerID) : nullptr;
  // LR_UNKNOWN_ERROR also stands for a provider that is not linked.
  return account ? account->Status : LoginResult::LR_UNKNOWN_ERROR;
}
bool LoginClient::IsLoggedIn(AuthenProvider a_providerID) const {
  const LocalUserAccount* account = ClientSocial::Active() ? LocalUser().GetAccount(a_providerID) : nullptr;
  return account && account->authenticated();
}
bool LoginClient::IsLoggedIn() const {
  const Providers linked = CurrentAuthenProviders();
  return std::ranges::any_of(linked, [this](AuthenProvider a_provider) {
    // The anonymous account does not count, so a player with just AP_ANON is not logged in by this
    // method.
    return a_provider != AuthenProvider::AP_ANON && IsLoggedIn(a_provider);
  });
}
bool LoginClient::CanLogin(AuthenProvider a_providerID) const {
  return AuthenProviderFactory::Get().IsValid(a_providerID);
}
const std::string& LoginClient::LoginServer() {
  // Asked for once and then kept, so a later change of the configuration has no effect on this
  // object.
  if (m_loginServer.empty()) m_loginServer = ClientConfig::Get().GetVeskarURL("AuthService");
  return m_loginServer;
}

// --- Providers ---

LoginClient::Providers LoginClient::CurrentAuthenProviders() const {
  return ClientSocial::Active() ? ClientSocial::Active()->LinkedProviders() : Providers();
}

static LoginClient::Providers Distinct(const LoginClient::Providers& a_all) {
  LoginClient::Providers distinct;
  for (const AuthenProvider provider : a_all) {
    // The first occurrence stays in its place; later ones are dropped.
    if (std::ranges::find(distinct, provider) == distinct.end()) distinct.push_back(provider);
  }
  return distinct;
}

LoginClient::Providers LoginClient::PreviousAuthenProviders() const {
  Providers providers;
  for (const std::string_view name : String_Extension::Split(Preferences::Get("Social", ""), ",")) {
    // Names that cannot be parsed are skipped.
    if (const auto provider = AuthenProvider_Extension::Parse(name)) providers.push_back(*provider);
  }
  // AP_UNSUBSCRIBED is replaced by AP_FACEBOOK at the end of the list. If AP_FACEBOOK was stored
  // as well, it is now there twice, and Distinct below reduces it to one.
  if (std::erase(providers, AuthenProvider::AP_UNSUBSCRIBED) > 0) providers.push_back(AuthenProvider::AP_FACEBOOK);
  if (!providers.empty()) return Distinct(providers);
  // An existing account without stored providers is the anonymous account of this device.
  if (!LoginIDs::CID().empty()) return {AuthenProvider::AP_ANON};
  // With neither providers nor a CID, the choice falls on providers that sign in by themselves and
  // are valid here. The list may be empty.
  for (const AuthenProvider provider : Enum<AuthenProvider>::Values()) {
    if (AuthenProvider_Extension::HasAutoSignIn(provider) && CanLogin(provider)) providers.push_back(provider);
  }
  return providers;
}
void LoginClient::SetPreviousAuthenProviders(const Providers& a_providers) {
  std::vector<std::string> names;
  // The names have to be ones that AuthenProvider_Extension::Parse accepts, because
  // PreviousAuthenProviders reads them back.
  for (const AuthenProvider provider : a_providers) names.push_back(Value(provider).ToText());
  Preferences::Set("Social", fmt::format("{}", fmt::join(names, ",")));
  Preferences::Save();
}
void LoginClient::UpdatePreviousIDs() {
  if (Account::IsToBeChosen) return;  // the player may still return to his previous account
  // The providers and the CID belong together: KeepPreviousLogin writes both back, so they must be
  // taken at the same moment.
  m_previousIDs = PreviousAuthenProviders();
  m_previousCID = LoginIDs::CID();
}

// --- Signing in ---

void LoginClient::Open(bool a_autoLogin) {
  if (a_autoLogin) Login(true, false);
}

void LoginClient::Login(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID) {
  Start(LoginWithCR(a_providerID, a_reuseExisting, a_resetCID));
}
// Waits for a running login first, because it still uses the linked providers.
Routine LoginClient::LoginWithCR(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID) {
  co_await Through(WaitForTurn());
  // The reference keeps the old ClientSocial alive after a clone has taken its place.
  const Ref<ClientSocial> present = ClientSocial::Active();
  if (a_reuseExisting) ClientSocial::CloneActiveSocial(a_resetCID, {a_providerID});
  // If this login fails, the previous account is used again, without the moved provider.
  if (present && present != ClientSocial::Active() && !present->LinkedProviders().empty()) {
    m_socialFallback = m_replacedSocial = present;
  }
  // Forced only if the active ClientSocial is still the old one. After cloning it is false, so
  // LoginCR keeps the clone and does not replace it or log it off.
  Login(present == ClientSocial::Active(), a_resetCID, {a_providerID});
}
void LoginClient::Login(bool a_forceLogin, bool a_resetCID, const Providers& a_providers) {
  Start(LoginCR(a_forceLogin, a_resetCID, a_providers));
}
void LoginClient::Logoff(bool a_resetCID) {
  ClientSocial* social = ClientSocial::Active();
  // With a_resetCID, the accounts stay signed in for now: LoginCR keeps this ClientSocial in
  // m_replacedSocial, and its providers are logged off when the new account is settled.
  if (social && !a_resetCID) social->Logoff();
  Login(true, a_resetCID, {AuthenProvider::AP_ANON});
}
void LoginClient::RevertToPreviousLogin() {
  // Dropped first, so that the accounts being returned to are not logged off as replaced ones.
  m_replacedSocial = nullptr;
  SetPreviousAuthenProviders(m_previousIDs);
  Login(true, false);
}
void LoginClient::KeepPreviousLogin() {
  // Only what is stored changes here. No login is started, and the account that is active now
  // stays active.
  SetPreviousAuthenProviders(m_previousIDs);
  LoginIDs::StoreCID(m_previousCID);
  // If the player has signed in to the other account with one of these providers, they lead to its town.
  const auto isReplaced = [this](AuthenProvider a_provider) {
    return a_provider != AuthenProvider::AP_ANON && IsLoggedIn(a_provider);
  };
  // If AP_FACEBOOK is among the previous providers and the player is now signed in with it, the
  // choice is marked as undecided.
  if (std::ranges::any_of(m_previousIDs, isReplaced)) SetUndecided(true);
}
bool LoginClient::IsPreviousAccount() const {
  return LoginIDs::CID() == m_previousCID;
}
void LoginClient::ConfirmLogin() {
  // The anonymous account of this device leads to the previous town.
  if (!IsPreviousAccount()) ClientSocial::Active()->SetAuthenticator(AuthenProvider::AP_ANON, nullptr);
  // Read after AP_ANON has been removed above, so that it is not stored for an account other than
  // the previous one.
  SetPreviousAuthenProviders(CurrentAuthenProviders());
  LoginIDs::StoreCID(LoginIDs::CID());
  SetUndecided(false);
  LogoffReplacedAccounts();
}
constexpr const char* c_undecided = "SocialUndecided";
void LoginClient::SetUndecided(bool a_isUndecided) {
  // Leaves if the stored state is already the wanted one. Setting true with nothing stored
  // compares true with true and goes on; setting it again compares false with true and returns
  // without saving.
  if (Preferences::Get(c_undecided, "").empty() != a_isUndecided) return;
  a_isUndecided ? Preferences::Set(c_undecided, "true") : Preferences::Delete(c_undecided);
  Preferences::Save();
}
bool LoginClient::IsUndecided() const {
  return !Preferences::Get(c_undecided, "").empty();
}
bool LoginClient::IsUsedByReplacedLogin(const LocalUserAccount& a_account) const {
  SocialAuthenticator* replaced =
      m_replacedSocial ? m_replacedSocial->GetAuthenticator(a_account.ProviderID()) : nullptr;
  // The provider alone is not enough: another player's id at the same provider gives false.
  return replaced && replaced->localUser()->id() == a_account.id();
}
void LoginClient::LogoffReplacedAccounts() {
  const Ref<ClientSocial> left = std::exchange(m_replacedSocial, nullptr);
  const ClientSocial* present = ClientSocial::Active();
  if (!left || left == present) return;
  for (const AuthenProvider provider : left->LinkedProviders()) {
    // A provider that the present account uses too stays signed in. If AP_ANON and AP_FACEBOOK
    // were linked and now only AP_ANON is, just AP_FACEBOOK is logged off.
    if (!present->GetAuthenticator(provider)) left->GetAuthenticator(provider)->Logoff();
  }
}

void LoginClient::CheckConnection(std::function<void(bool)> a_onStatus) {
  Start(CheckConnectionCR(std::move(a_onStatus)));
}
// Routines run in the order in which they were started. This one must start after the ping to notice its end in the
// same frame.
static Routine WaitForPing(Ref<PingService> a_ping, std::shared_ptr<std::optional<ReachabilityStatus>> a_status) {
  co_await While([&a_status] { return !*a_status; });
  // Without a full connection the check fails whatever the ping says, so its end is not awaited.
  if (!IsFullConnection(**a_status)) co_return;
  co_await While([&a_ping] { return !a_ping->IsDone(); });
  if (a_ping->IsSuccessful()) co_return;
  a_ping->Ping();  // during the first ping, the device may not have been online again yet
  co_await While([&a_ping] { return !a_ping->IsDone(); });
}
Routine LoginClient::CheckConnectionCR(std::function<void(bool)> a_onStatus) {
  // Checks the connection and pings the server at the same time, so that the game starts faster.
  const auto status = std::make_shared<std::optional<ReachabilityStatus>>();
  // The callback shares the status, so it can still write to it if the routine has ended before
  // the answer.
  Reachability::Check([status](ReachabilityStatus a_status) { *status = a_status; });
  const Ref<PingService> ping = New<PingService>();
  ping->Ping();
  co_await Run(WaitForPing(ping, status));
  // WaitForPing returns only after the status is set, so it can be read here. The ping is
  // consulted only with a full connection, and in that case it is done.
  if (a_onStatus) a_onStatus(IsFullConnection(**status) && ping->IsSuccessful());
}

Ref<LoginClient::VersionCheck> LoginClient::CheckVersion() {
  // A stored check is handed out once and then forgotten. LoginCR starts one early, the next
  // caller receives that same object, running or done, and a call after that starts a new one.
  Ref<VersionCheck> check = std::exchange(m_versionCheck, nullptr);
  if (check) return check;
  check = New<VersionCheck>();
  Runnable::Run(CheckVersionCR(check), "CheckClientVersionLogin");
  return check;
}
Routine LoginClient::CheckVersionCR(Ref<VersionCheck> a_check) {
  const std::function<void()> onClient = [a_check] { a_check->result = LoginResult::LR_CLIENT_OUT_OF_DATE; };
  const std::function<void()> onData = [a_check] { a_check->result = LoginResult::LR_DATA_OUT_OF_DATE; };
  co_await Through(QVWWW::CheckClientVersionCR(false, false, onClient, onData));
  // Set last, so whoever sees isDone also sees the final result. If neither callback has run, the
  // result keeps its initial value.
  a_check->isDone = true;
}

Routine LoginClient::WaitForTurn() {
  ++m_waiting;
  // LoginCR has to set m_isBusy directly after this wait, so that other waiting logins stay here.
  co_await While([this] { return m_isBusy; });
  --m_waiting;
}
// The providers are taken by value, because the routine can outlive the list that its caller
// passed by reference.
Routine LoginClient::LoginCR(bool a_forceLogin, bool a_resetCID, Providers a_providers) {
  co_await Through(WaitForTurn());
  m_isBusy = true;
  m_versionCheck = nullptr;         // a login without a connection may have left an old result
  m_versionCheck = CheckVersion();  // AuthenticateAccount waits for the result
  bool isOnline = false;
  // Capturing the local variable by reference works because this routine waits until
  // CheckConnectionCR has ended.
  const std::function<void(bool)> onStatus = [&isOnline](bool a_isReached) { isOnline = a_isReached; };
  co_await Through(CheckConnectionCR(onStatus));
  if (!isOnline) {
    // The fallback becomes active first, so that VerifyActiveSocial finds it and creates nothing.
    // Only without any active ClientSocial is a new one made.
    if (const Ref<ClientSocial> fallback = std::exchange(m_socialFallback, nullptr)) FallBackTo(fallback);
    VerifyActiveSocial(a_providers, a_resetCID, LoginResult::LR_NETWORK_UNAVAILABLE);
    // Released before the report, so that a login started by a listener does not have to wait for
    // this one.
    m_isBusy = false;
    NotifyLoginComplete(PrepareLoginDetails(a_providers, LoginResult::LR_NETWORK_UNAVAILABLE, false));
    co_return;
  }
  if (ClientSocial* present = ClientSocial::Active(); present && a_forceLogin) {
    if (a_resetCID) {
      // Nothing is logged off yet; LogoffReplacedAccounts does that later.
      m_replacedSocial = present;
    } else if (Account::IsToBeChosen) {
      // The player returns to his previous account. Until it is signed in, he can still choose the present one, which
      // therefore stays signed in at all other providers.
      m_replacedSocial = present;
      for (const AuthenProvider provider : a_providers) {
        if (SocialAuthenticator* linked = present->GetAuthenticator(provider)) linked->Logoff();
      }
    } else if (GetLoginState() != LoginResult::LR_NETWORK_UNAVAILABLE) {
      present->Logoff();  // if only the connection was missing, the player stays signed in at the providers
    }
    // The fallback must take its reference before the active platform is cleared, which might
    // otherwise release the last one. With none active, VerifyActiveSocial then builds a new one.
    m_socialFallback = present;
    ActiveSocialPlatform::Set(nullptr);
  }
  VerifyActiveSocial(a_providers, a_resetCID, LoginResult::LR_OK);
  // False if there is nothing to wait for: the player is signed in already, or the answer came
  // during the call.
  m_isBusy = AuthenticateLogin();
}

void LoginClient::VerifyActiveSocial(const Providers& a_providers, bool a_resetCID, LoginResult a_result) const {
  if (ClientSocial::Active()) return;
  ClientSocial::CreateActiveSocial(a_providers, a_resetCID);
  for (const AuthenProvider provider : a_providers) {
    // The new accounts begin with this result, which GetLoginState then returns for each provider.
    if (LocalUserAccount* account = LocalUser().GetAccount(provider)) account->Status = a_result;
  }
}

bool LoginClient::AuthenticateLogin() {
  ClientSocial* social = ClientSocial::Active();
  if (!social || social->localUser()->authenticated()) return false;
  // Must be set before Authenticate, whose callback may run during the call and clear it. Set
  // afterwards, it would block all later logins.
  m_isBusy = true;
  // Remembered now, because the linked providers can be different once the answer is there.
  m_attempted = social->LinkedProviders();
  social->localUser()->Authenticate([self = Ref<LoginClient>(this)](bool a_isSuccessful) {
    if (self) self->OnAuthenticated(a_isSuccessful);
  });
  return m_isBusy;
}

void LoginClient::OnAuthenticated(bool a_isSuccessful) {
  log::Final(s_clientLog.Status() + "Authentication complete for social platform: " + ClientSocial::Active()->ToText());
  // The profile may list none of the providers that were used for this login.
  Providers providers = CurrentAuthenProviders();
  if (providers.empty()) providers = m_attempted;
  const LoginResult result = GetLoginState();
  // Prepared before any fallback, because it reads the states from the ClientSocial that is still
  // active here.
  const std::optional<LoginDetails> details = PrepareLoginDetails(providers, result, true);
  const Ref<ClientSocial> fallback = std::exchange(m_socialFallback, nullptr);
  // After one of these results the failed login stays active even if there is a fallback. Others,
  // such as LR_NETWORK_UNAVAILABLE, lead back to it.
  constexpr LoginResult c_final[] = {LoginResult::LR_OK, LoginResult::LR_LOGIN_REQUIRED,
                                     LoginResult::LR_CLIENT_OUT_OF_DATE, LoginResult::LR_DATA_OUT_OF_DATE};
  constexpr LoginResult c_temporary[] = {LoginResult::LR_INTERNAL_ERROR, LoginResult::LR_FAIL,
                                         LoginResult::LR_CANCELED};
  // True if this is the fallback's own answer, arriving while the failed login is still being
  // handled further up the call stack.
  const bool isBackAlready = m_hasFallenBack;
  m_isBusy = false;
  if (a_isSuccessful) {
    SetPreviousAuthenProviders(providers);
    if (!IsLoggedIn()) LogoffReplacedAccounts();  // ConfirmLogin is not called for the anonymous account
    if (!IsLoggedIn() || IsPreviousAccount()) SetUndecided(false);  // this is the player's own town
  } else if (fallback && Account::IsToBeChosen && std::ranges::find(c_temporary, result) != std::end(c_temporary)) {
    // The player is returning from the fallback's town to his own one. After a failure, reported as a missing
    // connection, he can retry. If he has closed the sign-in, he can choose again.
    ActiveSocialPlatform::Set(fallback);
    const bool isCanceled = result == LoginResult::LR_CANCELED;
    // LR_FAIL, for example, is reported as LR_NETWORK_UNAVAILABLE, while LR_CANCELED is reported
    // as it is.
    const LoginResult reported = isCanceled ? result : LoginResult::LR_NETWORK_UNAVAILABLE;
    return NotifyLoginComplete(PrepareLoginDetails(providers, reported, false));
  } else if (fallback && std::ranges::find(c_final, result) == std::end(c_final)) {
    FallBackTo(fallback);
    // Set before the sign-in, whose answer can come during the call. That nested call puts its
    // details into m_following, and this one reports the failure first and then those. If the
    // answer comes later, the flag is already cleared and it is reported directly.
    m_hasFallenBack = true;
    AuthenticateLogin();
  }
  if (isBackAlready) {
    if (details) m_following.emplace(*details);  // reported after the failure
    return;
  }
  NotifyLoginComplete(details);
  m_hasFallenBack = false;
  if (!m_following) return;
  // Copied and reset before the report, so that a listener who starts another login finds
  // m_following empty.
  const std::optional<LoginDetails> following(*m_following);
  m_following.reset();
  NotifyLoginComplete(following);
}

void LoginClient::FallBackTo(const Ref<ClientSocial>& a_fallback) {
  const Ref<ClientSocial> failed = ClientSocial::Active();
  // Providers that only the failed login used are logged off; those it shares with the fallback
  // stay signed in. This has to happen while the failed one is still active, since the list is
  // read from there.
  for (const AuthenProvider provider : CurrentAuthenProviders()) {
    if (!a_fallback->GetAuthenticator(provider)) failed->GetAuthenticator(provider)->Logoff();
  }
  // m_replacedSocial is cleared in either case, but the fallback has to log in again only if it
  // was the replaced account.
  if (std::exchange(m_replacedSocial, nullptr) == a_fallback) a_fallback->RequireLogin();
  // A player who has unlinked his last account still has the anonymous account.
  constexpr AuthenProvider c_device = AuthenProvider::AP_ANON;
  if (a_fallback->LinkedProviders().empty()) {
    a_fallback->SetAuthenticator(c_device, SocialAuthenticator::Create(c_device));
  }
  ActiveSocialPlatform::Set(a_fallback);
  log::Final(s_clientLog.Status() + "Using fallback: " + a_fallback->ToText());
}

std::optional<LoginDetails> LoginClient::PrepareLoginDetails(const Providers& a_providers, LoginResult a_result,
                                                             bool a_checkPendingData) const {
  // Without a listener nothing is prepared, and the player's Status is not changed either.
  if (!m_onLogin.Has()) return std::nullopt;
  LoginDetails::States states;
  for (const AuthenProvider provider : a_providers) states.emplace_back(provider, GetLoginState(provider));
  // Also writes the result to the local user, so GetLoginState returns what is reported. The
  // states of the single providers are left alone.
  LocalUser().Status = a_result;
  const auto data = a_checkPendingData ? LoginData::GetFromCID(LoginIDs::CID()) : std::nullopt;
  // Pending data is reported only if it was asked for and there is login data for the CID.
  return LoginDetails(std::move(states), a_result, LoginIDs::CID(), LoginIDs::PID(), data && data->PendingData());
}
void LoginClient::NotifyLoginComplete(const std::optional<LoginDetails>& a_details) const {
  // Without details, which means that nobody listened when they were prepared, nothing is raised.
  if (a_details) m_onLogin.Raise(*a_details);
}

}  // namespace qorv
