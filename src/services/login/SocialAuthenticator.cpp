#include "services/login/SocialAuthenticator.h"

#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/login/AccountUtility.h"
#include "services/login/AuthenProviderFactory.h"
#include "services/login/ClientSocial.h"

namespace qorv {

QORV_DESCRIBE(SocialAuthenticator) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<ISocialPlatformFeed, ISocialPlatformInvite, ISocialPlatformPausable>();
}

static LogSubSystem& s_authenticatorLog = LogSubSystem::Create("SocialAuthenticator", LogLevel::All);

Ref<SocialAuthenticator> SocialAuthenticator::Create(AuthenProvider a_providerID) {
  ISocialCreator* creator = AuthenProviderFactory::Get().GetCreator(a_providerID);
  return creator ? As<SocialAuthenticator>(creator->Create().Holder()) : nullptr;
}

SocialAuthenticator::SocialAuthenticator(AuthenProvider a_providerID, InterfaceRef<IPlatformSocial> a_social)
    : m_providerID(a_providerID), m_internalSocial(std::move(a_social)) {
  if (a_providerID == AuthenProvider::AP_UNSUPPORTED) {
    throw std::invalid_argument(Fill("a_providerID cannot be {0}", Enum_Extension::GetDescription(a_providerID)));
  }
  if (!m_internalSocial) throw std::invalid_argument("a_social cannot be null");
}
SocialAuthenticator::~SocialAuthenticator() = default;

LocalUserAccount* SocialAuthenticator::localUser() {
  if (!m_localUser) {
    IPlatformLocalUser* user = m_internalSocial->localUser();
    m_localUser =
        New<LocalUserAccount>(m_providerID, InterfaceRef<IPlatformLocalUser>(dynamic_cast<Object*>(user), user));
  }
  if (m_localUser->authenticated() && AccountUtility::IsValidAccountID(m_localUser->id())) {
    m_users.try_emplace(m_localUser->id(), m_localUser);
  }
  return m_localUser.Get();
}

void SocialAuthenticator::Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) {
  const auto* user = dynamic_cast<Object*>(&a_user);
  if (localUser()->InternalObject() != user) {
    throw std::invalid_argument(
        Fill("Attempt to authenticate invalid user account type {0}", user ? user->Type().Name() : ""));
  }
  m_localUser->Status = LoginResult::LR_CONNECTING;
  const auto onDone = [self = Ref<SocialAuthenticator>(this), a_onDone = std::move(a_onDone)](bool a_isSuccessful) {
    self->OnAuthenticated(a_isSuccessful, a_onDone);
  };
  m_internalSocial->Authenticate(a_user, onDone);
}
void SocialAuthenticator::OnAuthenticated(bool a_isSuccessful, const std::function<void(bool)>& a_onDone) {
  const std::string provider = Enum_Extension::GetDescription(m_providerID);
  const auto* managed = As<ISocialPlatformManaged>(m_internalSocial.Holder());
  LoginResult result = LoginResult::LR_OK;
  if (!a_isSuccessful) {
    log::Final(s_authenticatorLog.Error() + "Social Authenticate failed for " + provider);
    result = LoginResult::LR_FAIL;
  } else if (!localUser()->authenticated() && managed && managed->Disabled()) {
    log::Final(s_authenticatorLog.Status() + provider + " authentication provider is disabled");
    result = LoginResult::LR_AUTHENTICATOR_DISABLED;
  } else if (!localUser()->authenticated()) {
    log::Final(s_authenticatorLog.Status() + "Social Authenticate canceled for " + provider);
    result = LoginResult::LR_CANCELED;
  }
  localUser()->Status = result;
  if (a_onDone) a_onDone(result == LoginResult::LR_OK);
}

void SocialAuthenticator::Logoff() {
  if (auto* social = As<ISocialPlatformLogoff>(m_internalSocial.Holder())) social->Logoff();
}
void SocialAuthenticator::OnApplicationPause(bool a_paused) {
  if (auto* social = As<ISocialPlatformPausable>(m_internalSocial.Holder())) social->OnApplicationPause(a_paused);
}

// --- Other users ---

void SocialAuthenticator::LoadUsers(const std::vector<std::string>& a_userIDs,
                                    std::function<void(PlatformUsers)> a_onLoaded) {
  if (ClientSocial* social = ClientSocial::Active()) {
    social->LoadUsersByAccountID(m_providerID, a_userIDs, std::move(a_onLoaded));
  }
}
UserAccount* SocialAuthenticator::TryGetUser(const std::string& a_accountID) const {
  const auto found = m_users.find(a_accountID);
  return found == m_users.end() ? nullptr : found->second.Get();
}
void SocialAuthenticator::StoreUsers(const PlatformUsers& a_users) {
  for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
    if (!user || m_users.contains(user->id())) continue;
    if (As<IPlatformLocalUser>(user.Holder())) {
      m_users[user->id()] = localUser();
    } else {
      m_users[user->id()] = New<UserAccount>(m_providerID, user);
    }
  }
}

void SocialAuthenticator::InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                                        const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) {
  if (auto* social = As<ISocialPlatformInvite>(m_internalSocial.Holder())) {
    social->InviteFriends(a_message, a_title, a_types, a_toIDs, std::move(a_onDone));
  } else if (a_onDone) {
    a_onDone(false);
  }
}
void SocialAuthenticator::PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) {
  if (auto* social = As<ISocialPlatformFeed>(m_internalSocial.Holder())) {
    social->PostFeed(a_post, std::move(a_onDone));
  } else if (a_onDone) {
    a_onDone(false);
  }
}

}  // namespace qorv
