// Players of Google Play: those whom its plug-in tells of, and the one who is signed in there.
#pragma once

#include "services/login/LocalUserFramework.h"

namespace qorv {

// The virtual base lets a derived class that gets IPlatformUserProfile by several virtual paths
// have just one such base object.
class GPUser : public Object, public virtual IPlatformUserProfile {
  QORV_TYPE(GPUser, Object)
 public:
  std::string userName() const override { return m_userName; }
  std::string id() const override { return m_id; }
  bool isFriend() const override { return m_isFriend; }
  PlatformUserState state() const override { return m_state; }
  Ref<Texture> image() const override;  // none

  void SetUserID(std::string a_id) { m_id = std::move(a_id); }
  void SetUserName(std::string a_name) { m_userName = std::move(a_name); }
  void SetIsFriend(bool a_isFriend) { m_isFriend = a_isFriend; }
  void SetState(PlatformUserState a_state) { m_state = a_state; }

 protected:
  void ClearUser();

 private:
  // GPLocalUser overrides isFriend(), so the flag has no effect on what it returns.
  bool m_isFriend = false;
  std::string m_id;
  std::string m_userName;
  PlatformUserState m_state = PlatformUserState::Online;
};

// Adds the sign-in state, the tokens and the friends to the profile. What Google Play's own
// classes learn is written through the setters.
class GPLocalUser final : public GPUser, public IPlatformLocalUser, public ILocalUserExt, public ILocalUserMore {
  QORV_TYPE(GPLocalUser, GPUser)
 public:
  bool isFriend() const override { return true; }
  void Authenticate(std::function<void(bool)> a_onDone) override;
  bool authenticated() const override { return m_authenticated; }
  bool underage() const override { return false; }
  PlatformUsers friends() const override;

  bool Initialized() const override { return m_framework.Initialized(); }
  void Initialize() override { m_framework.Initialize(); }
  Credentials GetCredentials() const override;
  Json CredentialsToJSON() const override;
  void PopulateFormData(WebForm& a_form) const override { m_framework.PopulateFormData(a_form); }
  // Requests enter through the framework; LoadFriendsFromAccount is the part that asks
  // GooglePlaySocial.
  void LoadFriends(std::function<void(bool)> a_onLoaded) override { m_framework.LoadFriends(std::move(a_onLoaded)); }
  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override;
  Routine InitializeInternal() override;
  void ClearFriends() override;
  void Clear() override;

  std::string authToken() const override { return m_authToken; }
  void LogFirstLogin() override {}  // there is nothing to tell

  void SetAuthenticated(bool a_isSignedIn) { m_authenticated = a_isSignedIn; }
  void SetAuthTokens(std::string a_authToken, std::string a_idToken);

 private:
  // InitializeInternal polls this flag, and Clear resets it.
  bool m_authenticated = false;
  // A successful load replaces the whole list; a failed one leaves it as it was.
  std::vector<Ref<GPUser>> m_friends;
  // Gets *this before the two tokens below are constructed, because members are built in the order
  // of their declaration. Its constructor may keep the reference but must not read the tokens
  // through it.
  LocalUserFramework m_framework{*this};
  std::string m_authToken;
  std::string m_idToken;
};

}  // namespace qorv
