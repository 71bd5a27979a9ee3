// Interfaces between the login client, the platforms of the login providers, and their users.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class Json;
class LocalPlayerHandle;
class LoginDetails;
class PlayerHandle;
class Routine;
class Texture;
class WebForm;

class IPlatformUserProfile {
  QORV_INTERFACE(IPlatformUserProfile)
  virtual ~IPlatformUserProfile() = default;
  virtual std::string userName() const = 0;
  virtual std::string id() const = 0;
  virtual bool isFriend() const = 0;
  virtual PlatformUserState state() const = 0;
  virtual Ref<Texture> image() const = 0;  // may be null
};

using PlatformUsers = std::vector<InterfaceRef<IPlatformUserProfile>>;

// Selects the picture of a user to load. Providers derive their own classes.
class SocialImageLoadParams : public Object {
  QORV_TYPE(SocialImageLoadParams, Object)
 public:
  virtual bool Equals(const SocialImageLoadParams& a_other) const { return &a_other == this; }
};

class IUserProfileExt {
  QORV_INTERFACE(IUserProfileExt)
  virtual ~IUserProfileExt() = default;
  virtual void ClearImage() = 0;
  virtual void LoadImage(Ref<SocialImageLoadParams> a_params, std::function<void(bool)> a_onLoaded) = 0;
  virtual bool IsImageLoaded(const SocialImageLoadParams* a_params) const = 0;
};

// The user who is signed in on this device.
class IPlatformLocalUser : public virtual IPlatformUserProfile {
  QORV_INTERFACE(IPlatformLocalUser)
  virtual void Authenticate(std::function<void(bool)> a_onDone) = 0;
  virtual void LoadFriends(std::function<void(bool)> a_onLoaded) = 0;
  virtual PlatformUsers friends() const = 0;
  virtual bool authenticated() const = 0;
  virtual bool underage() const = 0;
};

class IPlatformSocial {
  QORV_INTERFACE(IPlatformSocial)
  virtual ~IPlatformSocial() = default;
  virtual IPlatformLocalUser* localUser() = 0;
  virtual void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) = 0;
  virtual void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) = 0;
  virtual void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) = 0;
};

// The platform that the whole client uses. Null before the first login.
struct ActiveSocialPlatform {
  static const InterfaceRef<IPlatformSocial>& Get();
  static void Set(InterfaceRef<IPlatformSocial> a_platform);
};

class ILoginClient {
  QORV_INTERFACE(ILoginClient)
  virtual ~ILoginClient() = default;
  virtual Event<const LoginDetails&>& OnLogin() = 0;
  virtual bool IsLoggedIn() const = 0;  // with an account of another service
  virtual bool IsLoggedIn(AuthenProvider a_providerID) const = 0;
  virtual LoginResult GetLoginState() const = 0;
  virtual void Open(bool a_autoLogin) = 0;
  virtual void RegisterPushToken(const std::string& a_token) = 0;
  virtual void UnregisterPushToken() = 0;
};

// A player of the game, with his accounts at the providers.
class IAuthUser : public virtual IPlatformUserProfile, public virtual IUserProfileExt {
  QORV_INTERFACE(IAuthUser)
  virtual PlayerHandle* playerHandle() const = 0;  // may be null
  virtual std::string GetAccountID(AuthenProvider a_providerID) const = 0;
  virtual Ref<Texture> GetAccountImage(AuthenProvider a_providerID) const = 0;
  virtual std::string GetAccountUserName(AuthenProvider a_providerID) const = 0;
  virtual bool IsAccountFriend(AuthenProvider a_providerID) const = 0;
  virtual void LoadAccountImage(AuthenProvider a_providerID, Ref<SocialImageLoadParams> a_params,
                                std::function<void(bool)> a_onLoaded) = 0;
  virtual void UpdatePlayerHandle(Ref<PlayerHandle> a_handle) = 0;
};

