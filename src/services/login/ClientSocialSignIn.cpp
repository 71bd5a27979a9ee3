// The part of ClientSocial that signs the player in with all linked providers.
#include <fmt/format.h>

#include <map>
#include <memory>
#include <vector>

#include "analytics/events/Analytics.h"
#include "engine/screen/Display.h"
#include "foundation/logging/Log.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/text/Letters.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Enum.h"
#include "localisation/QVLocale.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/ClientID.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/LocalUserAccount.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

using enum LoginResult;
using enum AuthenProvider;

static std::string NameOf(LoginResult a_result) {
  return Value(a_result).ToText();
}
static std::string NameOf(AuthenProvider a_providerID) {
  return Enum_Extension::GetDescription(a_providerID);
}

static void ReportAbnormal(LoginResult a_result, const char* a_where, AuthenProvider a_providerID) {
  Analytics::Get().LogEvent("ABNORMALLOGINRESULT", {NameOf(a_result), a_where, NameOf(a_providerID), LoginIDs::CID(),
                                                    LoginIDs::PID(), LoginIDs::SupportID(), ClientSocial::DeviceID()});
}

void ClientSocial::Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) {
  const auto* user = dynamic_cast<Object*>(&a_user);
  if (dynamic_cast<const LocalClientUser*>(user)) {
    if (LinkedProviders().empty()) throw std::logic_error("Attempt to Authenticate with no linked authenticators.");
    Runnable::Run(AuthenticateAllAccounts(this, std::move(a_onDone)), "AuthenticateAllAccounts");
    return;
  }
  for (const Ref<SocialAuthenticator>& linked : m_linkedAuthenticators) {
    const Object* known = linked ? linked->localUser()->InternalObject() : nullptr;
    if (known && known == user) return linked->Authenticate(a_user, std::move(a_onDone));
    if (known && user && &known->Type() == &user->Type()) {
      log::Final(SubSys.Error() + "Found " + user->Type().Name() + " account does not match requested account");
    }
  }
  throw std::invalid_argument("Attempt to authenticate invalid user type " + (user ? user->Type().Name() : ""));
}

Routine ClientSocial::AuthenticateAllAccounts(Ref<ClientSocial> a_self, std::function<void(bool)> a_onDone) {
  co_await While([] { return AuthenticationProcess::Active; });
  auto process = std::make_unique<AuthenticationProcess>();
  const Ref<LocalClientUser> user = a_self->localUser();
  const bool isForced = user->Status == LR_LOGIN_REQUIRED;
  AuthenProvider candidate = AP_UNSUPPORTED;
  user->Status = LR_CONNECTING;
  co_await Through(a_self->SignInLinkedAccounts(candidate));
  if (isForced && user->Status == LR_OK) {
    candidate = a_self->m_masterProviderID;
    user->Status = LR_CONNECTING;
  }
  if (user->Status == LR_CONNECTING && candidate == AP_UNSUPPORTED) {
    user->Status = LR_UNKNOWN_ERROR;
  } else if (user->Status == LR_CONNECTING) {
    log::Final(SubSys.Status() + "AuthenticateAllAccounts logging in with " + NameOf(candidate));
    co_await Through(a_self->AuthenticateAccount(candidate));
    constexpr LoginResult c_usual[] = {LR_OK,
                                       LR_NETWORK_UNAVAILABLE,
                                       LR_LOGIN_REQUIRED,
                                       LR_CLIENT_OUT_OF_DATE,
                                       LR_DATA_OUT_OF_DATE,
                                       LR_AUTHENTICATOR_IN_USE};
    if (std::ranges::find(c_usual, user->Status) == std::end(c_usual)) {
      ReportAbnormal(user->Status, "VORSKAuth", candidate);
    }
  }
  process.reset();
  if (a_onDone) a_onDone(user->Status == LR_OK);
}

