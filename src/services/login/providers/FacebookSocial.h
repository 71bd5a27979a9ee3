// Signs the player in with his account at the social network, finds his friends there, and invites others.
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
  static FacebookSocial* Instance();  // that of the active platform; may be none
  static bool IsReady();              // the network can be asked: somebody is signed in
  // What it answers; null for an error and for what cannot be read.
  static Json Read(const FacebookSDK::Result& a_result);
  static std::vector<std::string> Filters(InviteFilter a_types);

  FBLocalUser* localUser() override;
  // Only who asked last is answered. True without a signed-in user: the player has thought better of it.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;
  // Who leaves the sign-in for another program may not come back to it.
  void OnApplicationPause(bool a_paused) override;

  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;
  void AddFriends(std::vector<Ref<FBUser>>& a_friends) { m_users.AddFriends(a_friends); }
  // May give none; who was not found once is not looked for again.
  void LoadUser(const std::string& a_id, std::function<void(Ref<FBUser>)> a_onLoaded);

  void InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                     const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) override;
  void PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) override;  // one at a time

 private:
  void FinishLogin(const FacebookSDK::Result* a_result);  // may be none
  void FillLocalUser();
  static Routine CheckLogin(Ref<FacebookSocial> a_self);

  Ref<FBLocalUser> m_localUser;
  std::function<void(bool)> m_authenticateCallback;
  KnownUsers<FBUser> m_users;
  std::map<std::string, int32_t> m_nonexistentUsers;  // the network's error codes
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
