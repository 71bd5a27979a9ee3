/*
 * Draws a point between 0 and the sum of the weights, then subtracts weights until it is used up.
 */
#include "simulation/game/SelectRandom.h"

#include "simulation/game/RandomManager.h"

namespace qorv {

int32_t SelectRandom<>::SelectRandomIndex(RandomManager& a_rnd, std::span<const int32_t> a_weights) {
  float total = 0;
  for (const int32_t weight : a_weights) total += static_cast<float>(weight);
  FixedValue left = a_rnd.NextFixed(FixedValue(), FixedValue(total));
  for (size_t i = 0; i < a_weights.size(); ++i) {
    // With weights 2, 0, 3 and a draw of 4, left becomes 2, 2, -1: index 2.
    left = left - a_weights[i];
    if (left <= FixedValue() && a_weights[i] != 0) return static_cast<int32_t>(i);
  }
  return -1;
}

}  // namespace qorv
