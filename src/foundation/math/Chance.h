// Random numbers for what is only seen or heard: effects, waits, shuffled hints. The simulation never draws from here,
// and nothing here touches its generator. Safe from any thread.
#pragma once

#include <cstdint>

namespace qorv {

class Chance {
 public:
  // From a_from up to, but not including, a_end; a_from when there is nothing between them.
  static int Whole(int a_from, int a_end);
  // Between both, evenly.
  static float Between(float a_from, float a_to);

  static void Seed(uint64_t a_seed);  // for tests; otherwise every start of the program draws its own numbers
};

}  // namespace qorv
