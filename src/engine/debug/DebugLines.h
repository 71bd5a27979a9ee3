// Lines in the world, for inspecting paths and areas while the game runs.
#pragma once

#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

class DebugLines {
 public:
  // Draws the line for a_seconds of game time, or for one frame if that is 0.
  static void Line(Vector3 a_from, Vector3 a_to, Color a_color, float a_seconds = 0);

  struct Item {
    Vector3 from;
    Vector3 to;
    Color color;
    double until = 0;
  };
  // The lines to draw in the current frame.
  static const std::vector<Item>& All();
};

}  // namespace qorv
