// The one sort of everything that battles depend on: equal elements keep their order, and the same input gives the same
// order in every build. It also survives comparisons that run in a circle or answer at random, on which the standard
// sorts may crash.
#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <type_traits>
#include <vector>

namespace qorv {

// a_compare(a, b) is negative when a comes first, positive when b does, and 0 when neither has to.
template <class T, class Compare>
void StableSort(std::vector<T>& a_list, Compare&& a_compare) {
  static_assert(!std::is_same_v<std::invoke_result_t<Compare&, T&, T&>, bool>,
                "answers which of two is first, not yes");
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
