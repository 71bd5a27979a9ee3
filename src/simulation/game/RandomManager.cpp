#include "simulation/game/RandomManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RandomManager) {
  type.Namespace("QorvSim.Common");
}

void MersenneTwister::seed_mt(uint64_t a_seed) {
  MT[0] = a_seed;
  for (uint64_t i = 1; i < n; ++i) MT[i] = 6364136223846793005u * (MT[i - 1] ^ (MT[i - 1] >> 62)) + i;
  index = n;
}

void MersenneTwister::Twist() {
  constexpr uint64_t c_lower = 0x7FFFFFFF, c_m = 156;
  for (uint64_t i = 0; i < n; ++i) {
    const uint64_t x = (MT[i] & ~c_lower) | (MT[(i + 1) % n] & c_lower);
    MT[i] = MT[(i + c_m) % n] ^ (x >> 1) ^ (x & 1 ? 0xB5026F5AA96619E9u : 0);
  }
  index = 0;
}

uint64_t MersenneTwister::extract_number() {
  if (index >= n) Twist();
  uint64_t y = MT[index++];
  y ^= (y >> 29) & 0x5555555555555555u;
  y ^= (y << 17) & 0x71D67FFFEDA60000u;
  y ^= (y << 37) & 0xFFF7EEE000000000u;
  return y ^ (y >> 43);
}

void RandomManager::ResetSequence(int32_t a_seed) {
  Seed = a_seed;
  m_rng.seed_mt(static_cast<uint64_t>(int64_t{a_seed}));
}

int32_t RandomManager::NextInt(int32_t a_min, int32_t a_max) {
  if (a_min >= a_max) return a_min;
  const uint32_t range = static_cast<uint32_t>(a_max) - static_cast<uint32_t>(a_min);
  return static_cast<int32_t>(static_cast<uint32_t>(a_min) + static_cast<uint32_t>(m_rng.extract_number()) % range);
}

FixedValue RandomManager::NextFixed(FixedValue a_min, FixedValue a_max) {
  const auto draw = static_cast<double>(m_rng.extract_number() & 0x0FFFFFFF);
  return a_min + FixedValue(static_cast<float>(draw / 268435455.0)) * (a_max - a_min);
}

}  // namespace qorv
