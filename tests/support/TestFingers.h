// One finger on the world, as the game camera shows it on a display of 1136 by 640.
#pragma once

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "support/TestClock.h"

namespace qorv {

struct TestFingers {
  static Vector2 Pixel(Vector3 a_place) { return QorvSimCamera::MainCamera()->WorldToPixel(a_place).XY(); }

  static void Tap(Vector3 a_place) { TapPixel(Pixel(a_place)); }
  static void TapPixel(Vector2 a_pixel) {
    Input::FingerDown(1, a_pixel);
    Frames(1);
    Input::FingerUp(1, a_pixel);
    Frames(2);
  }

  // The finger takes the ground with it until that place is seen beside the controls.
  static void BringIntoView(Vector3 a_place) {
    constexpr Vector2 c_middle{568, 320};
    for (int i = 0; i < 10 && (Pixel(a_place) - c_middle).Magnitude() > 200; ++i) {
      const Vector2 way = c_middle - Pixel(a_place);
      const Vector2 step = way * std::min(1.0f, 150 / way.Magnitude());
      Input::FingerDown(1, c_middle);
      Frames(1);
      for (int part = 1; part <= 5; ++part) {
        Input::FingerMove(1, c_middle + step * (static_cast<float>(part) / 5));
        Frames(1);
      }
      Frames(5);
      Input::FingerUp(1, c_middle + step);
      Frames(5);
    }
  }

 private:
  static void Frames(int a_count) { TestClock::Frames(a_count, 1.0f / 30); }
};

}  // namespace qorv
