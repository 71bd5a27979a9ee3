// A player with access to live events, and a strong army for them. Tests say which events run, whatever the day.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "server/Journey.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

struct EventJourney : Journey {
  static constexpr int32_t c_hour = 3600;

  // More edits of the player's record.
  explicit EventJourney(std::vector<Edit> a_edits = {});

  // For an hour, and an hour of grace.
  void Begin(std::initializer_list<const char*> a_events) const;
  static void Sync();
  // Until everything has been answered, and nothing moves.
  static void Rest();
  // Until the client has the new time, too.
  void PassOnServer(int32_t a_seconds) const;

  static QorvEventData& Events();
  static int32_t Gold();
  int32_t GoldOnServer() const;
  // The screen of events, from the town.
  static TestScreen OpenEvents();
  // While his town is about to change nobody asks the server.
  static void PressInVain(const TestScreen& a_screen, const std::string& a_button);
};

}  // namespace qorv
