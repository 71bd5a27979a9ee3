// The part of ClientSocial that links, replaces and unlinks the accounts of other services.
#include <memory>

#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Enum.h"
#include "platform/tasks/Runnable.h"
#include "services/login/AccountUtility.h"
#include "services/login/AuthenProviderFactory.h"
#include "services/login/ClientSocial.h"
#include "services/login/LocalUserAccount.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

using enum LoginResult;
using enum AuthenProvider;

static void VerifyProvider(AuthenProvider a_providerID, const char* a_action) {
  if (a_providerID == AP_UNSUPPORTED || a_providerID == AP_ANON) {
    throw std::invalid_argument(Fill("Attempt to {0} invalid authenticator", a_action));
  }
}
static void VerifyCreator(AuthenProvider a_providerID) {
  if (AuthenProviderFactory::Get().IsValid(a_providerID)) return;
  throw NotSupported(Fill("{0} has no SocialCreator", Enum_Extension::GetDescription(a_providerID)));
}

// --- Shared steps ---

// CheckConnection and SendAuthenticator store their result in the local user's status. If another login has replaced
// this ClientSocial meanwhile, CheckConnection fails, so that nothing is changed for another player.
Routine ClientSocial::CheckConnection() {
  const Ref<LocalClientUser> user = localUser();
  user->Status = LR_CONNECTING;
  LoginClient::Get().CheckConnection(
      [user](bool a_isConnected) { user->Status = a_isConnected ? LR_OK : LR_NETWORK_UNAVAILABLE; });
  co_await While([&user] { return user->Status == LR_CONNECTING; });
  if (user->Status == LR_OK && Active() != this) user->Status = LR_INTERNAL_ERROR;
}

Routine ClientSocial::SendAuthenticator(std::string a_method, AuthenProvider a_providerID, bool a_isLinked) {
  const Ref<LocalClientUser> user = localUser();
  user->Status = LR_CONNECTING;
  WebForm form = LoginIDs::Form();
  form.Add("authenticator", Enum_Extension::GetDescription(a_providerID));
  if (a_isLinked) {
    const auto credentials = user->GetAccount(a_providerID)->CredentialsToJSON();
    if (credentials) form.Add("authenticatorCredentials", credentials->ToText());
  }
  const std::string address = LoginClient::Get().LoginServer() + a_method;
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(address, LoginIDs::CID(), std::move(form));
  co_await request;
  Json reply;
  user->Status = ParseResponse(*request, a_method, reply);
  if (user->Status != LR_OK || !a_isLinked) co_return;
  LoginIDs::SetAll(reply);
  user->SyncPlayerHandle(reply);
}

Routine ClientSocial::SignInNew(AuthenProvider a_providerID) {
  SetAuthenticator(a_providerID, SocialAuthenticator::Create(a_providerID));
  const Ref<LocalUserAccount> account = GetAuthenticator(a_providerID)->localUser();
  co_await Through(SignIn(account));
}

void ClientSocial::RestorePreviousAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_previous) {
  if (SocialAuthenticator* present = GetAuthenticator(a_providerID)) present->Logoff();
  SetAuthenticator(a_providerID, a_previous);
  if (!a_previous) return;
  a_previous->localUser()->Status = LR_CONNECTING;
  Runnable::Run(SignIn(a_previous->localUser()), "RestoreAuthenticator");
}

void ClientSocial::UnlinkForeignAccount(AuthenProvider a_providerID) {
  SocialAuthenticator* linked = GetAuthenticator(a_providerID);
  const LocalPlayerHandle* handle = localUser()->playerHandle();
  if (!linked || !handle || linked->localUser()->id() == handle->GetAccountID(a_providerID)) return;
  RestorePreviousAuthenticator(a_providerID, nullptr);
}

static void Report(LoginResult a_result, const ClientSocial::ResultCallback& a_onDone) {
  if (a_result == LR_OK) ClientSocial::OnAuthenticatorsUpdated.Raise();
  if (a_onDone) a_onDone(a_result);
}

// --- Linking ---

void ClientSocial::AddAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse, ResultCallback a_onAdded) {
  VerifyProvider(a_providerID, "add");
  if (LoginClient::Get().IsLoggedIn(a_providerID)) {
    if (a_onAdded) a_onAdded(LR_INTERNAL_ERROR);
    return;
  }
  VerifyCreator(a_providerID);
  Runnable::Run(AddAuthenticator(this, a_providerID, a_errorIfAlreadyInUse, std::move(a_onAdded)), "AddAuthenticator");
}

