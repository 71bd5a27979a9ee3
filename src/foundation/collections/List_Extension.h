// Reordering, resizing and random choice for lists. The random numbers are for presentation only: they differ from run
// to run, so nothing that must replay identically may use them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "foundation/Errors.h"
#include "foundation/collections/PointerTo.h"
#include "foundation/math/Chance.h"

namespace qorv {

class List_Extension {
 public:
  // Returns a copy with the two elements exchanged. The list itself does not change.
  template <class T>
  static std::vector<T> Swap(const std::vector<T>& a_list, int32_t index1, int32_t index2) {
    if (!IsIndex(a_list, index1) || !IsIndex(a_list, index2)) throw IndexOutOfRange("No such element to swap.");
    std::vector<T> result = a_list;
    std::swap(result[index1], result[index2]);
    return result;
  }

  // A read-only view of the list, null for null. It shows later changes of the list.
  template <class L>
  static const auto* ReadOnlyOrNull(const L& a_list) {
    return PointerTo(a_list);
  }

  // Does nothing if the index is outside the list.
  template <class T>
  static void MoveToBack(std::vector<T>& a_list, int32_t index) {
    if (IsIndex(a_list, index)) std::rotate(a_list.begin() + index, a_list.begin() + index + 1, a_list.end());
  }
  template <class T>
  static void MoveToFront(std::vector<T>& a_list, int32_t index) {
    if (IsIndex(a_list, index)) std::rotate(a_list.begin(), a_list.begin() + index, a_list.begin() + index + 1);
  }

  // Removes elements from the end, or appends new ones; for references, references to new objects.
  template <class L>
  static void Resize(L&& a_list, size_t size) {
    auto* list = PointerTo(a_list);
    if (!list) return;
    if (list->size() > size) list->erase(list->begin() + size, list->end());
    list->reserve(size);
    while (list->size() < size) list->push_back(NewElement<ElementOf<L>>());
  }
  template <class L>
  static void Resize(L&& a_list, size_t size, const ElementOf<L>& a_value) {
    if (auto* list = PointerTo(a_list)) list->resize(size, a_value);
  }

  template <class T>
  static void Shuffle(std::vector<T>& a_list) {
    for (int32_t n = static_cast<int32_t>(a_list.size()); n > 1;) {
      const int32_t k = Chance::Integer(0, n);
      --n;
      std::swap(a_list[k], a_list[n]);
    }
  }

  // Returns one of the matching elements, all with the same probability, or a default-constructed value if none
  // matches. Calls the predicate up to twice per element.
  template <class T, class P>
  static T SelectRandom(const std::vector<T>& a_list, const P& a_predicate) {
    const auto count = static_cast<int32_t>(std::count_if(a_list.begin(), a_list.end(), std::ref(a_predicate)));
    if (count == 0) return {};
    int32_t left = Chance::Integer(0, count);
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
};

class ListHelper {
 public:
  // Removes an element in constant time, by moving the last element into its place.
  template <class T>
  static void RemoveSwap(std::vector<T>& a_list, int32_t index) {
    if (index < 0 || static_cast<size_t>(index) >= a_list.size()) throw IndexOutOfRange("No such element to remove.");
    if (static_cast<size_t>(index) + 1 < a_list.size()) a_list[index] = std::move(a_list.back());
    a_list.pop_back();
  }
};

}  // namespace qorv
