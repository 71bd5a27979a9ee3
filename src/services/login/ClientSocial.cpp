// The part of ClientSocial that stores linked providers and known users. See also ClientSocialSignIn.cpp and
// ClientSocialLinks.cpp.
#include "services/login/ClientSocial.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/login/AccountUtility.h"
#include "services/login/LoadUsersRequest.h"
#include "services/login/LocalUserAccount.h"
#include "services/login/SocialAuthenticator.h"

namespace qorv {

QORV_DESCRIBE(ClientSocial) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IActiveSocial>();
}

LogSubSystem& ClientSocial::SubSys = LogSubSystem::Create("ClientSocial", LogLevel::All);
Event<> ClientSocial::OnAuthenticatorsUpdated;

ClientSocial::ClientSocial(bool a_resetCID, const std::vector<Ref<SocialAuthenticator>>& a_socialAccounts)
    : m_resetCID(a_resetCID) {
  for (const Ref<SocialAuthenticator>& linked : a_socialAccounts) {
    if (linked) SetAuthenticator(linked->ProviderID(), linked);
  }
}
ClientSocial::~ClientSocial() = default;

// --- The active instance ---

ClientSocial* ClientSocial::Active() {
  return As<ClientSocial>(ActiveSocialPlatform::Get().Holder()).Get();
}

void ClientSocial::CreateActiveSocial(const std::vector<AuthenProvider>& a_providers, bool a_resetCID) {
  std::vector<Ref<SocialAuthenticator>> linked;
  for (const AuthenProvider provider : a_providers) {
    if (auto authenticator = SocialAuthenticator::Create(provider)) linked.push_back(authenticator);
  }
  // If none of the providers is available on this device, uses the anonymous account. Otherwise nobody could sign in.
  if (linked.empty()) linked.push_back(SocialAuthenticator::Create(AuthenProvider::AP_ANON));
  ActiveSocialPlatform::Set(New<ClientSocial>(a_resetCID, linked));
}

void ClientSocial::CloneActiveSocial(bool a_resetCID, const std::vector<AuthenProvider>& a_providers) {
  const Ref<ClientSocial> present = Active();
  if (!present) return;
  std::vector<Ref<SocialAuthenticator>> taken;
  for (const AuthenProvider provider : a_providers) {
    if (const Ref<SocialAuthenticator> authenticator = present->GetAuthenticator(provider)) {
      taken.push_back(authenticator);
      present->SetAuthenticator(provider, nullptr);
    }
  }
  if (taken.empty()) return;
  ActiveSocialPlatform::Set(New<ClientSocial>(a_resetCID, taken));
}

// --- Linked providers ---

SocialAuthenticator* ClientSocial::GetAuthenticator(AuthenProvider a_providerID) const {
  if (a_providerID < AuthenProvider::AP_ANON) return nullptr;
  return m_linkedAuthenticators.at(static_cast<size_t>(a_providerID)).Get();
}
void ClientSocial::SetAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_authenticator) {
  if (a_providerID < AuthenProvider::AP_ANON) {
    throw std::invalid_argument(
        Fill("{0} cannot have an authenticator.", Enum_Extension::GetDescription(a_providerID)));
  }
  localUser()->SetAccount(a_providerID, a_authenticator ? a_authenticator->localUser() : nullptr);
  m_linkedAuthenticators.at(static_cast<size_t>(a_providerID)) = std::move(a_authenticator);
}
IPlatformSocial* ClientSocial::GetInternalPlatform(AuthenProvider a_providerID) const {
  const SocialAuthenticator* authenticator = GetAuthenticator(a_providerID);
  return authenticator ? &authenticator->Social() : nullptr;
}
void ClientSocial::ForEachAuthenticator(const std::function<void(SocialAuthenticator&)>& a_call) const {
  for (const Ref<SocialAuthenticator>& authenticator : m_linkedAuthenticators) {
    if (authenticator) a_call(*authenticator);
  }
}
std::vector<AuthenProvider> ClientSocial::LinkedProviders() const {
  std::vector<AuthenProvider> providers;
  ForEachAuthenticator([&](SocialAuthenticator& a_linked) { providers.push_back(a_linked.ProviderID()); });
  return providers;
}
std::string ClientSocial::ToString() const {
  std::vector<std::string> names;
  for (const AuthenProvider provider : LinkedProviders()) names.push_back(Enum_Extension::GetDescription(provider));
  return fmt::format("{}", fmt::join(names, ","));
}

