// Provides the local player's identity, other users by id or name, and their display names and avatars.
//
//   QorvUserManager::Get().LoadUser(id, [text](IAuthUser& a_user) { text->SetText(a_user.userName()); });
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
class LocalizationText;
class Sprite;

class QorvUserManager final : public MonoSingleton<QorvUserManager>, public IUserManager {
  QORV_TYPE(QorvUserManager, MonoSingleton<QorvUserManager>)
 public:
  using ImageCallback = std::function<void(Ref<Texture>)>;
  using UsersCallback = std::function<void(const PlatformUsers&)>;

  static constexpr const char* DEFAULT_PROFILE_ICON_KEY = "Qorv_Portrait_03";
  static constexpr const char* LOAD_USER_MANAGER = "USERMANAGER";  // loading overlay while the connection is checked

  QorvUserManager();
  ~QorvUserManager() override;
  static Ref<QorvUserManager> CreateSingleton();
  bool DestroyGameObjectOnQuit() const override { return false; }

  // --- The local player; null or empty before the first login ---
  static qorv::LocalClientUser* LocalClientUser();
  static qorv::LocalPlayerHandle* LocalPlayerHandle();
  static std::string LocalPlayerHandleID();
  static Ref<Sprite> LocalPlayerAvatarSprite();
  void LoadLocalPlayerAvatar(ImageCallback a_onLoaded);
  // An empty string leaves the name or the avatar unchanged. If both are empty, no callback is called. Without a
  // connection, a message is shown and only a_onNotConnected is called.
  void UpdateLocalPlayerHandle(const std::string& a_userName, const std::string& a_avatarKey,
                               std::function<void(PlayerHandleResult)> a_onComplete, ImageCallback a_onAvatarLoaded,
                               std::function<void()> a_onNotConnected = nullptr);
  // Returns whether the player has a name. If not, checks the connection before calling a_callback, and shows a message
  // if there is none.
  bool VerifyPlayerHandle(std::function<void(bool)> a_callback);
  void ShowPlayerHandleUI(std::function<void(bool)> a_callback) {
    AttemptOpenPlayerHandleUI(std::move(a_callback), true);
  }

  // --- Other players ---
  // Requests of the same frame are combined. While the services do not know the player, the request is repeated at
  // increasing intervals and the callback is not called. If a_owner is set, a callback that is already waiting is not
  // added again, and it is not called after the owner has been destroyed.
  void LoadUser(const std::string& a_playerID, std::function<void(IAuthUser&)> a_onLoaded, Object* a_owner = nullptr);
  void LoadUsers(const std::vector<std::string>& a_handleIDs, UsersCallback a_onLoaded) override;
  void FindUserByName(const std::string& a_name, UsersCallback a_onFound);

  // --- Names and sorting ---
  struct UserNames {
    std::string handleName;
    std::string accountName;  // name at the provider; set together with handleName only for friends there
  };
  UserNames GetUserNames(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  std::string GetUserName(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  // Returns a negative number if a_left comes first. Online players come first, then names are compared.
  int32_t CompareUsers(const IAuthUser* a_left, const IAuthUser* a_right) const;
  void SortUsers(std::vector<InterfaceRef<IAuthUser>>& a_users) const;

  // --- Avatars. The callback gets the default icon for players without an avatar ---
  void LoadImage(IAuthUser& a_user, ImageCallback a_onLoaded);
  void LoadImage(IAuthUser& a_user, Ref<SocialImageLoadParams> a_params, ImageCallback a_onLoaded);
  const Ref<Texture>& DefaultProfileIcon() const { return m_defaultProfileIcon; }

  // --- Messages about friends ---
  void NotifyFriendRequestAccepted() override {}
  void NotifyTooManyFriends() override;

  void OnCreated() override;

 private:
  struct Callback {
    std::function<void(IAuthUser&)> function;
    Ref<Object> owner;
  };
  struct Waiting {
    std::vector<Callback> callbacks;
    double next = 0;  // time of the next request
    double pause = 0;
  };
  Routine LoadPlayerHandlesCR();
  void OnHandlesLoaded(const PlatformUsers& a_users);
  void AttemptOpenPlayerHandleUI(std::function<void(bool)> a_callback, bool a_forceOpen);

  // Set by the .tree file.
  Ref<LocalizationText> m_messageNetworkUnavailable;
  Ref<LocalizationText> m_messageFriendRequestErrorTooManyFriends;
  Ref<LocalizationText> m_anonymousUsername;
  Ref<Texture> m_defaultProfileIcon;

  std::map<std::string, Waiting> m_callbackList;  // by handle id
  bool m_requesting = false;
  Ref<Sprite> m_localPlayerAvatarSprite;
};

}  // namespace qorv
