// The game camera for towns, battles and maps. It looks at a point on the ground, which the player moves by panning and
// pinching. Guided moves and scripted views control the camera for a while and then return to the player's view.
//
//   camera->MoveGameCameraToPosition(building, 200, 0.5f);
//   Ref<CameraLocation> place = camera->CreateNewCameraLocation("Home", nullptr);
//   camera->ResetLocation(place);
//
// Implemented in QorvSimCamera.cpp (player's view) and CameraMoves.cpp (guided moves and scripted views).
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "client/camera/CameraSettings.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Camera;
class Drawn;
class SoundListener;
class UnitOffsetSettings;

enum class CamMode : int32_t {
  Normal,        // controlled by the player
  NormalGuided,  // in a guided move
  LerpToNormal,  // returning from a scripted view
  Positioned,
  Follow,
  CitizenLevelUp,
  QuestView,
  LerpToPosition,  // after a battle
};
QORV_ENUM(CamMode)

enum class CamAnim : int32_t { None, Shake, Shake_Minor };
QORV_ENUM(CamAnim)

class QorvSimCamera final : public Component {
  QORV_TYPE(QorvSimCamera, Component)
 public:
  using CamAnim = qorv::CamAnim;
  using CameraLocation = qorv::CameraLocation;
  using CameraSettings = qorv::CameraSettings;
  using CamMode = qorv::CamMode;

  // Runs before InputManager, which cancels the inertia that this class enables in each frame.
  static constexpr int c_frameOrder = -50;
  static constexpr float m_defaultAspectRatio = 1.7777778f;

  QorvSimCamera();
  ~QorvSimCamera() override;

  static QorvSimCamera* Instance();  // null outside the game scene
  static bool HasInstance() { return Instance() != nullptr; }
  static Camera* MainCamera();  // renders the game; may be null

  CameraLocation& Loc() const { return *m_loc; }  // call UpdateCameraTransform after changing it
  CamMode Mode() const { return m_mode; }
  float Distance() const { return m_loc->m_dist; }
  // During a guided move, the distance at its end. Otherwise, the current distance.
  float FinalDistance() const;
  const Ref<CameraSettings>& TownSettings() const { return m_settings; }
  const Ref<CameraSettings>& RegionMapSettings() const { return m_regionMapSettings; }
  const Ref<CameraSettings>& WorldMapSettings() const { return m_worldMapSettings; }

  // --- Camera locations ---
  // Creates a location without moving the camera there. If a_settings is null, uses the settings for towns.
  Ref<CameraLocation> CreateNewCameraLocation(std::string a_name, Ref<CameraSettings> a_settings);
  void ResetLocation(Ref<CameraLocation> a_location);
  void ResetCameraToDefaults();
  void UpdateCameraTransform();
  void UpdateAudioListenerPosition();
  // The wider the display, the less of the height is visible, but at least this share of what a 16:9 display shows.
  // Also adapts the view to the shape of a new camera target.
  void SetMinimumHeight(float a_share);

  // --- Panning and zooming ---
  // Positions are in display pixels.
  void PanDrag(Vector2 a_startScreenPos, Vector2 a_endScreenPos);
  // Called while fingers must not move the view. Later, they can continue from where they are then.
  void InterruptDrag();
  void EndDrag();
  bool IsPanning() const { return m_panningStarted && CanPan(); }  // true if the current drag moves the view
  void ProcessMultiTouch();
  void EndMultiTouch() { m_multiTouchStarted = false; }
  void AdjustZoom(float a_delta);
  void AdjustFocusPosition(Vector3 a_offset);

  // --- Guided moves. If a_dist <= 0 or a_time < 0, the value of the settings is used ---
  void MoveGameCameraToPosition(SceneObject* a_target, float a_dist, float a_time);  // follows a_target if it moves
  void MoveGameCameraToPosition(Vector3 a_target, float a_dist, float a_time);
  void ZoomGameCameraToPosition(Vector3 a_target, float a_startDist, float a_endDist, float a_time,
                                const Curve& a_curve = {});
  void MoveToCurrentLocation();
  void ZoomInToDefaultLocation();
  void ZoomInToCurrentLocation();
  void ZoomInFromCurrentLocation();  // these two restore the distance of the location at the end
  void ZoomOutFromCurrentLocation();
  void ZoomOutToCurrentLocation();
  void SetMapRubberband(SceneObject* a_target);  // moves the camera back to the center of a region map
  void ConcludeNormalGuided();

