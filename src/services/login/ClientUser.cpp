#include "services/login/ClientUser.h"

#include <map>

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/AccountUtility.h"

namespace qorv {

QORV_DESCRIBE(ClientUser) {
  type.Implements<IAuthUser>();
}

ClientUser::ClientUser(Ref<PlayerHandle> a_handle) : m_playerHandle(std::move(a_handle)) {}
ClientUser::~ClientUser() = default;

Ref<ClientUser> ClientUser::Of(const Ref<PlayerHandle>& a_handle) {
  static std::map<std::string, Ref<ClientUser>> s_users;
  Ref<ClientUser>& user = s_users[a_handle->id()];
  if (user) {
    user->m_playerHandle = a_handle;
  } else {
    user = New<ClientUser>(a_handle);
  }
  return user;
}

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
void ClientUser::LoadImage(Ref<SocialImageLoadParams> /*a_params*/, std::function<void(bool)> a_onLoaded) {
  if (a_onLoaded) a_onLoaded(static_cast<bool>(image()));
}
bool ClientUser::IsImageLoaded(const SocialImageLoadParams* /*a_params*/) const {
  return static_cast<bool>(image());
}

PlayerHandle* ClientUser::playerHandle() const {
  return m_playerHandle.Get();
}
void ClientUser::UpdatePlayerHandle(Ref<PlayerHandle> a_handle) {
  m_playerHandle = std::move(a_handle);
}

// --- His accounts: the ids are known, the rest only to the other services ---

std::string ClientUser::GetAccountID(AuthenProvider a_providerID) const {
  const std::string id = m_playerHandle ? m_playerHandle->GetAccountID(a_providerID) : "";
  return id.empty() ? AccountUtility::INVALID_ACCOUNT_ID : id;
}
Ref<Texture> ClientUser::GetAccountImage(AuthenProvider /*a_providerID*/) const {
  return nullptr;
}
std::string ClientUser::GetAccountUserName(AuthenProvider /*a_providerID*/) const {
  return "";
}
bool ClientUser::IsAccountFriend(AuthenProvider /*a_providerID*/) const {
  return false;
}
void ClientUser::LoadAccountImage(AuthenProvider /*a_providerID*/, Ref<SocialImageLoadParams> /*a_params*/,
                                  std::function<void(bool)> a_onLoaded) {
  if (a_onLoaded) a_onLoaded(false);
}

}  // namespace qorv
