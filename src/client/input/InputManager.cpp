#include "client/input/InputManager.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "client/buildings/BuildingClientMeshData.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InvalidSpawnLocationFeedback.h"
#include "client/start/ClientConstants.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "console/CSRManager.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/TextInput.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/Camera.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/RayBox.h"
#include "engine/view/Rays.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(InputType) {
  QORV_MEMBERS(InputType, TouchDown, TouchUp, Touch);
}
QORV_DESCRIBE_ENUM(InputManager::PowerState) {
  type.In<InputManager>();
  QORV_MEMBERS(InputManager::PowerState, NONE, SELECTED, SHOWING);
}

QORV_DESCRIBE(InputManager) {
  QORV_FIELDS(m_multiTouchThreshhold, m_dragSlowDownWaitTime, m_camPushMaxDelta, isTestScene,
              m_invalidSpawnFeedbackData, m_deploymentTapTolerance, m_deploymentBuildingTolerance,
              m_confirmQuitGameTitle, m_confirmQuitGameText, m_tapJitterRadius, m_screenMarginFactorX,
              m_screenMarginFactorY);
}

LogSubSystem& InputManager::SubSys = LogSubSystem::Create("InputManager", LogLevel::All);
const uint32_t InputManager::DEPLOYMENT_LAYERMASK = ClientConstants::Mask(
    ClientConstants::LAYERMASK_BUILDING, ClientConstants::LAYERMASK_TOWN, ClientConstants::LAYERMASK_DEPLOY);

Event<> InputManager::BuildingSelected;
Event<> InputManager::BuildingPlaced;
Event<> InputManager::BuildingMoving;
Event<> InputManager::ScreenOrientationChanged;
Event<InputType> InputManager::OnInputEvent;

InputManager::InputManager() {
  m_raycastAllWork.reserve(200);
}
InputManager::~InputManager() = default;

void InputManager::OnCreated() {
  s_instance = this;
}
void InputManager::OnDestroyed() {
  if (s_instance == this) s_instance = nullptr;
}

void InputManager::OnStarted() {
  m_bCanSelectBuildings = true;
  m_lastOrientation = Display::Facts().orientation;
}

void InputManager::OnPaused(bool a_paused) {
  RestartIdleTimer();
  if (a_paused && !m_hasQuit) QorvAnalytics::SessionEnd(0);
}

void InputManager::RestartIdleTimer() {
  m_idleTimer.Reset(GameSettings::Game().m_inactivityTime);
}

void InputManager::OnFrame() {
  const QorvSimClient* client = QorvSimClient::Instance();
  if (client && client->GameInitialized && client->Game()->CurrentTown && LoadingScreen::IsHidden()) {
    ProcessMouseInput();
  } else {
    // A touch that continues after loading must start a new drag and is not a tap.
    m_pointerShift = {};
    m_CurMousePos = Input::Pointer();
    StopDragging();
    ResetDragging();
    WaitForRelease();
  }
  if (Input::Key(KeyCode::Escape).wentUp && !TutorialManager::ActiveTutorial()) BackButtonPressed(false);
  if (m_lastOrientation != Display::Facts().orientation) {
    m_lastOrientation = Display::Facts().orientation;
    ScreenOrientationChanged.Raise();
  }
  if (m_idleTimer.IsUp()) {
    QorvAnalytics::SessionEnd(1);
    m_idleTimer.Disable();
  }
}

// --- Touches ---

// While the pointer is held: returns true if a finger has just taken over the touch from the mouse or a lifted finger.
static bool HasPointerChanged() {
  const std::vector<Finger>& fingers = Input::Fingers();
  return !fingers.empty() && (fingers.front().phase == FingerPhase::Began || !fingers.front().IsDown());
}

