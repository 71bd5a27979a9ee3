// Describes a list of pairs of an id and a Ref as a map. Unlike std::map it keeps the order in which entries were
// added. Include this in the .cpp that describes a class with such a field.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "foundation/types/TypeOf.h"

namespace qorv {

template <class T>
struct TypeShape<std::vector<std::pair<int32_t, Ref<T>>>> {
  using ByID = std::vector<std::pair<int32_t, Ref<T>>>;
  static const TypeInfo& Make() {
    MapOperations map;
    map.count = [](const void* a_map) { return static_cast<const ByID*>(a_map)->size(); };
    map.at = [](void* a_map, const void* a_key) -> void* {
      auto& entries = *static_cast<ByID*>(a_map);
      const int32_t id = *static_cast<const int32_t*>(a_key);
      const auto known = std::ranges::find(entries, id, &ByID::value_type::first);
      return known != entries.end() ? &known->second : &entries.emplace_back(id, nullptr).second;
    };
    map.clear = [](void* a_map) { static_cast<ByID*>(a_map)->clear(); };
    map.each = [](const void* a_map, void* a_context, void (*a_visit)(void*, const void*, const void*)) {
      for (const auto& [id, value] : *static_cast<const ByID*>(a_map)) a_visit(a_context, &id, &value);
    };
    return TypeMaker::Map(&TypeOf<int32_t>, &TypeOf<Ref<T>>, OperationsOf<ByID>(), map);
  }
};

}  // namespace qorv
