// Signs the player in with the Google Play account of the device, and loads his friends there. Uses the native plug-in
// "com.Felderwyn.social.Login", which DesktopAccounts replaces on desktops. The plug-in calls back on its own threads;
// the main thread processes one callback per frame.
#pragma once

#include <memory>

#include "engine/device/NativeBridge.h"
#include "engine/routines/Routine.h"
#include "foundation/threads/SyncQueue.h"
#include "services/login/providers/GPUser.h"
#include "services/login/providers/LoadAccountUsersRequest.h"
#include "services/login/providers/SocialUser.h"

namespace qorv {

class GooglePlaySocial final : public Object,
                               public IPlatformSocial,
                               public ISocialPlatformInvite,
                               public ISocialPlatformLogoff {
  QORV_TYPE(GooglePlaySocial, Object)
 public:
  using FriendsCallback = std::function<void(std::vector<Ref<GPUser>>, bool)>;
  using ImageCallback = std::function<void(bool, Ref<Texture>)>;

  GooglePlaySocial();
  ~GooglePlaySocial() override;
  static GooglePlaySocial* Instance();  // of the active platform; may be null

  // If a player is already signed in on the device, the result is already authenticated.
  GPLocalUser* localUser() override;
  // Only the last caller's callback is called.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;

  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;
  void AddFriends(std::vector<Ref<GPUser>>& a_friends) { m_users.AddFriends(a_friends); }
  void InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                     const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) override;

  // Callers that request the same data at the same time share one request. If the response for a user takes too long,
  // the next caller sends a new request.
  void LoadUser(const std::string& a_userID, std::function<void(Ref<GPUser>)> a_onLoaded);  // a_onLoaded may get null
  void StartImageRequest(const std::string& a_userID, SocialUser::ImageSize a_size, ImageCallback a_onLoaded);
  void StartLoadingFriends(FriendsCallback a_onLoaded);
  void StartLoadingInvitations(std::function<void(bool)> a_onLoaded);

 private:
  using Work = std::function<void(GooglePlaySocial&)>;
  using CallbackQueue = SyncQueue<Work>;

  static NativeObject MakeListener(const std::shared_ptr<CallbackQueue>& a_queue);
  static Routine ProcessCallbackQueue(GooglePlaySocial* a_self, std::shared_ptr<CallbackQueue> a_queue);
  NativeObject Plugin() const;
  template <class Result = void, class... Arguments>
  Result Call(const char* a_method, const Arguments&... a_arguments) const;
  void FillLocalUser(const std::string& a_id);
  void OnAuthenticated(bool a_isSuccessful);
  void OnImageLoaded(bool a_isLoaded, const NativeObject& a_icon);

  std::function<void(bool)> m_onAuthenticationFinished;
  std::vector<FriendsCallback> m_onLoadFriendsFinished;
  std::vector<std::function<void(bool)>> m_onInviteFriendsFinished;
  std::vector<std::function<void(bool)>> m_onLoadInvitationsFinished;
  struct UserRequest {
    std::vector<std::function<void(Ref<GPUser>)>> waiting;
    double askedAt = 0;
  };
  std::map<std::string, UserRequest> m_userRequests;
  std::map<std::string, std::vector<ImageCallback>> m_imageRequests;
  KnownUsers<GPUser> m_users;
  Ref<GPLocalUser> m_localUser;

  const std::shared_ptr<CallbackQueue> m_callbackQueue = std::make_shared<CallbackQueue>();
  const NativeObject m_listener;
  RoutineHandle m_processing;
};

class AuthProviderGP final : public Object, public ISocialCreator {
  QORV_TYPE(AuthProviderGP, Object)
 public:
  static bool IsAvailableForDevice();
  AuthenProvider ProviderID() const override { return AuthenProvider::AP_GOOGLE_PLAY; }
  InterfaceRef<IPlatformSocial> Create() override;
};

}  // namespace qorv
