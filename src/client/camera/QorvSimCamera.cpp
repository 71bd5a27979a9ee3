#include "client/camera/QorvSimCamera.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "engine/view/Material.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/CameraPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CamMode) {
  QORV_MEMBERS(CamMode, Normal, NormalGuided, LerpToNormal, Positioned, Follow, CitizenLevelUp, QuestView,
               LerpToPosition);
}
QORV_DESCRIBE_ENUM(CamAnim) {
  QORV_MEMBERS(CamAnim, None, Shake, Shake_Minor);
}

QORV_DESCRIBE(QorvSimCamera) {
  QORV_FIELDS(m_settings, m_regionMapSettings, m_worldMapSettings, m_cam, m_skybox, m_offsetAudioListener,
              m_minAudioListenerDistance, m_maxAudioListenerDistance, m_audioListenerOffset);
}

// Gives the simulation access to the camera.
class QorvSimCamera::Port final : public CameraPort {
 public:
  void EnableSkybox(bool a_enable) override { The().EnableSkybox(a_enable); }
  void SetCanDrag(bool a_canDrag) override {
    if (InputManager* input = InputManager::Instance()) input->SetCanDragCamera(a_canDrag);
  }
  void ResetToDefaults() override { The().ResetCameraToDefaults(); }
  // Only cancels views of units.
  void CancelFollow() override {
    const CamMode mode = The().Mode();
    if (mode == CamMode::Follow || mode == CamMode::CitizenLevelUp || mode == CamMode::QuestView) The().CancelFollow();
  }
  void ZoomInToCurrentLocation() override { The().ZoomInToCurrentLocation(); }
  void ZoomInToDefaultLocation() override { The().ZoomInToDefaultLocation(); }
  void MoveToCurrentLocation() override { The().MoveToCurrentLocation(); }
  void LookAt(const FixedVector3& a_focalPoint, float a_distance) override {
    qorv::CameraLocation& place = *The().m_loc;
    place.m_focalGroundPoint = a_focalPoint.ToVector();
    place.m_dist = a_distance;
    The().UpdateCameraTransform();
  }
  void MoveToPostCombatPosition(const FixedVector3& a_focalPoint, bool a_attackerWon, float a_seconds) override {
    The().MoveCameraToPostCombatPosition(a_focalPoint.ToVector(), a_attackerWon, a_seconds);
  }

 private:
  static QorvSimCamera& The() { return *s_instance; }  // the port is only installed while the instance exists
};

Ref<QorvSimCamera> QorvSimCamera::s_instance;
Ref<Camera> QorvSimCamera::s_mainCamera;

QorvSimCamera::QorvSimCamera() : m_loc(New<qorv::CameraLocation>()) {}
QorvSimCamera::~QorvSimCamera() = default;

QorvSimCamera* QorvSimCamera::Instance() {
  return s_instance.Get();
}
Camera* QorvSimCamera::MainCamera() {
  return s_mainCamera.Get();
}

static std::optional<CameraPort::Installation> s_installed;

void QorvSimCamera::OnStarted() {
  if (m_skybox) {
    for (Drawn* renderer : m_skybox->GetAllInChildren<Drawn>(true)) m_skyboxRenderers.emplace_back(renderer);
  }
  if (!s_instance) {
    s_instance = this;
    s_mainCamera = m_cam;
    static Port port;
    s_installed.emplace(port);
  }
  // The animator is on the object of the camera, because shaking moves it relative to this object.
  m_animator = m_cam->Get<Animator>();
  m_loc = CreateNewCameraLocation("default", m_settings);
  m_lastGroundPoint = m_loc->m_focalGroundPoint;
  m_lastYaw = m_loc->m_yaw;
  ShowDepths();
  UpdateCameraTransform();
  m_desiredFOV = m_settings->m_gameFOV;
  Display::OnChanged.Add(this, &QorvSimCamera::FitDisplay);
}

void QorvSimCamera::OnDestroyed() {
  if (s_instance.Peek() != this) return;
  s_instance = nullptr;
  s_installed.reset();
}

// --- Camera locations ---

Ref<CameraLocation> QorvSimCamera::CreateNewCameraLocation(std::string a_name, Ref<qorv::CameraSettings> a_settings) {
  Ref<qorv::CameraLocation> location = New<qorv::CameraLocation>();
  location->m_settings = a_settings ? std::move(a_settings) : m_settings;
  location->m_dist = location->m_settings->DefaultDistance();
  location->m_yaw = location->m_settings->m_defaultYaw;
  location->m_debugName = std::move(a_name);
  return location;
}