// Authenticates the player at all linked providers. a_candidate becomes the one with the highest priority, for the
// login to the account service. If that login is not necessary, the status becomes LR_OK.
Routine ClientSocial::SignInLinkedAccounts(AuthenProvider& a_candidate) {
  const Ref<LocalClientUser> user = m_localUser;
  for (const AuthenProvider provider : LinkedProviders()) {
    const Ref<LocalUserAccount> account = m_linkedAuthenticators.at(static_cast<size_t>(provider))->localUser();
    if (account->authenticated() && m_masterProviderID != AP_UNSUPPORTED) {
      user->Status = LR_OK;
      continue;
    }
    if (!account->authenticated()) {
      co_await Through(SignIn(account));
      const LoginResult result = account->Status;
      if (result == LR_FAIL || result == LR_CANCELED || result == LR_AUTHENTICATOR_DISABLED) {
        ReportAbnormal(result, "ThirdPartyAuth", provider);
      }
      if (result != LR_OK) {
        log::Final(SubSys.Error() + "Unable to authenticate with " + NameOf(provider) + " (" + NameOf(result) + ")");
      }
      // Without one of his providers, the player could end up in another account than his own.
      if (result != LR_OK && !LoginIDs::CID().empty()) {
        user->Status = result;
        co_return;
      }
    }
    using Rank = AuthenProvider_Extension;
    if (account->authenticated() && Rank::GetAuthPriority(provider) < Rank::GetAuthPriority(a_candidate)) {
      log::Final(SubSys.Status() + "Setting new MasterProvider to " + NameOf(provider));
      a_candidate = provider;
    }
  }
  // On a new device, all providers that need no action of the player are tried. Those at which the player is not signed
  // in are unlinked, so that a failed login does not report them as canceled.
  if (a_candidate == AP_UNSUPPORTED) co_return;
  for (const AuthenProvider provider : LinkedProviders()) {
    if (!GetAuthenticator(provider)->localUser()->authenticated()) Unlink(provider);
  }
}

Routine ClientSocial::SignIn(Ref<LocalUserAccount> a_account) {
  // Accounts are authenticated through the active ClientSocial, and another login may have replaced this one.
  ClientSocial* present = Active();
  const bool isKnown = present && present->localUser()->GetAccount(a_account->ProviderID()) == a_account.Get();
  if (!isKnown && !a_account->authenticated()) {
    a_account->Status = LR_INTERNAL_ERROR;
    co_return;
  }
  a_account->Status = LR_CONNECTING;
  // The callback sets the status because a provider at which the player is already signed in responds without
  // SocialAuthenticator, which sets it otherwise.
  a_account->Authenticate([a_account](bool a_isSignedIn) {
    if (a_account->Status == LR_CONNECTING) a_account->Status = a_isSignedIn ? LR_OK : LR_FAIL;
  });
  co_await While([&a_account] { return a_account->Status == LR_CONNECTING; });
}

// --- Login to the account service ---

