#include "foundation/math/Chance.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>

namespace qorv {
namespace {

TEST(Chance, StaysWithinItsBounds) {
  Chance::Seed(7);
  std::set<int> drawn;
  for (int i = 0; i < 200; ++i) {
    drawn.insert(Chance::Integer(-2, 3));
    float part = Chance::Between(-1, 1);
    ASSERT_TRUE(part >= -1 && part <= 1);
  }
  EXPECT_EQ(drawn, (std::set<int>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(Chance::Integer(5, 5), 5);
  Chance::Integer(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

TEST(Chance, RepeatsSequenceForSameSeed) {
  Chance::Seed(1);
  int first = Chance::Integer(0, 1'000'000);
  Chance::Seed(1);
  EXPECT_EQ(Chance::Integer(0, 1'000'000), first);
}

}  // namespace
}  // namespace qorv
