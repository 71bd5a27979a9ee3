// Handles touch input in the game scene: moves and zooms the camera, selects and drags buildings and walls, deploys
// units, and aims powers. Also stores the selected object and the stack of screens that the back key closes.
//
// Implemented in InputManager.cpp (gestures, focus), InputSelection.cpp (selection, taps) and InputCombat.cpp
// (battles). Other headers should not include this one. The smaller types that they need have headers of their own in
// this folder.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "engine/screen/Display.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "platform/timers/FrameTimers.h"

namespace qorv {

class BuildingInstance;
class BuildingRenderBehavior;
class BuildingTemplate;
class CombatPower;
class InvalidSpawnLocationDisplayInstance;
class InvalidSpawnLocationFeedbackData;
class LocalizationText;
class LogSubSystem;
class Routine;
class Shape;
class UnitTemplate;
class Visual;
struct RayHit;

enum class InputType : int32_t { TouchDown, TouchUp, Touch };
QORV_ENUM(InputType)

class InputManager final : public Component {
  QORV_TYPE(InputManager, Component)
 public:
  using InputType = qorv::InputType;
  using IQorvUIFocus = qorv::IQorvUIFocus;
  // No power selected; power selected; the power's shapes follow the finger.
  enum class PowerState : int32_t { NONE, SELECTED, SHOWING };

  static constexpr float c_longHoldTriggerTime = 0.7f;  // seconds
  static const uint32_t DEPLOYMENT_LAYERMASK;
  static LogSubSystem& SubSys;

  InputManager();
  ~InputManager() override;

  static InputManager* Instance() { return s_instance; }  // null outside the game scene
  static InputManager& Get() {                            // throws outside the game scene
    if (!s_instance) ThrowMissingObject(nullptr);
    return *s_instance;
  }
  using Component::Get;
  static bool HasInstance() { return s_instance != nullptr; }

  // --- Events ---
  static Event<> BuildingSelected;
  static Event<> BuildingPlaced;  // also raised when a move is canceled
  static Event<> BuildingMoving;
  static Event<> ScreenOrientationChanged;
  static Event<InputType> OnInputEvent;

  // --- Touches. Positions are in display pixels ---
  void ProcessMouseInput();
  bool ProcessMultiTouch();  // returns true if a two-finger gesture was handled or has just ended
  void OnTouchDownEvent(Vector2 a_Pos);
  void OnTouchEvent(Vector2 a_Pos);
  void OnTouchUpEvent(Vector2 a_pos);
  bool IsTouchingScreen() const { return m_touchTimerReleaseWait; }
  bool IsDragging() const;  // true if the finger has moved too far for a tap
  bool HasBeenDragging() const { return m_hasBeenDragging; }
  void ResetDragging();
  void StopDragging();
  void ResetMouseDownPos();
  void SetClickingOnUI() { m_clickingOnUI = true; }   // the current touch belongs to the user interface
  void WaitForRelease() { m_waitForRelease = true; }  // ignore the next release
  static bool IsPointerOverUI();
  bool IsUIBlockingWorldInteraction();
  void SetUIBlockingActive(bool a_blocking) { m_uiIsBlocking = a_blocking; }
  // Returns the point on the ground at this pixel.
  static Vector3 MousePositionToGroundPosition(Vector2 a_pos);
  // Moves the camera while an object is dragged near the edge of the screen. Returns true if a_screenPos is near the
  // edge.
  bool PushCamera(Vector2 a_screenPos, Vector3 a_worldPos, float a_camPushFactor);
  bool CanDragCamera() const { return m_bCanDragCamera; }
  void SetCanDragCamera(bool a_can) { m_bCanDragCamera = a_can; }
  bool CanSelectBuildings() const { return m_bCanSelectBuildings; }
  void SetCanSelectBuildings(bool a_can) { m_bCanSelectBuildings = a_can; }
  // An object that follows the finger, such as a unit from the army bar or the outline of a power, or null. While it is
  // set, dragging does not move the camera.
  SceneObject* ExternalDraggedObject() const { return m_ExternalDraggedObject.Get(); }
  void SetExternalDraggedObject(SceneObject* a_object) { m_ExternalDraggedObject = a_object; }

