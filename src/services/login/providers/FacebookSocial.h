// Signs the player in with his Facebook account, loads his friends there, and sends invitations.
#pragma once

#include "services/login/providers/FBUser.h"
#include "services/login/providers/FacebookSDK.h"
#include "services/login/providers/LoadAccountUsersRequest.h"

namespace qorv {

class FacebookSocial final : public Object,
                             public IPlatformSocial,
                             public ISocialPlatformFeed,
                             public ISocialPlatformInvite,
                             public ISocialPlatformLogoff,
                             public ISocialPlatformPausable {
  QORV_TYPE(FacebookSocial, Object)
 public:
  static FacebookSocial* Instance();  // of the active platform; may be null
  static bool IsReady();              // true if the SDK is initialized and the player is signed in
  // Parses a response. Returns null after an error or for an invalid response.
  static Json Read(const FacebookSDK::Result& a_result);
  static std::vector<std::string> Filters(InviteFilter a_types);

  FBLocalUser* localUser() override;
  // Only the last caller's callback is called. If the player has canceled, it gets true, but the local user is not
  // authenticated.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;
  // Ends a login that is still running a second after the player has returned to the game: he may have left the login
  // screen.
  void OnApplicationPause(bool a_paused) override;

  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;
  void AddFriends(std::vector<Ref<FBUser>>& a_friends) { m_users.AddFriends(a_friends); }
  // The callback may get null. Users that were not found are not requested again.
  void LoadUser(const std::string& a_id, std::function<void(Ref<FBUser>)> a_onLoaded);

  void InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                     const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) override;
  // Fails while another post is being sent, or if the player has not permitted posts.
  void PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) override;

 private:
  void FinishLogin(const FacebookSDK::Result* a_result);  // a_result may be null
  void FillLocalUser();
  static Routine CheckLogin(Ref<FacebookSocial> a_self);

  Ref<FBLocalUser> m_localUser;
  std::function<void(bool)> m_authenticateCallback;
  KnownUsers<FBUser> m_users;
  std::map<std::string, int32_t> m_nonexistentUsers;  // error codes by user id
  bool m_postFeedInProgress = false;
  bool m_loginInProgress = false;
};

class AuthProviderFB final : public Object, public ISocialCreator {
  QORV_TYPE(AuthProviderFB, Object)
 public:
  AuthenProvider ProviderID() const override { return AuthenProvider::AP_FACEBOOK; }
  InterfaceRef<IPlatformSocial> Create() override;
};

}  // namespace qorv
