// Owns the state of being signed in: it starts the first login, and keeps what logins and the transport report of the
// account.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/Reachability.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class PingService;
struct LoginDetails;

class LoginManager : public MonoSingleton<LoginManager>, public ILoginManager {
  QORV_TYPE(LoginManager, MonoSingleton<LoginManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }

  // From false to true, once in a run.
  bool HasLoggedIn() const { return m_hasLoggedIn; }
  bool InvalidTokenState() const { return m_invalidTokenState; }  // the account is signed in elsewhere
  bool IsClientOutOfDate() const { return m_isClientOutOfDate; }
  bool IsClientOutOfDatePending() const { return m_isClientOutOfDatePending; }  // known, but not told yet
  bool IsDataOutOfDate() const { return m_isDataOutOfDate; }
  bool IsPlayerBanned() const { return m_isPlayerBanned; }
  bool IsPlayerInvalid() const { return m_isPlayerInvalid; }
  const std::string& CurrentPID() const { return m_currentPID; }  // of the last login; empty before the first
  virtual bool IsClientLoaded() const = 0;                        // the game and its data managers are there

  void StartLogin(bool a_resetCID);
  void ResetLogin();
  void Logout(bool a_usePreviousIDs);
  void CancelLoginAttempt();
  void AttemptOnline(std::function<void()> a_onComplete);
  // Asks the account service whether it answers.
  void PingServer(std::function<void(PingService&, ReachabilityStatus)> a_callback);

  // While one of them is open, nobody is told that the client is out of date: purchases, offers. Each has an id of its
  // own.
  void EnterVersionCriticalSection(int32_t a_id);
  void ExitVersionCriticalSection(int32_t a_id);
  void VerifyClientVersion();

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnLoginComplete(const LoginDetails& a_details);
  void OnInvalidToken() { m_invalidTokenState = true; }
  void OnDeviceBanned() { m_isPlayerBanned = true; }
  void OnClientOutOfDate();
  void OnDataOutOfDate() { m_isDataOutOfDate = true; }
  void ProcessNewLogin();
  void FinalizeLogin(bool a_cidHasChanged);
  Routine WaitForClient(bool a_cidHasChanged);
  Routine PingServerCR(std::function<void(PingService&, ReachabilityStatus)> a_callback);

  bool m_hasLoggedIn = false;
  bool m_invalidTokenState = false;
  bool m_isClientOutOfDate = false;
  bool m_isClientOutOfDatePending = false;
  bool m_isDataOutOfDate = false;
  bool m_isPlayerBanned = false;
  bool m_isPlayerInvalid = false;
  bool m_isStoreStarted = false;
  std::vector<int32_t> m_versionCriticalSections;
  std::string m_currentPID;
  std::string m_cachedCID;  // of the last login
};

}  // namespace qorv
