#include "driver/game/TestFingers.h"

#include <algorithm>
#include <cmath>

#include "client/camera/QorvSimCamera.h"
#include "driver/TestClock.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"

namespace qorv {

static void Frames(int a_count) {
  TestClock::Frames(a_count, 1.0f / 30);
}

Vector2 TestFingers::Pixel(Vector3 a_place) {
  return QorvSimCamera::MainCamera()->WorldToPixel(a_place).XY();
}

void TestFingers::TapPixel(Vector2 a_pixel) {
  Input::FingerDown(1, a_pixel);
  Frames(1);
  Input::FingerUp(1, a_pixel);
  Frames(2);
}

void TestFingers::Drag(Vector2 a_from, Vector2 a_to) {
  constexpr float c_stride = 15;  // pixels per frame
  Input::FingerDown(1, a_from);
  Frames(1);
  const float steps = std::ceil((a_to - a_from).Magnitude() / c_stride);
  for (float i = 1; i <= steps; ++i) {
    Input::FingerMove(1, a_from + (a_to - a_from) * (i / steps));
    Frames(1);
  }
  Input::FingerUp(1, a_to);
  Frames(2);
}

void TestFingers::BringIntoView(Vector3 a_place) {
  const Vector2 middle = Vector2(static_cast<float>(Display::Width()), static_cast<float>(Display::Height())) * 0.5f;
  const auto isInView = [&] {
    constexpr float c_aboveTheArmy = -100;
    const Vector2 off = Pixel(a_place) - middle;
    return off.Magnitude() <= 200 && off.y >= c_aboveTheArmy;
  };
  for (int i = 0; i < 10 && !isInView(); ++i) {
    const Vector2 way = middle - Pixel(a_place);
    const Vector2 step = way * std::min(1.0f, 150 / way.Magnitude());
    Input::FingerDown(1, middle);
    Frames(1);
    for (int part = 1; part <= 5; ++part) {
      Input::FingerMove(1, middle + step * (static_cast<float>(part) / 5));
      Frames(1);
    }
    Frames(5);  // holds still: otherwise the camera keeps gliding after the release
    Input::FingerUp(1, middle + step);
    Frames(5);
  }
}

}  // namespace qorv
