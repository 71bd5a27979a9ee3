// Signs the player in at the account service: with the account of this device, which needs no doing of his. Whoever
// wants to know how it went listens to OnLogin.
#pragma once

#include <functional>
#include <string>

#include "engine/net/WebForm.h"
#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "foundation/time/TimeSpan.h"
#include "platform/instances/Singleton.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class LocalClientUser;

class LoginClient final : public MonoSingleton<LoginClient>, public ILoginClient {
  QORV_TYPE(LoginClient, MonoSingleton<LoginClient>)
 public:
  LoginClient();
  ~LoginClient() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Each attempt is reported by OnLogin, also one that failed. a_resetCID: the player begins anew.
  void Login(bool a_forceLogin, bool a_resetCID);
  void Logoff(bool a_resetCID) { Login(true, a_resetCID); }
  void RevertToPreviousLogin() { Login(true, false); }

  Event<const LoginDetails&>& OnLogin() override { return m_onLogin; }
  bool IsLoggedIn() const override { return false; }
  bool IsLoggedIn(AuthenProvider a_providerID) const override;
  LoginResult GetLoginState() const override;
  void Open(bool a_autoLogin) override;
  void RegisterPushToken(const std::string& /*a_token*/) override {}
  void UnregisterPushToken() override {}

  LocalClientUser& LocalUser() const;
  const std::string& LastError() const { return m_lastError; }  // of the account service
  // A code with which another device joins the account, and how long it holds; empty when there is none.
  void RequestAccountLinkCode(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated);

 private:
  static WebForm SignInForm(bool a_resetCID);
  Routine LoginCR(bool a_resetCID);
  LoginResult ReadReply(const Json& a_reply);
  void TakeAccount(const Json& a_reply);

  Event<const LoginDetails&> m_onLogin;
  Ref<LocalClientUser> m_localUser;
  std::string m_lastError;
  bool m_isRunning = false;
};

}  // namespace qorv
