// The complete state of a battle between two ticks, to compare a replay with its battle. The checksum is fast; the text
// shows what differs.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class GameInstance;

uint64_t BattleChecksum(const GameInstance& a_game);
std::string DescribeBattle(const GameInstance& a_game);  // one line for the battle and for each building and unit

// Returns the checksum `a_sum` extended by a number.
constexpr uint64_t CombineChecksums(uint64_t a_sum, uint64_t a_number) {
  const uint64_t mixed = (a_sum ^ a_number) * 0x9E3779B97F4A7C15;
  return mixed ^ mixed >> 32;
}

}  // namespace qorv