  // --- Scripted views ---
  // Looks from one object at another. If an object is null, its offset is a position in the world. a_time is in
  // seconds; 0: until CancelCodeSetCamera is called.
  void SetPosition(SceneObject* a_srcObjTrans, Vector3 a_srcOffset, SceneObject* a_dstObjTrans, Vector3 a_dstOffset,
                   float a_time);
  void CancelCodeSetCamera(std::function<void()> a_onLerpComplete = nullptr);
  void SetFollow(SceneObject* a_target, const UnitOffsetSettings* a_offset);
  void SetQuestView(SceneObject* a_target, const UnitOffsetSettings* a_offset);
  void SetCitizenLevelUp(SceneObject* a_target, float a_height);
  void CancelFollow();
  void MoveCameraToPostCombatPosition(Vector3 a_focalPoint, bool a_attackerWon, float a_time);
  Event<> OnLerpComplete;  // raised when the camera has returned from a scripted view

  void PlayAnim(CamAnim a_anim);
  void EnableSkybox(bool a_enable);
  void SetSkyboxScale(Vector3 a_scaleVec);

  // Returns the clockwise angle from the right, in degrees.
  static float VectorToAngle(Vector2 a_dir);

  void OnStarted() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  class Port;

  void SetFOV(float a_desiredFOV);
  void FitDisplay();
  void ShowDepths();
  Vector3 ClampToBounds(Vector3 a_point);
  Vector3 ClampPan(Vector3 a_point);
  Vector3 OutsideBounds();
  void MoveFocus(Vector3 a_point);
  bool CanPan() const;
  void SetDistance(float a_distance);
  void Drift();
  float Progress(const Curve& a_curve);
  void View(Vector3 a_from, Vector3 a_at);  // also stores the view as the start of the way back
  float HalfDistance() const;
  void StartGuidedMove(float a_startDist, float a_dist, float a_time);
  void GuidedFrame();
  void LerpToNormalFrame();
  void PositionedFrame();
  void FollowFrame();
  void LevelUpFrame();
  void QuestFrame();
  void LerpToPositionFrame();
  void SetupFollowCam(const UnitOffsetSettings* a_offset);
  void StartFollow(CamMode a_mode, SceneObject* a_target, const UnitOffsetSettings* a_offset);
  void TrailTarget(float a_distance, Vector3 a_lookAtOffset);

  static Ref<QorvSimCamera> s_instance;
  static Ref<Camera> s_mainCamera;

  // Set by the .tree file.
  Ref<CameraSettings> m_settings;  // for towns
  Ref<CameraSettings> m_regionMapSettings;
  Ref<CameraSettings> m_worldMapSettings;
  Ref<Camera> m_cam;
  Ref<SceneObject> m_skybox;
  Ref<SoundListener> m_offsetAudioListener;  // placed above the point that the camera looks at
  float m_minAudioListenerDistance = 0;      // height of the listener at the minimum camera distance
  float m_maxAudioListenerDistance = 0;
  Vector3 m_audioListenerOffset;

  Ref<CameraLocation> m_loc;
  float m_desiredFOV = 0;     // for a 16:9 display
  float m_minimumHeight = 0;  // see SetMinimumHeight
  float m_visibleArea = 0;    // tiles across the view
  std::vector<Ref<Drawn>> m_skyboxRenderers;
  Ref<Animator> m_animator;
  CamMode m_mode = CamMode::Normal;

  // Panning, pinching and inertia.
  bool m_panningStarted = false;
  bool m_isPanDelayed = false;  // true if the drag was interrupted
  Vector3 m_panStartPos;
  Vector3 m_lastGroundPoint;
  Vector3 m_groundPointDelta;
  float m_lastYaw = 0;
  float m_yawDelta = 0;
  bool m_multiTouchStarted = false;
  std::pair<int, int> m_pinchingFingers;  // ids
  Vector2 m_initTouchMid;
  float m_initTouchDist = 0;
  Vector3 m_pinchOutside;  // OutsideBounds when the pinch began
  float m_initYaw = 0;
  float m_initDist = 0;
  bool m_applyTranslationInertia = false;
  bool m_applyYawInertia = false;

  // Guided moves.
  Ref<SceneObject> m_guidedTarget;
  Vector3 m_guidedTargetPoint;
  Vector3 m_startGroundPoint;
  float m_startDist = 0;
  float m_targDist = 0;
  float m_resetDist = 0;  // distance to restore after the move; 0: none
  bool m_isRubberband = false;

  // Scripted views.
  Ref<SceneObject> m_codeSetSourceObjTrans;
  Vector3 m_codeSetSourcePos;
  Ref<SceneObject> m_codeSetTargetObjTrans;
  Vector3 m_codeSetTargetPos;
  float m_codeSetTimer = 0;
  Ref<SceneObject> m_followTarget;
  Vector3 m_followPos;
  float m_levelUpHeight = 0;

  // Transitions between two views.
  Vector3 m_lerpSrcStart;
  Vector3 m_lerpSrcEnd;
  Vector3 m_lerpDstStart;
  float m_lerpLength = 0;
  float m_lerpCurrTime = 0;
  bool m_attackerWon = true;
};

}  // namespace qorv
