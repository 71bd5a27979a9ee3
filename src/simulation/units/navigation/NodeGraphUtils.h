// Marks in the world for looking at path searches; they last for one frame.
#pragma once

#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class NodeGraphUtils {
 public:
  // A cross at a point of the ground.
  static void DrawPoint(Vector2 a_point, Color a_color, Quaternion a_rotation = Quaternion());
  // The outline of a tile of the town.
  static void DrawTile(IntVector2 a_tile, Color a_color);
};

}  // namespace qorv