  // --- Back key and focus ---
  void BackButtonPressed(bool a_force);
  void GiveFocus(InterfaceRef<IQorvUIFocus> a_ui);  // puts a_ui on top of the stack
  void UIClosed(InterfaceRef<IQorvUIFocus> a_ui);
  InterfaceRef<IQorvUIFocus> UIWithFocus() const;  // the top of the stack; may be null
  void SetUIWithFocus(InterfaceRef<IQorvUIFocus> a_ui) { GiveFocus(std::move(a_ui)); }
  bool IsUIWithFocus() const { return UIWithFocus() != nullptr; }
  void CloseFocusStack();        // closes all screens in the stack without asking the player
  void ResetFocusAfterResync();  // clears the stack without closing the screens
  bool IsInTownWorldOrRegionMapAndClear() const;

  // --- Selected object ---
  SceneObject* SelectedObject() const { return m_selectedObject.Get(); }
  void SetSelectedObject(SceneObject* a_obj);
  SceneObject* GetSelectedObject() const { return SelectedObject(); }
  BuildingRenderBehavior* GetSelectedObjectBuildingClientData() const;
  void DeselectCurrentObject();
  void OnBuildingSelected(SceneObject* a_obj, bool a_isNewBuilding);
  void OnBuildingDeselected(SceneObject* a_obj);  // does nothing while the building is being moved
  static BuildingInstance* GetBuildingInstance(const SceneObject* a_obj);

  // --- Moving a building ---
  bool IsMovingBuilding() const { return m_movingBuilding; }
  void SetIsMovingBuilding(bool a_moving) { m_movingBuilding = a_moving; }
  void OnBuildingMoving(SceneObject* a_obj);  // starts moving the selected building
  void OnBuildingMovingSwap(BuildingRenderBehavior* a_brb);
  void OnBuildingInitialPlacement();
  void OnBuildingPlaced();
  void OnBuildingMoveCancel(SceneObject* a_obj);
  void BuildingRemoved();
  bool IsInDragMode(const SceneObject* a_go) const;
  bool BuildingDragged(Vector3 a_pos);
  void BuildingDragStopped();
  void HandleInterruptedBuildingPlacement(SceneObject* a_obj, Vector3 a_pos);

  // --- Taps on the world ---
  void HandleTownTouchEvent(const Ray& a_ray, Vector2 a_pos);
  void HandleWorldMapObjectClicked(SceneObject* a_obj, bool a_touchDown);

  // --- Unit deployment ---
  // These two may move the position to the nearest one where the selected unit can be deployed.
  bool IsValidDeploymentPosition(const RayHit& a_hitInfo, Vector3& a_groundPos, bool& a_inSuppressedZone);
  bool IsPositionDeployable(Vector3& a_pos, float a_pushTolerance, bool& a_suppressedZone);
  bool IsPositionOnValidTile(const FixedVector3& a_pos);
  bool IsTileDeployable(IntVector2 a_tilePos, bool& a_suppressedZone);
  void HandleIncorrectUnitPlacement(Vector3 a_worldPosition, bool a_suppressedDeploymentArea);
  int32_t InvalidTouchTID() const;  // template id of the marker, for preloading; 0: none

  // --- Targeted powers ---
  void OnPowerSelected(CombatPower* a_power);
  void ShowingPower() { m_powerState = PowerState::SHOWING; }
  void DeselectPower();
  void DestroyTargetIndicators();
  void TouchPower(Vector2 a_position);

  // --- Flags and objects set by other classes ---
  Ref<SceneObject> DraggedObject;                    // the object under the finger when the drag started
  Ref<BuildingTemplate> m_buildingMultipleTemplate;  // only ever set to null
  bool KillTarget = false;                           // if one of these three is set, taps on the town are ignored
  bool ReserveAllDamage = false;
  int32_t SpawnUnitID = 0;
  bool InMoveMode = false;             // true while the town editor is open
  bool m_skipBlockingUICheck = false;  // true while a screen forwards a tap to the map
  bool m_blockUnitDeployment = false;  // set by tutorials

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnPaused(bool a_paused) override;
  void OnDestroyed() override;