void InputManager::ProcessMouseInput() {
  if (Input::Down()) {
    m_pointerShift = {};
  } else if (Input::Held() && HasPointerChanged()) {
    m_pointerShift = m_CurMousePos - Input::Pointer();
  }
  m_CurMousePos = Input::Pointer() + m_pointerShift;
  if (Input::Down()) {
    m_MouseDownPos = m_CurMousePos;
    OnTouchDownEvent(m_CurMousePos);
  } else if (Input::Held()) {
    OnTouchEvent(m_CurMousePos);
  } else if (m_touchTimerReleaseWait && Input::Fingers().empty()) {
    if (Input::WasCancelled()) WaitForRelease();
    OnTouchUpEvent(m_lastDownMousePosition);
  }
}

Ray InputManager::RayThrough(Vector2 a_pixel) {
  const Camera* camera = QorvSimCamera::MainCamera();
  return camera ? camera->PixelRay(a_pixel) : Ray{Vector3::Zero, Vector3::Up};
}

Vector3 InputManager::MousePositionToGroundPosition(Vector2 a_pos) {
  const Ray ray = RayThrough(a_pos);
  // The horizon is visible in narrow windows. Pixels above it count as distant ground.
  constexpr float c_flattest = -0.05f;
  const Vector3 point = ray.At(-ray.origin.y / std::min(ray.direction.y, c_flattest));
  return {point.x, 0, point.z};
}

static WORLDMAP_STATE MapState() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
}

bool InputManager::IsDragging() const {
  return Distance(m_MouseDownPos, m_CurMousePos) > m_tapJitterRadius;
}
void InputManager::ResetMouseDownPos() {
  m_MouseDownPos = m_CurMousePos;
}
void InputManager::StopDragging() {
  ResetMouseDownPos();
  m_hasBeenDragging = false;
}
void InputManager::ResetDragging() {
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) {
    camera->EndDrag();
    camera->EndMultiTouch();
  }
  m_MouseDragPos.reset();
  m_buildingPrevPos.reset();
  DraggedObject = nullptr;
}

bool InputManager::IsPointerOverUI() {
  const std::vector<Finger>& fingers = Input::Fingers();
  return fingers.empty() ? Pointers::Over() : fingers.front().IsDown() && Pointers::Over(fingers.front().id);
}

bool InputManager::IsUIBlockingWorldInteraction() {
  if (m_skipBlockingUICheck || isTestScene) return false;
  if (m_uiIsBlocking) return true;
  if (!m_rootCanvas) m_rootCanvas = Scenes::FindTag("MainUICanvasNotOffset");
  if (m_rootCanvas && m_rootCanvas->GetInChildren<BaseBlockWorldInteractionBehavior>()) return true;
  return CSRManager::HasInstance() && CSRManager::Instance()->CSRMenuIsOn() && Pointers::Over();
}

void InputManager::OnTouchDownEvent(Vector2 a_Pos) {
  OnInputEvent.Raise(InputType::TouchDown);
  m_waitForRelease = false;
  m_touchTimerReleaseWait = true;
  m_lastDownMousePosition = a_Pos;
  RestartIdleTimer();
  if (QorvSimCamera* camera = QorvSimCamera::Instance(); camera && camera->Mode() == CamMode::Follow) {
    camera->CancelFollow();
    if (const GameInstance* game = Current::Game(); game && game->CurrentTown) {
      game->CurrentTown->RefreshTownNotifications();
    }
    if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->HideForFollowCam(false);
  }
  m_clickingOnUI = IsUIBlockingWorldInteraction();
  m_beganOverUI = IsPointerOverUI();
  if (m_clickingOnUI || m_beganOverUI || ProcessMultiTouch() || IsDragging()) return;
  if (m_selectedPower && m_powerState == PowerState::SELECTED) {
    ShowTargetIndicators(a_Pos);
  } else {
    TouchMap(RayThrough(a_Pos), true);
  }
}

