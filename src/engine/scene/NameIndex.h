// Finds the objects of the scene by name. A hash table whose chains are stored in the objects themselves, so that
// adding and removing objects needs no allocation. Tutorials search for many objects in every frame.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class NameIndex {
 public:
  void Add(SceneObject& a_object) {
    if (++m_count > m_chains.size()) Grow();
    Link(a_object);
  }
  void Remove(SceneObject& a_object) {
    --m_count;
    *a_object.m_placeByName = a_object.m_nextByName;
    if (a_object.m_nextByName) a_object.m_nextByName->m_placeByName = a_object.m_placeByName;
  }
  template <class Visit>
  void Each(std::string_view a_name, Visit a_visit) const {
    if (m_chains.empty()) return;
    for (SceneObject* object = m_chains[PlaceOf(a_name)]; object; object = object->m_nextByName) {
      if (object->m_name == a_name) a_visit(*object);
    }
  }

 private:
  size_t PlaceOf(std::string_view a_name) const {
    return std::hash<std::string_view>()(a_name) & (m_chains.size() - 1);
  }
  void Link(SceneObject& a_object) {
    SceneObject*& chain = m_chains[PlaceOf(a_object.m_name)];
    a_object.m_nextByName = chain;
    a_object.m_placeByName = &chain;
    if (chain) chain->m_placeByName = &a_object.m_nextByName;
    chain = &a_object;
  }
  void Grow() {
    std::vector<SceneObject*> old(m_chains.empty() ? 256 : 2 * m_chains.size());
    old.swap(m_chains);
    for (SceneObject* object : old) {
      while (object) Link(*std::exchange(object, object->m_nextByName));
    }
  }

  std::vector<SceneObject*> m_chains;  // by hash of the name; the size is a power of two
  size_t m_count = 0;
};

}  // namespace qorv