void QorvSimCamera::ResetLocation(Ref<qorv::CameraLocation> a_location) {
  if (!a_location) return;
  if (m_mode == CamMode::NormalGuided) ConcludeNormalGuided();
  m_loc = std::move(a_location);
  m_loc->m_settings->m_distanceScale = m_loc->m_distanceScale;
  m_mode = CamMode::Normal;
  m_lastGroundPoint = m_loc->m_focalGroundPoint;
  m_lastYaw = m_loc->m_yaw;
  SetFOV(m_loc->m_settings->m_gameFOV);
  ShowDepths();
  UpdateCameraTransform();
}

void QorvSimCamera::ResetCameraToDefaults() {
  if (m_mode == CamMode::NormalGuided) ConcludeNormalGuided();
  m_mode = CamMode::Normal;
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_lastGroundPoint = m_loc->m_focalGroundPoint = settings.m_zoomDefaultLocation;
  m_loc->m_dist = settings.DefaultDistance();
  SetFOV(settings.m_gameFOV);
  ShowDepths();
  m_lerpSrcStart = m_lerpSrcEnd = Vector3::Zero;
  UpdateCameraTransform();
}

void QorvSimCamera::UpdateCameraTransform() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_loc->m_pitch = LerpUnclamped(settings.m_minPitch, settings.m_maxPitch, settings.DistanceShare(m_loc->m_dist));
  // Maps are as wide as the display, so in portrait orientation they would only fill a strip. A steeper view makes them
  // appear higher.
  constexpr float c_uprightMapPitch = 60;
  const bool isMap = m_loc->m_settings == m_worldMapSettings || m_loc->m_settings == m_regionMapSettings;
  if (isMap && m_cam && m_cam->Aspect() < 1) m_loc->m_pitch = std::max(m_loc->m_pitch, c_uprightMapPitch);
  const Quaternion rotation = Quaternion::FromEuler({m_loc->m_pitch, m_loc->m_yaw, 0});
  Owner().SetRotation(rotation);
  Owner().SetPosition(m_loc->m_focalGroundPoint - rotation * Vector3::Forward * m_loc->m_dist);
  UpdateAudioListenerPosition();
}

// While this component is disabled, other code controls the transform.
void QorvSimCamera::FitDisplay() {
  SetFOV(m_desiredFOV);
  if (Enabled()) UpdateCameraTransform();
}

void QorvSimCamera::UpdateAudioListenerPosition() {
  if (!m_offsetAudioListener) return;
  const Vector3 ground = m_loc->m_focalGroundPoint;
  const float share = m_loc->m_settings->DistanceShare(m_loc->m_dist);
  const float height = LerpUnclamped(m_minAudioListenerDistance, m_maxAudioListenerDistance, share);
  SceneObject& listener = m_offsetAudioListener->Owner();
  listener.SetPosition({ground.x, height, ground.z});
  listener.SetLocalPosition(listener.LocalPosition() + m_audioListenerOffset);
  listener.SetRotation(Owner().Rotation());
}

void QorvSimCamera::SetFOV(float a_desiredFOV) {
  m_desiredFOV = a_desiredFOV;
  // Keeps the horizontal field of view of a 16:9 display, independent of the aspect ratio.
  constexpr float c_toRadians = std::numbers::pi_v<float> / 180;
  const float height = std::max(m_defaultAspectRatio / m_cam->Aspect(), m_minimumHeight);
  m_cam->fieldOfView = 2 * std::atan(std::tan(a_desiredFOV * c_toRadians * 0.5f) * height) / c_toRadians;
}

void QorvSimCamera::SetMinimumHeight(float a_share) {
  m_minimumHeight = a_share;
  FitDisplay();
}

void QorvSimCamera::ShowDepths() {
  m_cam->nearPlane = m_loc->m_settings->m_nearClippingPlane;
  m_cam->farPlane = m_loc->m_settings->m_farClippingPlane;
}

Vector3 QorvSimCamera::ClampToBounds(Vector3 a_point) {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  float halfWidth = settings.m_regionMapBoundsFromOrigin;
  float halfHeight = settings.m_regionMapBoundsFromOrigin;
  if (m_loc->m_settings != m_regionMapSettings) {
    // The world map is also limited to the size of the town.
    const GameInstance* game = Current::Game();
    if (!game || !game->CurrentTown || !game->CurrentTown->Data) return a_point;
    const float farthest = settings.MaxDistance();
    const float share = farthest > 0 ? m_loc->m_dist / farthest : 0;
    m_visibleArea = LerpUnclamped(settings.m_tileBorderMin, settings.m_tileBorderMax, share) * m_loc->m_distanceScale;
    const TownData& town = *game->CurrentTown->Data;
    halfWidth = (static_cast<float>(town.Columns()) - m_visibleArea) * TownClientManager::c_halfTileSize;
    halfHeight = (static_cast<float>(town.Rows()) - m_visibleArea) * TownClientManager::c_halfTileSize;
  }
  a_point.x = std::max(-halfWidth, std::min(halfWidth, a_point.x));
  a_point.z = std::max(-halfHeight, std::min(halfHeight, a_point.z));
  return a_point;
}

