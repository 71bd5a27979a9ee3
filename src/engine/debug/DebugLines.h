// Lines in the world, for looking at paths and areas while the game runs.
#pragma once

#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

class DebugLines {
 public:
  // Seen for so many seconds of the game; for one frame when there are none.
  static void Line(Vector3 a_from, Vector3 a_to, Color a_color, float a_seconds = 0);

  struct Item {
    Vector3 from;
    Vector3 to;
    Color color;
    float until = 0;
  };
  // What is to be drawn in this frame.
  static const std::vector<Item>& All();
};

}  // namespace qorv
