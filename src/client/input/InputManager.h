// Turns fingers into play: panning and pinching the view, taps on buildings, points and regions, buildings and walls
// that are dragged, units that are deployed, powers that are aimed. It keeps the selected object, and the stack of
// screens that the back key closes. One of it lives in the game scene.
//
// The bodies stand in InputManager.cpp (gestures, focus), InputSelection.cpp and InputCombat.cpp. No other header
// includes this one: what they need has headers of its own beside it.
#pragma once

#include <optional>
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
  enum class PowerState : int32_t { NONE, SELECTED, SHOWING };  // no power, chosen, its shapes follow the finger

  static constexpr float c_longHoldTriggerTime = 0.7f;  // seconds
  static const uint32_t DEPLOYMENT_LAYERMASK;
  static LogSubSystem& SubSys;

  InputManager();
  ~InputManager() override;

  static InputManager* Instance() { return s_instance; }  // none outside of the game
  static bool HasInstance() { return s_instance != nullptr; }

  // --- What happens ---
  static Event<> BuildingSelected;
  static Event<> BuildingPlaced;  // or its move was cancelled
  static Event<> BuildingMoving;
  static Event<> ScreenOrientationChanged;
  static Event<InputType> OnInputEvent;

  // --- Fingers; positions are display pixels ---
  void ProcessMouseInput();
  bool ProcessMultiTouch();  // true: the frame belongs to two fingers
  void OnTouchDownEvent(Vector2 a_Pos);
  void OnTouchEvent(Vector2 a_Pos);
  void OnTouchUpEvent(Vector2 a_pos);
  bool IsTouchingScreen() const { return m_touchTimerReleaseWait; }
  bool IsDragging() const;  // the finger has left the place where a tap may end
  bool HasBeenDragging() const { return m_hasBeenDragging; }
  void ResetDragging();
  void StopDragging();
  void ResetMouseDownPos();
  void SetClickingOnUI() { m_clickingOnUI = true; }   // this touch is for a screen
  void WaitForRelease() { m_waitForRelease = true; }  // the next release does nothing
  static bool IsPointerOverUI();
  bool IsUIBlockingWorldInteraction();
  void SetUIBlockingActive(bool a_blocking) { m_uiIsBlocking = a_blocking; }
  // Where the view through that pixel meets the ground.
  static Vector3 MousePositionToGroundPosition(Vector2 a_pos);
  // Near the edge of the screen the view follows what is dragged there. True: it is near.
  bool PushCamera(Vector2 a_screenPos, Vector3 a_worldPos, float a_camPushFactor);
  bool CanDragCamera() const { return m_bCanDragCamera; }
  void SetCanDragCamera(bool a_can) { m_bCanDragCamera = a_can; }
  bool CanSelectBuildings() const { return m_bCanSelectBuildings; }
  void SetCanSelectBuildings(bool a_can) { m_bCanSelectBuildings = a_can; }
  SceneObject* ExternalDraggedObject() const {
    return m_ExternalDraggedObject.Get();
  }  // by a screen; keeps the view still
  void SetExternalDraggedObject(SceneObject* a_object) { m_ExternalDraggedObject = a_object; }

  // --- The back key, and the screens that have the focus ---
  void BackButtonPressed(bool a_force);
  void GiveFocus(InterfaceRef<IQorvUIFocus> a_ui);  // it is the top one now
  void UIClosed(InterfaceRef<IQorvUIFocus> a_ui);
  InterfaceRef<IQorvUIFocus> UIWithFocus() const;  // the top one; may be none
  void SetUIWithFocus(InterfaceRef<IQorvUIFocus> a_ui) { GiveFocus(std::move(a_ui)); }
  bool IsUIWithFocus() const { return UIWithFocus() != nullptr; }
  void CloseFocusStack();        // asks all to close
  void ResetFocusAfterResync();  // forgets them
  bool IsInTownWorldOrRegionMapAndClear() const;

  // --- The selected object ---
  SceneObject* SelectedObject() const { return m_selectedObject.Get(); }
  void SetSelectedObject(SceneObject* a_obj);
  SceneObject* GetSelectedObject() const { return SelectedObject(); }
  BuildingRenderBehavior* GetSelectedObjectBuildingClientData() const;
  void DeselectCurrentObject();
  void OnBuildingSelected(SceneObject* a_obj, bool a_isNewBuilding);
  void OnBuildingDeselected(SceneObject* a_obj);  // one that is being moved stays selected
  static BuildingInstance* GetBuildingInstance(const SceneObject* a_obj);

  // --- A building that is moved ---
  bool IsMovingBuilding() const { return m_movingBuilding; }
  void SetIsMovingBuilding(bool a_moving) { m_movingBuilding = a_moving; }
  void OnBuildingMoving(SceneObject* a_obj);  // the selected one is moved from now on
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

  // --- Units that are deployed ---
  // The points may be moved to the nearest place that takes the unit.
  bool IsValidDeploymentPosition(const RayHit& a_hitInfo, Vector3& a_groundPos, bool& a_inSuppressedZone);
  bool IsPositionDeployable(Vector3& a_pos, float a_pushTolerance, bool& a_suppressedZone);
  bool IsPositionOnValidTile(const FixedVector3& a_pos);
  bool IsTileDeployable(IntVector2 a_tilePos, bool& a_suppressedZone);
  void HandleIncorrectUnitPlacement(Vector3 a_worldPosition, bool a_suppressedDeploymentArea);
  int32_t InvalidTouchTID() const;  // the marker, for who loads it before a battle; 0: none

  // --- Powers that are aimed ---
  void OnPowerSelected(CombatPower* a_power);
  void ShowingPower() { m_powerState = PowerState::SHOWING; }
  void DeselectPower();
  void DestroyTargetIndicators();
  void TouchPower(Vector2 a_position);

  // --- What others switch ---
  Ref<SceneObject> DraggedObject;                    // what lay under the finger when its drag began
  Ref<BuildingTemplate> m_buildingMultipleTemplate;  // kept for the editor of the town
  bool KillTarget = false;                           // these three: taps on the town do nothing
  bool ReserveAllDamage = false;
  int32_t SpawnUnitID = 0;
  bool InMoveMode = false;             // the town is edited
  bool m_skipBlockingUICheck = false;  // while a screen hands on a tap on its picture of the map
  bool m_blockUnitDeployment = false;  // by the tutorial

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnPaused(bool a_paused) override;
  void OnDestroyed() override;

 private:
  static void QuitTitle();
  static Ray RayThrough(Vector2 a_pixel);
  void RestartIdleTimer();
  bool TouchMap(const Ray& a_ray, bool a_touchDown);
  void PickDraggedObject(Vector2 a_pos);
  void DragObject(Vector2 a_pos);
  void HoldObject(Vector2 a_pos);
  void SelectByLongHold(Vector2 a_pos);
  bool HandleWallsAndBuildingsTouch(const Ray& a_ray);
  void SelectTapped(SceneObject* a_building, bool a_move);
  Vector3 GroundMoved(Vector2 a_pos);
  void DragBuilding(Vector2 a_pos);
  void DragGhostWall(Vector2 a_pos);
  void DragWallLine(Vector2 a_pos);
  void CountMovedBuilding(const BuildingRenderBehavior& a_building);
  void RefreshDeploymentZones();
  static UnitTemplate* SelectedUnit();  // that would be deployed; may be none
  bool FindTileBesideBuilding(Vector3& a_groundPos, bool& a_inSuppressedZone);
  void ShowTargetIndicators(Vector2 a_pos);
  void MoveTargetIndicators(Vector2 a_pos);
  Routine CleanUpInvalidSpawnDisplay(Ref<InvalidSpawnLocationDisplayInstance> a_invalidSpawnDisplay);

  static inline InputManager* s_instance = nullptr;

  // Set in the content.
  float m_multiTouchThreshhold = 0.1f;  // seconds; a longer frame begins no pinch and pans no view
  float m_dragSlowDownWaitTime = 0.8f;  // seconds of such frames after which it pans all the same
  float m_camPushMaxDelta = 5;
  bool isTestScene = false;  // screens never block
  Ref<InvalidSpawnLocationFeedbackData> m_invalidSpawnFeedbackData;
  float m_deploymentTapTolerance = 11;
  float m_deploymentBuildingTolerance = 17;
  Ref<LocalizationText> m_confirmQuitGameTitle;
  Ref<LocalizationText> m_confirmQuitGameText;
  float m_tapJitterRadius = 25;          // pixels
  float m_screenMarginFactorX = 0.075f;  // shares of the screen at whose edges the view is pushed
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
  Vector2 m_lastDownMousePosition;
  std::optional<Vector3> m_buildingPrevPos;
  bool m_movingBuilding = false;
  bool m_clickingOnUI = false;
  bool m_beganOverUI = false;  // what lay there may have gone before the release
  bool m_bCanDragCamera = true;
  bool m_bCanSelectBuildings = true;
  Ref<InvalidSpawnLocationDisplayInstance> m_currentInvalidSpawnDisplay;
  bool m_touchTimerReleaseWait = false;
  float m_dragSlowDownTime = 0;
  bool m_multiTouch = false;
  bool m_multiTouchCleared = true;  // no finger of a pinch is left
  bool m_hasBeenDragging = false;
  TimerPausable m_idleTimer{0, false};
  Orientation m_lastOrientation = Orientation::LandscapeLeft;
  bool m_uiIsBlocking = false;
  Ref<SceneObject> m_rootCanvas;
  std::vector<Visual*> m_raycastAllWork;
  std::vector<InterfaceRef<IQorvUIFocus>> m_focusStack;  // the top one first
};
QORV_ENUM(InputManager::PowerState)

}  // namespace qorv
