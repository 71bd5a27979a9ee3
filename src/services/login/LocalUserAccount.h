// The player's own account at a provider, with the friends whom he has there.
#pragma once

#include "foundation/json/Json.h"
#include "services/login/UserAccount.h"

namespace qorv {

class WebForm;

class LocalUserAccount final : public UserAccount, public IPlatformLocalUser {
  QORV_TYPE(LocalUserAccount, UserAccount)
 public:
  LocalUserAccount(AuthenProvider a_providerID, InterfaceRef<IPlatformLocalUser> a_user);

  // LR_CONNECTING while the provider signs him in; then how it went.
  LoginResult Status = LoginResult::LR_OK;

  bool isFriend() const override { return true; }
  bool authenticated() const override { return m_user->authenticated(); }
  bool underage() const override { return m_user->underage(); }
  void Authenticate(std::function<void(bool)> a_onDone) override;

  // As players of the game. They are loaded once, whether it went well or not.
  PlatformUsers friends() const override { return m_friends; }
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;

  // What proves to the account service who he is; none where the provider has nothing of the kind.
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
