/*
 * Signs players in without asking anyone: ids are made up locally, and authentication calls back
 * with true at once. localUser() creates the local user on first use and enters it in the same map
 * that LoadUsers fills and searches, so both give the same object for an id. Create() wraps each
 * new platform in an authenticator.
 */
#include "services/login/providers/Anon.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/login/AccountUtility.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

QORV_DESCRIBE(AnonUser) {
  type.Implements<IPlatformUserProfile>();
}
QORV_DESCRIBE(AnonLocalUser) {
  type.Implements<IPlatformLocalUser>();
}
QORV_DESCRIBE(Anon) {
  type.Implements<IPlatformSocial, ISocialPlatformLogoff>();
}
QORV_DESCRIBE(AuthProviderAnon) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<ISocialCreator>();
}

static std::string Prefix() {
  return Enum_Extension::GetDescription(AuthenProvider::AP_ANON);
}

Ref<Texture> AnonUser::image() const {
  return nullptr;
}

void AnonLocalUser::Authenticate(std::function<void(bool)> a_onDone) {
  // The user has no pointer to its Anon, so the request goes through the active platform.
  ActiveSocialPlatform::Get()->Authenticate(*this, std::move(a_onDone));
}
void AnonLocalUser::LoadFriends(std::function<void(bool)> a_onLoaded) {
  if (a_onLoaded) a_onLoaded(true);
}

bool Anon::IsAnonymousUser(const std::string& a_id) {
  return AccountUtility::IsValidAccountID(a_id) && a_id.starts_with(Prefix());
}
std::string Anon::ValidID(const std::string& a_id) {
  static int32_t s_lastID = 0;  // unique until the program ends
  // The counter is shared by all Anon objects. The first two generated ids end in "_1" and "_2".
  return AccountUtility::IsValidAccountID(a_id) ? a_id : Prefix() + "_" + std::to_string(++s_lastID);
}

AnonLocalUser* Anon::localUser() {
  if (!m_localUser) {
    m_localUser = New<AnonLocalUser>(ValidID(""));
    m_users[m_localUser->id()] = m_localUser;
  }
  return m_localUser.Get();
}
void Anon::Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) {
  // Throws std::bad_cast if the user isn't an AnonLocalUser.
  dynamic_cast<AnonLocalUser&>(a_user).SetAuthenticated();
  if (a_onDone) a_onDone(true);
}
void Anon::Logoff() {
  // m_users keeps the old user, so LoadUsers still finds it by its id.
  m_localUser = nullptr;
}

void Anon::LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) {
  for (const std::string& asked : a_userIDs) {
    if (m_users.contains(asked)) continue;
    const std::string id = ValidID(asked);
    m_users[id] = New<AnonUser>(id);
  }
  if (!a_onLoaded) return;
  PlatformUsers users;
  for (const std::string& id : a_userIDs) {
    // Users come back in the order asked; an id asked twice gives the same object twice.
    const auto found = m_users.find(id);
    if (found != m_users.end()) users.emplace_back(found->second);
  }
  a_onLoaded(std::move(users));
}
void Anon::LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) {
  a_user.LoadFriends(std::move(a_onLoaded));
}

InterfaceRef<IPlatformSocial> AuthProviderAnon::Create() {
  return New<SocialAuthenticator>(ProviderID(), New<Anon>());
}

}  // namespace qorv
