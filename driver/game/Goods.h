// What a player owns, by the names in the server's record: "GOLD", "TP", "DUST", "crystals", "tokens of 3". The game,
// the server and the counters on the screen must have the same amounts.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/json/Json.h"

namespace qorv {

struct Goods {
  using Amounts = std::map<std::string, int32_t>;

  static Amounts InGame();
  static Amounts OnServer(const Json& a_record);
  // Returns a description of all differences, or an empty string.
  static std::string Differences(const Json& a_record);
  static std::string Differences(const Amounts& a_expected, const Amounts& a_found);
  // Checks the visible counters of resources, level, experience and trophies.
  static std::string DifferencesOnScreen();
};

}  // namespace qorv
