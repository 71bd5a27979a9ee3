/*
 * Holds the signed-in player's handle and accounts, and derives from them whether he is signed in.
 * A reply of the account service replaces the handle, which is then polled at once. Friends belong
 * to the single accounts, so calls about them are passed to the LocalUserAccount of the given
 * provider.
 */
#include "services/login/LocalClientUser.h"

#include "foundation/types/Describe.h"
#include "services/login/LocalUserAccount.h"

namespace qorv {

QORV_DESCRIBE(LocalClientUser) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IAuthLocalUser, IPlatformLocalUser>();
}

// Starts without a handle, so authenticated() is false until one has been set.
LocalClientUser::LocalClientUser() : ClientUser(nullptr) {}
LocalClientUser::~LocalClientUser() = default;

// --- PlayerHandle ---

LocalPlayerHandle* LocalClientUser::playerHandle() const {
  // The static cast relies on VerifyPlayerHandle, which admits nothing but null and
  // LocalPlayerHandle.
  return static_cast<LocalPlayerHandle*>(ClientUser::playerHandle());
}
void LocalClientUser::VerifyPlayerHandle(const PlayerHandle* a_handle) const {
  if (a_handle && !dynamic_cast<const LocalPlayerHandle*>(a_handle)) {
    throw std::invalid_argument("LocalClientUser.SetPlayerHandle must set a LocalPlayerHandle");
  }
}
void LocalClientUser::OnPlayerHandleReplaced() {
  if (playerHandle()) playerHandle()->PollNow();
}
void LocalClientUser::SyncPlayerHandle(const Json& a_reply) {
  // Any reply other than a JSON object is ignored, and the present handle stays.
  if (!a_reply.IsObject()) return;
  PlayerHandle::AccountIDs accounts;
  // The new handle is created with the ids of the accounts that are linked now, keyed by provider.
  ForEachAccount([&accounts](UserAccount& a_account) { accounts[a_account.ProviderID()] = a_account.id(); });
  ReplacePlayerHandle(LocalPlayerHandle::CreateFromJSON(a_reply, accounts));
}

// --- Signing in ---

bool LocalClientUser::authenticated() const {
  if (Status == LoginResult::LR_LOGIN_REQUIRED || !playerHandle()) return false;
  // One account that is not signed in makes the result false: with two accounts, one signed in and
  // one not, the player is not authenticated. Accounts that are not a LocalUserAccount do not
  // count, and with no accounts at all the handle alone is enough.
  bool isSignedIn = true;
  ForEachAccount([&isSignedIn](UserAccount& a_account) {
    const auto* account = dynamic_cast<LocalUserAccount*>(&a_account);
    isSignedIn = isSignedIn && (!account || account->authenticated());
  });
  return isSignedIn;
}
void LocalClientUser::Authenticate(std::function<void(bool)> a_onDone) {
  ActiveSocialPlatform::Get()->Authenticate(*this, std::move(a_onDone));
}

// --- Accounts ---

LocalUserAccount* LocalClientUser::GetAccount(AuthenProvider a_providerID) const {
  // Gives null for a missing account as well as for one of another type, so callers have to test
  // the result.
  return dynamic_cast<LocalUserAccount*>(ClientUser::GetAccount(a_providerID));
}
void LocalClientUser::LogFirstLogin() const {
  ForEachAccount([](UserAccount& a_account) {
    if (const auto* account = dynamic_cast<LocalUserAccount*>(&a_account)) account->LogFirstLogin();
  });
}
PlatformUsers LocalClientUser::GetAccountFriends(AuthenProvider a_providerID) const {
  const LocalUserAccount* account = GetAccount(a_providerID);
  return account ? account->friends() : PlatformUsers();
}
void LocalClientUser::LoadAccountFriends(AuthenProvider a_providerID, std::function<void(bool)> a_onLoaded) {
  if (LocalUserAccount* account = GetAccount(a_providerID)) {
    account->LoadFriends(std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded(false);
  }
}

void LocalClientUser::LoadFriends(std::function<void(bool)> /*a_onLoaded*/) {
  // The callback is not called; the caller gets only the exception.
  throw NotSupported("Friends are loaded for each provider.");
}
PlatformUsers LocalClientUser::friends() const {
  throw NotSupported("Friends are loaded for each provider.");
}
bool LocalClientUser::underage() const {
  throw NotSupported("The player's age is not available.");
}

}  // namespace qorv
