// Random numbers for presentation: effects, delays, shuffled hints. Nothing that the result of a fight depends on may
// use them. They do not change the state of the simulation's generator. Thread-safe.
#pragma once

#include <cstdint>

namespace qorv {

class Chance {
 public:
  // A number from a_from up to, but not including, a_end. Returns a_from if a_end is not greater.
  static int Integer(int a_from, int a_end);
  // Uniformly distributed.
  static float Between(float a_from, float a_to);

  // For tests. By default the generator is seeded randomly, or with the environment variable QORV_SEED.
  static void Seed(uint64_t a_seed);
};

}  // namespace qorv
