// The local player's account at a provider, with his friends there.
#pragma once

#include "foundation/json/Json.h"
#include "services/login/UserAccount.h"

namespace qorv {

class WebForm;

class LocalUserAccount final : public UserAccount, public IPlatformLocalUser {
  QORV_TYPE(LocalUserAccount, UserAccount)
 public:
  LocalUserAccount(AuthenProvider a_providerID, InterfaceRef<IPlatformLocalUser> a_user);

  // LR_CONNECTING while the provider signs the player in, otherwise the result.
  LoginResult Status = LoginResult::LR_OK;

  bool isFriend() const override { return true; }
  bool authenticated() const override { return m_user->authenticated(); }
  bool underage() const override { return m_user->underage(); }
  void Authenticate(std::function<void(bool)> a_onDone) override;

  // The friends, as users of the game. They are loaded only once; after a failure, the next call tries again.
  PlatformUsers friends() const override { return m_friends; }
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;

  // The credentials for the account service; nullopt if the provider has none.
  std::optional<Json> CredentialsToJSON() const;
  void PopulateFormData(WebForm& a_form) const;
  std::string authToken() const;
  void LogFirstLogin() const;

 private:
  void OnFriendsLoaded(bool a_isLoaded);
  void CompleteLoadFriends(bool a_isLoaded);

  const InterfaceRef<IPlatformLocalUser> m_user;
  PlatformUsers m_friends;
  bool m_friendsLoaded = false;
  bool m_loadingFriends = false;
  std::vector<std::function<void(bool)>> m_onFriendsLoadComplete;
};

}  // namespace qorv
