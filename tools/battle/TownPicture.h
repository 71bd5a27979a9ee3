// A town as its designer draws it, in `content/towns`: 32 lines of 32 signs, north first, as it is played.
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
// "." is open ground, "=" a road, "#" a wall, "+" a gate. A building shows its sign on each of its tiles. Zones are
// where attackers may place units from the start, those of the ring open when a star building near them falls: the
// first column, the first line, and so many columns and lines. The idea of the town, and what a player owns who comes
// to it, are for tests and designers. Lent units fight in place of the attacker's own. The camera begins over that
// column and line, from so far away. A town for newcomers is won without a thought.
//
// From it come the layout of a point of interest, its content file, and the record of a player's town.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"

namespace qorv {

class POIData;

class TownPicture {
 public:
  // Of `towns` in the content folder. The kinds of buildings and units have to be loaded. Throws when something is
  // wrong with the picture, and says where.
  static TownPicture Load(const std::string& a_content, const std::string& a_name);
  explicit TownPicture(const Json& a_picture);
  static std::vector<std::string> Names(const std::string& a_content);  // of all that there are
  TownPicture(const TownPicture& a_copy);                               // with the same layout
  ~TownPicture();

  const std::string& Name() const { return m_name; }
  POIData& Layout() const;
  const std::string& Idea() const { return m_idea; }
  const std::vector<int32_t>& Attackers() const { return m_attackers; }  // the template ids of units
  int32_t AttackersLevel() const { return m_attackersLevel; }
  bool IsForNewcomers() const { return m_isForNewcomers; }

  // The file that makes it a point of interest. Towns without "id" are of players alone.
  bool IsPoint() const { return m_id != 0; }
  std::string PointFile() const;
  static std::string PointPath(const std::string& a_name) { return "/resources/POIs/" + a_name + ".data"; }
  // The town of a player as the game server sends it; roads and gates come back when it is loaded.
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
