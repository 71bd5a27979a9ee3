// Tells who a player is: the player himself, others by their ids and names, and their pictures.
#pragma once

#include <functional>
#include <string>

#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class LocalClientUser;
class LocalPlayerHandle;
class Sprite;

class QorvUserManager final : public MonoSingleton<QorvUserManager>, public IUserManager {
  QORV_TYPE(QorvUserManager, MonoSingleton<QorvUserManager>)
 public:
  static constexpr const char* DEFAULT_PROFILE_ICON_KEY = "Qorv_Portrait_03";

  bool DestroyGameObjectOnQuit() const override { return false; }

  // Each is none or empty before the first sign-in.
  static qorv::LocalClientUser* LocalClientUser();
  static qorv::LocalPlayerHandle* LocalPlayerHandle();
  static std::string LocalPlayerHandleID();
  static Ref<Sprite> LocalPlayerAvatarSprite();

  // Those who are asked for in one frame are asked for together. Nobody is told of players that the services do not
  // know; they are asked for again, more and more rarely.
  void LoadUser(const std::string& a_playerID, std::function<void(IAuthUser&)> a_onLoaded);
  void LoadUsers(const std::vector<std::string>& a_handleIDs,
                 std::function<void(const PlatformUsers&)> a_onLoaded) override;
  void NotifyFriendRequestAccepted() override {}
  void NotifyTooManyFriends() override;
  void FindUserByName(const std::string& a_name, std::function<void(const PlatformUsers&)> a_onFound);
  void LoadImage(IAuthUser& a_user, std::function<void(Ref<Texture>)> a_onLoaded);
  void LoadLocalPlayerAvatar(std::function<void(Ref<Texture>)> a_onLoaded);
  // Without a key the avatar stays.
  void UpdateLocalPlayerHandle(const std::string& a_userName, const std::string& a_avatarKey,
                               std::function<void(PlayerHandleResult)> a_onComplete,
                               std::function<void(Ref<Texture>)> a_onAvatarLoaded);

  void OnCreated() override;

 private:
  struct Waiting {
    std::vector<std::function<void(IAuthUser&)>> callbacks;
    double next = 0;  // when he is asked for again
    double pause = 0;
  };
  Routine LoadPlayerHandlesCR();
  void OnHandlesLoaded(const PlatformUsers& a_users);

  std::map<std::string, Waiting> m_callbackList;  // by the ids of their handles
  bool m_requesting = false;
};

}  // namespace qorv
