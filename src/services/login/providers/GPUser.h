// Users of Google Play: the local user, his friends, and other players.
#pragma once

#include "services/login/providers/NetworkLocalUser.h"

namespace qorv {

// Holds the data of a Google Play user, which GooglePlaySocial fills in from the plug-in's players
// through plain setters without checks. GPLocalUser builds on it through NetworkLocalUser and adds
// tokens and the loading of friends.
class GPUser : public Object, public virtual IPlatformUserProfile {
  QORV_TYPE(GPUser, Object)
 public:
  std::string userName() const override { return m_userName; }
  std::string id() const override { return m_id; }
  bool isFriend() const override { return m_isFriend; }
  PlatformUserState state() const override { return m_state; }
  Ref<Texture> image() const override;  // always null

  void SetUserID(std::string a_id) { m_id = std::move(a_id); }
  void SetUserName(std::string a_name) { m_userName = std::move(a_name); }
  void SetIsFriend(bool a_isFriend) { m_isFriend = a_isFriend; }
  void SetState(PlatformUserState a_state) { m_state = a_state; }

 protected:
  void ClearUser();

 private:
  bool m_isFriend = false;
  std::string m_id;
  std::string m_userName;
  // A new user counts as online until SetState says otherwise; ClearUser sets him offline.
  PlatformUserState m_state = PlatformUserState::Online;
};

class GPLocalUser final : public NetworkLocalUser<GPUser> {
  QORV_TYPE(GPLocalUser, GPUser)
 public:
  Credentials GetCredentials() const override;
  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override;
  Routine InitializeInternal() override;
  void Clear() override;

  std::string authToken() const override { return m_authToken; }
  void LogFirstLogin() override {}  // nothing to log

  // Takes both tokens in one call, so that the pair comes from the same login.
  void SetAuthTokens(std::string a_authToken, std::string a_idToken);

 private:
  std::string m_authToken;
  std::string m_idToken;
};

}  // namespace qorv
