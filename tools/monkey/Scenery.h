// What is shown in the scene: its roots, and what lies on the canvas down to the single screens. Whoever comes home
// finds no more than when he left.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace qorv {

struct Scenery {
  using Counts = std::map<std::string, int32_t>;  // by path

  static Counts Shown();
  // What there is more of, in words.
  static std::string Added(const Counts& a_before, const Counts& a_after);
};

}  // namespace qorv
