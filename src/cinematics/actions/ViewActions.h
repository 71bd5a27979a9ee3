// Actions for the view of a cinematic: camera shots, camera moves to an actor, and the field of view.
#pragma once

#include <string>

#include "cinematics/actions/CinematicAction.h"

namespace qorv {

class QorvCinematicCameraLookAtActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicCameraLookAtActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  std::string m_easingKey;
  float m_duration = 0;
};

class QorvCinematicInterpolateCameraFOVAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicInterpolateCameraFOVAction, QorvCinematicAction)
 public:
  QorvCinematicInterpolateCameraFOVAction() { m_blocking = true; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  float m_targetFOV = 0;  // degrees
  float m_duration = 0;
  std::string m_easingKey;
};

class QorvCinematicCameraShotAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicCameraShotAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t m_cameraShotPrefabTID = 0;
  bool m_useVerticalFOV = false;  // not used: the type of the device decides
};

class QorvCinematicDespawnActiveCameraShotAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicDespawnActiveCameraShotAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
};

}  // namespace qorv
