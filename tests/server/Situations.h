// The places that a player can be at, and the requests that he can wait for there. DisturbancesTest combines each line
// of the table in Situations.cpp with every disturbance.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tests/server/ConsoleJourney.h"
#include "tests/server/EventJourney.h"

namespace qorv {

struct Situation {
  std::string name;
  std::function<void(Journey&)> open;  // called in the town
  // `act` leads up to the player's last touch, which the disturbance interrupts; `calls` are the requests that follow.
  // Both are empty for a screen without an action.
  std::function<void()> act = nullptr;
  std::vector<std::string> calls = {};
  std::string skippedDisturbances =
      "";  // skips disturbances whose name contains this text, because they leave nothing to do

  static const std::vector<Situation>& All();
  friend void PrintTo(const Situation& a_situation, std::ostream* a_out) { *a_out << a_situation.name; }
};

// Starts in the town, with a player who can reach all situations.
struct SituationJourney : ConsoleFile, EventJourney {
  SituationJourney();
};

}  // namespace qorv