// Returns false if no map handles the touch.
bool InputManager::TouchMap(const Ray& a_ray, bool a_touchDown) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!m_skipBlockingUICheck && (m_beganOverUI || !(map && map->CanInteractWithWorldMap()))) return false;
  const RayHit hit = Rays::First(a_ray, ClientConstants::Mask(ClientConstants::LAYERMASK_MAP));
  const bool isPulled = !a_touchDown && IsDragging();  // true if the player drags the map
  if (hit && !isPulled) HandleWorldMapObjectClicked(hit.object, a_touchDown);
  return true;
}

bool InputManager::ProcessMultiTouch() {
  if (Screens::IsMapOpen() || (!m_multiTouch && Clock::Step() > m_multiTouchThreshhold)) return false;
  QorvSimCamera* camera = QorvSimCamera::Instance();
  const std::vector<Finger>& fingers = Input::Fingers();
  if (!camera) return false;
  if (fingers.size() >= 2 && m_bCanDragCamera) {
    const std::pair at(fingers[0].at, fingers[1].at);
    if (!std::exchange(m_multiTouch, true)) {
      m_pinchStart = at;
      if (IsDragging()) m_multiTouchCleared = false;  // the first finger was not tapping
    }
    // Two taps that overlap are not a pinch.
    const float moved = std::max(Distance(at.first, m_pinchStart.first), Distance(at.second, m_pinchStart.second));
    if (moved > m_tapJitterRadius) m_multiTouchCleared = false;
    camera->ProcessMultiTouch();
    return true;
  }
  if (fingers.size() != 1 || !m_multiTouch) return false;
  // After a pinch, the remaining finger starts a new drag.
  ResetDragging();
  m_MouseDownPos = m_CurMousePos = fingers.front().at;
  m_pointerShift = {};
  m_multiTouch = false;
  return true;
}

static void ReturnRegionToCenter() {
  // The finger may be back where it started, but the drag has stopped the map on its way to the center.
  QorvSimCamera* camera = QorvSimCamera::Instance();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isRegion = map && map->WorldMapState() == WORLDMAP_STATE::OPEN_REGION && map->CurrentRegion();
  if (isRegion && camera && camera->IsPanning()) camera->SetMapRubberband(map->CurrentRegion()->MapObject());
}

void InputManager::OnTouchEvent(Vector2 a_Pos) {
  OnInputEvent.Raise(InputType::Touch);
  m_touchTimerReleaseWait = true;
  m_lastDownMousePosition = a_Pos;
  if (IsUIBlockingWorldInteraction()) {
    ReturnRegionToCenter();
    // Otherwise, the view would jump when the window closes.
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->InterruptDrag();
    return;
  }
  if (!IsDragging() && IsPointerOverUI()) return;
  if (m_powerState == PowerState::SHOWING) MoveTargetIndicators(a_Pos);
  if (m_ExternalDraggedObject || ProcessMultiTouch()) return;
  if (IsDragging() || m_hasBeenDragging) {
    m_holdTime = 0;
    DragObject(a_Pos);
  } else {
    UpdateHoldTime(a_Pos);
  }
}

static SceneObject* RootOf(SceneObject* a_hit) {
  // The ray hits a child of the building.
  return a_hit->Tag() == ClientConstants::TAG_BUILDING && a_hit->Parent() ? a_hit->Parent() : a_hit;
}

static bool IsGhostWall(const SceneObject& a_object) {
  const BuildingRenderBehavior* view = a_object.GetInChildren<BuildingRenderBehavior>(true);
  return view && view->Instance() && view->Instance()->Data->m_isGhostWall;
}

