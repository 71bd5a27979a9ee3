// Reads the list of world events again whenever a window opens or closes, keeps the leaderboards of the windows, and
// tells the game server which scores of the player have changed. QorvEventRequestManager starts it and hears of every
// list.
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
  // Whether the service has answered, its list (none without an answer), and the scores that were uploaded before the
  // list was read (none when that was not why).
  using ReceivedWorldEventCallback = std::function<void(bool, const Events*, const Scores*)>;

  void Init(ReceivedWorldEventCallback a_callback);  // starts with a reading
  void Stop();                                       // until the next Init
  void Pause() { m_isPaused = true; }                // holds the scheduled readings
  void Resume() { m_isPaused = false; }

  // Goes up with all others of the frame.
  void ReportNewTaskProgress(Ref<LeaderboardInstanceData> a_score);
  // Of the window that ends then; may be none.
  Ref<EventLeaderboard> GetLeaderboard(const std::string& a_eventName, const DateTime& a_activeEndTime) const;
  void UpdateLeaderboards(const Events& a_events);
  bool HasLeaderboards() const { return !m_leaderboardMap.empty(); }
  // Whether scores are on their way to them, or they are being read.
  bool IsUpdatingLeaderboards() const { return m_isRefreshing || m_worldTaskProgressUploader.Running(); }
  const DateTime& LeaderboardsTime() const { return m_leaderboardsTime; }  // when they were read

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
  std::map<std::pair<std::string, DateTime>, Ref<EventLeaderboard>> m_leaderboardMap;  // by event and end
  DateTime m_leaderboardsTime;
  Scores m_leaderboardsUpdated;  // uploaded, and not yet said to the callback
};

}  // namespace qorv
