// Signs the player in at the account service with the providers of the last login. The first start uses the providers
// that need no action of the player. OnLogin reports the results. If a login with another account fails, the previous
// account is signed in again.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "net/QVWWW.h"
#include "platform/instances/Singleton.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class ClientSocial;
class LocalClientUser;
class LocalUserAccount;
struct ServerTimeArgs;

class LoginClient final : public MonoSingleton<LoginClient>, public ILoginClient {
  QORV_TYPE(LoginClient, MonoSingleton<LoginClient>)
 public:
  using Providers = std::vector<AuthenProvider>;

  LoginClient();
  ~LoginClient() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // OnLogin reports each attempt, even if it fails. a_forceLogin: sign out first; otherwise, a player who is already
  // signed in is not signed in again. a_resetCID: create a new anonymous account.
  void Login(bool a_forceLogin, bool a_resetCID) { Login(a_forceLogin, a_resetCID, PreviousAuthenProviders()); }
  void Login(bool a_forceLogin, bool a_resetCID, const Providers& a_providers);
  // Signs in with one provider. a_reuseExisting: if the player is already signed in there, keep that account.
  void Login(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID);
  void Logoff(bool a_resetCID);  // continues with the anonymous account
  void RevertToPreviousLogin();
  // While the player chooses between two towns, KeepPreviousLogin makes the next start use the previous account.
  // ConfirmLogin accepts the new account.
  void KeepPreviousLogin();
  void ConfirmLogin();
  bool IsPreviousAccount() const;  // true after the return to the previous account
  // True if the login that is being replaced uses this account of a provider. ConfirmLogin signs it out there.
  bool IsUsedByReplacedLogin(const LocalUserAccount& a_account) const;
  void LogoffReplacedAccounts();
  // Set if the providers of the player's previous account may lead to another town at the next start. He is then asked
  // again.
  void SetUndecided(bool a_isUndecided);
  bool IsUndecided() const;
  // Signs in with the linked providers, unless the player is already signed in. Returns true if the login is still
  // running.
  bool AuthenticateLogin();
  bool IsLoggingIn() const { return m_isBusy || m_waiting > 0; }
  // Must be called before each login request. Stores the previous providers and account id: KeepPreviousLogin restores
  // both for the next start, and RevertToPreviousLogin signs in with these providers.
  void UpdatePreviousIDs();

  Event<const LoginDetails&>& OnLogin() override { return m_onLogin; }
  bool IsLoggedIn() const override;
  bool IsLoggedIn(AuthenProvider a_providerID) const override;
  LoginResult GetLoginState() const override;
  LoginResult GetLoginState(AuthenProvider a_providerID) const;
  bool CanLogin(AuthenProvider a_providerID) const;
  // True if the previous account is signed in again after a failure of this login, or of the one that is being
  // reported.
  bool HasFallback() const { return m_hasFallenBack || m_socialFallback; }
  Providers CurrentAuthenProviders() const;
  // The providers of the last successful login. Before the first one, those that need no action of the player.
  Providers PreviousAuthenProviders() const;
  void SetPreviousAuthenProviders(const Providers& a_providers);

  void Open(bool a_autoLogin) override;
  void RegisterPushToken(const std::string& a_token) override;
  void UnregisterPushToken() override;

  // Checks whether the account service can be reached.
  void CheckConnection(std::function<void(bool)> a_onStatus);
  // Checks whether this version of the client may still sign in. Returns the check that the current login has started,
  // if any.
  struct VersionCheck : WaitObject {
    bool Waits() override { return !isDone; }
    bool isDone = false;
    LoginResult result = LoginResult::LR_OK;  // otherwise says what is out of date
  };
  Ref<VersionCheck> CheckVersion();
  const std::string& LoginServer();  // URL with a trailing slash
  LocalClientUser& LocalUser() const;
  const std::string& LastError() const { return m_lastError; }  // last error message of the account service
  void RequestServerTime(std::function<void(const ServerTimeArgs&)> a_onComplete);
  // Requests a code that links another device to this account, and the time until the code expires. The code is empty
  // if the request fails.
  void RequestAccountLinkCode(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated);
  // Links this device to the account of the code. OnLogin reports the success. a_onAccountLinkError is only called
  // after an error, with the status code, or -1 without a response.
  void ApplyAccountLinkCode(const std::string& a_code, std::function<void(int32_t)> a_onAccountLinkError);

  void OnCreated() override;
  void OnPaused(bool a_isPaused) override;

 private:
  Routine WaitForTurn();
  Routine LoginWithCR(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID);
  Routine LoginCR(bool a_forceLogin, bool a_resetCID, Providers a_providers);
  static Routine CheckConnectionCR(std::function<void(bool)> a_onStatus);
  static Routine CheckVersionCR(Ref<VersionCheck> a_check);
  void VerifyActiveSocial(const Providers& a_providers, bool a_resetCID, LoginResult a_result) const;
  void OnAuthenticated(bool a_isSuccessful);
  void FallBackTo(const Ref<ClientSocial>& a_fallback);
  // Returns null if there was no valid response or the account service reports an error.
  Json ProcessServerResponse(const QVWWW::Request& a_request, int32_t& a_status);
  Routine RequestServerTimeCR(std::function<void(const ServerTimeArgs&)> a_onComplete);
  Routine SendPushTokenCR(std::string a_token);
  Routine RequestAccountLinkCodeCR(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated);
  Routine ApplyAccountLinkCodeCR(std::string a_code, std::function<void(int32_t)> a_onAccountLinkError);
  void OnAuthenticatorsUpdated() { SetPreviousAuthenProviders(CurrentAuthenProviders()); }
  // Returns nullopt if OnLogin has no listeners.
  std::optional<LoginDetails> PrepareLoginDetails(const Providers& a_providers, LoginResult a_result,
                                                  bool a_checkPendingData) const;
  void NotifyLoginComplete(const std::optional<LoginDetails>& a_details) const;

  Event<const LoginDetails&> m_onLogin;
  Ref<ClientSocial> m_socialFallback;
  Ref<VersionCheck> m_versionCheck;  // the running check
  // The previous ClientSocial. It stays signed in at its providers until another account has replaced it, because they
  // would ask the player to sign in again.
  Ref<ClientSocial> m_replacedSocial;
  Providers m_previousIDs;
  std::string m_previousCID;
  Providers m_attempted;                    // the linked providers at the start of the last login
  bool m_hasFallenBack = false;             // true while a login that has failed is reported
  std::optional<LoginDetails> m_following;  // result of the previous account, which is signed in again
  bool m_isBusy = false;                    // true during a login; other logins wait
  int32_t m_waiting = 0;
  std::string m_loginServer;
  std::string m_lastError;
};

}  // namespace qorv