Routine ClientSocial::AuthenticateAccount(AuthenProvider a_providerID) {
  const Ref<LocalClientUser> user = localUser();
  Ref<LocalUserAccount> account = user->GetAccount(a_providerID);
  if (!account) {
    throw std::logic_error("LocalUser attempting to authenticate with missing account for " + NameOf(a_providerID));
  }
  LoginClient& client = LoginClient::Get();
  const Ref<LoginClient::VersionCheck> version = client.CheckVersion();
  co_await version;
  if (version->result != LR_OK) {
    user->Status = account->Status = version->result;
    co_return;
  }

  // Another device may have unlinked the provider's account from the town, or linked it to another one. The other
  // accounts are tried then, and the anonymous account of this device last, so that the player keeps his town. If none
  // of them leads to it, the provider is used again. While the player has to choose between two towns, the provider's
  // town is offered to him instead.
  const auto isOffered = [&client] { return Account::IsToBeChosen || client.IsUndecided(); };
  std::vector<Ref<LocalUserAccount>> nextAccounts;  // the last one is tried first
  for (const AuthenProvider provider : LinkedProviders()) {
    const Ref<LocalUserAccount> other = user->GetAccount(provider);
    if (!isOffered() && other != account && other->authenticated()) nextAccounts.push_back(other);
  }
  if (!nextAccounts.empty()) nextAccounts.insert(nextAccounts.begin(), account);
  std::map<AuthenProvider, std::string> foundIDs;  // contact ids of other players that the tried accounts lead to
  client.UpdatePreviousIDs();
  const std::string cid = LoginIDs::CID();
  Json reply;
  do {
    const std::string url = client.LoginServer() + "loginV2";
    const Ref<QVWWW::Request> request = QVWWW::RequestLogin(url, SignInForm(a_providerID));
    co_await request;
    LoginResult result = ParseResponse(*request, "loginV2", reply);
    const bool namesPlayer = AccountUtility::IsValidAccountID(reply["playerId"].AsText().value_or(""));
    if (result == LR_OK && !namesPlayer) result = LR_INTERNAL_ERROR;
    if (reply.IsObject()) LoginIDs::SetSupportID(reply["supportId"].AsText());
    const bool hasCID = !LoginIDs::CID().empty();
    const bool isDisabled = result == LR_DISABLED_PROFILE && hasCID;
    const bool isOther = result == LR_OK && hasCID && reply["cid"].AsText().value_or(cid) != cid;
    const bool changesAccount = (isDisabled || isOther) && !nextAccounts.empty();
    if (isOther) foundIDs[a_providerID] = reply["cid"].AsText().value_or("");
    if (changesAccount) {
      account = nextAccounts.back();
      a_providerID = account->ProviderID();
      nextAccounts.pop_back();
    } else if (isDisabled) {
      // The id is disabled, or the account is not linked to its player. Without an id, the service finds the player by
      // the provider's account, or creates a new one.
      LoginIDs::SetCID("");
    }
    user->Status = isDisabled || changesAccount ? LR_CONNECTING : result;
  } while (user->Status == LR_CONNECTING);

  if (user->Status != LR_OK) {
    account->Status = user->Status;
    if (user->Status == LR_BANNED || user->Status == LR_DISABLED_CID || user->Status == LR_FAIL) {
      log::Final(SubSys.Error() + "Failed to login to " + NameOf(a_providerID) + " with result " +
                 NameOf(user->Status) + " [SupportID=" + LoginIDs::SupportID() + "]");
      if (SocialAuthenticator* authenticator = GetAuthenticator(a_providerID)) authenticator->Logoff();
    }
    co_return;
  }
  // If the profile lists another account of the same provider, a foreign account would be shown as linked, and
  // unlinking it would unlink the other one.
  for (const auto& [provider, id] : foundIDs) {
    const bool isForeign = id != reply["cid"].AsText().value_or(cid);
    if (isForeign && AuthenProvider_Extension::IsConcreteAuthenticator(provider)) Unlink(provider);
  }
  ApplyLoginResponse(a_providerID, reply);
  // The player has left the other town. Its accounts are signed out, so that he can sign in with his own.
  if (Account::IsToBeChosen && LoginIDs::CID() != cid) client.LogoffReplacedAccounts();
  // The next step may ask the player to sign in. If the program ends then, the next start must still let him choose.
  if (isOffered() && a_providerID != AP_ANON && !cid.empty()) client.KeepPreviousLogin();
  co_await Through(SyncLinkedProviders());
  account->Status = user->Status;
}

void ClientSocial::ApplyLoginResponse(AuthenProvider a_providerID, const Json& a_reply) {
  LocalClientUser& user = *localUser();
  LoginIDs::SetAll(a_reply);
  user.SetFirstLogin(JavaBool_Extension::TryParseJavaBool(a_reply["firstLogin"].AsText().value_or("")));
  if (user.FirstLogin()) user.LogFirstLogin();
  m_masterProviderID = a_providerID;
  m_resetCID = false;
  user.SyncPlayerHandle(a_reply);
  PlayerHandle::GetAvatarImages(false, nullptr);
}

// An account of the login that is being replaced stays signed in: the player may return to his previous town.
void ClientSocial::Unlink(AuthenProvider a_providerID) {
  SocialAuthenticator* linked = GetAuthenticator(a_providerID);
  if (!LoginClient::Get().IsUsedByReplacedLogin(*linked->localUser())) linked->Logoff();
  SetAuthenticator(a_providerID, nullptr);
}

// Links the providers that the account's profile lists, if the player can be signed in there with the same account.
// Unlinks all others, except the anonymous account.
Routine ClientSocial::SyncLinkedProviders() {
  for (int32_t i = 0; i < NUM_AUTHENTICATORS; ++i) {
    const auto provider = static_cast<AuthenProvider>(i);
    const std::string id = localUser()->playerHandle()->GetAccountID(provider);
    if (!AccountUtility::IsValidAccountID(id)) {
      if (GetAuthenticator(provider) && AuthenProvider_Extension::IsConcreteAuthenticator(provider)) Unlink(provider);
      continue;
    }
    if (GetAuthenticator(provider) && GetAuthenticator(provider)->localUser()->id() != id) Unlink(provider);
    if (!GetAuthenticator(provider)) {
      const Ref<SocialAuthenticator> authenticator = SocialAuthenticator::Create(provider);
      if (!authenticator) continue;
      SetAuthenticator(provider, authenticator);
    } else if (GetAuthenticator(provider)->localUser()->authenticated()) {
      continue;
    }
    const Ref<LocalUserAccount> account = GetAuthenticator(provider)->localUser();
    co_await Through(SignIn(account));
    if (account->Status != LR_OK) {
      log::Final(SubSys.Error() + "Unable to authenticate with " + NameOf(provider) + " (" + NameOf(account->Status) +
                 ")");
      Unlink(provider);
    } else if (account->id() != id) {
      account->Status = LR_FAIL;
      log::Final(SubSys.Error() + "Authenticated with " + NameOf(provider) +
                 " account that differs from profile, logging off locally");
      Unlink(provider);
    }
  }
}

