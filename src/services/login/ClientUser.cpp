#include "services/login/ClientUser.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/UserAccount.h"

namespace qorv {

QORV_DESCRIBE(ClientUser) {
  type.Namespace("Platform.Login.AuthV2");
  type.Implements<IAuthUser>();
}

ClientUser::ClientUser(Ref<PlayerHandle> a_handle) : m_playerHandle(std::move(a_handle)) {}
ClientUser::~ClientUser() = default;

Ref<ClientUser> ClientUser::Of(const Ref<PlayerHandle>& a_handle) {
  ClientSocial* social = ClientSocial::Active();
  if (!social || a_handle->id().empty()) return New<ClientUser>(a_handle);
  social->StoreUsers({a_handle});
  ClientUser* known = social->TryGetUser(a_handle->id());
  return known ? Ref<ClientUser>(known) : New<ClientUser>(a_handle);
}

// --- Profile ---

std::string ClientUser::id() const {
  return m_playerHandle ? m_playerHandle->id() : AccountUtility::INVALID_ACCOUNT_ID;
}
std::string ClientUser::userName() const {
  return m_playerHandle ? m_playerHandle->userName() : "";
}
bool ClientUser::isFriend() const {
  return m_playerHandle && m_playerHandle->isFriend();
}
PlatformUserState ClientUser::state() const {
  return m_playerHandle ? m_playerHandle->state() : PlatformUserState::Offline;
}
Ref<Texture> ClientUser::image() const {
  return m_playerHandle ? m_playerHandle->image() : nullptr;
}
void ClientUser::ClearImage() {
  if (m_playerHandle) m_playerHandle->ClearImage();
  ForEachAccount([](UserAccount& a_account) { a_account.ClearImage(); });
}
void ClientUser::LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) {
  if (m_playerHandle) {
    m_playerHandle->LoadImage(std::move(a_params), std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded(false);
  }
}
bool ClientUser::IsImageLoaded(const SocialImageLoadParams* a_params) const {
  return m_playerHandle && m_playerHandle->IsImageLoaded(a_params);
}

// --- PlayerHandle ---

PlayerHandle* ClientUser::playerHandle() const {
  return m_playerHandle.Get();
}
void ClientUser::VerifyPlayerHandle(const PlayerHandle* a_handle) const {
  if (dynamic_cast<const LocalPlayerHandle*>(a_handle)) {
    throw std::invalid_argument("ClientUser.SetPlayerHandle cannot set a LocalPlayerHandle");
  }
}
void ClientUser::UpdatePlayerHandle(Ref<PlayerHandle> a_handle) {
  if (!a_handle || !m_playerHandle) return ReplacePlayerHandle(std::move(a_handle));
  VerifyPlayerHandle(a_handle.Get());
  m_playerHandle->CopyFrom(a_handle.Get());
}
void ClientUser::ReplacePlayerHandle(Ref<PlayerHandle> a_handle) {
  VerifyPlayerHandle(a_handle.Get());
  m_playerHandle = std::move(a_handle);
  OnPlayerHandleReplaced();
}

// --- Accounts ---

UserAccount* ClientUser::GetAccount(AuthenProvider a_providerID) const {
  return a_providerID < AuthenProvider::AP_ANON ? nullptr : m_accounts.at(static_cast<size_t>(a_providerID)).Get();
}
void ClientUser::SetAccount(AuthenProvider a_providerID, Ref<UserAccount> a_account) {
  m_accounts.at(static_cast<size_t>(a_providerID)) = std::move(a_account);
}
void ClientUser::ForEachAccount(const std::function<void(UserAccount&)>& a_call) const {
  for (const Ref<UserAccount>& account : m_accounts) {
    if (account) a_call(*account);
  }
}

std::string ClientUser::GetAccountID(AuthenProvider a_providerID) const {
  const UserAccount* account = GetAccount(a_providerID);
  return account ? account->id() : AccountUtility::INVALID_ACCOUNT_ID;
}
Ref<Texture> ClientUser::GetAccountImage(AuthenProvider a_providerID) const {
  const UserAccount* account = GetAccount(a_providerID);
  return account ? account->image() : nullptr;
}
std::string ClientUser::GetAccountUserName(AuthenProvider a_providerID) const {
  const UserAccount* account = GetAccount(a_providerID);
  return account ? account->userName() : "";
}
bool ClientUser::IsAccountFriend(AuthenProvider a_providerID) const {
  const UserAccount* account = GetAccount(a_providerID);
  return account && account->isFriend();
}
bool ClientUser::IsAccountImageLoaded(AuthenProvider a_providerID, const SocialImageLoadParams* a_params) const {
  const UserAccount* account = GetAccount(a_providerID);
  return account && account->IsImageLoaded(a_params);
}
void ClientUser::LoadAccountImage(AuthenProvider a_providerID, Ref<SocialImageLoadParams> a_params,
                                  std::function<void(bool)> a_onLoaded) {
  if (UserAccount* account = GetAccount(a_providerID)) {
    account->LoadImage(std::move(a_params), std::move(a_onLoaded));
  } else if (a_onLoaded) {
    a_onLoaded(false);
  }
}

}  // namespace qorv