Routine ClientSocial::AddAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                       ResultCallback a_onAdded) {
  co_await While([] { return AuthenticationProcess::Active; });
  auto process = std::make_unique<AuthenticationProcess>();
  const Ref<LocalClientUser> user = a_self->localUser();
  co_await Through(a_self->CheckConnection());
  if (user->Status == LR_OK) {
    co_await Through(a_self->SignInNew(a_providerID));
    const Ref<LocalUserAccount> account = a_self->GetAuthenticator(a_providerID)->localUser();
    const std::string known = user->playerHandle() ? user->playerHandle()->GetAccountID(a_providerID) : "";
    if (account->Status != LR_OK) {
      log::Final(SubSys.Error() + "Unable to authenticate with " + Enum_Extension::GetDescription(a_providerID) +
                 " for adding");
      user->Status = account->Status;
    } else if (!AccountUtility::IsValidAccountID(known)) {
      co_await Through(a_self->SendAuthenticator("addAuthenticator", a_providerID, true));
    } else {
      if (known != account->id()) {
        account->Status = LR_FAIL;
        log::Final(SubSys.Error() + "Logging in with " + Enum_Extension::GetDescription(a_providerID) +
                   " using a different profile than associated account is unsupported");
      }
      user->Status = account->Status;
    }
  }
  const bool isKept = user->Status == LR_OK || (user->Status == LR_AUTHENTICATOR_IN_USE && !a_errorIfInUse);
  if (!isKept) a_self->RestorePreviousAuthenticator(a_providerID, nullptr);
  process.reset();
  Report(user->Status, a_onAdded);
}

// --- Replacing ---

void ClientSocial::ReplaceAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse,
                                  ResultCallback a_onReplaced) {
  VerifyProvider(a_providerID, "replace");
  if (!LoginClient::Get().IsLoggedIn(a_providerID)) {
    if (a_onReplaced) a_onReplaced(LR_INTERNAL_ERROR);
    return;
  }
  VerifyCreator(a_providerID);
  Runnable::Run(ReplaceAuthenticator(this, a_providerID, a_errorIfAlreadyInUse, std::move(a_onReplaced)),
                "ReplaceAuthenticator");
}

// While the provider's account is being replaced, it may not lead to the player's town: he may be signed out there, or
// signed in with the account of another player. Until the replacement is confirmed, the next start must use the
// remaining providers. If there are none and the new account has its own town, the player is asked again at the next
// start.
void ClientSocial::ExcludeFromNextLogin(AuthenProvider a_providerID) const {
  std::vector<AuthenProvider> others = LinkedProviders();
  std::erase(others, a_providerID);
  if (others.empty()) return LoginClient::Get().SetUndecided(true);
  LoginClient::Get().SetPreviousAuthenProviders(others);
}

Routine ClientSocial::ReplaceAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                           ResultCallback a_onReplaced) {
  co_await While([] { return AuthenticationProcess::Active; });
  auto process = std::make_unique<AuthenticationProcess>();
  const Ref<LocalClientUser> user = a_self->localUser();
  const Ref<SocialAuthenticator> previous = a_self->GetAuthenticator(a_providerID);
  bool isLoggedOff = false;
  if (previous) {
    co_await Through(a_self->CheckConnection());
  } else {
    user->Status = LR_UNKNOWN_ERROR;
  }
  if (user->Status == LR_OK) {
    a_self->ExcludeFromNextLogin(a_providerID);
    previous->Logoff();
    isLoggedOff = true;
    co_await Through(a_self->SignInNew(a_providerID));
    const Ref<LocalUserAccount> account = a_self->GetAuthenticator(a_providerID)->localUser();
    if (account->Status == LR_OK) {
      co_await Through(a_self->SendAuthenticator("replaceAuthenticator", a_providerID, true));
      if (user->Status == LR_OK) user->ClearImage();
    } else {
      log::Final(SubSys.Error() + "Unable to authenticate with " + Enum_Extension::GetDescription(a_providerID) +
                 " for replacing");
      user->Status = account->Status;
    }
  }
  const LoginResult result = user->Status;
  const bool isKept = result == LR_OK || (result == LR_AUTHENTICATOR_IN_USE && !a_errorIfInUse);
  if (isLoggedOff && !isKept) a_self->RestorePreviousAuthenticator(a_providerID, previous);
  process.reset();
  bool isOwn = result == LR_OK;  // the linked account leads to the player's town
  if (isLoggedOff && !isKept) {
    co_await While([&previous] { return previous->localUser()->Status == LR_CONNECTING; });
    a_self->UnlinkForeignAccount(a_providerID);  // if the player did not sign in with the previous account again
    isOwn = a_self->GetAuthenticator(a_providerID) && Active() == a_self.Get();
    if (isOwn) LoginClient::Get().SetPreviousAuthenProviders(a_self->LinkedProviders());
  }
  if (isOwn) LoginClient::Get().SetUndecided(false);
  Report(result, a_onReplaced);
}

