#include "simulation/units/navigation/NodeGraphUtils.h"

#include "engine/debug/Debug.h"

namespace qorv {

void NodeGraphUtils::DrawPoint(Vector2 a_point, Color a_color, Quaternion a_rotation) {
  const Vector3 center(a_point.x, 0.2f, a_point.y);
  for (const Vector3 arm : {Vector3(1, 0, 0), Vector3(0, 0, 1)}) {
    Debug::DrawLine(center + a_rotation * -arm, center + a_rotation * arm, a_color);
  }
}

void NodeGraphUtils::DrawTile(IntVector2 a_tile, Color a_color) {
  constexpr float inset = 0.25f;
  constexpr float side = 10.5f;
  const float x = static_cast<float>(a_tile.X) * 11.0f + inset;
  const float z = static_cast<float>(a_tile.Y) * 11.0f + inset;
  const Vector3 corners[] = {{x, 0.1f, z}, {x + side, 0.1f, z}, {x + side, 0.1f, z + side}, {x, 0.1f, z + side}};
  for (int i = 0; i < 4; ++i) Debug::DrawLine(corners[i], corners[(i + 1) % 4], a_color);
}

}  // namespace qorv
