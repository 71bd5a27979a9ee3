// Finds content on the display that is covered by mistake. Works without drawing, from the drawing order and the
// opacity of each picture at each place.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

struct CoveredContent {
  std::string fault;
  Rect at;  // display pixels

  // Returns texts, pictures and controls that are partly covered; content that sticks out of its window, its background
  // or the display; and windows in portrait format that leave half of the display free although their lists scroll.
  static std::vector<CoveredContent> FindAll();
};

}  // namespace qorv
