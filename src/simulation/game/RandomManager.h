// The random number generator for towns, battles and loot: a 64-bit Mersenne Twister. The game server draws the same
// numbers, so only the game's logic may use it, always in the same order. Visual effects use another generator.
#pragma once

#include <cstdint>
#include <random>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class MersenneTwister {
 public:
  explicit MersenneTwister(uint64_t a_seed) : m_engine(a_seed) {}
  void seed_mt(uint64_t a_seed) { m_engine.seed(a_seed); }
  uint64_t extract_number() { return m_engine(); }

 private:
  std::mt19937_64 m_engine;
};

class RandomManager : public Object {
  QORV_TYPE(RandomManager, Object)
 public:
  RandomManager() : m_rng(1) {}

  // Restarts the sequence with that seed.
  void ResetSequence(int32_t a_seed);
  // Returns a number from a_min (inclusive) to a_max (exclusive). Returns a_min without drawing if the range is empty.
  int32_t NextInt(int32_t a_min, int32_t a_max);
  // Returns a number from a_min to a_max, both inclusive. Always draws once.
  FixedValue NextFixed(FixedValue a_min, FixedValue a_max);

  int32_t Seed = 1;

 private:
  MersenneTwister m_rng;
};

}  // namespace qorv
