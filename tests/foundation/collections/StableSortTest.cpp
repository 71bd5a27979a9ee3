/*
 * Checks that StableSort keeps equal elements in order and loses none, even when the comparison
 * contradicts itself.
 */
#include "foundation/collections/StableSort.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>

namespace qorv {
namespace {

TEST(StableSort, KeepsOrderOfEqualElements) {
  std::mt19937 random(7);
  for (size_t size = 0; size < 70; ++size) {
    std::vector<std::pair<int, int>> list;
    // The second number is the original position. Sorting whole pairs therefore gives the one
    // stable order by the first number.
    for (size_t i = 0; i < size; ++i) list.emplace_back(random() % 5, i);
    auto expected = list;
    std::ranges::sort(expected);
    StableSort(list, [](const auto& a, const auto& b) { return a.first - b.first; });
    EXPECT_EQ(list, expected);
  }
}

// Units compare targets by rules that can be circular (a before b before c before a).
TEST(StableSort, KeepsAllElementsWithInconsistentComparison) {
  std::mt19937 random(7);
  std::vector<std::unique_ptr<int>> list;
  for (int i = 0; i < 1000; ++i) list.push_back(std::make_unique<int>(i));
  // The answers are random, so no order can be expected. Each pointer must still exist exactly
  // once: a lost one would be null or leave a gap in 0 to 999.
  StableSort(list, [&](const auto&, const auto&) { return static_cast<int>(random() % 3) - 1; });
  std::vector<int> values;
  for (const auto& element : list) values.push_back(*element);
  std::ranges::sort(values);
  for (int i = 0; i < 1000; ++i) ASSERT_EQ(values[i], i);
}

}  // namespace
}  // namespace qorv
