// Shows or hides the clouds of the loading screen and moves the camera. Used by the step PlayCloudsAction, which can
// wait for the animation, and by the result PlayCloudsResult.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class Routine;

struct Clouds {
  enum class Animation : int32_t { AWAY, IN };
  enum class Zoom : int32_t { IN, OUT, NONE };

  static void Play(Animation a_animation);
  static void MoveCamera(Zoom a_zoom);
};
QORV_ENUM(Clouds::Animation)
QORV_ENUM(Clouds::Zoom)

class PlayCloudsAction : public StatefulAction {
  QORV_TYPE(PlayCloudsAction, StatefulAction)
 public:
  using CloudAnimation = Clouds::Animation;
  using CameraZoom = Clouds::Zoom;

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  static Routine WaitCR(Ref<PlayCloudsAction> a_self, bool (*a_isDone)());

  CloudAnimation m_animType = CloudAnimation::AWAY;
  bool m_waitForAnimToEnd = false;
  CameraZoom m_zoomType = CameraZoom::IN;

  bool m_done = true;
};

}  // namespace qorv