// Returns the point nearest to a_point that the player can pan to. Usually, this is a point within the bounds. If a
// guided move has ended outside of them, the camera can stay there or move back, but not farther out.
Vector3 QorvSimCamera::ClampPan(Vector3 a_point) {
  const Vector3 nearest = ClampToBounds(a_point);
  const Vector3 now = m_loc->m_focalGroundPoint;
  a_point.x = std::clamp(a_point.x, std::min(nearest.x, now.x), std::max(nearest.x, now.x));
  a_point.z = std::clamp(a_point.z, std::min(nearest.z, now.z), std::max(nearest.z, now.z));
  return a_point;
}

// How far the camera is outside the bounds, because a guided move has ended there. Zooming keeps this distance.
Vector3 QorvSimCamera::OutsideBounds() {
  return m_loc->m_focalGroundPoint - ClampToBounds(m_loc->m_focalGroundPoint);
}

// --- Panning and zooming ---

void QorvSimCamera::MoveFocus(Vector3 a_point) {
  m_loc->m_focalGroundPoint = a_point;
  m_applyTranslationInertia = false;
  UpdateCameraTransform();
}

void QorvSimCamera::PanDrag(Vector2 a_startScreenPos, Vector2 a_endScreenPos) {
  m_applyTranslationInertia = false;
  const Vector3 moved = InputManager::MousePositionToGroundPosition(a_startScreenPos) -
                        InputManager::MousePositionToGroundPosition(a_endScreenPos);
  if (!CanPan()) return InterruptDrag();
  if (!m_panningStarted) {
    m_panningStarted = true;
    m_panStartPos = m_loc->m_focalGroundPoint;
    if (m_isPanDelayed) m_panStartPos -= moved;  // do not jump by the distance that the finger has moved until now
    return;
  }
  // Keep the same point of the ground under the finger.
  MoveFocus(ClampPan(m_panStartPos + moved));
  if (m_mode == CamMode::NormalGuided) m_startGroundPoint = m_guidedTargetPoint = m_loc->m_focalGroundPoint;
}

void QorvSimCamera::InterruptDrag() {
  m_panningStarted = m_multiTouchStarted = false;
  m_isPanDelayed = true;
}
void QorvSimCamera::EndDrag() {
  m_panningStarted = m_isPanDelayed = false;
}

// During guided moves, the player can only pan if the move just zooms, or returns to the center of a region map.
bool QorvSimCamera::CanPan() const {
  const bool isZoom = !m_guidedTarget && m_guidedTargetPoint == m_startGroundPoint;
  return m_mode != CamMode::NormalGuided || m_isRubberband || isZoom;
}

void QorvSimCamera::ProcessMultiTouch() {
  const std::vector<Finger>& fingers = Input::Fingers();
  if (fingers.size() < 2) return;
  if (m_mode == CamMode::NormalGuided) return EndMultiTouch();  // the pinch starts after the guided move
  const Vector2 middle = Lerp(fingers[0].at, fingers[1].at, 0.5f);
  const float spread = qorv::Distance(fingers[0].at, fingers[1].at);
  const std::pair pinching(fingers[0].id, fingers[1].id);
  if (!m_multiTouchStarted || pinching != m_pinchingFingers) {
    m_multiTouchStarted = true;
    m_pinchingFingers = pinching;
    m_panningStarted = false;
    m_pinchOutside = OutsideBounds();
    m_panStartPos = m_loc->m_focalGroundPoint - m_pinchOutside;
    m_initYaw = m_loc->m_yaw;
    m_initDist = m_loc->m_dist;
    m_initTouchMid = middle;
    m_initTouchDist = spread;
    return;
  }
  const Vector3 moved =
      InputManager::MousePositionToGroundPosition(m_initTouchMid) - InputManager::MousePositionToGroundPosition(middle);
  m_loc->m_focalGroundPoint = ClampToBounds(m_panStartPos + moved) + m_pinchOutside;
  m_loc->m_yaw = m_initYaw;
  if (m_initTouchDist > 0) {
    SetDistance(m_initTouchDist / spread * m_initDist);
  } else {
    m_initTouchDist = spread;  // both fingers started at the same pixel: measure the initial distance again
  }
  m_applyTranslationInertia = m_applyYawInertia = false;
  UpdateCameraTransform();
}

