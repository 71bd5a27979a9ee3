// All that decides how a battle goes on, as it stands between two ticks. Replays compare it tick by tick: the checksum
// is quick, the text then tells what differs.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class GameInstance;

uint64_t BattleChecksum(const GameInstance& a_game);
std::string DescribeBattle(const GameInstance& a_game);  // a line for the battle, each building and each unit

// Joins a number to a checksum.
constexpr uint64_t JoinChecksum(uint64_t a_sum, uint64_t a_number) {
  const uint64_t mixed = (a_sum ^ a_number) * 0x9E3779B97F4A7C15;
  return mixed ^ mixed >> 32;
}

}  // namespace qorv
