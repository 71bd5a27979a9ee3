// The social platform through which the player is signed in. Contains a SocialAuthenticator for each linked provider,
// the local user, and all users that have been loaded. A login authenticates the player at all linked providers, logs
// in to the account service with the provider of the highest priority, and then links the providers that the account
// service lists.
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
  // Exists during a login or a change of the linked providers. Before creating an instance, wait until Active is false.
  class AuthenticationProcess {
   public:
    static inline bool Active = false;
    AuthenticationProcess() { Active = true; }
    ~AuthenticationProcess() { Active = false; }
    AuthenticationProcess(const AuthenticationProcess&) = delete;
    AuthenticationProcess& operator=(const AuthenticationProcess&) = delete;
  };

  static LogSubSystem& SubSys;
  static Event<> OnAuthenticatorsUpdated;  // raised after a provider was linked, unlinked or replaced

  // a_resetCID: the next anonymous login creates a new account.
  ClientSocial(bool a_resetCID, const std::vector<Ref<SocialAuthenticator>>& a_socialAccounts);
  ~ClientSocial() override;

  static ClientSocial* Active();  // may be null
  static void CreateActiveSocial(const std::vector<AuthenProvider>& a_providers, bool a_resetCID);
  // Replaces the active instance by a new one and moves the given providers to it, without signing them out. Does
  // nothing if none of them is linked.
  static void CloneActiveSocial(bool a_resetCID, const std::vector<AuthenProvider>& a_providers);

  bool ResetCID() const { return m_resetCID; }
  void SetResetCID(bool a_resets) { m_resetCID = a_resets; }

  // --- Linked providers. All pointers may be null ---
  SocialAuthenticator* GetAuthenticator(AuthenProvider a_providerID) const;
  void SetAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_authenticator);
  IPlatformSocial* GetInternalPlatform(AuthenProvider a_providerID) const override;
  void ForEachAuthenticator(const std::function<void(SocialAuthenticator&)>& a_call) const;
  std::vector<AuthenProvider> LinkedProviders() const;
  std::string ToString() const override;

  // --- Signing in ---
  LocalClientUser* localUser() override;
  // a_user is either the local user, for a login with all linked providers, or the local user of one provider.
  void Authenticate(IPlatformLocalUser& a_user, std::function<void(bool)> a_onDone) override;
  void Logoff() override;  // signs out at the providers; they stay linked
  void RequireLogin();     // forces a new login to the account service, but not at the providers
  void OnApplicationPause(bool a_paused) override;
  // Returns the result of a request to the account service. a_response is null if there was no valid response.
  // a_service is only used for the log.
  static LoginResult ParseResponse(const QVWWW::Request& a_request, const std::string& a_service, Json& a_response);
  static std::string DeviceID();

  // --- Linking providers ---
  // AddAccount, ReplaceAccount and RemoveAccount wait until other logins and changes are finished. They throw for
  // AP_ANON and AP_UNSUPPORTED, and the first two also if the provider is not available.
  using ResultCallback = std::function<void(LoginResult)>;
  // If a_errorIfAlreadyInUse is false and the account belongs to another player (LR_AUTHENTICATOR_IN_USE), it stays
  // signed in, so that the caller can continue as that player.
  void AddAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse, ResultCallback a_onAdded);
  void ReplaceAccount(AuthenProvider a_providerID, bool a_errorIfAlreadyInUse, ResultCallback a_onReplaced);
  // If no linked account is left, the player starts with a new account.
  void RemoveAccount(AuthenProvider a_providerID, ResultCallback a_onRemoved);
  // Gets the linked accounts from the account service. The map is empty if the request fails.
  void ListAccounts(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed);
  // Signs out at the provider and links the previous account again. If a_previous is null, the provider is unlinked.
  void RestorePreviousAuthenticator(AuthenProvider a_providerID, Ref<SocialAuthenticator> a_previous);
  // Unlinks the provider if the account that is signed in there belongs to another player.
  void UnlinkForeignAccount(AuthenProvider a_providerID);

  // --- Users ---
  void LoadUsers(const std::vector<std::string>& a_userIDs, std::function<void(PlatformUsers)> a_onLoaded) override;
  // The list is empty if the provider is not linked.
  void LoadUsersByAccountID(AuthenProvider a_providerID, const std::vector<std::string>& a_accountIDs,
                            std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByHandleID(const std::vector<std::string>& a_handleIDs,
                           std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByHandleName(const std::vector<std::string>& a_handleNames,
                             std::function<void(PlatformUsers)> a_onLoaded) override;
  void LoadUsersByPlayerHandle(const std::vector<Ref<PlayerHandle>>& a_playerHandles,
                               std::function<void(PlatformUsers)> a_onLoaded) override;
  // These only find users that have been loaded, and otherwise return null.
  ClientUser* TryGetUser(const std::string& a_handleID) const;
  ClientUser* TryGetUser(AuthenProvider a_providerID, const std::string& a_accountID) const;
  ClientUser* TryGetUserByName(const std::string& a_name) const;  // ignores case
  void StoreUsers(const std::vector<Ref<PlayerHandle>>& a_handles);
  void ClearImages() const;

 private:
  static Routine AuthenticateAllAccounts(Ref<ClientSocial> a_self, std::function<void(bool)> a_onDone);
  Routine SignInLinkedAccounts(AuthenProvider& a_candidate);
  Routine AuthenticateAccount(AuthenProvider a_providerID);
  Routine SyncLinkedProviders();
  static Routine AddAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                  ResultCallback a_onAdded);
  static Routine ReplaceAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, bool a_errorIfInUse,
                                      ResultCallback a_onReplaced);
  void ExcludeFromNextLogin(AuthenProvider a_providerID) const;
  static Routine RemoveAuthenticator(Ref<ClientSocial> a_self, AuthenProvider a_providerID, ResultCallback a_onRemoved);
  Routine LoginAfterRemoval(AuthenProvider a_providerID, std::unique_ptr<AuthenticationProcess>& a_process);
  static Routine ListAuthenticators(std::function<void(const std::map<AuthenProvider, std::string>&)> a_onListed);
  Routine CheckConnection();
  Routine SendAuthenticator(std::string a_method, AuthenProvider a_providerID, bool a_isLinked);
  Routine SignInNew(AuthenProvider a_providerID);
  // Ends when the provider has responded.
  static Routine SignIn(Ref<LocalUserAccount> a_account);
  WebForm SignInForm(AuthenProvider a_providerID) const;
  void ApplyLoginResponse(AuthenProvider a_providerID, const Json& a_reply);
  void Unlink(AuthenProvider a_providerID);

  AuthenProvider m_masterProviderID = AuthenProvider::AP_UNSUPPORTED;  // the provider of the last login
  std::array<Ref<SocialAuthenticator>, NUM_AUTHENTICATORS> m_linkedAuthenticators;
  Ref<LocalClientUser> m_localUser;
  std::map<std::string, Ref<ClientUser>> m_users;  // by handle id
  bool m_resetCID;
};

}  // namespace qorv
