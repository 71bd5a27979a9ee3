// Touches the screen with one finger, at pixels or at places of the world as the game camera shows them.
#pragma once

#include "engine/screen/Input.h"

namespace qorv {

struct TestFingers {
  static Vector2 Pixel(Vector3 a_place);

  static void Tap(Vector3 a_place) { TapPixel(Pixel(a_place)); }
  static void TapPixel(Vector2 a_pixel);
  // Moves the finger from pixel to pixel at the speed of a careful player.
  static void Drag(Vector2 a_from, Vector2 a_to);
  // Drags the ground until the place is near the middle of the screen and not behind the controls.
  static void BringIntoView(Vector3 a_place);
};

}  // namespace qorv
