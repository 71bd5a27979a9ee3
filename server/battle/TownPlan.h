// Generates the town of a simulated player as a real one of his level could have built it: walls and towers protect the
// important buildings, and houses stand in rows along the streets. The name determines the layout and the trophies
// determine the strength, so that the same values always give the same town.
//
//   const TownDefinition town(TownPlan("Hilda", 4, 2059).Draw());
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/json/Json.h"

namespace qorv {

class TownPlan {
 public:
  TownPlan(std::string a_name, int32_t a_level, int32_t a_trophies);
  explicit TownPlan(const Json& a_neighbour);  // an entry of content/server/Neighbours.json

  const std::string& Name() const { return m_name; }
  int32_t Level() const { return m_level; }
  int32_t Trophies() const { return m_trophies; }
  const std::vector<int32_t>& Kinds() const { return m_kinds; }    // template ids of the kinds of towers
  const std::vector<int32_t>& Towers() const { return m_towers; }  // template id of each tower in the town
  int32_t LevelOf(int32_t a_tower) const;
  Json Draw() const;  // in the format that TownDefinition reads

 private:
  std::string m_name;
  int32_t m_level, m_trophies;
  std::vector<int32_t> m_kinds, m_towers;
};

}  // namespace qorv
