// The player who is signed in on this device.
#pragma once

#include "services/friends/LocalPlayerHandle.h"
#include "services/login/ClientUser.h"

namespace qorv {

class LocalUserAccount;

class LocalClientUser final : public ClientUser, public virtual IAuthLocalUser {
  QORV_TYPE(LocalClientUser, ClientUser)
 public:
  LocalClientUser();
  ~LocalClientUser() override;

  // LR_CONNECTING while he is signed in, or an account is linked or unlinked; then how it went. After
  // LR_LOGIN_REQUIRED he has to sign in anew.
  LoginResult Status = LoginResult::LR_OK;
  // The account is new, or this device found no town of it.
  bool FirstLogin() const override { return m_isFirstLogin; }
  void SetFirstLogin(bool a_isFirst) override { m_isFirstLogin = a_isFirst; }

  LocalPlayerHandle* playerHandle() const override;  // none before the first sign-in
  LocalPlayerHandle* localPlayerHandle() const override { return playerHandle(); }
  // From the reply to a sign-in. It takes the place of the present one.
  void SyncPlayerHandle(const Json& a_reply);

  bool isFriend() const override { return true; }
  bool authenticated() const override;  // with every linked account
  void Authenticate(std::function<void(bool)> a_onDone) override;

  LocalUserAccount* GetAccount(AuthenProvider a_providerID) const;  // may be none
  void LogFirstLogin() const;
  PlatformUsers GetAccountFriends(AuthenProvider a_providerID) const override;
  void LoadAccountFriends(AuthenProvider a_providerID, std::function<void(bool)> a_onLoaded) override;

  // He has friends at each provider, and an age nowhere: these throw.
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;
  PlatformUsers friends() const override;
  bool underage() const override;

 protected:
  void VerifyPlayerHandle(const PlayerHandle* a_handle) const override;
  void OnPlayerHandleReplaced() override;

 private:
  bool m_isFirstLogin = false;
};

}  // namespace qorv
