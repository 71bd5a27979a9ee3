// Starts the first login, and handles the results of all logins and the account errors of other requests: by continuing
// into the game, showing a message, or creating a new account. After a login, even without a connection, it starts the
// parts of the game that need an account.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/Reachability.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class LocalizationText;
class LoginDetails;
class MessageBox;
class PingService;

class LoginManager : public MonoSingleton<LoginManager>, public ILoginManager {
  QORV_TYPE(LoginManager, MonoSingleton<LoginManager>)
 public:
  LoginManager();
  ~LoginManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }
  // Must be called before the first scene is loaded. Only a new data folder means a new installation. If the folder is
  // damaged or the disk is full, the account data is lost but the town is not.
  static void SetNewInstall(bool a_isNew) { s_isNewInstall = a_isNew; }
  static std::string GetLoadingScreenID() { return "LOGIN"; }  // loading overlay during a login

  // True once the first login has led into the game, even without a connection. Stays true until the program ends.
  bool HasLoggedIn() const { return m_hasLoggedIn; }
  bool InvalidTokenState() const { return m_invalidTokenState; }  // the account has signed in on another device
  bool IsClientOutOfDate() const { return m_isClientOutOfDate; }
  // Also true if the player has not been informed yet.
  bool IsClientOutOfDatePending() const { return m_isClientOutOfDatePending; }
  bool IsDataOutOfDate() const { return m_isDataOutOfDate; }
  bool IsPlayerBanned() const { return m_isPlayerBanned; }
  bool IsPlayerInvalid() const { return m_isPlayerInvalid; }
  bool FirstLoginAfterInstall() const { return m_isFirstLoginAfterInstall; }
  const std::string& CurrentPID() const { return m_currentPID; }  // of the last login; empty before the first
  virtual bool IsClientLoaded() const = 0;                        // true once the game and its data managers are loaded

  virtual void StartLogin(bool a_resetCID) = 0;
  virtual void ResetLogin() = 0;  // creates a new account
  // Uploads the player's data first.
  virtual void Logout(bool a_usePreviousIDs) = 0;
  virtual void CancelLoginAttempt() = 0;
  void ResetCID();  // the next start creates a new account
  // Signs in if the player is offline. The callback is called after the attempt, even if it has failed.
  void AttemptOnline(std::function<void()> a_onComplete);
  // Checks whether the account service responds. If the player's handle is missing, also loads it.
  virtual void PingServer(std::function<void(PingService&, ReachabilityStatus)> a_callback);

  // While a section is open, for example during a purchase, the player is not informed that the client is out of date.
  // Each section needs a unique id.
  void EnterVersionCriticalSection(int32_t a_id);
  void ExitVersionCriticalSection(int32_t a_id);
  void VerifyClientVersion();

  // --- Messages to the player ---
  const Ref<LocalizationText>& MessageAuthenticatorInUse() const { return m_messageAuthenticatorInUse; }
  const Ref<LocalizationText>& MessageInternalError() const { return m_messageInternalError; }
  const Ref<LocalizationText>& MessageNetworkUnavailable() const { return m_messageNetworkUnavailable; }
  const Ref<LocalizationText>& MessageOutOfDateClient() const { return m_messageOutOfDateClient; }
  const Ref<LocalizationText>& MessageOutOfDateData() const { return m_messageOutOfDateData; }
  const Ref<LocalizationText>& MessageSignInCanceled() const { return m_messageSignInCanceled; }
  const Ref<LocalizationText>& MessageSignInDisabled() const { return m_messageSignInDisabled; }
  const Ref<LocalizationText>& MessageUnableToContactServers() const { return m_messageUnableToContactServers; }

  void OnCreated() override;
  void OnStarted() override;

 protected:
  void Logout(std::function<void()> a_performLogout);
  // Called after errors that can require a logout.
  virtual void LogoutAutomatic(bool a_usePreviousIDs, LoginResult a_error) = 0;
  // If true, a new installation creates a new account, unless the player has paid.
  virtual bool ResetCIDOnUninstall() const = 0;
  virtual void ShowClientOutOfDate();
  virtual void ShowDataOutOfDate();
  virtual void OnPlayerHandleDownloaded() {}
  virtual void BeforePersistence() {}
  void ProcessNewLogin(bool a_hasPendingData);
  // The box stays open until the player has answered, even if the player is loaded again meanwhile.
  static MessageBox* Keep(MessageBox* a_box);

 private:
  void OnLoginComplete(const LoginDetails& a_details);
  bool HandleResult(LoginResult a_result);  // returns false if the login continues
  bool NeedToResetCID(const LoginDetails& a_details);
  void FinalizeLogin(bool a_cidHasChanged);
  Routine WaitForClient(bool a_cidHasChanged);
  void NotifyAttemptOnlineComplete();
  Routine PingServerCR(std::function<void(PingService&, ReachabilityStatus)> a_callback);

  void OnInvalidToken();
  void OnClientOutOfDate();
  void OnDataOutOfDate();
  void OnDeviceBanned();
  void NotifyPlayerBanned();
  void OnCustomerSupportError();

  // Set by the .tree file.
  int32_t m_maxRecommendedFriends = 0;
  Ref<LocalizationText> m_messageAuthenticatorInUse;
  Ref<LocalizationText> m_messageCannotOpenCSRTicket;
  Ref<LocalizationText> m_messageInternalError;
  Ref<LocalizationText> m_messageInvalidUserAccount;
  Ref<LocalizationText> m_messageMultipleLoginError;
  Ref<LocalizationText> m_messageNetworkUnavailable;
  Ref<LocalizationText> m_messageOutOfDateClient;
  Ref<LocalizationText> m_messageOutOfDateData;
  Ref<LocalizationText> m_messagePendingData;
  Ref<LocalizationText> m_messagePlayerBanned;
  Ref<LocalizationText> m_messageSignInCanceled;
  Ref<LocalizationText> m_messageSignInDisabled;
  Ref<LocalizationText> m_messageUnableToContactServers;

  LoginResult m_status = LoginResult::LR_CONNECTING;  // of the last login
  std::vector<std::function<void()>> m_onAttemptOnlineFinished;
  bool m_attemptingOnline = false;
  std::vector<int32_t> m_versionCriticalSections;
  Ref<MessageBox> m_bannedQuitMessage;
  bool m_hasLoggedIn = false;
  bool m_invalidTokenState = false;
  bool m_isClientOutOfDate = false;
  bool m_isClientOutOfDatePending = false;
  bool m_isDataOutOfDate = false;
  bool m_isPlayerBanned = false;
  bool m_isPlayerInvalid = false;
  bool m_isFirstLoginAfterInstall = false;
  static inline bool s_isNewInstall = true;
  bool m_isStoreStarted = false;
  std::string m_currentPID;
  std::string m_cachedCID;  // of the last login
};

}  // namespace qorv
