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

  // LR_CONNECTING during a login or a change of the linked providers, otherwise the result of the last one.
  // LR_LOGIN_REQUIRED forces a new login.
  LoginResult Status = LoginResult::LR_OK;
  // True if the account is new, or if this device has no town of it.
  bool FirstLogin() const override { return m_isFirstLogin; }
  void SetFirstLogin(bool a_isFirst) override { m_isFirstLogin = a_isFirst; }

  LocalPlayerHandle* playerHandle() const override;  // null before the first login
  LocalPlayerHandle* localPlayerHandle() const override { return playerHandle(); }
  // Replaces the handle by the one in a response of the account service.
  void SyncPlayerHandle(const Json& a_reply);

  bool isFriend() const override { return true; }
  // True after a login if all linked accounts are signed in, unless Status is LR_LOGIN_REQUIRED.
  bool authenticated() const override;
  void Authenticate(std::function<void(bool)> a_onDone) override;

  LocalUserAccount* GetAccount(AuthenProvider a_providerID) const;  // may be null
  void LogFirstLogin() const;
  PlatformUsers GetAccountFriends(AuthenProvider a_providerID) const override;
  void LoadAccountFriends(AuthenProvider a_providerID, std::function<void(bool)> a_onLoaded) override;

  // These throw: friends are loaded for each provider, and the age is unknown.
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
