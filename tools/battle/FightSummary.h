// How the fights of one way of playing end, over many seeds.
//
//   const FightSummary fights = PlayOften(town, {}, {1, 3}, 1, 20);  // by a thoughtful player with units 1 and 3
#pragma once

#include <cstdint>
#include <vector>

#include "battle/Battle.h"
#include "battle/ScriptedAttacker.h"

namespace qorv {

class TownPicture;

struct FightSummary {
  int32_t won = 0;   // of a hundred
  double stars = 0;  // the mean, as all that follows
  int32_t seconds = 0;
  int32_t losses = 0;  // of a hundred units sent
  double powers = 0;   // used
  double towers = 0;   // felled

  FightSummary& operator+=(const FightSummary& a_other);
  FightSummary operator/(int32_t a_count) const;
};

FightSummary PlayOften(const TownPicture& a_town, const WayOfPlaying& a_way, const std::vector<int32_t>& a_army,
                       int32_t a_level, int32_t a_fights, Battle::Place a_place = Battle::Place::Point);

// A town hall between two towers of one kind; without one, behind two rows of walls. Shows who is good against what.
TownPicture TrialTown(int32_t a_tower);

}  // namespace qorv
