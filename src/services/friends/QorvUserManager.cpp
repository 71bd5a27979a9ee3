#include "services/friends/QorvUserManager.h"

#include <algorithm>

#include "client/NotBuilt.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/AccountUtility.h"
#include "services/login/ClientSocial.h"
#include "services/login/ClientUser.h"

namespace qorv {

QORV_DESCRIBE(QorvUserManager) {
  type.Implements<IUserManager>();
}

LocalClientUser* QorvUserManager::LocalClientUser() {
  return ClientSocial::Active() ? ClientSocial::Active()->localUser() : nullptr;
}
LocalPlayerHandle* QorvUserManager::LocalPlayerHandle() {
  return LocalClientUser() ? LocalClientUser()->playerHandle() : nullptr;
}
std::string QorvUserManager::LocalPlayerHandleID() {
  return LocalPlayerHandle() ? LocalPlayerHandle()->id() : std::string();
}
Ref<Sprite> QorvUserManager::LocalPlayerAvatarSprite() {
  return nullptr;
}

void QorvUserManager::OnCreated() {
  MonoSingleton::OnCreated();
  Start(LoadPlayerHandlesCR());
}

void QorvUserManager::LoadUser(const std::string& a_playerID, std::function<void(IAuthUser&)> a_onLoaded) {
  if (AccountUtility::IsValidAccountID(a_playerID) && a_onLoaded) {
    m_callbackList[a_playerID].callbacks.push_back(std::move(a_onLoaded));
  }
}

Routine QorvUserManager::LoadPlayerHandlesCR() {
  constexpr double c_longestPause = 60;
  while (true) {
    co_await NextFrame();
    if (m_requesting) continue;
    std::vector<std::string> ids;
    for (auto& [id, waiting] : m_callbackList) {
      if (waiting.next > Clock::Real()) continue;
      ids.push_back(id);
      waiting.next = Clock::Real() + waiting.pause;
      waiting.pause = std::clamp(2 * waiting.pause, 1.0, c_longestPause);
    }
    if (ids.empty()) continue;
    m_requesting = true;
    LoadUsers(ids, [self = Ref<QorvUserManager>(this)](const PlatformUsers& a_users) {
      if (self) self->OnHandlesLoaded(a_users);
    });
  }
}
void QorvUserManager::OnHandlesLoaded(const PlatformUsers& a_users) {
  m_requesting = false;
  for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
    auto* loaded = As<IAuthUser>(user.Holder());
    const auto waiting = loaded ? m_callbackList.extract(user->id()) : decltype(m_callbackList)::node_type();
    if (!waiting) continue;
    for (const auto& callback : waiting.mapped().callbacks) callback(*loaded);
  }
}

void QorvUserManager::LoadUsers(const std::vector<std::string>& a_handleIDs,
                                std::function<void(const PlatformUsers&)> a_onLoaded) {
  PlayerHandle::LoadPlayerHandlesByHandleID(
      a_handleIDs, [a_onLoaded = std::move(a_onLoaded)](const std::optional<PlayerHandle::Handles>& a_handles) {
        PlatformUsers users;
        for (const Ref<PlayerHandle>& handle : a_handles.value_or(PlayerHandle::Handles())) {
          users.emplace_back(ClientUser::Of(handle));
        }
        a_onLoaded(users);
      });
}

void QorvUserManager::NotifyTooManyFriends() {
  NotBuilt("QorvUserManager::NotifyTooManyFriends");
}
void QorvUserManager::FindUserByName(const std::string& /*a_name*/,
                                     std::function<void(const PlatformUsers&)> a_onFound) {
  if (a_onFound) a_onFound({});
}
void QorvUserManager::LoadImage(IAuthUser& /*a_user*/, std::function<void(Ref<Texture>)> a_onLoaded) {
  if (a_onLoaded) a_onLoaded(nullptr);
}
void QorvUserManager::LoadLocalPlayerAvatar(std::function<void(Ref<Texture>)> a_onLoaded) {
  if (a_onLoaded) a_onLoaded(nullptr);
}
void QorvUserManager::UpdateLocalPlayerHandle(const std::string& /*a_userName*/, const std::string& /*a_avatarKey*/,
                                              std::function<void(PlayerHandleResult)> a_onComplete,
                                              std::function<void(Ref<Texture>)> /*a_onAvatarLoaded*/) {
  if (a_onComplete) a_onComplete(PlayerHandleResult::Unknown);
}

}  // namespace qorv
