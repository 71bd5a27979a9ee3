// The one source of chance in towns, battles and loot: a 64-bit Mersenne Twister whose draws are the same on the game
// server. Draw from it at fixed places only; what is merely shown uses another generator.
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

  // Begins the sequence of that seed.
  void ResetSequence(int32_t a_seed);
  // At least a_min and below a_max. Equal or exchanged ends give a_min and draw nothing.
  int32_t NextInt(int32_t a_min, int32_t a_max);
  // Between both ends, which can be reached. Always draws once.
  FixedValue NextFixed(FixedValue a_min, FixedValue a_max);

  int32_t Seed = 1;

 private:
  MersenneTwister m_rng;
};

}  // namespace qorv
