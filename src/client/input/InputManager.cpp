#include "client/input/InputManager.h"

#include "client/NotBuilt.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InvalidSpawnLocationFeedback.h"
#include "client/start/ClientConstants.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/screen/Input.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatPower.h"
#include "simulation/town/BuildingTemplate.h"
#include "ui/base/LoadingScreen.h"

namespace qorv {

QORV_DESCRIBE_ENUM(InputType) {
  QORV_MEMBERS(InputType, TouchDown, TouchUp, Touch);
}
QORV_DESCRIBE_ENUM(InputManager::PowerState) {
  type.In<InputManager>();
  QORV_MEMBERS(InputManager::PowerState, NONE, SELECTED, SHOWING);
}

QORV_DESCRIBE(InputManager) {
  type.Add("m_multiTouchThreshhold", &Self::m_multiTouchThreshhold);
  type.Add("m_dragSlowDownWaitTime", &Self::m_dragSlowDownWaitTime);
  type.Add("m_camPushMaxDelta", &Self::m_camPushMaxDelta);
  type.Add("isTestScene", &Self::isTestScene);
  type.Add("m_invalidSpawnFeedbackData", &Self::m_invalidSpawnFeedbackData);
  type.Add("m_deploymentTapTolerance", &Self::m_deploymentTapTolerance);
  type.Add("m_deploymentBuildingTolerance", &Self::m_deploymentBuildingTolerance);
  type.Add("m_confirmQuitGameTitle", &Self::m_confirmQuitGameTitle);
  type.Add("m_confirmQuitGameText", &Self::m_confirmQuitGameText);
  type.Add("m_tapJitterRadius", &Self::m_tapJitterRadius);
  type.Add("m_screenMarginFactorX", &Self::m_screenMarginFactorX);
  type.Add("m_screenMarginFactorY", &Self::m_screenMarginFactorY);
}

LogSubSystem& InputManager::SubSys = LogSubSystem::Create("InputManager", LogLevel::All);
const uint32_t InputManager::DEPLOYMENT_LAYERMASK = ClientConstants::Mask(
    ClientConstants::LAYERMASK_BUILDING, ClientConstants::LAYERMASK_TOWN, ClientConstants::LAYERMASK_DEPLOY);

Event<> InputManager::BuildingSelected;
Event<> InputManager::BuildingPlaced;
Event<> InputManager::BuildingMoving;
Event<> InputManager::ScreenOrientationChanged;
Event<InputType> InputManager::OnInputEvent;

InputManager::InputManager() = default;
InputManager::~InputManager() = default;

void InputManager::OnCreated() {
  s_instance = this;
}
void InputManager::OnDestroyed() {
  if (s_instance == this) s_instance = nullptr;
}
void InputManager::OnStarted() {
  m_lastOrientation = Display::Facts().orientation;
}
void InputManager::OnPaused(bool /*a_paused*/) {}

void InputManager::OnFrame() {
  if (Input::Key(KeyCode::Escape).wentUp) BackButtonPressed(false);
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

void InputManager::BackButtonPressed(bool a_force) {
  if (!a_force && !LoadingScreen::IsHidden()) return;
  if (InterfaceRef<IQorvUIFocus> top = UIWithFocus()) {
    top->CloseUI(a_force);
  } else {
    NotBuilt("InputManager::QuitTitle");
  }
}

void InputManager::GiveFocus(InterfaceRef<IQorvUIFocus> a_ui) {
  if (!a_ui) return;
  UIClosed(a_ui);
  m_focusStack.insert(m_focusStack.begin(), std::move(a_ui));
}

void InputManager::UIClosed(InterfaceRef<IQorvUIFocus> a_ui) {
  // Those that were destroyed without a word go, too.
  std::erase_if(m_focusStack, [&](const InterfaceRef<IQorvUIFocus>& a_held) { return !a_held || a_held == a_ui; });
}

InterfaceRef<IQorvUIFocus> InputManager::UIWithFocus() const {
  for (const InterfaceRef<IQorvUIFocus>& held : m_focusStack) {
    if (held) return held;
  }
  return nullptr;
}

void InputManager::CloseFocusStack() {
  // From the oldest on. Closing takes them out of the list meanwhile.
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
  // An open map has the focus, too.
  return open == 0 || (open == 1 && map && map->WorldMapState() != WORLDMAP_STATE::CLOSED);
}

BuildingRenderBehavior* InputManager::GetSelectedObjectBuildingClientData() const {
  return m_selectedBuildingRenderBehavior.Get();
}

int32_t InputManager::InvalidTouchTID() const {
  return m_invalidSpawnFeedbackData ? m_invalidSpawnFeedbackData->m_invalidTouchTID : 0;
}

void InputManager::ProcessMouseInput() {
  NotBuilt("InputManager::ProcessMouseInput");
}
bool InputManager::ProcessMultiTouch() {
  NotBuilt("InputManager::ProcessMultiTouch");
}
void InputManager::OnTouchDownEvent(Vector2 /*a_Pos*/) {
  NotBuilt("InputManager::OnTouchDownEvent");
}
void InputManager::OnTouchEvent(Vector2 /*a_Pos*/) {
  NotBuilt("InputManager::OnTouchEvent");
}
void InputManager::OnTouchUpEvent(Vector2 /*a_pos*/) {
  NotBuilt("InputManager::OnTouchUpEvent");
}
void InputManager::ResetDragging() {
  NotBuilt("InputManager::ResetDragging");
}
bool InputManager::IsUIBlockingWorldInteraction() {
  NotBuilt("InputManager::IsUIBlockingWorldInteraction");
}
Vector3 InputManager::MousePositionToGroundPosition(Vector2 /*a_pos*/) {
  NotBuilt("InputManager::MousePositionToGroundPosition");
}
bool InputManager::PushCamera(Vector2 /*a_screenPos*/, Vector3 /*a_worldPos*/, float /*a_camPushFactor*/) {
  NotBuilt("InputManager::PushCamera");
}
void InputManager::SetSelectedObject(SceneObject* /*a_obj*/) {
  NotBuilt("InputManager::SetSelectedObject");
}
void InputManager::DeselectCurrentObject() {
  NotBuilt("InputManager::DeselectCurrentObject");
}
void InputManager::OnBuildingSelected(SceneObject* /*a_obj*/, bool /*a_isNewBuilding*/) {
  NotBuilt("InputManager::OnBuildingSelected");
}
void InputManager::OnBuildingDeselected(SceneObject* /*a_obj*/) {
  NotBuilt("InputManager::OnBuildingDeselected");
}
BuildingInstance* InputManager::GetBuildingInstance(const SceneObject* /*a_obj*/) {
  NotBuilt("InputManager::GetBuildingInstance");
}
void InputManager::OnBuildingMoving(SceneObject* /*a_obj*/) {
  NotBuilt("InputManager::OnBuildingMoving");
}
void InputManager::OnBuildingMovingSwap(BuildingRenderBehavior* /*a_brb*/) {
  NotBuilt("InputManager::OnBuildingMovingSwap");
}
void InputManager::OnBuildingInitialPlacement() {
  NotBuilt("InputManager::OnBuildingInitialPlacement");
}
void InputManager::OnBuildingPlaced() {
  NotBuilt("InputManager::OnBuildingPlaced");
}
void InputManager::OnBuildingMoveCancel(SceneObject* /*a_obj*/) {
  NotBuilt("InputManager::OnBuildingMoveCancel");
}
void InputManager::BuildingRemoved() {
  NotBuilt("InputManager::BuildingRemoved");
}
bool InputManager::IsInDragMode(const SceneObject* /*a_go*/) const {
  NotBuilt("InputManager::IsInDragMode");
}
bool InputManager::BuildingDragged(Vector3 /*a_pos*/) {
  NotBuilt("InputManager::BuildingDragged");
}
void InputManager::BuildingDragStopped() {
  NotBuilt("InputManager::BuildingDragStopped");
}
void InputManager::HandleInterruptedBuildingPlacement(SceneObject* /*a_obj*/, Vector3 /*a_pos*/) {
  NotBuilt("InputManager::HandleInterruptedBuildingPlacement");
}
void InputManager::HandleTownTouchEvent(const Ray& /*a_ray*/, Vector2 /*a_pos*/) {
  NotBuilt("InputManager::HandleTownTouchEvent");
}
void InputManager::HandleWorldMapObjectClicked(SceneObject* /*a_obj*/, bool /*a_touchDown*/) {
  NotBuilt("InputManager::HandleWorldMapObjectClicked");
}
bool InputManager::IsValidDeploymentPosition(const RayHit& /*a_hitInfo*/, Vector3& /*a_groundPos*/,
                                             bool& /*a_inSuppressedZone*/) {
  NotBuilt("InputManager::IsValidDeploymentPosition");
}
bool InputManager::IsPositionDeployable(Vector3& /*a_pos*/, float /*a_pushTolerance*/, bool& /*a_suppressedZone*/) {
  NotBuilt("InputManager::IsPositionDeployable");
}
bool InputManager::IsPositionOnValidTile(const FixedVector3& /*a_pos*/) {
  NotBuilt("InputManager::IsPositionOnValidTile");
}
bool InputManager::IsTileDeployable(IntVector2 /*a_tilePos*/, bool& /*a_suppressedZone*/) {
  NotBuilt("InputManager::IsTileDeployable");
}
void InputManager::HandleIncorrectUnitPlacement(Vector3 /*a_worldPosition*/, bool /*a_suppressedDeploymentArea*/) {
  NotBuilt("InputManager::HandleIncorrectUnitPlacement");
}
void InputManager::OnPowerSelected(CombatPower* /*a_power*/) {
  NotBuilt("InputManager::OnPowerSelected");
}
void InputManager::DeselectPower() {
  NotBuilt("InputManager::DeselectPower");
}
void InputManager::DestroyTargetIndicators() {
  NotBuilt("InputManager::DestroyTargetIndicators");
}
void InputManager::TouchPower(Vector2 /*a_position*/) {
  NotBuilt("InputManager::TouchPower");
}

}  // namespace qorv
