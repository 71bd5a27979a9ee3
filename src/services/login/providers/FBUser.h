// Users of Facebook: the local user, his friends, and other players.
#pragma once

#include <map>
#include <optional>

#include "services/login/providers/NetworkLocalUser.h"
#include "services/login/providers/SocialUser.h"

namespace qorv {

// A friend is filled from a JSON record when it is created; a missing field becomes an empty text.
// A default object starts empty and gets its values through the setters.
class FBUser : public SocialUser, public virtual IPlatformUserProfile {
  QORV_TYPE(FBUser, SocialUser)
 public:
  FBUser() = default;
  explicit FBUser(const Json& a_record);

  std::string userName() const override { return m_firstName; }
  std::string id() const override { return m_id; }
  bool isFriend() const override { return m_isFriend; }
  PlatformUserState state() const override { return m_state; }
  Ref<Texture> image() const override { return CachedImage(); }
  const std::string& lastName() const { return m_lastName; }

  void SetUserID(std::string a_id) { m_id = std::move(a_id); }
  void SetUserName(std::string a_name) { m_firstName = std::move(a_name); }
  void SetIsFriend(bool a_isFriend) { m_isFriend = a_isFriend; }
  void SetState(PlatformUserState a_state) { m_state = a_state; }

 protected:
  void ClearUser();
  // First part of the picture path. FBLocalUser overrides it with "me", which works before the id
  // is known.
  virtual std::string GraphID() const { return m_id; }
  void LoadImageFromAccount(ImageSize a_size, std::function<void(Ref<Texture>)> a_onLoaded) override;

 private:
  std::string m_id;
  std::string m_firstName;
  std::string m_lastName;
  bool m_isFriend = false;
  // Users count as online from the start; ClearUser sets Offline.
  PlatformUserState m_state = PlatformUserState::Online;
};

// The signed-in player. Adds the token and the permissions to what a user has; InitializeInternal
// sets the order in which they are loaded.
class FBLocalUser final : public NetworkLocalUser<FBUser> {
  QORV_TYPE(FBLocalUser, FBUser)
 public:
  // The names have to match the texts in the reply, because ReadAccount parses them by name.
  enum class PermissionType { unknown, email, user_friends, public_profile, publish_actions, installed };
  enum class PermissionStatus { unknown, denied, granted };

  // The "accountId" entry carries the token, not the id of the user.
  Credentials GetCredentials() const override { return {{"accountId", m_authToken}}; }
  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override;
  Routine InitializeInternal() override;
  void Clear() override;

  std::string authToken() const override { return m_authToken; }
  void LogFirstLogin() override;  // sends the player's email address to analytics

  // Loads the player's name and permissions. The callback is called when the permissions have been loaded, and also if
  // that fails.
  void ReadAccount(std::function<void()> a_onAnswered);
  bool HasPermission(PermissionType a_type) const;
  // Stricter than HasPermission: also false until the user is initialised.
  bool HasRequiredPermission(PermissionType a_type) const { return Initialized() && HasPermission(a_type); }

  // Clear empties the token again, so the next sign-in has to set it anew.
  void SetAuthToken(std::string a_token) { m_authToken = std::move(a_token); }

 protected:
  std::string GraphID() const override { return "me"; }

 private:
  static void RemoveAppRequests();

  std::string m_authToken;
  std::optional<std::map<PermissionType, PermissionStatus>> m_permissionMap;  // nullopt until loaded
};
QORV_ENUM(FBLocalUser::PermissionType)
QORV_ENUM(FBLocalUser::PermissionStatus)

}  // namespace qorv
