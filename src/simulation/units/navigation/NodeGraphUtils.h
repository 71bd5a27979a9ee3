// Draws marks in the world to debug path searches. They are visible for one frame.
#pragma once

#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class NodeGraphUtils {
 public:
  // Draws a cross on the ground.
  static void DrawPoint(Vector2 a_point, Color a_color, Quaternion a_rotation = Quaternion());
  // Draws the outline of a town tile.
  static void DrawTile(IntVector2 a_tile, Color a_color);
};

}  // namespace qorv
