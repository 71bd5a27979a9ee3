// How the game camera moves, one record for each kind of view: town, region map, world map. The places that it looks at
// share their record, so what is written into it counts for all of them.
#pragma once

#include <cstdint>

#include "engine/animation/Curve.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class CameraSettings final : public Object {
  QORV_TYPE(CameraSettings, Object)
 public:
  CameraSettings() = default;

  float MaxDistance() const;      // as far as the scale allows
  float DefaultDistance() const;  // these two: with the own values of some devices and of upright displays
  float ZoomDistance() const;
  // Where a distance lies between the nearest (0) and the farthest (1). It may lie outside; without a range it is 0.
  float DistanceShare(float a_distance) const;

  // Set in the content. Distances are units, angles degrees, times seconds.
  float m_minDistance = 150;
  float m_maxDistance = 900;
  float m_defaultDistance = 200;
  float m_iPhoneXDefaultDistance = 0;
  float m_uprightDefaultDistance = 0;  // on displays held upright; none: as on the others
  Vector3 m_uprightDefaultLocation;
  float m_distanceScale = 1;  // share of the way to the farthest that may be used
  float m_zoomDistance = 0;   // where the zooms between two views begin or end
  float m_iPhoneXZoomDistance = 0;
  float m_zoomDuration = 2.5f;
  Curve m_zoomCurve;
  Vector3 m_zoomDefaultLocation;
  float m_nearClippingPlane = 3;
  float m_farClippingPlane = 2000;
  float m_minPitch = 40;  // at the nearest
  float m_maxPitch = 50;
  float m_defaultYaw = 135;

  // How the view drifts on when the finger has left it.
  float m_inertialTranslationSpeedLimit = 6;  // units in 1/60 s
  float m_inertialAttenuation = 0.782f;       // what is left after each frame
  float m_inertialCutoff = 0.01f;

  // Tiles across the view when it is nearest and farthest: they keep it within the town.
  float m_tileBorderMin = 3.75f;
  float m_tileBorderMax = 22.5f;

  Vector3 m_spawnCamOffset{-6, 10, 30};
  Vector3 m_spawnTargetOffset{0, 6, 0};
  float m_spawnCamDuration = 2.5f;

  // The way back from a scripted view, in which place and direction may arrive earlier.
  float m_interpolateToGameCamTime = 1;
  float m_lerpPosFactor = 1.5f;
  float m_lerpRotFactor = 1;

  // Angles of view, as on a 16:9 screen.
  float m_gameFOV = 20;
  float m_cutFOV = 60;
  float m_followFOV = 40;
  float m_levelUpFOV = 40;

  // Views of a unit: what stands in the content, and what holds now.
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
  float m_levelUpDistMin = 50;  // for the smallest and the largest model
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
  Curve m_lerpAnimationCurve;  // of guided moves and of the way back; a move ends when it reaches 1
  float m_regionMapBoundsFromOrigin = 300;
  float m_regionMapRubberbandTime = 1;
  Curve m_postCombatAttackerWinCurve;
  Curve m_postCombatAttackerLoseCurve;
  Vector3 m_postCombatPosition;
};

// What the camera looks at, and from where. Towns and maps keep one each.
class CameraLocation final : public Object {
  QORV_TYPE(CameraLocation, Object)
 public:
  CameraLocation() = default;

  Vector3 m_focalGroundPoint;
  float m_dist = 0;
  float m_pitch = 0;  // follows the distance
  float m_yaw = 0;
  Ref<CameraSettings> m_settings;
  std::string m_debugName;
  float m_distanceScale = 1;  // goes into the settings when the camera comes here
};

}  // namespace qorv
