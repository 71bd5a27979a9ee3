// One finger on the game, as its camera shows the world.
#pragma once

#include "engine/screen/Input.h"

namespace qorv {

struct TestFingers {
  static Vector2 Pixel(Vector3 a_place);

  static void Tap(Vector3 a_place) { TapPixel(Pixel(a_place)); }
  static void TapPixel(Vector2 a_pixel);
  // Between pixels, as fast as a careful finger moves.
  static void Drag(Vector2 a_from, Vector2 a_to);
  // The finger takes the ground with it until that place is seen beside the controls.
  static void BringIntoView(Vector3 a_place);
};

}  // namespace qorv
