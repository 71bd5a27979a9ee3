// Reads the list of world events again whenever a window opens or closes, and at least every 10 minutes. Stores the
// leaderboards of the windows, and reports to the game server which of the player's scores have changed.
// QorvEventRequestManager starts it and receives every list.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class EventLeaderboard;
class LeaderboardInstanceData;
class WorldEvent;

class WorldEventClient : public MonoSingleton<WorldEventClient> {
  QORV_TYPE(WorldEventClient, MonoSingleton<WorldEventClient>)
 public:
  static constexpr const char* c_serviceName = "WorldEventService";
  static constexpr int32_t m_maxRefreshTimeInSeconds = 600;

  using Events = std::vector<Ref<WorldEvent>>;
  using Scores = std::vector<Ref<LeaderboardInstanceData>>;
  // Arguments: whether the service has answered, its list (null without an answer), and the scores that were uploaded
  // before the list was read (null if there was no upload).
  using ReceivedWorldEventCallback = std::function<void(bool, const Events*, const Scores*)>;

  void Init(ReceivedWorldEventCallback a_callback);  // reads the list at once
  void Stop();                                       // until the next Init
  void Pause() { m_isPaused = true; }                // delays the scheduled reads of the list
  void Resume() { m_isPaused = false; }

  // All scores of one frame are uploaded together.
  void ReportNewTaskProgress(Ref<LeaderboardInstanceData> a_score);
  // The leaderboard of the window that ends at this time; may return null.
  Ref<EventLeaderboard> GetLeaderboard(const std::string& a_eventName, const DateTime& a_activeEndTime) const;
  void UpdateLeaderboards(const Events& a_events);
  bool HasLeaderboards() const { return !m_leaderboardMap.empty(); }
  // Whether scores are being uploaded or the leaderboards are being read.
  bool IsUpdatingLeaderboards() const { return m_isRefreshing || m_worldTaskProgressUploader.Running(); }
  const DateTime& LeaderboardsTime() const { return m_leaderboardsTime; }  // when they were last read

  static Event<> OnLeaderboardsUpdated;

  void CSRForceRequestUpdate() { Start(RequestWorldEventsCR(false)); }
  void CSRUpdateEventProgress(const std::string& a_eventName, int32_t a_count);

  bool DestroyGameObjectOnQuit() const override { return false; }

 private:
  Routine RequestWorldEventsCR(bool a_leaderboardsUpdated);
  void ScheduleNextUpdate();
  Routine UpdateWorldEventListCR(int32_t a_seconds);
  void TryUploadWorldEventTasks();
  Routine UploadWorldEventTasksCR();

  Events m_worldEventList;
  bool m_isRefreshing = false;
  RoutineHandle m_updateScheduler;
  ReceivedWorldEventCallback m_worldListUpdatedCallback;
  bool m_isPaused = false;
  bool m_isStopped = false;
  Scores m_pendingWorldTaskProgress;
  RoutineHandle m_worldTaskProgressUploader;
  // By event name and end of the window.
  std::map<std::pair<std::string, DateTime>, Ref<EventLeaderboard>> m_leaderboardMap;
  DateTime m_leaderboardsTime;
  Scores m_leaderboardsUpdated;  // uploaded, but not yet reported to the callback
};

}  // namespace qorv
