// Describes the player's units and towers as text for analytics events.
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

  // Returns a text such as "1203,7,87,29949|" for each unit: its template id, its level, the efficiency of its crystals
  // in percent, and the rarity of the crystal in each slot (9: none).
  static std::string SerializeArsenalUnits();
  static std::string SerializeUnit(const CitizenData& a_citizen, int32_t a_efficiency);
  static std::string SerializeArsenalTowers();  // a text such as "17,3|" for each tower: template id and level
};

}  // namespace qorv