class IAuthLocalUser : public virtual IAuthUser, public virtual IPlatformLocalUser {
  QORV_INTERFACE(IAuthLocalUser)
  virtual bool FirstLogin() const = 0;
  virtual void SetFirstLogin(bool a_isFirst) = 0;
  virtual LocalPlayerHandle* localPlayerHandle() const = 0;  // may be null
  virtual PlatformUsers GetAccountFriends(AuthenProvider a_providerID) const = 0;
  virtual void LoadAccountFriends(AuthenProvider a_providerID, std::function<void(bool)> a_onLoaded) = 0;
};

// Additional functions of the providers' local users.
class ILocalUserExt {
  QORV_INTERFACE(ILocalUserExt)
  using Credentials = std::vector<std::pair<std::string, std::string>>;  // names and values
  virtual ~ILocalUserExt() = default;
  virtual bool Initialized() const = 0;
  virtual Credentials GetCredentials() const = 0;
  virtual void Clear() = 0;
  virtual void ClearFriends() = 0;
  virtual Json CredentialsToJSON() const = 0;
  virtual void Initialize() = 0;
  virtual void LoadFriends(std::function<void(bool)> a_onLoaded) = 0;
  virtual void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) = 0;
  virtual void PopulateFormData(WebForm& a_form) const = 0;
  virtual Routine InitializeInternal() = 0;
};

// Functions that only some local users have.
class ILocalUserMore {
  QORV_INTERFACE(ILocalUserMore)
  virtual ~ILocalUserMore() = default;
  virtual void LogFirstLogin() = 0;
  virtual std::string authToken() const = 0;
};

class IActiveSocial : public virtual IPlatformSocial {
  QORV_INTERFACE(IActiveSocial)
  virtual IPlatformSocial* GetInternalPlatform(AuthenProvider a_providerID) const = 0;
  virtual void LoadUsersByAccountID(AuthenProvider a_providerID, const std::vector<std::string>& a_accountIDs,
                                    std::function<void(PlatformUsers)> a_onLoaded) = 0;
  virtual void LoadUsersByHandleID(const std::vector<std::string>& a_handleIDs,
                                   std::function<void(PlatformUsers)> a_onLoaded) = 0;
  virtual void LoadUsersByHandleName(const std::vector<std::string>& a_handleNames,
                                     std::function<void(PlatformUsers)> a_onLoaded) = 0;
  virtual void LoadUsersByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_playerHandles,
                                       std::function<void(PlatformUsers)> a_onLoaded) = 0;
};

class ISocialCreator {
  QORV_INTERFACE(ISocialCreator)
  virtual ~ISocialCreator() = default;
  virtual AuthenProvider ProviderID() const = 0;
  virtual InterfaceRef<IPlatformSocial> Create() = 0;
};

struct SocialFeedPost {
  std::string toID;
  std::string link;
  std::string linkName;
  std::string linkCaption;
  std::string linkDescription;
  std::string imageURL;
  std::string mediaSource;
  std::string actionName;
  std::string actionLink;
  std::string reference;
  std::map<std::string, std::vector<std::string>> properties;
};

class ISocialPlatformFeed {
  QORV_INTERFACE(ISocialPlatformFeed)
  virtual ~ISocialPlatformFeed() = default;
  virtual void PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) = 0;
};

class ISocialPlatformInvite {
  QORV_INTERFACE(ISocialPlatformInvite)
  virtual ~ISocialPlatformInvite() = default;
  virtual void InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                             const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) = 0;
};

// A platform that can be disabled.
class ISocialPlatformManaged {
  QORV_INTERFACE(ISocialPlatformManaged)
  virtual ~ISocialPlatformManaged() = default;
  virtual bool Disabled() const = 0;
};

// A platform at which the player can sign out.
class ISocialPlatformLogoff {
  QORV_INTERFACE(ISocialPlatformLogoff)
  virtual ~ISocialPlatformLogoff() = default;
  virtual void Logoff() = 0;
};

class ISocialPlatformPausable {
  QORV_INTERFACE(ISocialPlatformPausable)
  virtual ~ISocialPlatformPausable() = default;
  virtual void OnApplicationPause(bool a_paused) = 0;
};

}  // namespace qorv