static bool HitsModel(const Ray& a_ray, const BuildingRenderBehavior& a_building) {
  const auto* model = a_building.Owner().GetInChildren<BuildingClientMeshData>();
  if (!model) return false;
  for (const MeshDrawn* part : model->Owner().GetAllInChildren<MeshDrawn>()) {
    if (!part->Model()) continue;
    const Matrix4x4 toLocal = part->Owner().WorldToLocal();
    const Vector3 origin = toLocal.Point(a_ray.origin);
    const Vector3 direction = toLocal.Direction(a_ray.direction);
    const std::vector<Vector3>& vertices = part->Model()->Vertices();
    const std::vector<uint32_t>& corners = part->Model()->Triangles();
    for (size_t i = 0; i < corners.size(); i += 3) {
      const Vector3 a = vertices[corners[i]] - origin;
      const Vector3 b = vertices[corners[i + 1]] - origin;
      const Vector3 c = vertices[corners[i + 2]] - origin;
      // Triangles are clockwise when seen from the front.
      const auto isInside = [&](Vector3 a_from, Vector3 a_to) { return Dot(direction, Cross(a_from, a_to)) < 0; };
      if (isInside(a, b) && isInside(b, c) && isInside(c, a)) return true;
    }
  }
  return false;
}

RayHit InputManager::FirstVisible(const Ray& a_ray, uint32_t a_layers) {
  const auto misses = [&](const SceneObject& a_hit) {
    const auto* view = a_hit.GetInParents<BuildingRenderBehavior>();
    const bool isHouse = view && view->Instance() && !view->Instance()->IsWall();
    return isHouse && !view->IsBeingMoved() && !HitsModel(a_ray, *view);
  };
  RayHit hit = Rays::First(a_ray, a_layers);
  while (hit && misses(*hit.object)) {
    hit = Rays::First({hit.point + a_ray.direction * 0.01f, a_ray.direction}, a_layers);
  }
  if (hit) hit.distance = Distance(a_ray.origin, hit.point);
  return hit;
}

RayHit InputManager::FirstBuilding(const Ray& a_ray) {
  RayHit nearest = FirstVisible(a_ray, ClientConstants::Mask(ClientConstants::LAYERMASK_BUILDING));
  const GridData* grid = Current::Grid();
  if (!grid) return nearest;
  for (const Ref<BuildingTileOccupant>& building : grid->GetBuildings(false)) {
    const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building->BuildingInstance());
    RayBox* box = view ? view->BuildingCollider() : nullptr;
    if (!box) continue;
    const Matrix4x4 toLocal = box->Owner().WorldToLocal();
    float distance = 0;
    if (!box->Enters({toLocal.Point(a_ray.origin), toLocal.Direction(a_ray.direction)}, distance)) continue;
    if (distance >= nearest.distance || !HitsModel(a_ray, *view)) continue;
    nearest = {&box->Owner(), box, a_ray.At(distance), distance};
  }
  return nearest;
}

void InputManager::PickDraggedObject(Vector2 a_pos) {
  using C = ClientConstants;
  const Ray ray = RayThrough(a_pos);
  // The moved building may overlap other buildings or stand behind them. It has priority over them, but not over a
  // ghost wall in front of it. Ghost walls behind other buildings are ignored.
  Ray onward = ray;
  while (const RayHit hit = FirstBuilding(onward)) {
    DraggedObject = RootOf(hit.object);
    const bool isInFront = onward.origin == ray.origin;
    if (IsInDragMode(DraggedObject.Get()) || (isInFront && IsGhostWall(*DraggedObject))) return;
    onward.origin = hit.point + onward.direction * 0.01f;
  }
  DraggedObject = nullptr;
  RayHit hit = FirstBuilding(ray);
  if (!hit) hit = Rays::First(ray, C::Mask(C::LAYERMASK_TOWN, C::LAYERMASK_CREATURE));
  if (hit && !Screens::IsMapOpen()) {
    DraggedObject = RootOf(hit.object);
  } else if (isTestScene || Screens::IsMapOpen()) {
    DraggedObject = Rays::First(ray).object;
  }
}

static bool DrawsWalls() {
  return WallPlacementManager::HasInstance() && WallPlacementManager::Instance()->DraggingWalls();
}