// --- Unlinking ---

void ClientSocial::RemoveAccount(AuthenProvider a_providerID, ResultCallback a_onRemoved) {
  VerifyProvider(a_providerID, "remove");
  const LocalPlayerHandle* handle = localUser()->playerHandle();
  if (!handle || !AccountUtility::IsValidAccountID(handle->GetAccountID(a_providerID))) {
    if (a_onRemoved) a_onRemoved(LR_INTERNAL_ERROR);
    return;
  }
  Runnable::Run(RemoveAuthenticator(this, a_providerID, std::move(a_onRemoved)), "RemoveAuthenticator");
}

Routine ClientSocial::RemoveAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID,
                                          ResultCallback a_onRemoved) {
  co_await While([] { return AuthenticationProcess::Active; });
  auto process = std::make_unique<AuthenticationProcess>();
  const Ref<LocalClientUser> user = a_self->localUser();
  const Ref<SocialAuthenticator> linked = a_self->GetAuthenticator(a_providerID);
  const Ref<LocalPlayerHandle> handle = user->playerHandle();
  bool isRemoved = false;
  if (!handle || !AccountUtility::IsValidAccountID(handle->GetAccountID(a_providerID))) {
    user->Status = LR_UNKNOWN_ERROR;
  } else {
    co_await Through(a_self->CheckConnection());
    if (user->Status == LR_OK) {
      co_await Through(a_self->SendAuthenticator("removeAuthenticator", a_providerID, false));
      isRemoved = user->Status == LR_OK;
      if (isRemoved) {
        if (linked) linked->Logoff();
        a_self->SetAuthenticator(a_providerID, nullptr);
        handle->RemoveAccount(a_providerID);
        // Saved immediately. Otherwise the next start would wait for the removed provider, and create a new account.
        LoginClient::Get().SetPreviousAuthenProviders(a_self->LinkedProviders());
        if (Active() == a_self.Get()) co_await Through(a_self->LoginAfterRemoval(a_providerID, process));
      } else if (linked) {
        process.reset();
        co_await Through(SignIn(linked->localUser()));
      }
    }
  }
  process.reset();
  // Another player may be signed in after the removal.
  Report(isRemoved ? LoginClient::Get().GetLoginState() : user->Status, a_onRemoved);
}

// If the provider of the last login was removed, logs in with another linked provider. If no provider is left, creates
// a new account.
Routine ClientSocial::LoginAfterRemoval(AuthenProvider a_providerID,
                                        std::unique_ptr<AuthenticationProcess>& a_process) {
  LoginClient* client = LoginClient::Instance();
  const bool hasOthers = client->IsLoggedIn();
  if (hasOthers && a_providerID != m_masterProviderID) co_return;
  const Ref<LocalClientUser> user = localUser();
  user->Status = LR_CONNECTING;
  m_masterProviderID = AP_UNSUPPORTED;
  a_process.reset();  // the login waits until no other process is active
  if (hasOthers) {
    // The contact id is kept. Without it, a new town would begin if another device has unlinked the other provider.
    co_await Through(AuthenticateAllAccounts(this, nullptr));
    co_return;
  }
  client->Logoff(true);
  co_await While([&client] { return client->IsLoggingIn(); });
  // If no new account was signed in, this user is still the active one.
  if (user->Status == LR_CONNECTING) user->Status = LR_UNKNOWN_ERROR;
}

// --- Listing linked accounts ---

void ClientSocial::ListAccounts(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed) {
  Runnable::Run(ListAuthenticators(std::move(a_onListed)), "ListAuthenticators");
}
Routine ClientSocial::ListAuthenticators(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed) {
  WebForm form = LoginIDs::Form();
  const char* method = "listConnectedAuthenticators";
  const std::string address = LoginClient::Get().LoginServer() + method;
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(address, LoginIDs::CID(), std::move(form));
  co_await request;
  Json reply;
  std::map<AuthenProvider, std::string> accounts;
  if (ParseResponse(*request, method, reply) == LR_OK) {
    for (const auto& [name, id] : reply["authenticators"].Members()) {
      if (const auto provider = AuthenProvider_Extension::Parse(name)) accounts[*provider] = id.AsText().value_or("");
    }
  }
  if (a_onListed) a_onListed(accounts);
}

}  // namespace qorv
