// Finds battles that do not replay to the same end. Town, army, places, times, powers and seed of a battle are drawn
// from its number; it is fought, played back from its record, and compared after every tick.
//
//   RandomBattles battles("content");
//   const uint64_t checksum = battles.Verify(17);  // the same on every machine and in every build
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "battle/TownPicture.h"

namespace qorv {

class RandomBattles {
 public:
  // The managers have to be there. Some battles take place in the authored towns, the others in drawn ones.
  explicit RandomBattles(const std::string& a_content);

  // Throws a BattleDifference when the replay goes another way than the battle.
  uint64_t Verify(int32_t a_number) const;
  // Breaks the battle or its replay off at some tick: ends it, goes to another town at once, or drops the whole game.
  // Nothing of it may stay behind, which the leak check tells at the end of the program.
  void BreakOff(int32_t a_number) const;

 private:
  std::vector<TownPicture> m_towns;
};

struct BattleDifference : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace qorv
