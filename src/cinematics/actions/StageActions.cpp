/*
 * Runs the steps that any CinematicsStage can carry out: camera, elements, music, sounds and the
 * end of the cinematic. The two interpolations pass their duration to RunTimed, while the rest
 * complete in the update that runs them. Music and sounds also have a Stop method that ends what
 * Run has started.
 */
#include "cinematics/actions/StageActions.h"

#include "cinematics/stage/CinematicsStage.h"
#include "foundation/types/Describe.h"

namespace qorv {

using Status = KeyFrameAction::ActionStatus;

QORV_DESCRIBE(CinematicCameraInterpolateAction) {
  QORV_FIELDS(m_duration, m_transformKey, m_easingKey);
}
QORV_DESCRIBE(CinematicInterpolateElementAction) {
  QORV_FIELDS(m_objectCategory, m_duration, m_elementKey, m_transformKey, m_easingKey);
}
QORV_DESCRIBE(CinematicSetPositionAction) {
  QORV_FIELDS(m_objectCategory, m_objectKey, m_transformKey);
}
QORV_DESCRIBE(CinematicSetScaleAction) {
  QORV_FIELDS(m_objectCategory, m_objectKey, m_transformKey);
}
QORV_DESCRIBE(CinematicCameraShakeAction) {
  QORV_FIELDS(m_cameraAnimation);
}
QORV_DESCRIBE(CinematicMusicAction) {
  QORV_FIELDS(m_audioName);
}
QORV_DESCRIBE(CinematicPlaySoundAction) {
  QORV_FIELDS(m_soundInfo, m_transformKey);
}
QORV_DESCRIBE(CinematicEndAction) {}

Status CinematicCameraInterpolateAction::Run(ActionTimelineExecutionContext&) {
  if (m_transformKey.empty()) return COMPLETE;
  // RunTimed calls this only with a stage, so no test is needed inside. A blocking action with a
  // duration of 2 that starts at 10 completes at 12. Without blocking it completes at once, while
  // the stage has already been told to move the camera.
  return RunTimed([this] {
    m_stage->InterpolateMainCamera(m_duration, m_transformKey, m_easingKey);
    return m_duration;
  });
}

Status CinematicInterpolateElementAction::Run(ActionTimelineExecutionContext&) {
  // Both keys are needed. If one is empty, the action completes without waiting for m_duration.
  if (m_elementKey.empty() || m_transformKey.empty()) return COMPLETE;
  return RunTimed([this] {
    m_stage->InterpolateElement(m_objectCategory, m_duration, m_elementKey, m_transformKey, m_easingKey);
    return m_duration;
  });
}

Status CinematicSetPositionAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->PlaceElement(m_objectCategory, m_objectKey, m_transformKey);
  return COMPLETE;
}
Status CinematicSetScaleAction::Run(ActionTimelineExecutionContext&) {
  // The scale comes from a transform named by key, as the position does above.
  if (m_stage) m_stage->ScaleElement(m_objectCategory, m_objectKey, m_transformKey);
  return COMPLETE;
}
Status CinematicCameraShakeAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage && !m_cameraAnimation.empty()) m_stage->ShakeMainCamera(m_cameraAnimation);
  return COMPLETE;
}

Status CinematicMusicAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->PlayMusic(m_audioName);
  return COMPLETE;
}
void CinematicMusicAction::Stop(ActionTimelineExecutionContext&) {
  // Stops the music of the stage without naming a track.
  if (m_stage) m_stage->StopMusic();
}

Status CinematicPlaySoundAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage && m_soundInfo) m_stage->PlaySound(m_soundInfo->GroupName(), m_soundInfo->BankID(), m_transformKey);
  return COMPLETE;
}
void CinematicPlaySoundAction::Stop(ActionTimelineExecutionContext&) {
  // Has to use the same group and transform key as Run, since these tell the stage which sound is
  // meant. The bank is needed only for playing.
  if (m_stage && m_soundInfo) m_stage->StopSound(m_soundInfo->GroupName(), m_transformKey);
}

Status CinematicEndAction::Run(ActionTimelineExecutionContext&) {
  // Tells the stage that the cinematic is over. The action itself stops nothing.
  if (m_stage) m_stage->HandleCinematicComplete();
  return COMPLETE;
}

}  // namespace qorv
