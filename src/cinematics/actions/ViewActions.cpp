#include "cinematics/actions/ViewActions.h"

#include "cinematics/stage/QorvCinematicsStage.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"

namespace qorv {

using Status = KeyFrameAction::ActionStatus;

QORV_DESCRIBE(QorvCinematicCameraLookAtActorAction) {
  QORV_FIELDS(m_actorName, m_easingKey, m_duration);
}
QORV_DESCRIBE(QorvCinematicInterpolateCameraFOVAction) {
  QORV_FIELDS(m_targetFOV, m_duration, m_easingKey);
}
QORV_DESCRIBE(QorvCinematicCameraShotAction) {
  QORV_FIELDS(m_cameraShotPrefabTID, m_useVerticalFOV);
}
QORV_DESCRIBE(QorvCinematicDespawnActiveCameraShotAction) {}

Status QorvCinematicCameraLookAtActorAction::Run(ActionTimelineExecutionContext&) {
  if (!m_stage) return COMPLETE;
  return RunTimed([this] {
    m_stage->LookAtActor(m_actorName, m_easingKey, m_duration);
    return m_duration;
  });
}
Status QorvCinematicInterpolateCameraFOVAction::Run(ActionTimelineExecutionContext&) {
  if (!m_stage) return COMPLETE;
  return RunTimed([this] {
    m_stage->InterpolateMainCameraFOV(m_targetFOV, m_duration, m_easingKey);
    return m_duration;
  });
}

Status QorvCinematicCameraShotAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SpawnCameraShot(m_cameraShotPrefabTID, OS::GetExtendedAppleDeviceType() != OS::iPhoneX);
  return COMPLETE;
}
Status QorvCinematicDespawnActiveCameraShotAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->DespawnActiveCameraShot();
  return COMPLETE;
}

}  // namespace qorv
