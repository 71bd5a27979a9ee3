// Plans the town of somebody whom nobody plays, as a player of his level would have built it: walls around what counts,
// towers beside it, houses in rows along the streets. His name decides how it looks, his trophies how strong it is;
// both together always give the same town.
//
//   const TownPicture town(TownPlan("Hilda", 4, 2059).Draw());
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/json/Json.h"

namespace qorv {

class TownPlan {
 public:
  TownPlan(std::string a_name, int32_t a_level, int32_t a_trophies);
  explicit TownPlan(const Json& a_neighbour);  // as content/server/Neighbours.json has him

  const std::string& Name() const { return m_name; }
  int32_t Level() const { return m_level; }
  int32_t Trophies() const { return m_trophies; }
  const std::vector<int32_t>& Kinds() const { return m_kinds; }    // of his towers
  const std::vector<int32_t>& Towers() const { return m_towers; }  // each that stands there, by its kind
  int32_t LevelOf(int32_t a_tower) const;
  Json Draw() const;  // as TownPicture reads it

 private:
  std::string m_name;
  int32_t m_level, m_trophies;
  std::vector<int32_t> m_kinds, m_towers;
};

}  // namespace qorv
