// The root object of the client, a component in the game scene. It creates the game, runs the start-up stages, and
// updates the simulation in every frame. It also gives access to the game, the player's data and the settings:
//
//   GameInstance* game = QorvSimClient::Game();                            // null outside the game scene
//   QorvSimClient::Get().PlayerDataContainer->...
//   QorvSimClient::CallWhenStartupComplete([] { ... });
//
// Do not include this file in other headers. Implemented in QorvSimClient.cpp, ClientSides.cpp (ports),
// StartupCompletion.cpp, ReloadAndReconnect.cpp, MissionEvents.cpp and LinksAndSupport.cpp.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "net/Connectivity.h"
#include "net/QVServiceClient.h"
#include "net/Reachability.h"

namespace qorv {

namespace ServerShared {
class EventData;
class EventParticipant;
}  // namespace ServerShared
class AppsFlyerInstallData;
class CrystalSettings;
class DeepLinkSettings;
class GameDataContainer;
class GameInstance;
class GuildConfig;
class LocSettings;
class LocalData;
class LocalizationText;
class LogSubSystem;
class PVPMessageSettings;
class PlayerData;
class QorvUISettings;
class RankSettings;
class ResourceSettings;
class Routine;
class StageFlowMachine;
class StatBlockData;
class TokenSettings;
enum class InviteFilter : int32_t;
enum class UpdateStep : int32_t;

class QorvSimClient final : public Component {
  QORV_TYPE(QorvSimClient, Component)
 public:
  using CallAfterStartupDelegate = std::function<void()>;
  using UpdateStep = qorv::UpdateStep;

  // Runs before the camera and the views of buildings and units, because the simulation moves them.
  static constexpr int c_frameOrder = -80;
  static LogSubSystem& SubSys;

  QorvSimClient();
  ~QorvSimClient() override;

  static QorvSimClient* Instance() { return s_instance.Get(); }  // null outside the game scene
  static QorvSimClient& Get() { return *s_instance; }            // throws outside the game scene
  using Component::Get;
  static bool HasInstance() { return s_hasInstance; }  // true after start-up is complete
  static GameInstance* Game();                         // may be null
  static bool CSREnabled() { return s_csrEnabled; }    // true if the customer service console is enabled
  static void SetCSREnabled(bool a_enabled) { s_csrEnabled = a_enabled; }
  static bool ForceReset() { return s_forceReset; }
  static void SetForceReset(bool a_reset) { s_forceReset = a_reset; }
  static std::string VersionString();

  // --- Player data ---
  Ref<PlayerData> PlayerDataContainer;
  std::string PlayerDataJSON;  // the server's response
  Ref<LocalData> LocalDataContainer;
  Ref<qorv::GuildConfig> GuildConfig;
  // True from an error until the player's data is loaded again. No actions are sent meanwhile.
  bool ReconnectingPlayer = false;

  // --- Start-up ---
  bool GameInitialized = false;  // true after start-up is complete; if set earlier, OnCreated skips the start-up stages
  bool ReadyToShow = false;      // true when the town can be shown
  // Calls a_callback immediately if start-up is already complete.
  static void CallWhenStartupComplete(CallAfterStartupDelegate a_callback);
  void StartGameInitialization();
  void OnGameInitFinished(StageFlowMachine* a_machine);
  void Quit();

  // --- Settings from the .tree file ---
  const Ref<QorvUISettings>& UISettings() const { return m_uiSettings; }
  const Ref<GameDataContainer>& GameData() const { return m_gameDataContainer; }
  const Ref<qorv::RankSettings>& RankSettings() const { return m_rankSettings; }
  const Ref<qorv::CrystalSettings>& CrystalSettings() const { return m_crystalSettings; }
  const Ref<qorv::TokenSettings>& TokenSettings() const { return m_tokenSettings; }
  const Ref<qorv::ResourceSettings>& ResourceSettings() const { return m_resourceSettings; }
  const Ref<qorv::LocSettings>& LocSettings() const { return m_locSettings; }
  const Ref<qorv::DeepLinkSettings>& DeepLinkSettings() const { return m_deepLinkSettings; }
  const Ref<StatBlockData>& StatSettings() const { return m_statSettings; }
  const Ref<qorv::PVPMessageSettings>& PVPMessageSettings() const { return m_pvpMessageSettings; }
  int32_t AccountsDialogTID() const { return m_accountsDialogTID; }
  int32_t LinkAccountDialogTID() const { return m_linkAccountDialogTID; }
  const Ref<LocalizationText>& CorruptPlayerDataMsg() const { return m_corruptPlayerDataMsg; }
  const Ref<LocalizationText>& FailedToLoadPlayerDataMsg() const { return m_failedToLoadPlayerDataMsg; }
  const Ref<LocalizationText>& ServerConnectErrorMsg() const { return m_serverConnectErrorMsg; }
  const Ref<LocalizationText>& WaitingForInternet() const { return m_waitingForInternet; }
  const Ref<LocalizationText>& CSTicketButtonText() const { return m_csTicketButtonText; }
  const Ref<LocalizationText>& FelderwynOpsMessageTitle() const { return m_felderwynOpsMsgTitle; }
  int32_t MaxUsersPerChatChannel() const { return m_MaxUsersPerChatChannel; }
  int32_t ChatChannelCacheSize() const { return m_ChatChannelCacheSize; }

