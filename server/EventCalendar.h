// The schedule and the leaderboards of the live events, defined in content/server/Events.json. Tests can start events
// at any time through the control address.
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

    std::string Board() const;  // name of its leaderboard
  };

  explicit EventCalendar(GameServer& a_server);

  // Starts the event now. Until its grace period ends, this replaces the scheduled windows.
  void Start(const std::string& a_event, TimeSpan a_length, TimeSpan a_grace);

  // For each event, the current window, which includes its grace period, and the next one.
  const std::vector<Window>& Windows() const { return m_windows; }
  Ref<WorldEventList> ForModel() const;
  Json ForClient() const;  // in the format of the world event service

  // A board contains all participants and some simulated ones; the last one has no points.
  static bool IsBoard(const std::string& a_name);
  Json Ranks(const std::string& a_board) const;
  // Returns the player's final rank, even if the event is no longer listed; 0: he did not take part. Must only be
  // called after the grace period, or if the event was cancelled: the first call stores the ranks of all players,
  // because their records lose the event afterwards.
  int32_t FinalRank(const Window& a_window, const std::string& a_handle) const;
  // Deletes the final ranks of running events, which were stored if an event was cancelled and then scheduled again.
  void ResetFinalRanks() const;
  // The simulated participants. They have no town, unless they are also neighbours.
  std::vector<Player> SimulatedParticipants() const;

 private:
  void Add(const Json& a_entry);
  Json Ranks(const Window& a_window) const;

  GameServer& m_server;
  const DateTime m_now;
  const Json m_content;
  std::vector<Window> m_windows;
};

}  // namespace qorv
