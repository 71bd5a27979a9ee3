// What the world map and the maps of regions share when they let meteors fall.
#pragma once

#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class MapPOIData;
class MeteorStrike;

struct Meteors {
  static bool MustWait();                        // something covers the map
  static std::vector<Ref<MapPOIData>> Active();  // of the player, in the order of his data
  static void Clear(std::vector<Ref<MeteorStrike>>& a_strikes);
};

}  // namespace qorv
