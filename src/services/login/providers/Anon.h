// The provider of the anonymous account, which every device has. Authentication always succeeds immediately. The
// account service identifies the player by the device.
#pragma once

#include <map>

#include "services/login/LoginInterfaces.h"

namespace qorv {

class AnonUser : public Object, public virtual IPlatformUserProfile {
  QORV_TYPE(AnonUser, Object)
 public:
  explicit AnonUser(std::string a_id) : m_id(std::move(a_id)) {}

  std::string userName() const override { return ""; }
  std::string id() const override { return m_id; }
  bool isFriend() const override { return false; }
  PlatformUserState state() const override { return PlatformUserState::Online; }
  Ref<Texture> image() const override;

 private:
  const std::string m_id;
};

class AnonLocalUser final : public AnonUser, public IPlatformLocalUser {
  QORV_TYPE(AnonLocalUser, AnonUser)
 public:
  using AnonUser::AnonUser;

  bool isFriend() const override { return true; }
  void Authenticate(std::function<void(bool)> a_onDone) override;
  bool authenticated() const override { return m_authenticated; }
  void SetAuthenticated() { m_authenticated = true; }
  bool underage() const override { return false; }
  // Anonymous users have no friends.
  void LoadFriends(std::function<void(bool)> a_onLoaded) override;
  PlatformUsers friends() const override { return {}; }

 private:
  bool m_authenticated = false;
};

class Anon final : public Object, public IPlatformSocial, public ISocialPlatformLogoff {
  QORV_TYPE(Anon, Object)
 public:
  static bool IsAnonymousUser(const std::string& a_id);  // such as "ANONYMOUS_1"

  AnonLocalUser* localUser() override;
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;  // the next local user gets a new id
  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override;

 private:
  static std::string ValidID(const std::string& a_id);  // returns a new id if a_id is invalid

  Ref<AnonLocalUser> m_localUser;
  std::map<std::string, Ref<AnonUser>> m_users;
};

class AuthProviderAnon final : public Object, public ISocialCreator {
  QORV_TYPE(AuthProviderAnon, Object)
 public:
  AuthenProvider ProviderID() const override { return AuthenProvider::AP_ANON; }
  InterfaceRef<IPlatformSocial> Create() override;
};

}  // namespace qorv
