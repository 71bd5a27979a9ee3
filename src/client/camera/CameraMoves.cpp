// Part of QorvSimCamera: moves that the game starts, such as following a unit or zooming to a position.
#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/combat/UnitOffsetSettings.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "foundation/time/Clock.h"

namespace qorv {

// --- Guided moves ---

void QorvSimCamera::StartGuidedMove(float a_startDist, float a_dist, float a_time) {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_startGroundPoint = m_loc->m_focalGroundPoint;
  m_startDist = a_startDist;
  m_targDist = a_dist > 0 ? a_dist : settings.m_guidedLookAtDistance;
  m_lerpCurrTime = 0;
  m_lerpLength = a_time >= 0 ? a_time : settings.m_guidedLookAtLerpTime;
  m_isRubberband = false;
  m_mode = CamMode::NormalGuided;
}

void QorvSimCamera::MoveGameCameraToPosition(SceneObject* a_target, float a_dist, float a_time) {
  if (!a_target) return;
  MoveGameCameraToPosition(a_target->Position(), a_dist, a_time);
  m_guidedTarget = a_target;
}
void QorvSimCamera::MoveGameCameraToPosition(Vector3 a_target, float a_dist, float a_time) {
  m_guidedTarget = nullptr;
  m_guidedTargetPoint = a_target;
  StartGuidedMove(m_loc->m_dist, a_dist, a_time);
}
void QorvSimCamera::ZoomGameCameraToPosition(Vector3 a_target, float a_startDist, float a_endDist, float a_time,
                                             const Curve& /*a_curve*/) {
  m_guidedTarget = nullptr;
  m_guidedTargetPoint = a_target;
  StartGuidedMove(a_startDist, a_endDist, a_time);
}

void QorvSimCamera::MoveToCurrentLocation() {
  MoveGameCameraToPosition(m_loc->m_focalGroundPoint, m_loc->m_dist, -1);
}
void QorvSimCamera::ZoomInToDefaultLocation() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  ZoomGameCameraToPosition(settings.m_zoomDefaultLocation, settings.ZoomDistance(), settings.DefaultDistance(),
                           settings.m_zoomDuration);
}
void QorvSimCamera::ZoomInToCurrentLocation() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  ZoomGameCameraToPosition(m_loc->m_focalGroundPoint, settings.ZoomDistance(), settings.DefaultDistance(),
                           settings.m_zoomDuration);
}
void QorvSimCamera::ZoomInFromCurrentLocation() {
  m_resetDist = m_loc->m_dist;
  ZoomGameCameraToPosition(m_loc->m_focalGroundPoint, m_loc->m_dist, HalfDistance(), m_loc->m_settings->m_zoomDuration);
}
void QorvSimCamera::ZoomOutToCurrentLocation() {
  ZoomGameCameraToPosition(m_loc->m_focalGroundPoint, HalfDistance(), m_loc->m_dist, m_loc->m_settings->m_zoomDuration);
}
void QorvSimCamera::ZoomOutFromCurrentLocation() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_resetDist = m_loc->m_dist;
  ZoomGameCameraToPosition(m_loc->m_focalGroundPoint, m_loc->m_dist, settings.ZoomDistance(), settings.m_zoomDuration);
}
float QorvSimCamera::HalfDistance() const {
  return std::min(m_loc->m_dist * 0.5f, m_loc->m_settings->MaxDistance());
}

void QorvSimCamera::SetMapRubberband(SceneObject* a_target) {
  if (!a_target) return;
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  Vector3 center = a_target->Position();
  if (Display::IsUpright()) center += settings.m_uprightDefaultLocation;  // as in SetupRegionCamera
  MoveGameCameraToPosition(center, settings.DefaultDistance(), settings.m_regionMapRubberbandTime);
  m_isRubberband = true;
}

// Advances the current move by one frame. Returns its progress; the move ends at 1.
float QorvSimCamera::Progress(const Curve& a_curve) {
  m_lerpCurrTime += Clock::Step();
  return a_curve.At(m_lerpLength > 0 ? std::min(1.0f, m_lerpCurrTime / m_lerpLength) : 1);
}

void QorvSimCamera::GuidedFrame() {
  const float progress = Progress(m_loc->m_settings->m_lerpAnimationCurve);
  // If the target was destroyed, continue to its last position.
  if (m_guidedTarget) m_guidedTargetPoint = m_guidedTarget->Position();
  if (progress < 1) {
    m_loc->m_focalGroundPoint = Lerp(m_startGroundPoint, m_guidedTargetPoint, progress);
    m_loc->m_dist = LerpUnclamped(m_startDist, m_targDist, progress);
  } else {
    ConcludeNormalGuided();
  }
  UpdateCameraTransform();
}

