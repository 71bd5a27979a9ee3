// Tells who a player is: the player himself, others by their ids and names, how they are called, and their pictures.
//
//   QorvUserManager::Instance()->LoadUser(id, [text](IAuthUser& a_user) { text->SetText(a_user.userName()); });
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
  static constexpr const char* LOAD_USER_MANAGER = "USERMANAGER";  // of the overlay while the connection is checked

  QorvUserManager();
  ~QorvUserManager() override;
  static Ref<QorvUserManager> CreateSingleton();
  bool DestroyGameObjectOnQuit() const override { return false; }

  // --- The player himself: each is none or empty before the first sign-in ---
  static qorv::LocalClientUser* LocalClientUser();
  static qorv::LocalPlayerHandle* LocalPlayerHandle();
  static std::string LocalPlayerHandleID();
  static Ref<Sprite> LocalPlayerAvatarSprite();
  void LoadLocalPlayerAvatar(ImageCallback a_onLoaded);
  // What is empty stays as it is; when both are, nobody is told. Without a connection a box says so, and only the last
  // one is told.
  void UpdateLocalPlayerHandle(const std::string& a_userName, const std::string& a_avatarKey,
                               std::function<void(PlayerHandleResult)> a_onComplete, ImageCallback a_onAvatarLoaded,
                               std::function<void()> a_onNotConnected = nullptr);
  // Whether the player has a name. Where he has none, the connection is checked before the answer: it tells why.
  bool VerifyPlayerHandle(std::function<void(bool)> a_callback);
  void ShowPlayerHandleUI(std::function<void(bool)> a_callback) {
    AttemptOpenPlayerHandleUI(std::move(a_callback), true);
  }

  // --- Other players ---
  // Those who are asked for in one frame are asked for together. Nobody is told of players whom the services do not
  // know; they are asked for again, more and more rarely. With an owner the same function is called once, however often
  // it is given meanwhile.
  void LoadUser(const std::string& a_playerID, std::function<void(IAuthUser&)> a_onLoaded, Object* a_owner = nullptr);
  void LoadUsers(const std::vector<std::string>& a_handleIDs, UsersCallback a_onLoaded) override;
  void FindUserByName(const std::string& a_name, UsersCallback a_onFound);

  // --- How they are called and sorted ---
  struct UserNames {
    std::string handleName;
    std::string accountName;  // at the provider; only friends there have one beside the first
  };
  UserNames GetUserNames(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  std::string GetUserName(const IAuthUser* a_user, AuthenProvider a_providerID) const;
  // Below 0: the left one comes first. Whoever is online does.
  int32_t CompareUsers(const IAuthUser* a_left, const IAuthUser* a_right) const;
  void SortUsers(std::vector<InterfaceRef<IAuthUser>>& a_users) const;

  // --- Pictures. Who has none gets the default one ---
  void LoadImage(IAuthUser& a_user, ImageCallback a_onLoaded);
  void LoadImage(IAuthUser& a_user, Ref<SocialImageLoadParams> a_params, ImageCallback a_onLoaded);
  const Ref<Texture>& DefaultProfileIcon() const { return m_defaultProfileIcon; }

  // --- What the player is told of his friends ---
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
    double next = 0;  // when he is asked for again
    double pause = 0;
  };
  Routine LoadPlayerHandlesCR();
  void OnHandlesLoaded(const PlatformUsers& a_users);
  void AttemptOpenPlayerHandleUI(std::function<void(bool)> a_callback, bool a_forceOpen);

  // Set in the tree.
  Ref<LocalizationText> m_messageNetworkUnavailable;
  Ref<LocalizationText> m_messageFriendRequestErrorTooManyFriends;
  Ref<LocalizationText> m_anonymousUsername;
  Ref<Texture> m_defaultProfileIcon;

  std::map<std::string, Waiting> m_callbackList;  // by the ids of their handles
  bool m_requesting = false;
  Ref<Sprite> m_localPlayerAvatarSprite;
};

}  // namespace qorv
