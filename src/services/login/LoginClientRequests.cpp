// The part of LoginClient for requests to the account service other than the login.
#include "engine/storage/Preferences.h"
#include "foundation/text/Numbers.h"
#include "net/ClientConfig.h"
#include "net/PersistManager.h"
#include "net/QVWWW.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/ServerTimeArgs.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

constexpr int32_t GENERATED_CODE_LENGTH = 16;

Json LoginClient::ProcessServerResponse(const QVWWW::Request& a_request, int32_t& a_status) {
  a_status = -1;
  if (a_request.Status() != QVWWW::Status::Success || !a_request.json().IsObject()) return {};
  a_status = a_request.json()["status"].AsInt().value_or(-1);
  if (a_status == 0) return a_request.json();
  m_lastError = a_request.json()["statusMessage"].AsText().value_or("");
  return {};
}

static Ref<QVWWW::Request> Send(const std::string& a_method, WebForm a_form, QVWWWOptions a_options = {}) {
  return QVWWW::RequestContentsWithTransaction(LoginClient::Get().LoginServer() + a_method, LoginIDs::CID(),
                                               std::move(a_form), std::move(a_options));
}

// --- Server time ---

void LoginClient::RequestServerTime(std::function<void(const ServerTimeArgs&)> a_onComplete) {
  Start(RequestServerTimeCR(std::move(a_onComplete)));
}
Routine LoginClient::RequestServerTimeCR(std::function<void(const ServerTimeArgs&)> a_onComplete) {
  co_await While([] { return !ClientConfig::Get().IsInitialized(); });
  const Ref<QVWWW::Request> request = QVWWW::RequestContents(LoginServer() + "getTime");
  co_await request;
  int32_t status = 0;
  const Json reply = ProcessServerResponse(*request, status);
  const std::string text = reply["result"].AsText().value_or("");
  double milliseconds = 0;
  constexpr double c_endOfCalendar = 253'402'300'800'000;
  const bool isTold = TryParse(text, milliseconds) && milliseconds >= 0 && milliseconds < c_endOfCalendar;
  if (isTold) {
    Preferences::Set("ServerTime", text);
    Preferences::Save();
  }
  if (a_onComplete) a_onComplete(isTold ? ServerTimeArgs(milliseconds) : ServerTimeArgs::FAILED());
}

// --- Push notifications ---

void LoginClient::RegisterPushToken(const std::string& a_token) {
  if (!a_token.empty()) Start(SendPushTokenCR(a_token));
}
void LoginClient::UnregisterPushToken() {
  Start(SendPushTokenCR(""));
}
Routine LoginClient::SendPushTokenCR(std::string a_token) {
  co_await While([] { return LoginIDs::CID().empty(); });
  WebForm form = LoginIDs::Form();
  form.Add("pushToken", a_token);
  QVWWWOptions options;
  options.sendOnConnection = true;
  const Ref<QVWWW::Request> request = Send("registerPushToken", std::move(form), std::move(options));
  co_await request;
  int32_t status = 0;
  ProcessServerResponse(*request, status);
}

// --- Linking another device ---

void LoginClient::RequestAccountLinkCode(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated) {
  Start(RequestAccountLinkCodeCR(std::move(a_onCodeGenerated)));
}
Routine LoginClient::RequestAccountLinkCodeCR(std::function<void(const std::string&, TimeSpan)> a_onCodeGenerated) {
  WebForm form = LoginIDs::Form();
  form.Add("codeLength", GENERATED_CODE_LENGTH);
  const Ref<QVWWW::Request> request = Send("prepareAccountLink", std::move(form));
  co_await request;
  int32_t status = 0;
  const Json reply = ProcessServerResponse(*request, status);
  if (!a_onCodeGenerated) co_return;
  a_onCodeGenerated(reply["code"].AsText().value_or(""),
                    TimeSpan::FromSeconds(reply["expireTime"].AsInt().value_or(0)));
}

void LoginClient::ApplyAccountLinkCode(const std::string& a_code, std::function<void(int32_t)> a_onAccountLinkError) {
  Start(ApplyAccountLinkCodeCR(a_code, std::move(a_onAccountLinkError)));
}
Routine LoginClient::ApplyAccountLinkCodeCR(std::string a_code, std::function<void(int32_t)> a_onAccountLinkError) {
  WebForm form = LoginIDs::Form();
  form.Add("code", a_code);
  const Ref<QVWWW::Request> request = Send("createAccountLink", std::move(form));
  co_await request;
  int32_t status = 0;
  const Json reply = ProcessServerResponse(*request, status);
  if (reply.IsNull()) {
    if (a_onAccountLinkError) a_onAccountLinkError(status);
    co_return;
  }
  co_await Through(WaitForTurn());  // a running login would overwrite the new ids
  LoginIDs::SetAll(reply);
  LocalUser().Status = LoginResult::LR_LOGIN_REQUIRED;
  // The anonymous account of this device now leads to the new town. The accounts of other providers still lead to the
  // old one if another device uses it.
  ClientSocial* social = ClientSocial::Active();
  if (!social->GetAuthenticator(AuthenProvider::AP_ANON)) {
    social->SetAuthenticator(AuthenProvider::AP_ANON, SocialAuthenticator::Create(AuthenProvider::AP_ANON));
  }
  SetPreviousAuthenProviders({AuthenProvider::AP_ANON});  // for the next start, if the program ends before the login
  // The account's town has already changed, so the player must not be asked to choose between two towns.
  const Ref<PersistManager> storage = PersistManager::Instance();
  if (storage) storage->SuppressConflictWarning = true;
  AuthenticateLogin();
  co_await While([this] { return m_isBusy; });
  if (storage) storage->SuppressConflictWarning = false;
}

}  // namespace qorv
