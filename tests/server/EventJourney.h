// A player with access to live events and a strong army. Tests start the events that they need.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "simulation/world/events/QorvEventData.h"
#include "tests/server/Journey.h"

namespace qorv {

struct EventJourney : Journey {
  static constexpr int32_t c_hour = 3600;

  // `a_edits` are further changes to the player's record.
  explicit EventJourney(std::vector<Edit> a_edits = {});

  // Starts events that last one hour, followed by one hour in which rewards can be collected.
  void StartEvents(std::initializer_list<const char*> a_events) const;
  static void Sync();
  // Waits until all requests are answered and all animations have ended.
  static void WaitUntilIdle();
  // Advances the server's clock, and waits until the client has the new time.
  void AdvanceServer(int32_t a_seconds) const;

  static QorvEventData& Events();
  static int32_t Gold();
  int32_t GoldOnServer() const;
  // Opens the events screen from the town.
  static TestScreen OpenEvents();
  // Presses a button that must send no request, because the town is about to change.
  static void PressWithoutRequest(const TestScreen& a_screen, const std::string& a_button);
};

}  // namespace qorv