void ClientSocial::Logoff() {
  ForEachAuthenticator([](SocialAuthenticator& a_linked) { a_linked.Logoff(); });
}
void ClientSocial::RequireLogin() {
  m_masterProviderID = AuthenProvider::AP_UNSUPPORTED;
  localUser()->Status = LoginResult::LR_LOGIN_REQUIRED;
}
void ClientSocial::OnApplicationPause(bool a_paused) {
  ForEachAuthenticator([a_paused](SocialAuthenticator& a_linked) { a_linked.OnApplicationPause(a_paused); });
}

// --- Known users ---

LocalClientUser* ClientSocial::localUser() {
  if (!m_localUser) m_localUser = New<LocalClientUser>();
  if (AccountUtility::IsValidAccountID(m_localUser->id()) && m_localUser->authenticated()) {
    m_users.try_emplace(m_localUser->id(), m_localUser);
  }
  return m_localUser.Get();
}

ClientUser* ClientSocial::TryGetUser(const std::string& a_handleID) const {
  const auto found = m_users.find(a_handleID);
  return found == m_users.end() ? nullptr : found->second.Get();
}
ClientUser* ClientSocial::TryGetUser(AuthenProvider a_providerID, const std::string& a_accountID) const {
  for (const auto& [id, user] : m_users) {
    if (user->GetAccountID(a_providerID) == a_accountID) return user.Get();
  }
  return nullptr;
}
ClientUser* ClientSocial::TryGetUserByName(const std::string& a_name) const {
  const std::string name = ToLower(a_name);
  for (const auto& [id, user] : m_users) {
    if (ToLower(user->userName()) == name) return user.Get();
  }
  return nullptr;
}

void ClientSocial::StoreUsers(const std::vector<Ref<PlayerHandle>>& a_handles) {
  for (const Ref<PlayerHandle>& handle : a_handles) {
    const bool isLocal = As<LocalPlayerHandle>(handle) != nullptr;
    // The handle was requested before another account signed in, so it does not belong to the current player.
    if (isLocal && localUser()->playerHandle() && localUser()->id() != handle->id()) continue;
    Ref<ClientUser>& user = m_users[handle->id()];
    // After a change of the account, a stored user may have become the local user, or may no longer be it.
    if (!user || isLocal != (user == m_localUser)) {
      user = isLocal ? Ref<ClientUser>(localUser()) : New<ClientUser>(handle);
    }
    user->UpdatePlayerHandle(handle);
    if (isLocal) continue;  // the local user's accounts are those of the linked providers
    ForEachAuthenticator([&](SocialAuthenticator& a_linked) {
      const AuthenProvider provider = a_linked.ProviderID();
      user->SetAccount(provider, a_linked.TryGetUser(handle->GetAccountID(provider)));
    });
  }
}
void ClientSocial::ClearImages() const {
  for (const auto& [id, user] : m_users) user->ClearImage();
}

void ClientSocial::LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) {
  LoadUsersByHandleID(a_userIDs, std::move(a_onLoaded));
}
void ClientSocial::LoadUsersByAccountID(AuthenProvider a_providerID, const std::vector<std::string>& a_accountIDs,
                                        std::function<void(PlatformUsers)> a_onLoaded) {
  if (SocialAuthenticator* platform = GetAuthenticator(a_providerID)) {
    LoadUsersRequest::CreateByAccountID(platform, a_accountIDs, std::move(a_onLoaded))->Enqueue();
  } else if (a_onLoaded) {
    a_onLoaded({});
  }
}
void ClientSocial::LoadUsersByHandleID(const std::vector<std::string>& a_handleIDs,
                                       std::function<void(PlatformUsers)> a_onLoaded) {
  LoadUsersRequest::CreateByHandleID(a_handleIDs, std::move(a_onLoaded))->Enqueue();
}
void ClientSocial::LoadUsersByHandleName(const std::vector<std::string>& a_handleNames,
                                         std::function<void(PlatformUsers)> a_onLoaded) {
  LoadUsersRequest::CreateByHandleName(a_handleNames, std::move(a_onLoaded))->Enqueue();
}
void ClientSocial::LoadUsersByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_playerHandles,
                                           std::function<void(PlatformUsers)> a_onLoaded) {
  LoadUsersRequest::CreateByPlayerHandle(a_playerHandles, std::move(a_onLoaded))->Enqueue();
}

}  // namespace qorv
