// The base class for the local user of a social network, with his login state and his friends. User is the class of the
// network's users.
#pragma once

#include <utility>
#include <vector>

#include "foundation/json/Json.h"
#include "services/login/providers/LocalUserFramework.h"

namespace qorv {

template <class User>
class NetworkLocalUser : public User, public IPlatformLocalUser, public ILocalUserExt, public ILocalUserMore {
 public:
  bool isFriend() const override { return true; }
  void Authenticate(std::function<void(bool)> a_onDone) override {
    ActiveSocialPlatform::Get()->Authenticate(*this, std::move(a_onDone));
  }
  bool authenticated() const override { return m_authenticated; }
  bool underage() const override { return false; }
  PlatformUsers friends() const override { return {m_friends.begin(), m_friends.end()}; }

  bool Initialized() const override { return m_framework.Initialized(); }
  void Initialize() override { m_framework.Initialize(); }
  Json CredentialsToJSON() const override { return m_framework.CredentialsToJSON(); }
  void PopulateFormData(WebForm& a_form) const override { m_framework.PopulateFormData(a_form); }
  void LoadFriends(std::function<void(bool)> a_onLoaded) override { m_framework.LoadFriends(std::move(a_onLoaded)); }
  void ClearFriends() override {
    for (const Ref<User>& one : m_friends) one->SetIsFriend(false);
    m_friends.clear();
  }
  void Clear() override {
    User::ClearUser();
    m_framework.Clear();
    m_authenticated = false;
  }

  void SetAuthenticated(bool a_isSignedIn) { m_authenticated = a_isSignedIn; }

 protected:
  std::vector<Ref<User>> m_friends;
  LocalUserFramework m_framework{*this};

 private:
  bool m_authenticated = false;
};

}  // namespace qorv
