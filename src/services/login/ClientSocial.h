// The platform through which the client is signed in: one authenticator for each linked provider, the local user, and
// all players who were met. Signing in brings every linked account to the signed-in state, lets the strongest lead,
// logs in to the account service with it, and then follows what the service says is linked.
#pragma once

#include <array>
#include <map>
#include <memory>

#include "net/QVWWW.h"
#include "services/login/LocalClientUser.h"
#include "services/login/SocialPlatform.h"

namespace qorv {

class LogSubSystem;
class SocialAuthenticator;

class ClientSocial final : public SocialPlatform, public virtual IActiveSocial {
  QORV_TYPE(ClientSocial, SocialPlatform)
 public:
  // Whoever changes what is linked, or signs in, makes one when there is none; it ends with the work.
  class AuthenticationProcess {
   public:
    static inline bool Active = false;
    AuthenticationProcess() { Active = true; }
    ~AuthenticationProcess() { Active = false; }
    AuthenticationProcess(const AuthenticationProcess&) = delete;
    AuthenticationProcess& operator=(const AuthenticationProcess&) = delete;
  };

  static LogSubSystem& SubSys;
  static Event<> OnAuthenticatorsUpdated;  // one was linked, unlinked or replaced

  // a_resetCID: the next anonymous sign-in begins a new account.
  ClientSocial(bool a_resetCID, const std::vector<Ref<SocialAuthenticator>>& a_socialAccounts);
  ~ClientSocial() override;

  static ClientSocial* Active();  // may be none
  static void CreateActiveSocial(const std::vector<AuthenProvider>& a_providers, bool a_resetCID);
  // A new one that takes these providers along as they are signed in. Nothing when none of them is linked.
  static void CloneActiveSocial(bool a_resetCID, const std::vector<AuthenProvider>& a_providers);

  bool ResetCID() const { return m_resetCID; }
  void SetResetCID(bool a_resets) { m_resetCID = a_resets; }

  // --- Linked providers; each may be none ---
  SocialAuthenticator* GetAuthenticator(AuthenProvider a_providerID) const;
  void SetAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_authenticator);
  IPlatformSocial* GetInternalPlatform(AuthenProvider a_providerID) const override;
  void ForEachAuthenticator(const std::function<void(SocialAuthenticator&)>& a_call) const;
  std::vector<AuthenProvider> LinkedProviders() const;
  std::string ToString() const override;

  // --- Signing in ---
  LocalClientUser* localUser() override;
  // The local user with all that is linked, or a provider's own local user.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;  // at the providers; what is linked stays
  void RequireLogin();     // at the account service, anew; providers that know the player are not asked
  void OnApplicationPause(bool a_paused) override;
  // What the account service answers, and its reply, if there was one. The name is for the log.
  static LoginResult ParseResponse(const QVWWW::Request& a_request, const std::string& a_service, Json& a_response);
  static std::string DeviceID();

  // --- Changing what is linked ---
  // Each waits for its turn, and tells how it went. They throw for an account that is no other service's own.
  using ResultCallback = std::function<void(LoginResult)>;
  // a_errorIfAlreadyInUse false: an account that belongs to another player stays signed in after
  // LR_AUTHENTICATOR_IN_USE, so that the caller can go on with that player.
  void AddAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse, ResultCallback a_onAdded);
  void ReplaceAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse, ResultCallback a_onReplaced);
  // After the last one the player begins anew.
  void RemoveAccount(AuthenProvider a_providerID, ResultCallback a_onRemoved);
  // What the account service knows; empty when it does not answer.
  void ListAccounts(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed);
  void RestorePreviousAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_previous);  // may be none
  // Nobody goes on with the other player whose account is signed in there.
  void LeaveStranger(AuthenProvider a_providerID);

  // --- Players ---
  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  // None for a provider that is not linked.
  void LoadUsersByAccountID(AuthenProvider a_providerID, const std::vector<std::string>& a_accountIDs,
                            std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByHandleID(const std::vector<std::string>& a_handleIDs,
                           std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByHandleName(const std::vector<std::string>& a_handleNames,
                             std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_playerHandles,
                               std::function<void(PlatformUsers)> a_onLoaded) override;
  // Those who were met; may give none.
  ClientUser* TryGetUser(const std::string& a_handleID) const;
  ClientUser* TryGetUser(AuthenProvider a_providerID, const std::string& a_accountID) const;
  ClientUser* TryGetUserByName(const std::string& a_name) const;  // in any letter case
  void StoreUsers(const std::vector<Ref<PlayerHandle>>& a_handles);
  void ClearImages() const;

 private:
  static Routine AuthenticateAllAccounts(Ref<ClientSocial> a_self, std::function<void(bool)> a_onDone);
  Routine SignInLinkedAccounts(AuthenProvider& a_candidate);
  Routine AuthenticateAccount(AuthenProvider a_providerID);
  Routine FollowProfile();
  static Routine AddAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                  ResultCallback a_onAdded);
  static Routine ReplaceAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                      ResultCallback a_onReplaced);
  void AvoidNextTime(AuthenProvider a_providerID) const;
  static Routine RemoveAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, ResultCallback a_onRemoved);
  Routine FollowRemoval(AuthenProvider a_providerID, std::unique_ptr<AuthenticationProcess>& a_process);
  static Routine ListAuthenticators(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed);
  Routine CheckConnection();
  Routine SendAuthenticator(std::string a_method, AuthenProvider a_providerID, bool a_isLinked);
  Routine SignInNew(AuthenProvider a_providerID);
  // Until the provider has answered.
  static Routine SignIn(Ref<LocalUserAccount> a_account);
  WebForm SignInForm(AuthenProvider a_providerID) const;
  void TakeAccount(AuthenProvider a_providerID, const Json& a_reply);
  void Unlink(AuthenProvider a_providerID);

  AuthenProvider m_masterProviderID = AuthenProvider::AP_UNSUPPORTED;  // that of the last login
  std::array<Ref<SocialAuthenticator>, NUM_AUTHENTICATORS> m_linkedAuthenticators;
  Ref<LocalClientUser> m_localUser;
  std::map<std::string, Ref<ClientUser>> m_users;  // by the ids of their handles
  bool m_resetCID;
};

}  // namespace qorv
