// A town as drawn by its designer in `content/towns`: 32 lines of 32 characters, with the north at the top.
//
//   { "name": "Hamlet", "id": 5001, "region": 1, "level": 1, "rules": 1,
//     "legend": {"T": {"building": 1201, "star": 1}, "h": {"building": 1}, "r": {"tower": 1101},
//                "b": {"unit": 1, "count": 4, "wander": true}},
//     "zones": {"North": [0, 0, 32, 4]},
//     "ring": [[4, 4, 8, 2]], "newcomers": true,
//     "lent": {"units": [1, 4], "level": 5}, "camera": [12, 8, 430],
//     "films": {"intro": 7033301, "won": 7033302, "actors": {"Guest": 3}},
//     "idea": "The gate is a trap.", "attackers": {"units": [1, 3], "level": 1},
//     "map": ["................................", ...] }
//
// In the map, "." is open ground, "=" a road, "#" a wall and "+" a gate. A building shows its character on each of its
// tiles.
//
//   zones      where attackers can deploy units from the start: first column, first line, columns, lines
//   ring       zones that open when a star building near them is destroyed
//   newcomers  true if the town can be won without any plan
//   lent       units that replace the attacker's own
//   camera     initial view: column, line and distance
//   idea, attackers  for tests and designers: the plan of the town, and the army that a player has by then
//
// Used to create the layout of a point of interest, its content file, and the record of a player's town.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"

namespace qorv {

class POIData;

class TownDefinition {
 public:
  // Loads a file from `towns` in the content folder. The templates of buildings and units must be loaded. Throws if the
  // file is invalid, with the position of the error.
  static TownDefinition Load(const std::string& a_content, const std::string& a_name);
  explicit TownDefinition(const Json& a_definition);
  static std::vector<std::string> Names(const std::string& a_content);  // the names of all towns
  TownDefinition(const TownDefinition& a_copy);                         // shares the layout
  ~TownDefinition();

  const std::string& Name() const { return m_name; }
  POIData& Layout() const;
  const std::string& Idea() const { return m_idea; }
  const std::vector<int32_t>& Attackers() const { return m_attackers; }  // template ids of units
  int32_t AttackersLevel() const { return m_attackersLevel; }
  bool IsForNewcomers() const { return m_isForNewcomers; }

  // Returns the content file of the point of interest. A town without "id" is only used for players.
  bool IsPoint() const { return m_id != 0; }
  std::string PointFile() const;
  static std::string PointPath(const std::string& a_name) { return "/resources/POIs/" + a_name + ".data"; }
  // Returns the town's record as the game server sends it. Roads and gates are created when it is loaded.
  Json PlayerTown() const;

 private:
  std::string m_name;
  int32_t m_id = 0;
  Ref<POIData> m_layout;
  std::string m_idea;
  std::vector<int32_t> m_attackers;
  int32_t m_attackersLevel = 1;
  bool m_isForNewcomers = false;
};

}  // namespace qorv