void InputManager::DragObject(Vector2 a_pos) {
  if (!DraggedObject) PickDraggedObject(a_pos);
  if (DrawsWalls()) return DragWallLine(a_pos);
  if (!DraggedObject) return;
  if (DraggedObject->Tag() == ClientConstants::TAG_BUILDING && IsInDragMode(DraggedObject.Get()) && m_bCanDragCamera) {
    return DragBuilding(a_pos);
  }
  if (Clock::Step() > m_multiTouchThreshhold) {
    m_dragSlowDownTime += Clock::Step();
    if (m_dragSlowDownTime < m_dragSlowDownWaitTime) return;
  }
  if (IsGhostWall(*DraggedObject)) return DragGhostWall(a_pos);
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  if (!m_bCanDragCamera) return camera->InterruptDrag();
  if (MapState() == WORLDMAP_STATE::OPEN_WORLD && !Display::IsUpright()) return;  // the whole world map is visible
  if (Screens::IsMapOpen()) a_pos.y = m_MouseDownPos.y;                           // maps only scroll horizontally
  camera->PanDrag(m_MouseDownPos, a_pos);
}

void InputManager::UpdateHoldTime(Vector2 a_pos) {
  const bool wasLong = m_holdTime >= c_longHoldTriggerTime;
  m_holdTime += Clock::Step();
  if (!wasLong && m_holdTime >= c_longHoldTriggerTime) SelectByLongHold(a_pos);
}

void InputManager::OnTouchUpEvent(Vector2 a_pos) {
  OnInputEvent.Raise(InputType::TouchUp);
  m_holdTime = 0;
  m_dragSlowDownTime = 0;
  m_touchTimerReleaseWait = false;
  const bool isIgnored = std::exchange(m_waitForRelease, false) || IsUIBlockingWorldInteraction() || m_clickingOnUI;
  m_clickingOnUI = false;
  if (DrawsWalls()) {
    WallPlacementManager::Get().EndWallDrag();
  } else if (!isIgnored) {
    HandleRelease(a_pos);
  }
  // Also after an ignored release. Otherwise, the next touch would continue the drag.
  if (m_powerState == PowerState::SHOWING) StopAiming();
  m_multiTouch = false;
  m_multiTouchCleared = true;
  BuildingDragStopped();
  ReturnRegionToCenter();
  ResetDragging();
}

void InputManager::HandleRelease(Vector2 a_pos) {
  const Ray ray = RayThrough(a_pos);
  if (TouchMap(ray, false)) m_selectedObject = nullptr;  // no event is needed, because it was not a building
  if (HandleWallsAndBuildingsTouch(ray)) return;
  if (m_multiTouch) return;
  if (TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown()) return;
  Pointers::HitAll(a_pos, m_raycastAllWork);
  if (!m_raycastAllWork.empty() || (m_beganOverUI && !IsDragging())) return;
  if (m_selectedPower && m_powerState == PowerState::SHOWING) return TouchPower(a_pos);
  if (m_multiTouchCleared) HandleTownTouchEvent(ray, a_pos);  // the last finger of a pinch does not tap
}

bool InputManager::HandleWallsAndBuildingsTouch(const Ray& a_ray) {
  const RayHit hit = FirstBuilding(a_ray);
  const BuildingRenderBehavior* view = hit ? hit.object->GetInParents<BuildingRenderBehavior>() : nullptr;
  const bool isGhostWall = view && view->Instance() && view->Instance()->Data->m_isGhostWall;
  if (isGhostWall && !m_beganOverUI && !IsDragging() && m_multiTouchCleared) {
    WallPlacementManager::Get().PlacePreviewWall(view->Instance());
    return true;
  }
  return !IsDragging() && IsPointerOverUI();
}

// Returns how far a_at is inside one of the two margins: 0 at the inner end, 1 at the edge of the screen.
static float InMargin(float a_at, float a_size, float a_margin) {
  if (a_margin <= 0) return 0;
  return std::max({1 - a_at / a_margin, (a_at - (a_size - a_margin)) / a_margin, 0.0f});
}

