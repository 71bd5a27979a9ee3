// Reordering, sizing and random choice for lists. The randomness here is for presentation: it differs from run to run,
// and nothing that must replay identically may use it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "foundation/Errors.h"
#include "foundation/collections/Present.h"

namespace qorv {

class List_Extension {
 public:
  // A copy with the two elements exchanged; the list itself stays as it is.
  template <class T>
  static std::vector<T> Swap(const std::vector<T>& a_list, int32_t index1, int32_t index2) {
    if (!IsIndex(a_list, index1) || !IsIndex(a_list, index2)) throw IndexOutOfRange("No such element to swap.");
    std::vector<T> result = a_list;
    std::swap(result[index1], result[index2]);
    return result;
  }

  // A live view that cannot change the list.
  template <class L>
  static const auto* ReadOnlyOrNull(const L& a_list) {
    return Present(a_list);
  }

  // Nothing happens for an index outside of the list.
  template <class T>
  static void MoveToBack(std::vector<T>& a_list, int32_t index) {
    if (IsIndex(a_list, index)) std::rotate(a_list.begin() + index, a_list.begin() + index + 1, a_list.end());
  }
  template <class T>
  static void MoveToFront(std::vector<T>& a_list, int32_t index) {
    if (IsIndex(a_list, index)) std::rotate(a_list.begin(), a_list.begin() + index, a_list.begin() + index + 1);
  }

  // Drops elements from the end, or adds new ones (of references: to new objects).
  template <class L>
  static void Resize(L&& a_list, size_t size) {
    auto* list = Present(a_list);
    if (!list) return;
    if (list->size() > size) list->erase(list->begin() + size, list->end());
    list->reserve(size);
    while (list->size() < size) list->push_back(NewElement<ElementOf<L>>());
  }
  template <class L>
  static void Resize(L&& a_list, size_t size, const ElementOf<L>& a_value) {
    if (auto* list = Present(a_list)) list->resize(size, a_value);
  }

  template <class T>
  static void Shuffle(std::vector<T>& a_list) {
    for (int32_t n = static_cast<int32_t>(a_list.size()); n > 1;) {
      const int32_t k = NextRandom(n);
      --n;
      std::swap(a_list[k], a_list[n]);
    }
  }

  // One of the matching elements, each as likely as the others; the default value when there is none. The predicate is
  // asked more than once for an element.
  template <class T, class P>
  static T SelectRandom(const std::vector<T>& a_list, const P& a_predicate) {
    const auto count = static_cast<int32_t>(std::count_if(a_list.begin(), a_list.end(), std::ref(a_predicate)));
    if (count == 0) return {};
    int32_t left = NextRandom(count);
    for (const T& element : a_list) {
      if (a_predicate(element) && left-- == 0) return element;
    }
    return {};
  }

 private:
  template <class T>
  static bool IsIndex(const std::vector<T>& a_list, int32_t a_index) {
    return a_index >= 0 && static_cast<size_t>(a_index) < a_list.size();
  }
  // From 0 up to the limit, which is not included.
  static int32_t NextRandom(int32_t a_limit);
};

class ListHelper {
 public:
  // Removes in constant time: the last element takes the place of the removed one.
  template <class T>
  static void RemoveSwap(std::vector<T>& a_list, int32_t index) {
    if (index < 0 || static_cast<size_t>(index) >= a_list.size()) throw IndexOutOfRange("No such element to remove.");
    if (static_cast<size_t>(index) + 1 < a_list.size()) a_list[index] = std::move(a_list.back());
    a_list.pop_back();
  }
};

}  // namespace qorv
