// Steps that point the camera at something as long as their list runs.
#pragma once

#include <optional>

#include "foundation/math/Vectors.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CameraSettings;
class SceneObject;

// An authored view. Its angle holds at every distance.
class SetCameraTransformAction : public StatefulAction {
  QORV_TYPE(SetCameraTransformAction, StatefulAction)
 public:
  SetCameraTransformAction();
  ~SetCameraTransformAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  Vector3 m_focalPoint;
  Vector3 m_rotation;  // degrees
  float m_distance = 0;

  Vector3 oldRotation;
  Ref<CameraSettings> m_changedSettings;
  float minPitch = 0;
  float maxPitch = 0;
  float oldDistance = 0;
};

// There and back. One that found nothing to look at leaves the camera alone.
class CameraVisit {
 public:
  void Begin(SceneObject* a_target, float a_distance, float a_seconds);
  void Begin(Vector3 a_target, float a_distance, float a_seconds);
  void End();

 private:
  struct Place {
    Vector3 point;
    float distance;
  };
  bool Leave(float a_seconds);

  std::optional<Place> m_from;
  float m_seconds = 0;
};

// What the unit attacks.
class ZoomInOnUnitTargetAction : public StatefulAction {
  QORV_TYPE(ZoomInOnUnitTargetAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override { m_visit.End(); }

 private:
  int32_t m_unitID = 0;
  float m_length = 0;  // seconds
  float m_distance = 0;

  CameraVisit m_visit;
};

// A star building that still stands: the preferred one, else the last of the town.
class ZoomInOnStarBuildingTargetAction : public StatefulAction {
  QORV_TYPE(ZoomInOnStarBuildingTargetAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override { m_visit.End(); }

 private:
  float m_length = 0;  // seconds
  float m_distance = 0;
  int32_t m_preferredStarBldgID = 0;
  Vector3 m_offset;

  CameraVisit m_visit;
};

}  // namespace qorv
