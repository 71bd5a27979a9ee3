// What levels of the town bring to its editor. The summary of a level-up shows it, and the editor when it is opened for
// the first time after it.
#pragma once

#include <cstdint>

namespace qorv {

struct LevelGains {
  int32_t towerSlots = 0;
  int32_t wallPieces = 0;
  int32_t buildings = 0;
  int32_t buildingHealth = 0;  // in percent
  int32_t towerZones = 0;
  int32_t towerPoints = 0;
  int32_t constructionPoints = 0;

  // Above a_from, up to and with a_to. Levels that the content lacks bring nothing.
  static LevelGains Between(int32_t a_from, int32_t a_to);
};

}  // namespace qorv
