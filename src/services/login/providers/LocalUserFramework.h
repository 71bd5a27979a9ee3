// What the local users of the providers have in common: they are initialised once, and whoever wants their friends
// meanwhile waits for them. A provider's local user owns one and passes its own calls on.
#pragma once

#include "services/login/LoginInterfaces.h"

namespace qorv {

class LocalUserFramework final : public ILocalUserExt {
 public:
  explicit LocalUserFramework(ILocalUserExt& a_user) : m_userImpl(a_user) {}

  bool Initialized() const override { return m_isInitialized; }
  void Initialize() override;
  Credentials GetCredentials() const override { return m_userImpl.GetCredentials(); }
  Json CredentialsToJSON() const override;
  void PopulateFormData(WebForm& a_form) const override;

  void Clear() override { ClearFriends(); }
  void ClearFriends() override;  // and those that are on their way
  // Who asks once more hears at once of those that are there, and again when they have been loaded anew.
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;

  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override;
  Routine InitializeInternal() override;

 private:
  Ref<Object> Owner() const;
  static Routine WaitForInitialization(Ref<Object> a_owner, LocalUserFramework* a_self);
  void StartLoading();

  ILocalUserExt& m_userImpl;  // the owner
  std::vector<std::function<void(bool)>> m_onFriendsLoaded;
  bool m_isInitialized = false;
  bool m_isInitializing = false;
  bool m_friendsLoaded = false;
  bool m_loadingFriends = false;
};

}  // namespace qorv
