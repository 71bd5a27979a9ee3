/*
 * Turns 64-bit draws of one generator into integers and fixed-point values, so a result depends on
 * the seed and on all draws since the last reset.
 */
#include "simulation/game/RandomManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RandomManager) {
  type.Namespace("QorvSim.Common");
}

void RandomManager::ResetSequence(int32_t a_seed) {
  Seed = a_seed;
  m_rng.seed_mt(static_cast<uint64_t>(int64_t{a_seed}));
}

int32_t RandomManager::NextInt(int32_t a_min, int32_t a_max) {
  if (a_min >= a_max) return a_min;
  // Unsigned arithmetic holds ranges that overflow int32_t: from -2000000000 to 2000000000 it
  // gives 4000000000.
  const uint32_t range = static_cast<uint32_t>(a_max) - static_cast<uint32_t>(a_min);
  return static_cast<int32_t>(static_cast<uint32_t>(a_min) + static_cast<uint32_t>(m_rng.extract_number()) % range);
}

FixedValue RandomManager::NextFixed(FixedValue a_min, FixedValue a_max) {
  const auto draw = static_cast<double>(m_rng.extract_number() & 0x0FFFFFFF);
  return a_min + FixedValue(static_cast<float>(draw / 268435455.0)) * (a_max - a_min);
}

}  // namespace qorv