  // --- Pausing, reloading and reconnecting ---
  Routine SaveForPause();
  bool IsSavingForQuit();
  void ReloadPlayerData(bool a_forceNew, bool a_forceTranstion, bool a_resetUIForResync);
  // Waits until the player is not in a battle, editing the town, choosing an account or looking at rewards.
  void ReloadWhenIdle();
  void OnReloadPlayerDataResponse(const QVServiceClient::ServiceResponse& a_response, bool a_useTransition,
                                  bool a_forceNew, bool a_resetUIForResync);
  void ReconnectPlayer();
  Routine TryToReconnect();
  void ConnectivityStatusChanged(Connectivity::ConnectionStrength a_strength);
  void ReachabilityStatusChanged(ReachabilityStatus a_status);
  Routine GCCollect(int32_t a_frameDelay);  // unloads unused assets

  // --- Missions, live events and periodic points of interest ---
  void HandleMissionEvent(Ref<ServerShared::EventData> a_data, bool a_processQorvEvent = true,
                          bool a_waitForPlayerLoad = false);
  void HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_participant);
  void ProcessPendingMissionEvents();
  void UpdatePeriodicPOIState(std::function<void()> OnReceivedResponse);
  void ForceResetPeriodicPOIController(int32_t a_controllerID);

  // --- Links, sharing and customer support ---
  void OnConversionDataReceived(const std::string& a_data);
  void ProcessConversionData(const AppsFlyerInstallData& a_data);
  void ProcessAnyDeepLinks();
  void ProcessDeepLinkURL(const std::string& a_url);
  void RateTheGame(float a_waitSeconds);
  void SendSMS(const std::string& a_mobileNum, const std::string& a_message);
  void SendEmail(const std::string& a_recipient, const std::string& a_subject, const std::string& a_message);
  static std::string EscapeEmailURL(const std::string& a_url);
  void SendFBAppRequest(const std::string& a_message, const std::string& a_title, InviteFilter a_types);
  void OpenCSTicket();
  void ToggleCSRCommandWindow();
  std::string TestJSON();

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  class Port;  // implements the simulation's ports
  static void SetPortInstalled(bool a_installed);

  Routine InitializeGameDataInternal();
  void ReloadAfterSuspension();
  void ReloadIfStuck();
  Routine ReloadWhenIdleCR();
  void OnClosedCSTicket(bool a_errorOccurred);
  void OnNewOperationsMessage(const std::string& a_operationsmessage);

  static Ref<QorvSimClient> s_instance;
  static inline bool s_hasInstance = false;
  static inline bool s_csrEnabled = false;
  static inline bool s_forceReset = false;

  // Set by the .tree file.
  int32_t m_connectionRetryTime = 45;  // seconds
  Ref<QorvUISettings> m_uiSettings;
  Ref<GameDataContainer> m_gameDataContainer;
  Ref<qorv::RankSettings> m_rankSettings;
  Ref<qorv::CrystalSettings> m_crystalSettings;
  Ref<qorv::TokenSettings> m_tokenSettings;
  Ref<qorv::ResourceSettings> m_resourceSettings;
  Ref<qorv::LocSettings> m_locSettings;
  Ref<qorv::DeepLinkSettings> m_deepLinkSettings;
  Ref<StatBlockData> m_statSettings;
  Ref<qorv::PVPMessageSettings> m_pvpMessageSettings;
  int32_t m_accountsDialogTID = 0;
  int32_t m_linkAccountDialogTID = 0;
  Ref<LocalizationText> m_corruptPlayerDataMsg;
  Ref<LocalizationText> m_failedToLoadPlayerDataMsg;
  Ref<LocalizationText> m_serverConnectErrorMsg;
  Ref<LocalizationText> m_waitingForInternet;
  Ref<LocalizationText> m_csTicketButtonText;
  Ref<LocalizationText> m_felderwynOpsMsgTitle;
  int32_t m_MaxUsersPerChatChannel = 50;
  int32_t m_ChatChannelCacheSize = 150;
  int32_t m_LoginFacebookPromptRate = 5;

  Ref<GameInstance> m_game;
  std::vector<CallAfterStartupDelegate> m_afterStartupDelegates;
  Ref<StageFlowMachine> m_startupStageFlowMachine;
  bool m_justOpened = true;                                          // deep links are only processed once
  std::vector<Ref<ServerShared::EventData>> m_pendingMissionEvents;  // waiting until the player's data is loaded
  bool m_suspending = false;
  double m_lastFrame;             // by Clock::Real()
  uint32_t m_handledErrors = 0;   // the value of ReportedErrors() when the player last was not waiting
  float m_secondsSinceError = 0;  // while the player is waiting
  Connectivity::ConnectionStrength m_lastConnectionStrength = Connectivity::ConnectionStrength::Strong;
  ReachabilityStatus m_lastReachabilityStatus = ReachabilityStatus::No_Connection;
};

}  // namespace qorv
