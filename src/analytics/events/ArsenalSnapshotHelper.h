// What the player owns, as a text for the analytics.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class CitizenData;

struct ArsenalSnapshotHelper {
  static constexpr char DELIM = ',';
  static constexpr char SEPARATOR = '|';
  static constexpr int32_t ARTIFACT_SLOTS = 5;
  static constexpr int32_t NO_RARITY = 9;

  // "1203,7,87,29949|": the unit, its level, how good its crystals are in percent, and the rarity of each.
  static std::string SerializeArsenalUnits();
  static std::string SerializeUnit(const CitizenData& a_citizen, int32_t a_efficiency);
  static std::string SerializeArsenalTowers();  // "17,3|"
};

}  // namespace qorv
