// Where a player can be, and what he can wait for. One line of the table in Situations.cpp makes each disturbance
// happen there (DisturbancesTest).
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "server/ConsoleJourney.h"
#include "server/EventJourney.h"

namespace qorv {

struct Situation {
  std::string name;
  std::function<void(Journey&)> arrive;  // from the town
  // What the disturbance falls into, up to the finger's last touch, and the calls that follow it. Neither for a screen
  // that is only looked at.
  std::function<void()> act = nullptr;
  std::vector<std::string> calls = {};
  std::string without = "";  // disturbances with this in their names leave nothing of it to do

  static const std::vector<Situation>& All();
  friend void PrintTo(const Situation& a_situation, std::ostream* a_out) { *a_out << a_situation.name; }
};

// In the town, with a player who can do all that.
struct SituationJourney : ConsoleFile, EventJourney {
  SituationJourney();
};

}  // namespace qorv