 private:
  static void QuitTitle();
  static Ray RayThrough(Vector2 a_pixel);
  // Like Rays::First, but hits houses only where they are visible. Their boxes also cover walls behind them.
  static RayHit FirstVisible(const Ray& a_ray, uint32_t a_layers);
  static RayHit FirstBuilding(const Ray& a_ray);  // includes houses whose boxes are disabled during a move
  void RestartIdleTimer();
  bool TouchMap(const Ray& a_ray, bool a_touchDown);
  void HandleRelease(Vector2 a_pos);
  void PickDraggedObject(Vector2 a_pos);
  void DragObject(Vector2 a_pos);
  void UpdateHoldTime(Vector2 a_pos);
  void SelectByLongHold(Vector2 a_pos);
  bool HandleWallsAndBuildingsTouch(const Ray& a_ray);
  void SelectTapped(SceneObject* a_building, bool a_move);
  Vector3 GroundMoved(Vector2 a_pos);
  void DragBuilding(Vector2 a_pos);
  void DragGhostWall(Vector2 a_pos);
  void DragWallLine(Vector2 a_pos);
  void CountMovedBuilding(const BuildingRenderBehavior& a_building);
  void RefreshDeploymentZones();
  static UnitTemplate* SelectedUnit();  // the unit that a tap deploys; may be null
  bool FindTileBesideBuilding(Vector3& a_groundPos, bool& a_inSuppressedZone);
  void StopAiming();
  void ShowTargetIndicators(Vector2 a_pos);
  void MoveTargetIndicators(Vector2 a_pos);
  Routine CleanUpInvalidSpawnDisplay(Ref<InvalidSpawnLocationDisplayInstance> a_invalidSpawnDisplay);

  static inline InputManager* s_instance = nullptr;

  // Set by the .tree file.
  float m_multiTouchThreshhold = 0.1f;  // seconds; longer frames start no pinch and do not move the camera
  float m_dragSlowDownWaitTime = 0.8f;  // seconds; after this time, the camera also moves in long frames
  float m_camPushMaxDelta = 5;
  bool isTestScene = false;  // if true, the user interface never blocks touches
  Ref<InvalidSpawnLocationFeedbackData> m_invalidSpawnFeedbackData;
  float m_deploymentTapTolerance = 11;
  float m_deploymentBuildingTolerance = 17;
  Ref<LocalizationText> m_confirmQuitGameTitle;
  Ref<LocalizationText> m_confirmQuitGameText;
  float m_tapJitterRadius = 25;          // pixels
  float m_screenMarginFactorX = 0.075f;  // share of the screen width that counts as its edge, see PushCamera
  float m_screenMarginFactorY = 0.1f;

  Ref<SceneObject> m_selectedObject;
  Ref<BuildingRenderBehavior> m_selectedBuildingRenderBehavior;
  Ref<CombatPower> m_selectedPower;
  PowerState m_powerState = PowerState::NONE;
  std::vector<Ref<Shape>> m_targetIndicators;
  Ref<SceneObject> m_ExternalDraggedObject;
  bool m_waitForRelease = false;
  float m_holdTime = 0;
  Vector2 m_MouseDownPos;
  std::optional<Vector3> m_MouseDragPos;
  Vector2 m_CurMousePos;
  Vector2 m_pointerShift;  // added to the pointer, so that a drag does not jump when another finger takes over
  Vector2 m_lastDownMousePosition;
  std::optional<Vector3> m_buildingPrevPos;
  bool m_movingBuilding = false;
  bool m_clickingOnUI = false;
  bool m_beganOverUI = false;  // stored because the user interface may be closed before the release
  bool m_bCanDragCamera = true;
  bool m_bCanSelectBuildings = true;
  Ref<InvalidSpawnLocationDisplayInstance> m_currentInvalidSpawnDisplay;
  bool m_touchTimerReleaseWait = false;
  float m_dragSlowDownTime = 0;
  bool m_multiTouch = false;
  bool m_multiTouchCleared = true;           // true if all fingers of the last pinch were released
  std::pair<Vector2, Vector2> m_pinchStart;  // of the first two fingers
  bool m_hasBeenDragging = false;
  TimerPausable m_idleTimer{0, false};
  bool m_hasQuit = false;  // the end of the session is reported; the program is still paused once, to save its data
  Orientation m_lastOrientation = Orientation::LandscapeLeft;
  bool m_uiIsBlocking = false;
  Ref<SceneObject> m_rootCanvas;
  std::vector<Visual*> m_raycastAllWork;
  std::vector<InterfaceRef<IQorvUIFocus>> m_focusStack;  // the top screen first
};
QORV_ENUM(InputManager::PowerState)

}  // namespace qorv
