#include "client/camera/CameraSettings.h"

#include <algorithm>

#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"

namespace qorv {

QORV_DESCRIBE(CameraSettings) {
  QORV_FIELDS(m_minDistance, m_maxDistance, m_defaultDistance, m_iPhoneXDefaultDistance, m_uprightDefaultDistance,
              m_uprightDefaultLocation, m_distanceScale, m_zoomDistance, m_iPhoneXZoomDistance, m_zoomDuration,
              m_zoomCurve, m_zoomDefaultLocation, m_nearClippingPlane, m_farClippingPlane, m_minPitch, m_maxPitch,
              m_defaultYaw, m_inertialTranslationSpeedLimit, m_inertialAttenuation, m_inertialCutoff, m_tileBorderMin,
              m_tileBorderMax, m_spawnCamOffset, m_spawnTargetOffset, m_spawnCamDuration, m_interpolateToGameCamTime,
              m_lerpPosFactor, m_lerpRotFactor, m_gameFOV, m_cutFOV, m_followFOV, m_levelUpFOV,
              m_followTargetOffsetDefault, m_followDistDefault, m_followHeightDefault, m_questTargetOffsetDefault,
              m_questDistDefault, m_questHeightDefault, m_followTargetOffset, m_followDist, m_followHeight,
              m_questTargetOffset, m_questDist, m_questHeight, m_levelUpTargetOffset, m_levelUpDistMin,
              m_levelUpDistMax, m_mobHeightMin, m_mobHeightMax, m_levelUpHeight, m_idleFollowCamDelay,
              m_idleFollowCamSwitchDelay, m_guidedLookAtDistance, m_guidedLookAtLerpTime, m_PVPInitialDistance,
              m_PVPFocusPointOffset, m_PVEInitialDistance, m_PVEInitialFocusGroundPoint, m_lerpAnimationCurve,
              m_regionMapBoundsFromOrigin, m_regionMapRubberbandTime, m_postCombatAttackerWinCurve,
              m_postCombatAttackerLoseCurve, m_postCombatPosition);
}

QORV_DESCRIBE(CameraLocation) {}

float CameraSettings::MaxDistance() const {
  return m_minDistance + (m_maxDistance - m_minDistance) * std::clamp(m_distanceScale, 0.0f, 1.0f);
}

static float ForThisDevice(float a_usual, float a_onIPhoneX) {
  return a_onIPhoneX > 0 && OS::GetExtendedAppleDeviceType() == OS::iPhoneX ? a_onIPhoneX : a_usual;
}
float CameraSettings::DefaultDistance() const {
  if (m_uprightDefaultDistance > 0 && Display::IsUpright()) return m_uprightDefaultDistance;
  return ForThisDevice(m_defaultDistance, m_iPhoneXDefaultDistance);
}
float CameraSettings::ZoomDistance() const {
  return ForThisDevice(m_zoomDistance, m_iPhoneXZoomDistance);
}

float CameraSettings::DistanceShare(float a_distance) const {
  const float range = MaxDistance() - m_minDistance;
  return range == 0 ? 0 : (a_distance - m_minDistance) / range;
}

}  // namespace qorv
