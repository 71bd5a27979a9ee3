// A stable merge sort for everything that battles depend on: equal elements keep their order, and the same input gives
// the same result in every build. Inconsistent comparisons (circular or random) are harmless, while std::sort may crash
// on them.
#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <type_traits>
#include <vector>

namespace qorv {

// a_compare(a, b) returns a negative number if a belongs before b, a positive one if b belongs before a, else 0.
template <class T, class Compare>
void StableSort(std::vector<T>& a_list, Compare&& a_compare) {
  static_assert(!std::is_same_v<std::invoke_result_t<Compare&, T&, T&>, bool>,
                "a_compare must return a number, not a bool");
  std::vector<T> other;
  for (size_t run = 1; run < a_list.size(); run *= 2) {
    other.clear();
    other.reserve(a_list.size());
    for (size_t begin = 0; begin < a_list.size(); begin += 2 * run) {
      size_t left = begin;
      const size_t middle = std::min(begin + run, a_list.size());
      size_t right = middle;
      const size_t end = std::min(begin + 2 * run, a_list.size());
      while (left < middle && right < end) {
        const bool rightFirst = std::invoke(a_compare, a_list[left], a_list[right]) > 0;
        other.push_back(std::move(a_list[rightFirst ? right++ : left++]));
      }
      std::move(a_list.begin() + left, a_list.begin() + middle, std::back_inserter(other));
      std::move(a_list.begin() + right, a_list.begin() + end, std::back_inserter(other));
    }
    a_list.swap(other);
  }
}

}  // namespace qorv
