/*
 * Implements the users of Google Play, above all the local user with his tokens. After sign-in,
 * InitializeInternal starts loading friends and invitations. Friends are requested from
 * GooglePlaySocial, and its answer fills m_friends before the caller's callback runs.
 */
#include "services/login/providers/GPUser.h"

#include "engine/routines/Routine.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"
#include "services/login/AccountUtility.h"
#include "services/login/providers/GooglePlaySocial.h"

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
void GPUser::ClearUser() {
  m_isFriend = false;
  m_state = PlatformUserState::Offline;
  // An invalid id is also what makes GooglePlaySocial::localUser() fill the user again.
  m_id = std::string(AccountUtility::INVALID_ACCOUNT_ID);
  m_userName.clear();
}

void GPLocalUser::SetAuthTokens(std::string a_authToken, std::string a_idToken) {
  m_authToken = std::move(a_authToken);
  m_idToken = std::move(a_idToken);
}
ILocalUserExt::Credentials GPLocalUser::GetCredentials() const {
  return {{"accountId", m_authToken}, {"idToken", m_idToken}};
}

Routine GPLocalUser::InitializeInternal() {
  co_await While([this] { return !authenticated(); });
  m_framework.LoadFriends(nullptr);
  if (GooglePlaySocial* social = GooglePlaySocial::Instance()) social->StartLoadingInvitations([](bool) {});
}

void GPLocalUser::LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) {
  GooglePlaySocial* social = GooglePlaySocial::Instance();
  if (!social) return a_onLoaded(false);
  social->StartLoadingFriends([self = Ref<GPLocalUser>(this), a_onLoaded = std::move(a_onLoaded)](
                                  std::vector<Ref<GPUser>> a_friends, bool a_isLoaded) {
    if (a_isLoaded) {
      // The platform is looked up again, because the active one may have changed during loading.
      // AddFriends takes the list by reference, so it must run before the move below. After a
      // failed load, the previous friends are kept.
      if (GooglePlaySocial* present = GooglePlaySocial::Instance()) present->AddFriends(a_friends);
      self->m_friends = std::move(a_friends);
    }
    a_onLoaded(a_isLoaded);
  });
}

void GPLocalUser::Clear() {
  NetworkLocalUser::Clear();
  // The tokens belong to this class, so they are emptied here; otherwise the credentials of the
  // previous account would remain.
  SetAuthTokens("", "");
}

}  // namespace qorv
