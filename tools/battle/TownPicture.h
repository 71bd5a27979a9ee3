// A town as its designer draws it, in `content/towns`: 32 lines of 32 signs, north first, as it is played.
//
//   { "name": "Hamlet", "id": 5001, "region": 1, "level": 1, "rules": 1,
//     "legend": {"T": {"building": 1201, "star": 1}, "h": {"building": 1}, "r": {"tower": 1101},
//                "b": {"unit": 1, "count": 4, "wander": true}},
//     "zones": {"North": [0, 0, 32, 4]},
//     "ring": [[4, 4, 8, 2]],
//     "map": ["................................", ...] }
//
// "." is open ground, "=" a road, "#" a wall, "+" a gate. A building shows its sign on each of its tiles. Zones are
// where attackers may place units from the start, those of the ring open when a star building near them falls: the
// first column, the first line, and so many columns and lines.
//
// From it come the layout of a point of interest, its content file, and the record of a player's town.
#pragma once

#include <string>
#include <string_view>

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
  TownPicture(const TownPicture& a_copy);  // with the same layout
  ~TownPicture();

  const std::string& Name() const { return m_name; }
  POIData& Layout() const;

  // The file that makes it a point of interest.
  std::string PointFile() const;
  static std::string PointPath(const std::string& a_name) { return "/resources/POIs/" + a_name + ".data"; }
  // The town of a player as the game server sends it; roads and gates come back when it is loaded.
  Json PlayerTown() const;

 private:
  std::string m_name;
  int32_t m_id = 0;
  Ref<POIData> m_layout;
};

}  // namespace qorv
