#include "services/friends/QorvUserManager.h"

#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"

namespace qorv {

QORV_DESCRIBE(QorvUserManager) {
  type.Implements<IUserManager>();
}

LocalClientUser* QorvUserManager::LocalClientUser() {
  return LoginClient::HasInstance() ? &LoginClient::Instance()->LocalUser() : nullptr;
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

void QorvUserManager::LoadUser(const std::string& /*a_playerID*/, std::function<void(IAuthUser&)> /*a_onLoaded*/) {}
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
