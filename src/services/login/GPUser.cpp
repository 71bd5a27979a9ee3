/*
 * Implements a Google Play player's profile and the player who is signed in there. Signing in goes
 * to the active social platform, credentials and friend requests to m_framework, and the friend
 * list itself comes from GooglePlaySocial. InitializeInternal waits until SetAuthenticated has set
 * the flag, and only then asks for friends and invitations.
 */
#include "services/login/GPUser.h"

#include "engine/routines/Routine.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"
#include "services/login/AccountUtility.h"
#include "services/login/GooglePlaySocial.h"

namespace qorv {

QORV_DESCRIBE(GPUser) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformUserProfile>();
}
QORV_DESCRIBE(GPLocalUser) {
  type.Namespace("Platform.AuthProviders.AuthV2");
  type.Implements<IPlatformLocalUser, ILocalUserExt, ILocalUserMore>();
}

Ref<Texture> GPUser::image() const {
  return nullptr;
}
// The id becomes INVALID_ACCOUNT_ID and the state Offline, whereas a new object starts with an
// empty id and Online.
void GPUser::ClearUser() {
  m_isFriend = false;
  m_state = PlatformUserState::Offline;
  m_id = std::string(AccountUtility::INVALID_ACCOUNT_ID);
  m_userName.clear();
}

void GPLocalUser::Authenticate(std::function<void(bool)> a_onDone) {
  ActiveSocialPlatform::Get()->Authenticate(*this, std::move(a_onDone));
}
void GPLocalUser::SetAuthTokens(std::string a_authToken, std::string a_idToken) {
  m_authToken = std::move(a_authToken);
  m_idToken = std::move(a_idToken);
}
ILocalUserExt::Credentials GPLocalUser::GetCredentials() const {
  return {{"accountId", m_authToken}, {"idToken", m_idToken}};
}
Json GPLocalUser::CredentialsToJSON() const {
  return m_framework.CredentialsToJSON();
}

Routine GPLocalUser::InitializeInternal() {
  // The flag is polled, so this routine goes on only after SetAuthenticated(true).
  co_await While([this] { return !m_authenticated; });
  m_framework.LoadFriends(nullptr);
  if (GooglePlaySocial* social = GooglePlaySocial::Instance()) social->StartLoadingInvitations([](bool) {});
}

PlatformUsers GPLocalUser::friends() const {
  return {m_friends.begin(), m_friends.end()};
}
void GPLocalUser::LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) {
  GooglePlaySocial* social = GooglePlaySocial::Instance();
  // a_onLoaded is called without a test here and below, so it must not be empty.
  if (!social) return a_onLoaded(false);
  // The captured Ref keeps this user alive until the answer arrives.
  social->StartLoadingFriends([self = Ref<GPLocalUser>(this), a_onLoaded = std::move(a_onLoaded)](
                                  std::vector<Ref<GPUser>> a_friends, bool a_isLoaded) {
    if (a_isLoaded) {
      // The instance is looked up again, since it may have gone while the friends were loading.
      // AddFriends must come before the move in the next step, which empties a_friends.
      if (GooglePlaySocial* present = GooglePlaySocial::Instance()) present->AddFriends(a_friends);
      self->m_friends = std::move(a_friends);
    }
    a_onLoaded(a_isLoaded);
  });
}
void GPLocalUser::ClearFriends() {
  // Others may still hold these users, so the flag is reset on each one before the list lets go of
  // them.
  for (const Ref<GPUser>& one : m_friends) one->SetIsFriend(false);
  m_friends.clear();
}

void GPLocalUser::Clear() {
  ClearUser();
  m_framework.Clear();
  m_authenticated = false;
  SetAuthTokens("", "");
}

}  // namespace qorv
