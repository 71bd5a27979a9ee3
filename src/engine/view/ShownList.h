// All enabled and shown components of a type, in the order of enabling. Each component stores its own index, so that
// adding and removing take constant time.
#pragma once

#include <cstddef>
#include <vector>

namespace qorv {

template <class T>
class ShownList {
 public:
  static ShownList& The() {
    static ShownList& list = *new ShownList;
    return list;
  }

  void Add(T* a_item, int& a_place) {
    a_place = static_cast<int>(m_items.size());
    m_items.push_back(a_item);
    m_places.push_back(&a_place);
  }

  void Remove(int& a_place) {
    if (a_place < 0) return;
    m_items[static_cast<size_t>(a_place)] = nullptr;
    a_place = -1;
    m_gaps = true;
  }

  // Iterate over a copy if hooks may run meanwhile.
  const std::vector<T*>& Items() {
    if (m_gaps) Close();
    return m_items;
  }

 private:
  void Close() {
    size_t kept = 0;
    for (size_t i = 0; i < m_items.size(); ++i) {
      if (!m_items[i]) continue;
      m_items[kept] = m_items[i];
      m_places[kept] = m_places[i];
      *m_places[kept] = static_cast<int>(kept);
      ++kept;
    }
    m_items.resize(kept);
    m_places.resize(kept);
    m_gaps = false;
  }

  std::vector<T*> m_items;
  std::vector<int*> m_places;
  bool m_gaps = false;
};

}  // namespace qorv