float QorvSimCamera::FinalDistance() const {
  if (m_mode != CamMode::NormalGuided) return m_loc->m_dist;
  return m_resetDist > 0 ? m_resetDist : m_targDist;
}

void QorvSimCamera::ConcludeNormalGuided() {
  m_loc->m_focalGroundPoint = m_guidedTarget ? m_guidedTarget->Position() : m_guidedTargetPoint;
  m_loc->m_dist = FinalDistance();
  m_resetDist = 0;
  m_lastGroundPoint = m_loc->m_focalGroundPoint;  // prevents Drift from continuing the movement
  m_mode = CamMode::Normal;
}

// --- Scripted views ---

void QorvSimCamera::SetPosition(SceneObject* a_srcObjTrans, Vector3 a_srcOffset, SceneObject* a_dstObjTrans,
                                Vector3 a_dstOffset, float a_time) {
  m_codeSetSourceObjTrans = a_srcObjTrans;
  m_codeSetSourcePos = a_srcOffset;
  m_codeSetTargetObjTrans = a_dstObjTrans;
  m_codeSetTargetPos = a_dstOffset;
  m_codeSetTimer = a_time;
  m_mode = CamMode::Positioned;
  SetFOV(m_loc->m_settings->m_cutFOV);
}

void QorvSimCamera::View(Vector3 a_from, Vector3 a_at) {
  m_lerpSrcStart = a_from;
  m_lerpDstStart = a_at;
  Owner().SetPosition(a_from);
  Owner().LookAt(a_at);
}

static bool IsGone(const Ref<SceneObject>& a_object) {
  return a_object.Identity() && !a_object;
}
static Vector3 PlaceAt(const Ref<SceneObject>& a_anchor, Vector3 a_offset) {
  return a_anchor ? a_anchor->PointToWorld(a_offset) : a_offset;
}

void QorvSimCamera::PositionedFrame() {
  if (IsGone(m_codeSetSourceObjTrans) || IsGone(m_codeSetTargetObjTrans)) return CancelCodeSetCamera();
  View(PlaceAt(m_codeSetSourceObjTrans, m_codeSetSourcePos), PlaceAt(m_codeSetTargetObjTrans, m_codeSetTargetPos));
}

void QorvSimCamera::CancelCodeSetCamera(std::function<void()> a_onLerpComplete) {
  m_codeSetTimer = 0;
  m_codeSetSourceObjTrans = m_codeSetTargetObjTrans = nullptr;
  m_loc->m_focalGroundPoint = {m_lerpDstStart.x, 0, m_lerpDstStart.z};
  m_lerpCurrTime = 0;
  m_lerpLength = m_loc->m_settings->m_interpolateToGameCamTime;
  m_mode = CamMode::LerpToNormal;
  if (a_onLerpComplete) OnLerpComplete.Add(this, std::move(a_onLerpComplete));
}

void QorvSimCamera::LerpToNormalFrame() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  const float progress = Progress(settings.m_lerpAnimationCurve);
  UpdateCameraTransform();
  if (progress >= 1) {
    m_mode = CamMode::Normal;
    SetFOV(settings.m_gameFOV);
    OnLerpComplete.Raise();
    return;
  }
  const float nearer = progress * settings.m_lerpPosFactor;
  Owner().SetPosition(Lerp(m_lerpSrcStart, Owner().Position(), nearer));
  Owner().LookAt(Lerp(m_lerpDstStart, m_loc->m_focalGroundPoint, progress * settings.m_lerpRotFactor));
  SetFOV(LerpUnclamped(settings.m_cutFOV, settings.m_gameFOV, std::min(1.0f, nearer)));
}

// --- Unit views ---

void QorvSimCamera::SetupFollowCam(const UnitOffsetSettings* a_offset) {
  qorv::CameraSettings& settings = *m_loc->m_settings;
  if (a_offset) {
    settings.m_followTargetOffset = a_offset->m_followTargetOffset;
    settings.m_followHeight = a_offset->m_followHeight;
    settings.m_followDist = a_offset->m_followDist;
    return;
  }
  settings.m_followTargetOffset = settings.m_followTargetOffsetDefault;
  settings.m_followHeight = settings.m_followHeightDefault;
  settings.m_followDist = settings.m_followDistDefault;
  settings.m_questTargetOffset = settings.m_questTargetOffsetDefault;
  settings.m_questHeight = settings.m_questHeightDefault;
  settings.m_questDist = settings.m_questDistDefault;
}

