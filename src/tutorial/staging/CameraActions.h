// Steps that move the camera while their StatefulActionList runs.
#pragma once

#include <optional>

#include "foundation/math/Vectors.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CameraSettings;
class SceneObject;

// Sets an authored view. Its pitch stays the same at every distance.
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

// Moves the camera to a target and back. If Begin is called without a target, neither it nor End moves the camera.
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

// Moves the camera to the object that the unit attacks.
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

// Moves the camera to a star building that is not destroyed: the preferred one or, if that is not available, the last
// one in the town.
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
