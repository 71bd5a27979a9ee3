// When the live events run, and who leads in them. content/server/Events.json says both; the control address starts
// single events out of their turn.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"
#include "server/Player.h"

namespace qorv {

class GameServer;
class WorldEventList;

class EventCalendar {
 public:
  struct Window {
    std::string event;
    DateTime start;
    DateTime end;
    DateTime graceEnd;
    bool isRanked = false;

    std::string Board() const;  // the name of its leaderboard
  };

  explicit EventCalendar(GameServer& a_server);

  // Until the end of the grace period this window takes the place of those of the calendar.
  void Start(const std::string& a_event, TimeSpan a_length, TimeSpan a_grace);

  // Of each event the window that runs, its grace period included, and the next one.
  const std::vector<Window>& Windows() const { return m_windows; }
  Ref<WorldEventList> ForModel() const;
  Json ForClient() const;  // as the service of world events lists them

  // With everybody who takes part, and some who are always there; the last one has no points.
  static bool IsBoard(const std::string& a_name);
  Json Ranks(const std::string& a_board) const;
  // On the board of an event that is over, also when its window is no longer listed; 0: he is not there. Who comes
  // first after the grace period settles it for all, because players forget the event from then on.
  int32_t LastRank(const Window& a_window, const std::string& a_handle) const;
  // Those who are always there. They have no town, unless they live on the server.
  std::vector<Player> Raiders() const;

 private:
  void Add(const Json& a_entry);
  Json Ranks(const Window& a_window) const;

  GameServer& m_server;
  const DateTime m_now;
  const Json m_content;
  std::vector<Window> m_windows;
};

}  // namespace qorv
