// The gains for the town editor from one or more town levels. Shown by the summary of a level-up, by the editor when it
// is first opened afterwards, and by the list of town levels.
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

  // Returns the gains of the levels after a_from, up to and including a_to. Levels missing from the content count as 0.
  static LevelGains Between(int32_t a_from, int32_t a_to);
};

}  // namespace qorv
