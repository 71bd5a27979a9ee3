// Shared code of the providers' local users. Initializes a user once, and then loads friends for all waiting callers.
// Each local user owns an instance and forwards its calls to it.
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
  void ClearFriends() override;  // also discards friends that are still being loaded
  // If friends are already loaded, the callback is called immediately, and again after they have been reloaded.
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;

  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override;
  Routine InitializeInternal() override;

 private:
  Ref<Object> Owner() const;
  static Routine WaitForInitialization(Ref<Object> a_owner, LocalUserFramework* a_self);
  void StartLoading();

  ILocalUserExt& m_userImpl;  // the owner of this object
  std::vector<std::function<void(bool)>> m_onFriendsLoaded;
  bool m_isInitialized = false;
  bool m_isInitializing = false;
  bool m_friendsLoaded = false;
  bool m_loadingFriends = false;
};

}  // namespace qorv