// --- Requests and responses ---

std::string ClientSocial::DeviceID() {
  return qorv::DeviceID();
}

// Returns the offset in hours, from -12 to 15.
static double UtcOffset() {
  double hours = Clock::Zone().TotalHours();
  if (hours < -12) hours += 24;
  return hours > 15 ? hours - 24 : hours;
}

WebForm ClientSocial::SignInForm(AuthenProvider a_providerID) const {
  const ClientConfig& config = ClientConfig::Get();
  const bool isAnonymous = a_providerID == AP_ANON;
  WebForm form;
  form.Add("appId", config.Get("AppID"));
  form.Add("version", config.Get("AppVersion"));
  form.Add("platform", ToUpper(OS::GetStoreName()));
  form.Add("deviceId", DeviceID());
  if (!isAnonymous && !LoginIDs::CID().empty()) form.Add("cid", LoginIDs::CID());
  form.Add("authenticator", NameOf(a_providerID));
  form.Add("utcOffset", fmt::format("{:.2f}", UtcOffset()));
  if (isAnonymous && m_resetCID) form.Add("reset", "true");
  form.Add("locale", QVLocale::Get().LocIsoCode().value_or(LocIsoCode::English).QVIsoCode());
  form.Add("signature", OS::GetDeviceSignature());
  const LocalUserAccount* account = m_localUser->GetAccount(a_providerID);
  if (const auto credentials = account->CredentialsToJSON()) {
    form.Add("authenticatorCredentials", credentials->ToText());
  }
  form.Add("screenHeight", Display::Height());
  form.Add("screenWidth", Display::Width());
  form.Add("deviceDPI", static_cast<int32_t>(Display::Facts().dotsPerInch));
  return form;
}

static LoginResult ResultOf(const std::string& a_state) {
  if (a_state == "active") return LR_OK;
  if (a_state == "banned") return LR_BANNED;
  if (a_state == "disabled") return LR_DISABLED_CID;
  if (a_state == "quarantined") return LR_QUARANTINED;
  return a_state == "fail" ? LR_FAIL : LR_INTERNAL_ERROR;
}
static LoginResult ResultOf(int32_t a_status) {
  switch (a_status) {
    case 201:
      return LR_INVALID_CID;
    case 203:
    case 205:
      return LR_BANNED;
    case 204:
      return LR_DISABLED_CID;
    case 1023:
      return LR_AUTHENTICATOR_IN_USE;
    case 1027:
      return LR_DISABLED_PROFILE;
    case 1033:
      return LR_FAIL;
    default:
      return LR_INTERNAL_ERROR;
  }
}

LoginResult ClientSocial::ParseResponse(const QVWWW::Request& a_request, const std::string& a_service,
                                        Json& a_response) {
  a_response = Json();
  if (a_request.Status() != QVWWW::Status::Success) {
    log::Final(SubSys.Error() + fmt::format("Failed to {} with status ({}) {}", a_service,
                                            static_cast<int32_t>(a_request.Status()),
                                            Value(a_request.Status()).ToText()));
    return LR_INTERNAL_ERROR;
  }
  a_response = a_request.json();
  if (!a_response.IsObject()) return LR_INTERNAL_ERROR;
  // Without a status, the response is not from the service.
  const int32_t status = a_response["status"].AsInt().value_or(-1);
  if (status != 0) {
    log::Final(SubSys.Error() + fmt::format("{} returned error: ({}) {}", a_service, status,
                                            a_response["statusMessage"].AsText().value_or("")));
    return ResultOf(status);
  }
  const std::string state = ToLower(a_response["result"].AsText().value_or("active"));
  if (state != "active") log::Final(SubSys.Error() + a_service + " returned result: " + state);
  return ResultOf(state);
}

}  // namespace qorv
