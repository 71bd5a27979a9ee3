// What a player owns, by the names that the server has for it: "GOLD", "TP", "DUST", "crystals", "tokens of 3". It must
// be the same in the game and on the server, and the counters around the town tell no other sums.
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
  // Where they differ, in words; empty when all agree.
  static std::string Faults(const Json& a_record);
  static std::string Faults(const Amounts& a_expected, const Amounts& a_found);
  // Of the counters that are shown: what he owns, level, experience, trophies.
  static std::string FaultsOnScreen();
};

}  // namespace qorv
