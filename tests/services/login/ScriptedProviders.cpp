/*
 * Stands in for the sign-in of Google Play and Facebook, with results that a test sets in advance.
 * While a ScriptedProviders exists, the creators below report that they are available and build a
 * platform around the Script of their provider. Platform and user share that Script by reference:
 * signing in and out changes it, and the user's id and state are read from it. A ScriptedProviders
 * must therefore outlive the platforms created from it.
 */
#include "tests/services/login/ScriptedProviders.h"

#include "engine/routines/Routine.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"
#include "services/login/SocialAuthenticator.h"
#include "services/login/providers/LocalUserFramework.h"

namespace qorv {

// Does not own the object. The constructor sets it and the destructor clears it, so two instances
// must not overlap: the end of either would leave the other unreachable.
static ScriptedProviders* s_current = nullptr;

ScriptedProviders::ScriptedProviders()
    : scripts{{AuthenProvider::AP_GOOGLE_PLAY, {"g1"}}, {AuthenProvider::AP_FACEBOOK, {"f1"}}} {
  s_current = this;
}
ScriptedProviders::~ScriptedProviders() {
  s_current = nullptr;
}
ScriptedProviders* ScriptedProviders::Current() {
  return s_current;
}

namespace {

class ScriptedUser final : public Object, public IPlatformLocalUser, public ILocalUserExt {
  QORV_TYPE(ScriptedUser, Object)
 public:
  explicit ScriptedUser(ScriptedProviders::Script& a_script) : m_script(a_script) {}

  std::string userName() const override { return "name of " + m_script.id; }
  // Gives "0" while signed out, whereas userName and GetCredentials use the scripted id in either
  // state.
  std::string id() const override { return m_script.isSignedIn ? m_script.id : "0"; }
  bool isFriend() const override { return true; }
  PlatformUserState state() const override { return PlatformUserState::Online; }
  Ref<Texture> image() const override { return nullptr; }
  void Authenticate(std::function<void(bool)> a_onDone) override {
    // Goes through the active platform as a real user would, not straight to ScriptedSocial.
    ActiveSocialPlatform::Get()->Authenticate(*this, std::move(a_onDone));
  }
  PlatformUsers friends() const override { return {}; }
  bool authenticated() const override { return m_script.isSignedIn; }
  bool underage() const override { return false; }

  bool Initialized() const override { return m_framework.Initialized(); }
  Credentials GetCredentials() const override { return {{"accountId", m_script.id}}; }
  void Clear() override { m_framework.Clear(); }
  void ClearFriends() override {}
  Json CredentialsToJSON() const override { return m_framework.CredentialsToJSON(); }
  void Initialize() override { m_framework.Initialize(); }
  void LoadFriends(std::function<void(bool)> a_onLoaded) override { m_framework.LoadFriends(std::move(a_onLoaded)); }
  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override { a_onLoaded(true); }
  void PopulateFormData(WebForm& a_form) const override { m_framework.PopulateFormData(a_form); }
  Routine InitializeInternal() override { co_return; }

 private:
  // A reference into the map, which stays valid when a test assigns a new Script to the entry. The
  // user then has the new id at once.
  ScriptedProviders::Script& m_script;
  LocalUserFramework m_framework{*this};
};

class ScriptedSocial final : public Object, public IPlatformSocial, public ISocialPlatformLogoff {
  QORV_TYPE(ScriptedSocial, Object)
 public:
  explicit ScriptedSocial(ScriptedProviders::Script& a_script)
      : m_script(a_script), m_user(New<ScriptedUser>(a_script)) {}

  IPlatformLocalUser* localUser() override { return m_user.Get(); }
  void Authenticate(IPlatformLocalUser& /*a_user*/, std::function<void(bool)> a_onDone) override {
    // Well signs in and calls back with true, Badly stays signed out and calls back with false.
    // Canceled also stays signed out but calls back with true, so callers have to check
    // authenticated() to notice it. Each call sets the flag anew, so a failed attempt also ends an
    // earlier sign-in.
    m_script.isSignedIn = m_script.ends == ScriptedProviders::Ends::Well;
    a_onDone(m_script.ends != ScriptedProviders::Ends::Badly);
  }
  void Logoff() override { m_script.isSignedIn = false; }
  void LoadUsers(const std::vector<std::string>& /*a_ids*/, std::function<void(PlatformUsers)> a_onLoaded) override {
    a_onLoaded({});
  }
  void LoadFriends(IPlatformLocalUser& a_user, std::function<void(bool)> a_onLoaded) override {
    a_user.LoadFriends(std::move(a_onLoaded));
  }

 private:
  ScriptedProviders::Script& m_script;
  Ref<ScriptedUser> m_user;
};

// Reads s_current without a check, so it may run only while a ScriptedProviders exists. The
// platform is wrapped in a SocialAuthenticator, which is what ClientSocial hands out in the tests.
template <AuthenProvider Provider>
InterfaceRef<IPlatformSocial> CreateScripted() {
  return New<SocialAuthenticator>(Provider, New<ScriptedSocial>(s_current->scripts.at(Provider)));
}

class ScriptedGoogle final : public Object, public ISocialCreator {
  QORV_TYPE(ScriptedGoogle, Object)
 public:
  AuthenProvider ProviderID() const override { return AuthenProvider::AP_GOOGLE_PLAY; }
  InterfaceRef<IPlatformSocial> Create() override { return CreateScripted<AuthenProvider::AP_GOOGLE_PLAY>(); }
};
class ScriptedFacebook final : public Object, public ISocialCreator {
  QORV_TYPE(ScriptedFacebook, Object)
 public:
  AuthenProvider ProviderID() const override { return AuthenProvider::AP_FACEBOOK; }
  InterfaceRef<IPlatformSocial> Create() override { return CreateScripted<AuthenProvider::AP_FACEBOOK>(); }
};

template <class Builder>
void DescribeCreator(Builder& a_type) {
  a_type.Namespace("Scripted.AuthV2");
  a_type.template Implements<ISocialCreator>();
  // A function rather than a fixed value, because the answer changes during the program: the types
  // are described for all tests, but only some tests have a ScriptedProviders.
  a_type.Static("IsAvailableForDevice", [] { return Value(s_current != nullptr); });
}

QORV_DESCRIBE(ScriptedUser) {
  type.Implements<IPlatformLocalUser, ILocalUserExt>();
}
QORV_DESCRIBE(ScriptedSocial) {
  type.Implements<IPlatformSocial, ISocialPlatformLogoff>();
}
QORV_DESCRIBE(ScriptedGoogle) {
  DescribeCreator(type);
}
QORV_DESCRIBE(ScriptedFacebook) {
  DescribeCreator(type);
}

}  // namespace
}  // namespace qorv
