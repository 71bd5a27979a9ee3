/*
 * Wraps a provider's local user as one account of the player and turns his friends there into
 * users of the game. LoadFriends first asks the provider for the friends' ids, then ClientSocial
 * for the users with these ids. Calls made meanwhile are collected and answered together at the
 * end. Credentials and tokens come from interfaces that the provider's user may or may not
 * implement.
 */
#include "services/login/LocalUserAccount.h"

#include "foundation/types/Describe.h"
#include "services/login/ClientSocial.h"

namespace qorv {

QORV_DESCRIBE(LocalUserAccount) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IPlatformLocalUser>();
}

// The base class is initialized before m_user, so it reads a_user before the move takes its
// content.
LocalUserAccount::LocalUserAccount(AuthenProvider a_providerID, InterfaceRef<IPlatformLocalUser> a_user)
    : UserAccount(a_providerID, {a_user.Holder(), a_user.Peek()}), m_user(std::move(a_user)) {}

void LocalUserAccount::Authenticate(std::function<void(bool)> a_onDone) {
  if (!authenticated()) return m_user->Authenticate(std::move(a_onDone));
  if (a_onDone) a_onDone(true);
}

void LocalUserAccount::LoadFriends(std::function<void(bool)> a_onLoaded) {
  if (m_friendsLoaded) {
    if (a_onLoaded) a_onLoaded(true);
    return;
  }
  // Two calls before the answer lead to one request and two callbacks: the second call finds
  // m_loadingFriends set and returns after adding its own.
  if (a_onLoaded) m_onFriendsLoadComplete.push_back(std::move(a_onLoaded));
  if (std::exchange(m_loadingFriends, true)) return;
  m_user->LoadFriends([self = Ref<LocalUserAccount>(this)](bool a_isLoaded) { self->OnFriendsLoaded(a_isLoaded); });
}
void LocalUserAccount::OnFriendsLoaded(bool a_isLoaded) {
  std::vector<std::string> ids;
  if (a_isLoaded) {
    for (const InterfaceRef<IPlatformUserProfile>& one : m_user->friends()) ids.push_back(one->id());
  }
  ClientSocial* social = ClientSocial::Active();
  // No friends at the provider is a success too and is remembered as loaded; after a failure, ids
  // is empty as well, and false is reported.
  if (ids.empty() || !social) return CompleteLoadFriends(a_isLoaded);
  m_friends.clear();
  social->LoadUsersByAccountID(ProviderID(), ids, [self = Ref<LocalUserAccount>(this)](PlatformUsers a_users) {
    self->m_friends = std::move(a_users);
    self->CompleteLoadFriends(true);
  });
}
void LocalUserAccount::CompleteLoadFriends(bool a_isLoaded) {
  // Both flags are set before the callbacks run. One that calls LoadFriends again is thus answered
  // at once after a success, and starts a new attempt after a failure.
  m_friendsLoaded = a_isLoaded;
  m_loadingFriends = false;
  // The list is emptied first, so callbacks added during the loop go to a fresh list and do not
  // disturb it.
  for (const auto& onLoaded : std::exchange(m_onFriendsLoadComplete, {})) onLoaded(a_isLoaded);
}

std::optional<Json> LocalUserAccount::CredentialsToJSON() const {
  const auto* user = As<ILocalUserExt>(m_user.Holder());
  return user ? std::optional(user->CredentialsToJSON()) : std::nullopt;
}
void LocalUserAccount::PopulateFormData(WebForm& a_form) const {
  if (const auto* user = As<ILocalUserExt>(m_user.Holder())) user->PopulateFormData(a_form);
}
std::string LocalUserAccount::authToken() const {
  const auto* user = As<ILocalUserMore>(m_user.Holder());
  // A provider without ILocalUserMore gives an empty token.
  return user ? user->authToken() : "";
}
void LocalUserAccount::LogFirstLogin() const {
  if (auto* user = As<ILocalUserMore>(m_user.Holder())) user->LogFirstLogin();
}

}  // namespace qorv
