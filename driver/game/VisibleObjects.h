// Counts the visible objects of the scene: its roots, and below the canvas down to the individual screens. After
// returning home, there must be no more than before.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace qorv {

struct VisibleObjects {
  using Counts = std::map<std::string, int32_t>;  // by path

  static Counts CountAll();
  // Describes the objects that were added.
  static std::string Added(const Counts& a_before, const Counts& a_after);
};

}  // namespace qorv
