// A provider that is linked to the player's account. Owns the provider's platform and converts its responses to
// LoginResult.
#pragma once

#include <map>

#include "services/login/LocalUserAccount.h"
#include "services/login/SocialPlatform.h"

namespace qorv {

class SocialAuthenticator final : public SocialPlatform,
                                  public ISocialPlatformFeed,
                                  public ISocialPlatformInvite,
                                  public ISocialPlatformPausable {
  QORV_TYPE(SocialAuthenticator, SocialPlatform)
 public:
  // Returns null if the provider is not available.
  static Ref<SocialAuthenticator> Create(AuthenProvider a_providerID);
  SocialAuthenticator(AuthenProvider a_providerID, InterfaceRef<IPlatformSocial> a_social);
  ~SocialAuthenticator() override;

  AuthenProvider ProviderID() const { return m_providerID; }
  IPlatformSocial& Social() const { return *m_internalSocial; }

  LocalUserAccount* localUser() override;
  // a_user must be the local user of the provider's platform. The result is also stored in localUser()->Status.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;  // signs the player out at the provider
  void OnApplicationPause(bool a_paused) override;

  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  // Accounts that have been loaded, by account id. TryGetUser may return null.
  UserAccount* TryGetUser(const std::string& a_accountID) const;
  void StoreUsers(const PlatformUsers& a_users);

  // If the provider does not support this, the callback gets false.
  void InviteFriends(const std::string& a_message, const std::string& a_title, InviteFilter a_types,
                     const std::vector<std::string>& a_toIDs, std::function<void(bool)> a_onDone) override;
  void PostFeed(const SocialFeedPost& a_post, std::function<void(bool)> a_onDone) override;

 private:
  void OnAuthenticated(bool a_isSuccessful, const std::function<void(bool)>& a_onDone);

  const AuthenProvider m_providerID;
  const InterfaceRef<IPlatformSocial> m_internalSocial;
  Ref<LocalUserAccount> m_localUser;
  std::map<std::string, Ref<UserAccount>> m_users;
};

}  // namespace qorv
