// A series of time windows that the world event service publishes. If a live event is tied to a world event, each
// instance lasts for one window and ranks its players on the window's leaderboard.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class EventLeaderboard;
class Json;

class WorldEvent : public Object {
  QORV_TYPE(WorldEvent, Object)
 public:
  enum class EventStatus : int32_t { AVAILABLE, REDEMPTION_ONLY, ABORTED };

  class EventWindow : public Object {
    QORV_TYPE(EventWindow, Object)
   public:
    EventWindow();
    ~EventWindow() override;
    void LoadLeaderboard();
    bool LeaderboardLoaded() const { return m_leaderboardLoaded; }
    std::string ToString() const override;

    DateTime GMTStartTime;
    DateTime GMTEndTime;
    DateTime GMTGracePeriodEndTime;
    Ref<EventLeaderboard> Leaderboard;  // may be null

   private:
    bool m_leaderboardLoaded = false;
  };
  using Windows = std::vector<Ref<EventWindow>>;

  // Reads the service's list up to the first invalid entry. Also loads the scores of every leaderboard in it.
  static std::vector<Ref<WorldEvent>> ParseListEvents(const Json& a_response);
  static std::vector<Ref<WorldEvent>> ParseListEvents(const std::string& a_json);

  // The current window, including its grace period, or else the next one. Returns null after the last window.
  EventWindow* GetActiveOrNextEventWindow(const DateTime& a_utcNow) const;
  EventWindow* GetEventWindowWithEndTime(const DateTime& a_gmtEndTime) const;
  bool IsActive(const DateTime& a_now) const;  // during a window, but not in its grace period
  std::string ToString() const override;

  std::string EventName;  // used by templates and instances to refer to it
  std::string EventId;
  std::string Title;
  std::string Description;
  EventStatus Status = EventStatus::AVAILABLE;
  bool Active = false;
  int32_t CurrentWindowClosesSeconds = 0;
  int32_t NextWindowOpensSeconds = 0;
  Windows ActiveWindows;  // sorted by start time
};
QORV_ENUM(WorldEvent::EventStatus)

class WorldEventList : public Object {
  QORV_TYPE(WorldEventList, Object)
 public:
  WorldEventList() = default;
  explicit WorldEventList(std::vector<Ref<WorldEvent>> a_worldEvents) : m_worldEvents(std::move(a_worldEvents)) {}
  WorldEvent* GetWorldEvent(std::string_view a_name) const;  // null for an unknown or empty name

  std::vector<Ref<WorldEvent>> m_worldEvents;
};

}  // namespace qorv