void QorvSimCamera::StartFollow(CamMode a_mode, SceneObject* a_target, const UnitOffsetSettings* a_offset) {
  if (!a_target) return;
  m_mode = a_mode;
  m_followTarget = a_target;
  SetupFollowCam(a_offset);
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_followPos = a_target->PointToWorld({0, settings.m_followHeight, settings.m_followDist});
  SetFOV(settings.m_followFOV);
}
void QorvSimCamera::SetFollow(SceneObject* a_target, const UnitOffsetSettings* a_offset) {
  StartFollow(CamMode::Follow, a_target, a_offset);
}
void QorvSimCamera::SetQuestView(SceneObject* a_target, const UnitOffsetSettings* a_offset) {
  StartFollow(CamMode::QuestView, a_target, a_offset);
}
void QorvSimCamera::SetCitizenLevelUp(SceneObject* a_target, float a_height) {
  if (!a_target) return;
  m_mode = CamMode::CitizenLevelUp;
  m_followTarget = a_target;
  m_levelUpHeight = a_height;
  SetFOV(m_loc->m_settings->m_levelUpFOV);
}
void QorvSimCamera::CancelFollow() {
  m_followTarget = nullptr;
  CancelCodeSetCamera();
}

// Moves the camera one step towards the place at a_distance from its target, measured on the ground.
void QorvSimCamera::TrailTarget(float a_distance, Vector3 a_lookAtOffset) {
  const Vector3 target = m_followTarget->Position();
  const Vector2 way(target.x - m_followPos.x, target.z - m_followPos.z);
  if (a_distance > 0) {
    const Vector2 step = way.Normalized() * (way.Magnitude() / a_distance - 1);
    m_followPos += Vector3(step.x, 0, step.y);
  }
  View(m_followPos, m_followTarget->PointToWorld(a_lookAtOffset));
}

void QorvSimCamera::FollowFrame() {
  if (!m_followTarget) return CancelFollow();
  TrailTarget(m_loc->m_settings->m_followDist, m_loc->m_settings->m_followTargetOffset);
}

void QorvSimCamera::LevelUpFrame() {
  if (!m_followTarget) return CancelFollow();
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  const float range = settings.m_mobHeightMax - settings.m_mobHeightMin;
  const float share = range != 0 ? (m_levelUpHeight - settings.m_mobHeightMin) / range : 0;
  const float distance = LerpUnclamped(settings.m_levelUpDistMin, settings.m_levelUpDistMax, share);
  m_followPos = m_followTarget->PointToWorld({0, m_levelUpHeight + settings.m_levelUpHeight, distance});
  TrailTarget(distance, settings.m_levelUpTargetOffset);
}

void QorvSimCamera::QuestFrame() {
  if (!m_followTarget) return CancelFollow();
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  const Vector3 before = m_followTarget->Position() + m_followTarget->Forward() * settings.m_questDist;
  View({before.x, settings.m_questHeight, before.z}, m_followTarget->PointToWorld(settings.m_questTargetOffset));
}

// --- After a battle ---

void QorvSimCamera::MoveCameraToPostCombatPosition(Vector3 a_focalPoint, bool a_attackerWon, float a_time) {
  m_lerpSrcStart = Owner().Position();
  m_lerpSrcEnd = m_settings->m_postCombatPosition;
  m_lerpDstStart = a_focalPoint;
  m_lerpCurrTime = 0;
  m_lerpLength = a_time >= 0 ? a_time : m_loc->m_settings->m_interpolateToGameCamTime;
  m_mode = CamMode::LerpToPosition;
  m_attackerWon = a_attackerWon;
}

void QorvSimCamera::LerpToPositionFrame() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  const float progress =
      Progress(m_attackerWon ? settings.m_postCombatAttackerWinCurve : settings.m_postCombatAttackerLoseCurve);
  if (progress >= 1) return;  // stays there until another move starts
  UpdateCameraTransform();
  Owner().SetPosition(Lerp(m_lerpSrcStart, m_lerpSrcEnd, progress));
  Owner().LookAt(Lerp(m_loc->m_focalGroundPoint, m_lerpDstStart, progress));
}

}  // namespace qorv
