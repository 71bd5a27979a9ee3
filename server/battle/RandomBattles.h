// Finds battles whose replay has a different result. The town, army, positions, times, powers and seed of a battle are
// derived from its number. The battle is simulated, replayed from its record, and compared after every tick.
//
//   RandomBattles battles("content");
//   const uint64_t checksum = battles.Verify(17).checksum;  // the same on every machine and in every build
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "server/battle/TownDefinition.h"

namespace qorv {

class RandomBattles {
 public:
  // Requires Battle::StartManagers. Every fourth battle is at the next point of the map. The others use authored or
  // random towns, as a point or as a player's home.
  explicit RandomBattles(const std::string& a_content);

  struct Result {
    uint64_t checksum = 0;
    Json record;  // as the client sends it to the server; null if the server does not replay such a battle
    Json town;    // the attacked player's town; null at a point of interest
  };
  // Throws BattleDifference if the replay differs from the battle.
  Result Verify(int32_t a_number) const;
  // Passes the state of the battle after each tick to `a_print`, in the format of DescribeBattle.
  void Describe(int32_t a_number, const std::function<void(const std::string&)>& a_print) const;
  // Interrupts the battle or its replay at a random tick: ends it, shows another town at once, or destroys the whole
  // game. The leak check at the end of the program finds what was not released.
  void Interrupt(int32_t a_number) const;

 private:
  std::vector<TownDefinition> m_towns;
};

struct BattleDifference : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace qorv
