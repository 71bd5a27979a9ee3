#include "client/camera/QorvSimCamera.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CamMode) {
  QORV_MEMBERS(CamMode, Normal, NormalGuided, LerpToNormal, Positioned, Follow, CitizenLevelUp, QuestView,
               LerpToPosition);
}
QORV_DESCRIBE_ENUM(CamAnim) {
  QORV_MEMBERS(CamAnim, None, Shake, Shake_Minor);
}

QORV_DESCRIBE(QorvSimCamera) {
  type.Add("m_settings", &Self::m_settings);
  type.Add("m_regionMapSettings", &Self::m_regionMapSettings);
  type.Add("m_worldMapSettings", &Self::m_worldMapSettings);
  type.Add("m_cam", &Self::m_cam);
  type.Add("m_skybox", &Self::m_skybox);
  type.Add("m_offsetAudioListener", &Self::m_offsetAudioListener);
  type.Add("m_minAudioListenerDistance", &Self::m_minAudioListenerDistance);
  type.Add("m_maxAudioListenerDistance", &Self::m_maxAudioListenerDistance);
  type.Add("m_audioListenerOffset", &Self::m_audioListenerOffset);
}

QorvSimCamera::QorvSimCamera() : m_loc(New<qorv::CameraLocation>()) {}
QorvSimCamera::~QorvSimCamera() = default;

QorvSimCamera* QorvSimCamera::Instance() {
  NotBuilt("QorvSimCamera::Instance");
}
Camera* QorvSimCamera::MainCamera() {
  NotBuilt("QorvSimCamera::MainCamera");
}
Ref<CameraLocation> QorvSimCamera::CreateNewCameraLocation(std::string /*a_name*/, Ref<CameraSettings> /*a_settings*/) {
  NotBuilt("QorvSimCamera::CreateNewCameraLocation");
}
void QorvSimCamera::ResetLocation(Ref<CameraLocation> /*a_location*/) {
  NotBuilt("QorvSimCamera::ResetLocation");
}
void QorvSimCamera::ResetCameraToDefaults() {
  NotBuilt("QorvSimCamera::ResetCameraToDefaults");
}
void QorvSimCamera::UpdateCameraTransform() {
  NotBuilt("QorvSimCamera::UpdateCameraTransform");
}
void QorvSimCamera::UpdateAudioListenerPosition() {
  NotBuilt("QorvSimCamera::UpdateAudioListenerPosition");
}
void QorvSimCamera::PanDrag(Vector2 /*a_startScreenPos*/, Vector2 /*a_endScreenPos*/) {
  NotBuilt("QorvSimCamera::PanDrag");
}
void QorvSimCamera::ProcessMultiTouch() {
  NotBuilt("QorvSimCamera::ProcessMultiTouch");
}
void QorvSimCamera::AdjustZoom(float /*a_delta*/) {
  NotBuilt("QorvSimCamera::AdjustZoom");
}
void QorvSimCamera::AdjustFocusPosition(Vector3 /*a_offset*/) {
  NotBuilt("QorvSimCamera::AdjustFocusPosition");
}
void QorvSimCamera::MoveGameCameraToPosition(SceneObject* /*a_target*/, float /*a_dist*/, float /*a_time*/) {
  NotBuilt("QorvSimCamera::MoveGameCameraToPosition");
}
void QorvSimCamera::MoveGameCameraToPosition(Vector3 /*a_target*/, float /*a_dist*/, float /*a_time*/) {
  NotBuilt("QorvSimCamera::MoveGameCameraToPosition");
}
void QorvSimCamera::MoveToCurrentLocation() {
  NotBuilt("QorvSimCamera::MoveToCurrentLocation");
}
void QorvSimCamera::ZoomInToDefaultLocation() {
  NotBuilt("QorvSimCamera::ZoomInToDefaultLocation");
}
void QorvSimCamera::ZoomInToCurrentLocation() {
  NotBuilt("QorvSimCamera::ZoomInToCurrentLocation");
}
void QorvSimCamera::ZoomInFromCurrentLocation() {
  NotBuilt("QorvSimCamera::ZoomInFromCurrentLocation");
}
void QorvSimCamera::ZoomOutFromCurrentLocation() {
  NotBuilt("QorvSimCamera::ZoomOutFromCurrentLocation");
}
void QorvSimCamera::ZoomOutToCurrentLocation() {
  NotBuilt("QorvSimCamera::ZoomOutToCurrentLocation");
}
void QorvSimCamera::SetMapRubberband(SceneObject* /*a_target*/) {
  NotBuilt("QorvSimCamera::SetMapRubberband");
}
void QorvSimCamera::ConcludeNormalGuided() {
  NotBuilt("QorvSimCamera::ConcludeNormalGuided");
}
void QorvSimCamera::SetPosition(SceneObject* /*a_srcObjTrans*/, Vector3 /*a_srcOffset*/, SceneObject* /*a_dstObjTrans*/,
                                Vector3 /*a_dstOffset*/, float /*a_time*/) {
  NotBuilt("QorvSimCamera::SetPosition");
}
void QorvSimCamera::CancelCodeSetCamera(std::function<void()> /*a_onLerpComplete*/) {
  NotBuilt("QorvSimCamera::CancelCodeSetCamera");
}
void QorvSimCamera::SetFollow(SceneObject* /*a_target*/, const UnitOffsetSettings* /*a_offset*/) {
  NotBuilt("QorvSimCamera::SetFollow");
}
void QorvSimCamera::SetQuestView(SceneObject* /*a_target*/, const UnitOffsetSettings* /*a_offset*/) {
  NotBuilt("QorvSimCamera::SetQuestView");
}
void QorvSimCamera::SetCitizenLevelUp(SceneObject* /*a_target*/, float /*a_height*/) {
  NotBuilt("QorvSimCamera::SetCitizenLevelUp");
}
void QorvSimCamera::CancelFollow() {
  NotBuilt("QorvSimCamera::CancelFollow");
}
void QorvSimCamera::MoveCameraToPostCombatPosition(Vector3 /*a_focalPoint*/, bool /*a_attackerWon*/, float /*a_time*/) {
  NotBuilt("QorvSimCamera::MoveCameraToPostCombatPosition");
}
void QorvSimCamera::PlayAnim(CamAnim /*a_anim*/) {
  NotBuilt("QorvSimCamera::PlayAnim");
}
void QorvSimCamera::EnableSkybox(bool /*a_enable*/) {
  NotBuilt("QorvSimCamera::EnableSkybox");
}
void QorvSimCamera::SetSkyboxScale(Vector3 /*a_scaleVec*/) {
  NotBuilt("QorvSimCamera::SetSkyboxScale");
}
float QorvSimCamera::VectorToAngle(Vector2 /*a_dir*/) {
  NotBuilt("QorvSimCamera::VectorToAngle");
}
void QorvSimCamera::OnStarted() {
  NotBuilt("QorvSimCamera::OnStarted");
}
void QorvSimCamera::OnFrame() {
  NotBuilt("QorvSimCamera::OnFrame");
}
void QorvSimCamera::OnLateFrame() {
  NotBuilt("QorvSimCamera::OnLateFrame");
}
void QorvSimCamera::OnDestroyed() {
  NotBuilt("QorvSimCamera::OnDestroyed");
}

}  // namespace qorv
