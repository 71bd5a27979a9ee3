// A town under the eye of the game camera: 36 by 36 tiles, with ground to touch, on a display of 1600 by 900. The game
// runs without its start, and the clock is turned by hand.
//
//   TestView view;
//   view.FingerDown({800, 450});
//   view.Frames(1);
#pragma once

#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "simulation/town/TestTown.h"
#include "support/TestClock.h"

namespace qorv {

class TestView {
 public:
  static constexpr float c_frame = 1 / 32.0f;  // seconds; sums up without rounding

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

  // A box that can be touched, below its parent.
  static SceneObject* Touchable(const char* a_name, std::string_view a_tag, int a_layer, Vector3 a_place,
                                Vector3 a_size, SceneObject* a_parent = nullptr);
  // Where a point of the world is seen.
  Vector2 Pixel(Vector3 a_point) const { return eye->WorldToPixel(a_point).XY(); }
};

}  // namespace qorv
