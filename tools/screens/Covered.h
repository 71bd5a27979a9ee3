// What lies over each other on the display though it should not: found without a picture, by the order of drawing and
// by how clear each picture is at each place.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

struct Covered {
  std::string fault;
  Rect at;  // display pixels

  // Texts, pictures and controls that are seen in part, for another one lies over the rest; what hangs out of its
  // window, its plate or the display; windows held upright that leave half of the display free while their lists
  // scroll.
  static std::vector<Covered> All();
};

}  // namespace qorv
