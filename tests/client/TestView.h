// A test fixture with a town of 36 x 36 tiles, the game camera and a ground that can be touched, on a display of 1600 x
// 900 pixels. The start-up is skipped, and the test controls the clock:
//
//   TestView view;
//   view.FingerDown({800, 450});
//   view.Frames(1);
#pragma once

#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {

class TestView {
 public:
  static constexpr float c_frame = 1 / 32.0f;  // seconds; can be added up without rounding errors

  TestClock clock;
  TestTown town{36, 36};
  QorvSimClient* client;
  QorvSimCamera* camera;
  Camera* eye;
  SceneObject* ground;

  TestView();

  void Frames(int a_count) { TestClock::Frames(a_count, c_frame); }
  void Seconds(float a_seconds) { Frames(static_cast<int>(a_seconds / c_frame)); }
  Vector3 Focus() const { return camera->Loc().m_focalGroundPoint; }

  // Creates an object with a RayBox that can be touched.
  static SceneObject* Touchable(const char* a_name, std::string_view a_tag, int a_layer, Vector3 a_place,
                                Vector3 a_size, SceneObject* a_parent = nullptr);
  Vector2 Pixel(Vector3 a_point) const { return eye->WorldToPixel(a_point).XY(); }
};

}  // namespace qorv