bool InputManager::PushCamera(Vector2 a_screenPos, Vector3 a_worldPos, float a_camPushFactor) {
  const auto width = static_cast<float>(Display::Width());
  const auto height = static_cast<float>(Display::Height());
  const float push = std::max(InMargin(a_screenPos.x, width, width * m_screenMarginFactorX),
                              InMargin(a_screenPos.y, height, height * m_screenMarginFactorY));
  if (push <= 0) return false;
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!m_bCanDragCamera || !camera) return true;
  const RayHit middle =
      Rays::First(RayThrough({width * 0.5f, height * 0.5f}), ClientConstants::Mask(ClientConstants::LAYERMASK_TOWN));
  if (!middle) return true;
  Vector3 offset = a_worldPos - middle.point;
  const float length = offset.Magnitude();
  if (length > m_camPushMaxDelta) offset *= m_camPushMaxDelta / length;
  camera->AdjustFocusPosition(offset * (push * a_camPushFactor));
  return true;
}

// --- Back key and focus ---

void InputManager::BackButtonPressed(bool a_force) {
  if (!a_force && !LoadingScreen::IsHidden()) return;
  if (InterfaceRef<IQorvUIFocus> top = UIWithFocus()) {
    top->CloseUI(a_force);
    if (UIWithFocus() != top) SoundMixer::Play("UI_Close");  // the same sound as for the close button
  } else if (!TownClientManager::HasInstance() || !TownClientManager::Instance()->ViewingRemoteTown()) {
    QorvPlatformMessageBox::QorvYesNo(m_confirmQuitGameTitle, m_confirmQuitGameText, &InputManager::QuitTitle, nullptr,
                                      nullptr, nullptr, nullptr, false);
  }
}

void InputManager::QuitTitle() {
  QorvAnalytics::SessionEnd(2);
  if (s_instance) s_instance->m_hasQuit = true;
  if (QorvSimClient* client = QorvSimClient::Instance()) client->Quit();
}

void InputManager::GiveFocus(InterfaceRef<IQorvUIFocus> a_ui) {
  if (!a_ui) return;
  const bool isOnTop = UIWithFocus() == a_ui;
  UIClosed(a_ui);
  m_focusStack.insert(m_focusStack.begin(), std::move(a_ui));
  // A covered text field must not receive the keys. Its onEndEdit may open another screen, which must get the focus.
  if (TextInput* field = TextInput::Current(); field && !isOnTop) field->Unfocus();
}

void InputManager::UIClosed(InterfaceRef<IQorvUIFocus> a_ui) {
  // Also remove screens that were destroyed without calling UIClosed.
  std::erase_if(m_focusStack, [&](const InterfaceRef<IQorvUIFocus>& a_held) { return !a_held || a_held == a_ui; });
}

InterfaceRef<IQorvUIFocus> InputManager::UIWithFocus() const {
  for (const InterfaceRef<IQorvUIFocus>& held : m_focusStack) {
    if (held) return held;
  }
  return nullptr;
}

void InputManager::CloseFocusStack() {
  // Start with the screen at the bottom. Closing a screen removes it from the stack.
  for (size_t index = m_focusStack.size(); index-- > 0;) {
    if (index >= m_focusStack.size()) continue;
    if (InterfaceRef<IQorvUIFocus> held = m_focusStack[index]) held->CloseUI(true);
  }
}

void InputManager::ResetFocusAfterResync() {
  m_focusStack.clear();
}

bool InputManager::IsInTownWorldOrRegionMapAndClear() const {
  const auto open =
      std::count_if(m_focusStack.begin(), m_focusStack.end(), [](const auto& a_held) { return !!a_held; });
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  // An open map also has the focus.
  return open == 0 || (open == 1 && map && map->WorldMapState() != WORLDMAP_STATE::CLOSED);
}

void Screens::DeselectObject() {
  if (InputManager* input = InputManager::Instance()) input->DeselectCurrentObject();
}
void Screens::WaitForRelease() {
  if (InputManager* input = InputManager::Instance()) input->WaitForRelease();
}

}  // namespace qorv
