// Signs the player in at the account service: with the providers that he used last, on a first start with the account
// of this device. Whoever wants to know how it went listens to OnLogin. When another account cannot be signed in, the
// one before comes back.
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
struct ServerTimeArgs;

class LoginClient final : public MonoSingleton<LoginClient>, public ILoginClient {
  QORV_TYPE(LoginClient, MonoSingleton<LoginClient>)
 public:
  using Providers = std::vector<AuthenProvider>;

  LoginClient();
  ~LoginClient() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Each attempt is reported by OnLogin, also one that failed. Forced, the player is signed out first. a_resetCID: the
  // account of the device begins anew.
  void Login(bool a_forceLogin, bool a_resetCID) { Login(a_forceLogin, a_resetCID, PreviousAuthenProviders()); }
  void Login(bool a_forceLogin, bool a_resetCID, const Providers& a_providers);
  // With one provider; reuseExisting: as he is signed in there already.
  void Login(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID);
  void Logoff(bool a_resetCID);  // goes on with the account of the device
  void RevertToPreviousLogin();
  // While the player is asked whether he goes on with another town, the next start leads to the one before.
  void HoldLogin();
  void ConfirmLogin();
  // For who has no other account that leads to the one before: he is asked again at the next start.
  void SetUndecided(bool a_isUndecided);
  bool IsUndecided() const;
  // Unless he is signed in already. False: nothing was begun.
  bool AuthenticateLogin();
  bool IsLoggingIn() const { return m_isBusy || m_waiting > 0; }
  // What RevertToPreviousLogin leads back to.
  void UpdatePreviousIDs();

  Event<const LoginDetails&>& OnLogin() override { return m_onLogin; }
  bool IsLoggedIn() const override;
  bool IsLoggedIn(AuthenProvider a_providerID) const override;
  LoginResult GetLoginState() const override;
  LoginResult GetLoginState(AuthenProvider a_providerID) const;
  bool CanLogin(AuthenProvider a_providerID) const;
  // Whether the account before comes back when this login fails, or has just done so.
  bool HasFallback() const { return m_hasFallenBack || m_socialFallback; }
  Providers CurrentAuthenProviders() const;
  // Those of the last login that went well; before one those that need no doing of the player.
  Providers PreviousAuthenProviders() const;
  void SetPreviousAuthenProviders(const Providers& a_providers);

  void Open(bool a_autoLogin) override;
  void RegisterPushToken(const std::string& a_token) override;
  void UnregisterPushToken() override;

  // Whether the account service can be reached.
  void CheckConnection(std::function<void(bool)> a_onStatus);
  // Whether this client may still sign in. One that was begun with the login is taken.
  struct VersionCheck : WaitObject {
    bool Waits() override { return !isDone; }
    bool isDone = false;
    LoginResult result = LoginResult::LR_OK;  // or what is out of date
  };
  Ref<VersionCheck> CheckVersion();
  const std::string& LoginServer();  // its address, with a slash at the end
  LocalClientUser& LocalUser() const;
  const std::string& LastError() const { return m_lastError; }  // of the account service
  void RequestServerTime(std::function<void(const ServerTimeArgs&)> a_onComplete);
  // A code with which another device joins the account, and how long it holds; empty when there is none.
  void RequestAccountLinkCode(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated);
  // Joins the account of that code: OnLogin tells of it. Told is only what went wrong, -1 without an answer.
  void ApplyAccountLinkCode(const std::string& a_code, std::function<void(int32_t)> a_onAccountLinkError);

  void OnCreated() override;
  void OnDestroyed() override;
  void OnPaused(bool a_isPaused) override;

 private:
  Routine WaitForTurn();
  Routine LoginWithCR(AuthenProvider a_providerID, bool a_reuseExisting, bool a_resetCID);
  Routine LoginCR(bool a_forceLogin, bool a_resetCID, Providers a_providers);
  static Routine CheckConnectionCR(std::function<void(bool)> a_onStatus);
  static Routine CheckVersionCR(Ref<VersionCheck> a_check);
  void VerifyActiveSocial(const Providers& a_providers, bool a_resetCID, LoginResult a_result) const;
  void OnAuthenticated(bool a_isSuccessful);
  void LeaveAccounts();
  void FallBackTo(const Ref<ClientSocial>& a_fallback);
  // The reply of the account service; null when there is none, or it says that something went wrong.
  Json ProcessServerResponse(const QVWWW::Request& a_request, int32_t& a_status);
  Routine RequestServerTimeCR(std::function<void(const ServerTimeArgs&)> a_onComplete);
  Routine SendPushTokenCR(std::string a_token);
  Routine RequestAccountLinkCodeCR(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated);
  Routine ApplyAccountLinkCodeCR(std::string a_code, std::function<void(int32_t)> a_onAccountLinkError);
  void OnAuthenticatorsUpdated() { SetPreviousAuthenProviders(CurrentAuthenProviders()); }
  // None without listeners.
  std::optional<LoginDetails> PrepareLoginDetails(const Providers& a_providers, LoginResult a_result,
                                                  bool a_checkPendingData) const;
  void NotifyLoginComplete(const std::optional<LoginDetails>& a_details) const;

  Event<const LoginDetails&> m_onLogin;
  Ref<ClientSocial> m_socialFallback;
  Ref<VersionCheck> m_versionCheck;  // under way
  // Stays signed in at his providers until another account has taken his place: they would ask him who he is.
  Ref<ClientSocial> m_left;
  Providers m_previousIDs;
  std::string m_previousCID;
  Providers m_attempted;                    // what was linked when the last sign-in began
  bool m_hasFallenBack = false;             // in the report that is being told
  std::optional<LoginDetails> m_following;  // of the account that came back
  bool m_isBusy = false;                    // with one login; others wait for their turn
  int32_t m_waiting = 0;
  std::string m_loginServer;
  std::string m_lastError;
};

}  // namespace qorv
