// Keeps the player's live events in sync with the game server. When an instance ends or a new one is due, it requests
// the server's data, which replaces the player's. Only the server decides which instances exist. At the daily reset, it
// requests the time of the next one and resets the daily limits of markets. The current player has one manager, which
// is paused during scouting and combat.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/routines/Routine.h"
#include "net/ServerActionManager.h"
#include "simulation/world/events/WorldEventClient.h"

namespace qorv {

class PlayerData;
class QorvEventData;
class QorvEventInstance;
class QorvTime;

class QorvEventRequestManager : public Object {
  QORV_TYPE(QorvEventRequestManager, Object)
 public:
  enum class EventRequestSyncType : int32_t { None, WorldEvents, MissionEvents, WorldAndMission };  // bit flags
  static constexpr const char* c_marketEventLimitResetListener = "MarketEventLimitReset";
  static constexpr const char* c_delayedSyncRequest = "QorvEventDelayedSyncRequest";

  QorvEventRequestManager() = default;
  ~QorvEventRequestManager() override;

  // Only one manager runs at a time: starting one stops the previous one.
  void StartAllQorvEventSyncListeners(Ref<PlayerData> a_playerData);
  void CancelAllQorvEventSyncListeners();
  bool IsStarted() const { return m_playerData != nullptr; }
  void PauseEventRequests();
  void ResumeEventRequests();

  // All requests of one frame are sent as a single sync, and so are all requests made during a pause.
  void RegisterWorldEventSyncRequest() { RequestSync(EventRequestSyncType::WorldEvents); }
  void RegisterMissionEventSyncRequest() { RequestSync(EventRequestSyncType::MissionEvents); }
  bool RequiresWorldEventUpdate() const { return Has(EventRequestSyncType::WorldEvents); }
  bool RequiresAnyEventSync() const { return m_requestSyncType != EventRequestSyncType::None; }

  // --- Customer service ---
  void CSRRequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin, int32_t a_graceTimeInMin);
  void CSRRequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin, int32_t a_graceTimeInMin);
  void CSRForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days);

 private:
  bool Has(EventRequestSyncType a_type) const { return (int32_t(m_requestSyncType) & int32_t(a_type)) != 0; }
  // A request that the action manager dropped also counts as done.
  bool IsSending() const { return m_sendingRequest && !m_sendingRequest->IsDone(); }
  void RequestSync(EventRequestSyncType a_type);
  void RequestSyncEventData();
  static Routine DelayedSyncRequest(Ref<QorvEventRequestManager> a_self);
  void SendSyncEventDataRequest();
  void SyncExistingEventData(Ref<QorvEventData> a_newData);
  void HandleWorldEventListUpdated(const WorldEventClient::Events* a_eventsList,
                                   const WorldEventClient::Scores* a_leaderboardsUpdated);
  void UpdateLeaderboardStatus();
  void OnInitialTutorialComplete(int32_t a_tutorialID);

  // Waits for the end of the instance's grace period. There is one wait for each template.
  void StartListeningForEventEnd(const QorvEventInstance& a_event);
  static Routine WaitForEventEndTime(Ref<QorvEventRequestManager> a_self, DateTime a_end, std::string a_name);

  void ScheduleNextDailyResetListener();
  static Routine WaitForDailyReset(Ref<QorvEventRequestManager> a_self, QorvTime a_reset);

  // a_onDone is not called if the server refuses or if the manager has been cancelled in the meantime.
  void RequestInstance(const std::string& a_call, QVServiceClient::Form a_form,
                       std::function<void(Ref<QorvEventInstance>)> a_onDone);

  Ref<PlayerData> m_playerData;  // null unless started
  int32_t m_cancelCount = 0;     // identifies replies to requests from before a restart
  std::map<std::string, RoutineHandle> m_missionEventEndListeners;
  RoutineHandle m_marketLimitReset;
  RoutineHandle m_delayedSyncRequest;
  EventRequestSyncType m_requestSyncType = EventRequestSyncType::None;  // requested since the last sync
  bool m_canSendRequest = true;
  Ref<ServerActionManager::VTSRequest> m_sendingRequest;  // the latest sync
};
QORV_ENUM(QorvEventRequestManager::EventRequestSyncType)

}  // namespace qorv