void QorvSimCamera::SetDistance(float a_distance) {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  m_loc->m_dist = std::min(settings.MaxDistance(), std::max(settings.m_minDistance, a_distance));
}

void QorvSimCamera::AdjustZoom(float a_delta) {
  const Vector3 outside = OutsideBounds();
  SetDistance(m_loc->m_dist + a_delta);
  MoveFocus(ClampToBounds(m_loc->m_focalGroundPoint - outside) + outside);
}
void QorvSimCamera::AdjustFocusPosition(Vector3 a_offset) {
  MoveFocus(ClampPan(m_loc->m_focalGroundPoint + a_offset));
}

// --- Updates per frame ---

void QorvSimCamera::OnFrame() {
  m_groundPointDelta = m_loc->m_focalGroundPoint - m_lastGroundPoint;
  m_lastGroundPoint = m_loc->m_focalGroundPoint;
  m_yawDelta = DeltaAngle(m_lastYaw, m_loc->m_yaw);
  m_lastYaw = m_loc->m_yaw;
  m_applyTranslationInertia = m_applyYawInertia = true;
  if (m_codeSetTimer > 0) {
    m_codeSetTimer -= Clock::Step();
    if (m_codeSetTimer <= 0) CancelCodeSetCamera();
  }
}

void QorvSimCamera::OnLateFrame() {
  switch (m_mode) {
    case CamMode::Normal:
      return Drift();
    case CamMode::NormalGuided:
      return GuidedFrame();
    case CamMode::LerpToNormal:
      return LerpToNormalFrame();
    case CamMode::Positioned:
      return PositionedFrame();
    case CamMode::Follow:
      return FollowFrame();
    case CamMode::CitizenLevelUp:
      return LevelUpFrame();
    case CamMode::QuestView:
      return QuestFrame();
    case CamMode::LerpToPosition:
      return LerpToPositionFrame();
  }
}

// Continues the movement of the last frame at a reduced speed, until it is too slow.
void QorvSimCamera::Drift() {
  const qorv::CameraSettings& settings = *m_loc->m_settings;
  bool moved = false;
  if (m_applyTranslationInertia && m_groundPointDelta.SqrMagnitude() > settings.m_inertialCutoff) {
    const float limit = settings.m_inertialTranslationSpeedLimit * 60 * Clock::Step();
    Vector3 step = m_groundPointDelta;
    if (step.Magnitude() > limit) step = step.Normalized() * limit;
    m_loc->m_focalGroundPoint = ClampPan(m_loc->m_focalGroundPoint + step * settings.m_inertialAttenuation);
    moved = true;
  }
  if (m_applyYawInertia && std::abs(m_yawDelta) > settings.m_inertialCutoff) {
    m_loc->m_yaw += m_yawDelta * settings.m_inertialAttenuation;
    moved = true;
  }
  if (moved) UpdateCameraTransform();
}

// --- Animations and skybox ---

void QorvSimCamera::PlayAnim(CamAnim a_anim) {
  if (a_anim != CamAnim::None) UIUtils::SetTrigger(m_animator, a_anim == CamAnim::Shake ? "Shake" : "Shake_Minor");
}

void QorvSimCamera::EnableSkybox(bool a_enable) {
  UIUtils::SetActive(m_skybox, a_enable);
}

void QorvSimCamera::SetSkyboxScale(Vector3 a_scaleVec) {
  if (!m_skybox) return;
  m_skybox->SetLocalScale(a_scaleVec);
  // Keep the texture at its original size.
  for (const Ref<Drawn>& renderer : m_skyboxRenderers) {
    if (!renderer || !renderer->OwnMaterial()) continue;
    renderer->OwnMaterial()->SetTextureScale(Material::c_mainTexture, {1 / a_scaleVec.x, 1 / a_scaleVec.y});
  }
}

float QorvSimCamera::VectorToAngle(Vector2 a_dir) {
  constexpr float c_flat = 0.000001f;
  if (std::abs(a_dir.x) < c_flat) return a_dir.y > 0 ? 270.0f : a_dir.y < 0 ? 90.0f : 0.0f;
  if (std::abs(a_dir.y) < c_flat) return a_dir.x < 0 ? 180.0f : 0.0f;
  const float rise = std::asin(a_dir.y / a_dir.Magnitude()) * 57.29578f;
  if (a_dir.x < 0) return rise + 180;
  return a_dir.y > 0 ? 360 - rise : -rise;
}

}  // namespace qorv
