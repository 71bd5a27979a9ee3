// Maps objects to pointers. A flat hash table, because thousands of entries are added within a frame, and all of them
// are released together.
#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

template <class T>
class ObjectTable {
 public:
  explicit ObjectTable(size_t a_expected) : m_entries(std::bit_ceil(2 * a_expected + 8)) {}

  void Add(const Object* a_object, T* a_value) {
    if (2 * ++m_count > m_entries.size()) {
      std::vector<Entry> old(2 * m_entries.size());
      old.swap(m_entries);
      for (const Entry& entry : old) {
        if (entry.object) PlaceOf(entry.object) = entry;
      }
    }
    PlaceOf(a_object) = {a_object, a_value};
  }
  // Returns null if the object was not added.
  T* Find(const Object* a_object) { return PlaceOf(a_object).value; }

 private:
  struct Entry {
    const Object* object = nullptr;
    T* value = nullptr;
  };
  // Returns the entry of the object, or the free entry where it has to be inserted.
  Entry& PlaceOf(const Object* a_object) {
    const uint64_t hash = reinterpret_cast<uintptr_t>(a_object) * 0x9E3779B97F4A7C15u >> 32;
    size_t place = hash & (m_entries.size() - 1);
    while (m_entries[place].object && m_entries[place].object != a_object) place = (place + 1) & (m_entries.size() - 1);
    return m_entries[place];
  }

  std::vector<Entry> m_entries;  // the size is a power of two
  size_t m_count = 0;
};

}  // namespace qorv
