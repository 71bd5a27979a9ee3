#include "services/login/LoginClient.h"

#include <fmt/format.h>

#include "engine/screen/Display.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/text/Letters.h"
#include "foundation/time/Clock.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/ports/LocalePort.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "platform/ports/SettingsPort.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE(LoginClient) {
  type.Implements<ILoginClient>();
}

LoginClient::LoginClient() : m_localUser(New<LocalClientUser>()) {}
LoginClient::~LoginClient() = default;

bool LoginClient::IsLoggedIn(AuthenProvider a_providerID) const {
  return a_providerID == AuthenProvider::AP_ANON && GetLoginState() == LoginResult::LR_OK;
}
LoginResult LoginClient::GetLoginState() const {
  return m_localUser->Status;
}
LocalClientUser& LoginClient::LocalUser() const {
  return *m_localUser;
}

void LoginClient::Open(bool a_autoLogin) {
  if (a_autoLogin) Login(true, false);
}

void LoginClient::Login(bool a_forceLogin, bool a_resetCID) {
  if (m_isRunning || (!a_forceLogin && GetLoginState() == LoginResult::LR_OK)) return;
  m_isRunning = true;
  m_localUser->Status = LoginResult::LR_CONNECTING;
  Start(LoginCR(a_resetCID));
}

// Hours from -12 to 15.
static double UtcOffset() {
  const double hours = Clock::Zone().TotalHours();
  if (hours < -12) return hours + 24;
  return hours > 15 ? hours - 24 : hours;
}

WebForm LoginClient::SignInForm(bool a_resetCID) {
  const ClientConfig& config = *ClientConfig::Instance();
  WebForm form;
  form.Add("appId", config.Get("AppID"));
  form.Add("version", config.Get("AppVersion"));
  form.Add("platform", ToUpper(OS::GetStoreName()));
  form.Add("deviceId", OS::GetDeviceId(SettingsPort::Item("proj.DeviceIDStrategy").value_or("")));
  form.Add("authenticator", Enum_Extension::GetDescription(AuthenProvider::AP_ANON));
  form.Add("utcOffset", fmt::format("{:.2f}", UtcOffset()));
  if (a_resetCID) form.Add("reset", "true");
  form.Add("locale", LocalePort::Installed().CurrentCode());
  form.Add("signature", OS::GetDeviceSignature());
  form.Add("screenHeight", Display::Height());
  form.Add("screenWidth", Display::Width());
  form.Add("deviceDPI", static_cast<int32_t>(Display::Facts().dotsPerInch));
  return form;
}

Routine LoginClient::LoginCR(bool a_resetCID) {
  co_await While([] { return !ClientConfig::Instance()->IsInitialized(); });
  const std::string url = ClientConfig::Instance()->GetVeskarURL("AuthService") + "loginV2";
  const Ref<QVWWW::Request> request = QVWWW::RequestLogin(url, SignInForm(a_resetCID));
  co_await request;

  const Json& reply = request->json();
  LoginResult result = LoginResult::LR_INTERNAL_ERROR;
  if (request->Status() == QVWWW::Status::Success && reply.IsObject()) {
    result = ReadReply(reply);
  } else {
    m_lastError = request->error();
  }
  if (result == LoginResult::LR_OK) TakeAccount(reply);
  m_localUser->Status = result;
  m_isRunning = false;
  m_onLogin.Raise({{{AuthenProvider::AP_ANON, result}}, result, LoginIDs::CID(), LoginIDs::PID(), false});
}

LoginResult LoginClient::ReadReply(const Json& a_reply) {
  const int32_t status = a_reply["status"].AsInt().value_or(-1);
  if (status == 0) {
    const std::string state = ToLower(a_reply["result"].AsText().value_or("active"));
    if (state == "active") return LoginResult::LR_OK;
    if (state == "banned") return LoginResult::LR_BANNED;
    if (state == "disabled") return LoginResult::LR_DISABLED_CID;
    if (state == "quarantined") return LoginResult::LR_QUARANTINED;
    return state == "fail" ? LoginResult::LR_FAIL : LoginResult::LR_INTERNAL_ERROR;
  }
  m_lastError = a_reply["statusMessage"].AsText().value_or("");
  switch (status) {
    case 201:
      return LoginResult::LR_INVALID_CID;
    case 203:
    case 205:
      return LoginResult::LR_BANNED;
    case 204:
      return LoginResult::LR_DISABLED_CID;
    case 1023:
      return LoginResult::LR_AUTHENTICATOR_IN_USE;
    case 1027:
      return LoginResult::LR_DISABLED_PROFILE;
    case 1033:
      return LoginResult::LR_FAIL;
    default:
      return LoginResult::LR_INTERNAL_ERROR;
  }
}

void LoginClient::TakeAccount(const Json& a_reply) {
  LoginIDs::SetAll(a_reply);
  m_localUser->FirstLogin = JavaBool_Extension::TryParseJavaBool(a_reply["firstLogin"].AsText().value_or(""));
  m_localUser->SetPlayerHandle(LocalPlayerHandle::CreateFromJSON(a_reply));
}

void LoginClient::RequestAccountLinkCode(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated) {
  a_onCodeGenerated({}, {});
}

}  // namespace qorv
