// The results of one strategy, averaged over many seeds.
//
//   const FightAverages fights = SimulateFights(town, {}, {1, 3}, 1, 20);  // default strategy, units 1 and 3
#pragma once

#include <cstdint>
#include <vector>

#include "server/battle/Battle.h"
#include "server/battle/ScriptedAttacker.h"

namespace qorv {

class TownDefinition;

struct FightAverages {
  int32_t won = 0;   // percent of the fights
  double stars = 0;  // average; the same applies to all values below
  int32_t seconds = 0;
  int32_t losses = 0;  // percent of the deployed units
  double powers = 0;   // number of powers used
  double towers = 0;   // number of towers destroyed

  FightAverages& operator+=(const FightAverages& a_other);
  FightAverages operator/(int32_t a_count) const;
};

FightAverages SimulateFights(const TownDefinition& a_town, const AttackStrategy& a_strategy,
                             const std::vector<int32_t>& a_army, int32_t a_level, int32_t a_fights,
                             Battle::Place a_place = Battle::Place::Point);

// Returns a test town with a town hall between two towers of this kind, or behind two rows of walls if `a_tower` is 0.
// Used to compare units.
TownDefinition CreateTestTown(int32_t a_tower);

}  // namespace qorv
