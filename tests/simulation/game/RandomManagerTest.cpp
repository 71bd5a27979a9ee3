/*
 * Pins the random numbers for given seeds and the number of draws per call. Both matter, because
 * all draws come from one sequence and a surplus draw would change every later result.
 */
#include "simulation/game/RandomManager.h"

#include <gmock/gmock.h>

#include "simulation/game/SelectRandom.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(RandomManager, DrawsSameNumbersAsServer) {
  RandomManager random;
  // Braces evaluate their elements from left to right, which fixes the order of the draws.
  EXPECT_THAT((std::array{random.NextInt(0, 100), random.NextInt(0, 100), random.NextInt(0, 100)}),
              ElementsAre(56, 2, 50));
  const auto next = [&] { return random.NextFixed(FixedValue(), FixedValue::ONE).m_rawValue; };
  for (int round = 0; round < 2; ++round) {
    // Starts the sequence again, so both rounds must give equal numbers.
    random.ResetSequence(1);
    EXPECT_EQ(random.NextInt(7, 7), 7);  // does not draw
    EXPECT_THAT((std::array{next(), next(), next()}), ElementsAre(11682, 3172, 11161));
  }
  random.ResetSequence(1414);
  EXPECT_EQ(next(), 7094);  // 7093 if calculated in double precision only
  EXPECT_EQ(random.NextFixed(FixedValue::ONE, FixedValue::ONE), FixedValue::ONE);
  EXPECT_EQ(random.Seed, 1414);
}

TEST(SelectRandom, SelectsByWeight) {
  const struct {
    std::vector<int32_t> weights;
    std::vector<int32_t> chosen;
  } cases[] = {{{1, 2, 3}, {2, 1, 2, 2, 2}}, {{0, 5, 0, 5}, {3, 1, 3, 3, 3}}, {{0, 0}, {-1, -1}}, {{}, {-1}}};
  // Zero weights are never chosen. If nothing can be chosen the index is -1, but a number is drawn
  // all the same.
  for (const auto& [weights, chosen] : cases) {
    RandomManager random, other;
    for (const int32_t expected : chosen) {
      EXPECT_EQ(SelectRandom<>::SelectRandomIndex(random, weights), expected);
      // Unlike NextInt, NextFixed draws even if both limits are equal, so it can serve to count
      // along.
      other.NextFixed(FixedValue(), FixedValue());
    }
    EXPECT_EQ(random.NextInt(0, 1 << 30), other.NextInt(0, 1 << 30));  // both have drawn equally often
  }

  SelectRandomString texts;
  for (const char* option : {"a", "b", "a"}) texts.AddOption(option, 1);
  // Removes both entries with this text.
  texts.RemoveOption("a");
  RandomManager random;
  EXPECT_EQ(texts.Select(random), "b");
  texts.RemoveOption("b");
  EXPECT_EQ(texts.Select(random), "");
}

}  // namespace
}  // namespace qorv
