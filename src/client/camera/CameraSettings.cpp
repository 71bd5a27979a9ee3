#include "client/camera/CameraSettings.h"

#include <algorithm>

#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"

namespace qorv {

QORV_DESCRIBE(CameraSettings) {
  type.Add("m_minDistance", &Self::m_minDistance);
  type.Add("m_maxDistance", &Self::m_maxDistance);
  type.Add("m_defaultDistance", &Self::m_defaultDistance);
  type.Add("m_iPhoneXDefaultDistance", &Self::m_iPhoneXDefaultDistance);
  type.Add("m_distanceScale", &Self::m_distanceScale);
  type.Add("m_zoomDistance", &Self::m_zoomDistance);
  type.Add("m_iPhoneXZoomDistance", &Self::m_iPhoneXZoomDistance);
  type.Add("m_zoomDuration", &Self::m_zoomDuration);
  type.Add("m_zoomCurve", &Self::m_zoomCurve);
  type.Add("m_zoomDefaultLocation", &Self::m_zoomDefaultLocation);
  type.Add("m_nearClippingPlane", &Self::m_nearClippingPlane);
  type.Add("m_farClippingPlane", &Self::m_farClippingPlane);
  type.Add("m_minPitch", &Self::m_minPitch);
  type.Add("m_maxPitch", &Self::m_maxPitch);
  type.Add("m_defaultYaw", &Self::m_defaultYaw);
  type.Add("m_inertialTranslationSpeedLimit", &Self::m_inertialTranslationSpeedLimit);
  type.Add("m_inertialAttenuation", &Self::m_inertialAttenuation);
  type.Add("m_inertialCutoff", &Self::m_inertialCutoff);
  type.Add("m_tileBorderMin", &Self::m_tileBorderMin);
  type.Add("m_tileBorderMax", &Self::m_tileBorderMax);
  type.Add("m_spawnCamOffset", &Self::m_spawnCamOffset);
  type.Add("m_spawnTargetOffset", &Self::m_spawnTargetOffset);
  type.Add("m_spawnCamDuration", &Self::m_spawnCamDuration);
  type.Add("m_interpolateToGameCamTime", &Self::m_interpolateToGameCamTime);
  type.Add("m_lerpPosFactor", &Self::m_lerpPosFactor);
  type.Add("m_lerpRotFactor", &Self::m_lerpRotFactor);
  type.Add("m_gameFOV", &Self::m_gameFOV);
  type.Add("m_cutFOV", &Self::m_cutFOV);
  type.Add("m_followFOV", &Self::m_followFOV);
  type.Add("m_levelUpFOV", &Self::m_levelUpFOV);
  type.Add("m_followTargetOffsetDefault", &Self::m_followTargetOffsetDefault);
  type.Add("m_followDistDefault", &Self::m_followDistDefault);
  type.Add("m_followHeightDefault", &Self::m_followHeightDefault);
  type.Add("m_questTargetOffsetDefault", &Self::m_questTargetOffsetDefault);
  type.Add("m_questDistDefault", &Self::m_questDistDefault);
  type.Add("m_questHeightDefault", &Self::m_questHeightDefault);
  type.Add("m_followTargetOffset", &Self::m_followTargetOffset);
  type.Add("m_followDist", &Self::m_followDist);
  type.Add("m_followHeight", &Self::m_followHeight);
  type.Add("m_questTargetOffset", &Self::m_questTargetOffset);
  type.Add("m_questDist", &Self::m_questDist);
  type.Add("m_questHeight", &Self::m_questHeight);
  type.Add("m_levelUpTargetOffset", &Self::m_levelUpTargetOffset);
  type.Add("m_levelUpDistMin", &Self::m_levelUpDistMin);
  type.Add("m_levelUpDistMax", &Self::m_levelUpDistMax);
  type.Add("m_mobHeightMin", &Self::m_mobHeightMin);
  type.Add("m_mobHeightMax", &Self::m_mobHeightMax);
  type.Add("m_levelUpHeight", &Self::m_levelUpHeight);
  type.Add("m_idleFollowCamDelay", &Self::m_idleFollowCamDelay);
  type.Add("m_idleFollowCamSwitchDelay", &Self::m_idleFollowCamSwitchDelay);
  type.Add("m_guidedLookAtDistance", &Self::m_guidedLookAtDistance);
  type.Add("m_guidedLookAtLerpTime", &Self::m_guidedLookAtLerpTime);
  type.Add("m_PVPInitialDistance", &Self::m_PVPInitialDistance);
  type.Add("m_PVPFocusPointOffset", &Self::m_PVPFocusPointOffset);
  type.Add("m_PVEInitialDistance", &Self::m_PVEInitialDistance);
  type.Add("m_PVEInitialFocusGroundPoint", &Self::m_PVEInitialFocusGroundPoint);
  type.Add("m_lerpAnimationCurve", &Self::m_lerpAnimationCurve);
  type.Add("m_regionMapBoundsFromOrigin", &Self::m_regionMapBoundsFromOrigin);
  type.Add("m_regionMapRubberbandTime", &Self::m_regionMapRubberbandTime);
  type.Add("m_postCombatAttackerWinCurve", &Self::m_postCombatAttackerWinCurve);
  type.Add("m_postCombatAttackerLoseCurve", &Self::m_postCombatAttackerLoseCurve);
  type.Add("m_postCombatPosition", &Self::m_postCombatPosition);
}

QORV_DESCRIBE(CameraLocation) {}

float CameraSettings::MaxDistance() const {
  return m_minDistance + (m_maxDistance - m_minDistance) * std::clamp(m_distanceScale, 0.0f, 1.0f);
}

static float ForThisScreen(float a_usual, float a_onWideScreens) {
  const bool isWide = OS::GetExtendedAppleDeviceType() == OS::iPhoneX || Display::Width() >= 2 * Display::Height();
  return a_onWideScreens > 0 && isWide ? a_onWideScreens : a_usual;
}
float CameraSettings::DefaultDistance() const {
  return ForThisScreen(m_defaultDistance, m_iPhoneXDefaultDistance);
}
float CameraSettings::ZoomDistance() const {
  return ForThisScreen(m_zoomDistance, m_iPhoneXZoomDistance);
}

float CameraSettings::DistanceShare(float a_distance) const {
  const float range = MaxDistance() - m_minDistance;
  return range == 0 ? 0 : (a_distance - m_minDistance) / range;
}

}  // namespace qorv
