// Settings of the game camera. There is one object each for towns, the region map and the world map. Camera locations
// of the same kind share their settings, so a change affects all of them.
#pragma once

#include <cstdint>

#include "engine/animation/Curve.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class CameraSettings final : public Object {
  QORV_TYPE(CameraSettings, Object)
 public:
  CameraSettings() = default;

  float MaxDistance() const;  // the maximum for the current m_distanceScale
  // Both use the special values for some devices. DefaultDistance also uses the one for portrait orientation.
  float DefaultDistance() const;
  float ZoomDistance() const;
  // Returns the position of a distance between the minimum (0) and the maximum (1). The result can be outside this
  // range. Returns 0 if minimum and maximum are equal.
  float DistanceShare(float a_distance) const;

  // Set by the .tree file. Distances are in world units, angles in degrees, times in seconds.
  float m_minDistance = 150;
  float m_maxDistance = 900;
  float m_defaultDistance = 200;
  float m_iPhoneXDefaultDistance = 0;
  float m_uprightDefaultDistance = 0;  // in portrait orientation; 0: the same as in landscape orientation
  Vector3 m_uprightDefaultLocation;
  float m_distanceScale = 1;  // share of the range between minimum and maximum distance that can be used
  float m_zoomDistance = 0;   // start or end of the zoom between two views
  float m_iPhoneXZoomDistance = 0;
  float m_zoomDuration = 2.5f;
  Curve m_zoomCurve;
  Vector3 m_zoomDefaultLocation;
  float m_nearClippingPlane = 3;
  float m_farClippingPlane = 2000;
  float m_minPitch = 40;  // at the minimum distance
  float m_maxPitch = 50;
  float m_defaultYaw = 135;

  // Inertia after a drag.
  float m_inertialTranslationSpeedLimit = 6;  // units per 1/60 s
  float m_inertialAttenuation = 0.782f;       // share of the speed that is left after each frame
  float m_inertialCutoff = 0.01f;

  // Tiles across the view at distance 0 and at the maximum distance. Used to keep the view inside the town.
  float m_tileBorderMin = 3.75f;
  float m_tileBorderMax = 22.5f;

  Vector3 m_spawnCamOffset{-6, 10, 30};
  Vector3 m_spawnTargetOffset{0, 6, 0};
  float m_spawnCamDuration = 2.5f;

  // Return from a scripted view. The factors make position and rotation arrive earlier.
  float m_interpolateToGameCamTime = 1;
  float m_lerpPosFactor = 1.5f;
  float m_lerpRotFactor = 1;

  // Vertical fields of view for a 16:9 display.
  float m_gameFOV = 20;
  float m_cutFOV = 60;
  float m_followFOV = 40;
  float m_levelUpFOV = 40;

  // Views of units: the defaults, followed by the current values.
  Vector3 m_followTargetOffsetDefault{0, 5, 0};
  float m_followDistDefault = 30;
  float m_followHeightDefault = 25;
  Vector3 m_questTargetOffsetDefault{-9.35f, 5, 0};
  float m_questDistDefault = 42;
  float m_questHeightDefault = 8;
  Vector3 m_followTargetOffset{0, 5, 0};
  float m_followDist = 30;
  float m_followHeight = 25;
  Vector3 m_questTargetOffset{-9.35f, 5, 0};
  float m_questDist = 42;
  float m_questHeight = 8;
  Vector3 m_levelUpTargetOffset{0, 3, 0};
  float m_levelUpDistMin = 50;  // for the smallest model; m_levelUpDistMax for the largest
  float m_levelUpDistMax = 80;
  float m_mobHeightMin = 10;
  float m_mobHeightMax = 30;
  float m_levelUpHeight = 25;
  float m_idleFollowCamDelay = 20;
  float m_idleFollowCamSwitchDelay = 7;

  float m_guidedLookAtDistance = 100;
  float m_guidedLookAtLerpTime = 1;
  float m_PVPInitialDistance = 500;
  Vector3 m_PVPFocusPointOffset;
  float m_PVEInitialDistance = 500;
  Vector3 m_PVEInitialFocusGroundPoint{21, 0, 52};
  // For guided moves and for the return from scripted views; a move ends when the curve reaches 1.
  Curve m_lerpAnimationCurve;
  float m_regionMapBoundsFromOrigin = 300;
  float m_regionMapRubberbandTime = 1;
  Curve m_postCombatAttackerWinCurve;
  Curve m_postCombatAttackerLoseCurve;
  Vector3 m_postCombatPosition;
};

// The point that the camera looks at, with distance and angles. Towns and maps have one each.
class CameraLocation final : public Object {
  QORV_TYPE(CameraLocation, Object)
 public:
  CameraLocation() = default;

  Vector3 m_focalGroundPoint;
  float m_dist = 0;
  float m_pitch = 0;  // calculated from the distance
  float m_yaw = 0;
  Ref<CameraSettings> m_settings;
  std::string m_debugName;
  float m_distanceScale = 1;  // copied to the settings by QorvSimCamera::ResetLocation
};

}  // namespace qorv
