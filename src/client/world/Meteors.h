// Functions for meteors that are shared by the world map and the maps of regions.
#pragma once

#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class MapPOIData;
class MeteorStrike;

struct Meteors {
  static bool MustWait();                        // true while the loading screen or MeteorResetPopup is shown
  static std::vector<Ref<MapPOIData>> Active();  // the player's active meteors, in the order of the data
  static bool AreDue();                          // true until the server has sent new ones
  static void Clear(std::vector<Ref<MeteorStrike>>& a_strikes);
};

}  // namespace qorv
