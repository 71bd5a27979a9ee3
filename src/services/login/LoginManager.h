// Owns the state of being signed in. It starts the first login, and turns how each one ends, and what the transport
// reports of the account, into what comes next: the way into the game, a box, or a new beginning. Once a login is
// accepted it brings up what needs an account.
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
  // Told before the first scene. Only a folder that is new belongs to a new installation: one that is damaged, or full,
  // has lost its account and not its town.
  static void SetNewInstall(bool a_isNew) { s_isNewInstall = a_isNew; }
  static std::string GetLoadingScreenID() { return "LOGIN"; }  // of the overlay while the player waits for a login

  // From false to true, once in a run.
  bool HasLoggedIn() const { return m_hasLoggedIn; }
  bool InvalidTokenState() const { return m_invalidTokenState; }  // the account is signed in elsewhere
  bool IsClientOutOfDate() const { return m_isClientOutOfDate; }
  bool IsClientOutOfDatePending() const { return m_isClientOutOfDatePending; }  // known, but maybe not told yet
  bool IsDataOutOfDate() const { return m_isDataOutOfDate; }
  bool IsPlayerBanned() const { return m_isPlayerBanned; }
  bool IsPlayerInvalid() const { return m_isPlayerInvalid; }
  bool FirstLoginAfterInstall() const { return m_isFirstLoginAfterInstall; }
  const std::string& CurrentPID() const { return m_currentPID; }  // of the last login; empty before the first
  virtual bool IsClientLoaded() const = 0;                        // the game and its data managers are there

  virtual void StartLogin(bool a_resetCID) = 0;
  virtual void ResetLogin() = 0;  // with a new account
  // The server's copy catches up before.
  virtual void Logout(bool a_usePreviousIDs) = 0;
  virtual void CancelLoginAttempt() = 0;
  void ResetCID();  // the player begins anew at the next start
  // Signs in when the player is offline. Told when that is over, however it ended.
  void AttemptOnline(std::function<void()> a_onComplete);
  // Asks the account service whether it answers. Who is not signed in gets his handle then.
  virtual void PingServer(std::function<void(PingService&, ReachabilityStatus)> a_callback);

  // While one of them is open, nobody is told that the client is out of date: purchases, offers. Each has an id of its
  // own.
  void EnterVersionCriticalSection(int32_t a_id);
  void ExitVersionCriticalSection(int32_t a_id);
  void VerifyClientVersion();

  // --- What the player is told ---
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
  void OnDestroyed() override;

 protected:
  void Logout(std::function<void()> a_performLogout);
  // Where a game signs players out by itself.
  virtual void LogoutAutomatic(bool a_usePreviousIDs, LoginResult a_error) = 0;
  // Whether who installs the game anew begins anew, unless he has paid.
  virtual bool ResetCIDOnUninstall() const = 0;
  virtual void ShowClientOutOfDate();
  virtual void ShowDataOutOfDate();
  virtual void OnPlayerHandleDownloaded() {}
  virtual void BeforePersistence() {}
  void ProcessNewLogin(bool a_hasPendingData);
  // The box waits for an answer: nobody passes it by, nor is it gone when the player is loaded anew meanwhile.
  static MessageBox* Keep(MessageBox* a_box);

 private:
  void OnLoginComplete(const LoginDetails& a_details);
  bool HandleResult(LoginResult a_result);  // false: the login goes on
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

  // Set in the content.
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
