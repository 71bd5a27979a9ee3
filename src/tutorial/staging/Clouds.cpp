#include "tutorial/staging/Clouds.h"

#include "client/camera/QorvSimCamera.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Clouds::Animation) {
  QORV_MEMBERS(Clouds::Animation, AWAY, IN);
}
QORV_DESCRIBE_ENUM(Clouds::Zoom) {
  QORV_MEMBERS(Clouds::Zoom, IN, OUT, NONE);
}
QORV_DESCRIBE(PlayCloudsAction) {
  QORV_FIELDS(m_animType, m_waitForAnimToEnd, m_zoomType);
}

void Clouds::Play(Animation a_animation) {
  a_animation == Animation::IN ? LoadingScreen::Show() : LoadingScreen::Hide();
}
void Clouds::MoveCamera(Zoom a_zoom) {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  if (a_zoom == Zoom::OUT) camera->ZoomOutFromCurrentLocation();
  if (a_zoom == Zoom::IN) camera->ZoomInToDefaultLocation();
}

Routine PlayCloudsAction::WaitCR(Ref<PlayCloudsAction> a_self, bool (*a_isDone)()) {
  while (!a_isDone()) co_await NextFrame();
  a_self->m_done = true;
}
void PlayCloudsAction::Start() {
  m_done = !m_waitForAnimToEnd;
  Clouds::Play(m_animType);
  if (m_animType == CloudAnimation::IN) {
    Runnable::Run(WaitCR(this, LoadingScreen::IsShown), "MarkDoneWithLoadScreenShownCR");
  } else {
    Runnable::Run(WaitCR(this, LoadingScreen::IsHidden), "MarkDoneWithLoadScreenHiddenCR");
  }
  Clouds::MoveCamera(m_zoomType);
}
StatefulAction::ActionResult PlayCloudsAction::CheckResult(GameInstance* /*a_game*/) {
  if (m_done) return Succeeded;
  if (m_animType == CloudAnimation::IN) LoadingScreen::Show();  // another part of the game may have hidden it
  return InProgress;
}

}  // namespace qorv
