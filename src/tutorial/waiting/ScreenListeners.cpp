/*
 * Connects tutorial steps to touches, selections and events of screens, safes and the world map. A
 * step subscribes in Listen and undoes this in StopListening; where an event also covers other
 * units, buildings or states, the handler filters before it calls Happen. The steps for a crystal
 * slot and a unit slot find their control in CanStart, so Listen depends on an earlier successful
 * CanStart. Steps whose goal may already be reached test this in Listen first, because they might
 * otherwise wait for an event that does not come.
 */
#include "tutorial/waiting/ScreenListeners.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InputManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/WorldMapInstance.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/hud/HUDClickBarrier.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(ScreenTapAction) {}
QORV_DESCRIBE(BuildingSelectedAction) {
  QORV_FIELDS(m_BldgTID);
}
QORV_DESCRIBE(UnitCrystalSlotListenAction) {
  QORV_FIELDS(m_unitID, m_slotID);
}
QORV_DESCRIBE(UnitManagementSlotSelected) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(SafeOpenedAction) {}
QORV_DESCRIBE(UnitDisplayedInLootTableRewardViewAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(WaitForHUDClickBarrierAction) {}
QORV_DESCRIBE(POICompletedAction) {
  QORV_FIELDS(m_poiID);
}

bool ScreenTapAction::CanStart() {
  // While the screen is touched the step must not start. Otherwise the release of a touch that
  // began earlier would count as the tap.
  return InputManager::HasInstance() && !InputManager::Instance()->IsTouchingScreen();
}
void ScreenTapAction::Listen() {
  InputManager::OnInputEvent.Add(this, &ScreenTapAction::InputRecorded);
}
void ScreenTapAction::StopListening() {
  InputManager::OnInputEvent.Remove(this, &ScreenTapAction::InputRecorded);
}
void ScreenTapAction::InputRecorded(InputType a_type) {
  if (a_type == InputType::TouchUp) Happen();
}

bool BuildingSelectedAction::CanStart() {
  return !TutorialTargets::IsInCombat();
}
void BuildingSelectedAction::Listen() {
  // Calls the handler directly, as the wanted building may already be selected. Only if it is not
  // does the step subscribe.
  BuildingSelected();
  if (!Happened()) InputManager::BuildingSelected.Add(this, &BuildingSelectedAction::BuildingSelected);
}
void BuildingSelectedAction::StopListening() {
  InputManager::BuildingSelected.Remove(this, &BuildingSelectedAction::BuildingSelected);
}
// The event does not say which building was selected, so the handler asks the input manager. This
// also lets Listen use it as a test of the current selection.
void BuildingSelectedAction::BuildingSelected() {
  const InputManager* input = InputManager::Instance();
  const BuildingRenderBehavior* selected = input ? input->GetSelectedObjectBuildingClientData() : nullptr;
  const BuildingInstance* building = selected ? selected->Instance() : nullptr;
  if (building && building->TemplateID() == m_BldgTID) Happen();
}

UnitCrystalSlotListenAction::UnitCrystalSlotListenAction() = default;
UnitCrystalSlotListenAction::~UnitCrystalSlotListenAction() = default;

bool UnitCrystalSlotListenAction::CanStart() {
  // The slot is only looked up while the arsenal exists; otherwise the step cannot start yet.
  const SceneObject* slot = TutorialTargets::Arsenal() ? TutorialTargets::CrystalSlot(m_unitID, m_slotID) : nullptr;
  // The button is searched among the children of the slot, and a slot without one also prevents
  // the start.
  m_button = slot ? slot->GetInChildren<Button>() : nullptr;
  return m_button != nullptr;
}
void UnitCrystalSlotListenAction::Listen() {
  if (m_button) m_button->onClick.Add(this, &UnitCrystalSlotListenAction::OnSlotClicked);
}
void UnitCrystalSlotListenAction::StopListening() {
  if (m_button) m_button->onClick.Remove(this, &UnitCrystalSlotListenAction::OnSlotClicked);
  m_button = nullptr;
}

UnitManagementSlotSelected::UnitManagementSlotSelected() = default;
UnitManagementSlotSelected::~UnitManagementSlotSelected() = default;

bool UnitManagementSlotSelected::CanStart() {
  const ArsenalUI* arsenal = TutorialTargets::Arsenal();
  m_seat = arsenal ? arsenal->GetUnitSlotByID(m_unitID) : nullptr;
  return m_seat != nullptr;
}
void UnitManagementSlotSelected::Listen() {
  if (m_seat) m_seat->OnItemClicked.Add(this, &UnitManagementSlotSelected::CardSelected);
}
void UnitManagementSlotSelected::StopListening() {
  if (m_seat) m_seat->OnItemClicked.Remove(this, &UnitManagementSlotSelected::CardSelected);
}
void UnitManagementSlotSelected::CardSelected(ArsenalSelectedUnitEntry* a_seat) {
  // Compares the id again at the click, so that it only counts if the seat holds the wanted unit
  // at that moment and not just when CanStart found it.
  if (a_seat && a_seat->GetUnitID() == m_unitID) Happen();
}

void SafeOpenedAction::Listen() {
  SafeData::SafeOpened.Add(this, &SafeOpenedAction::SafeOpenedEvent);
}
void SafeOpenedAction::StopListening() {
  SafeData::SafeOpened.Remove(this, &SafeOpenedAction::SafeOpenedEvent);
  // Every clean-up leaves the click barrier taking hits, even if no safe was opened. Without a
  // barrier or a Visual on it, nothing is changed.
  const SceneObject* barrier = TutorialTargets::Find("HUDClickBarrier");
  if (Visual* image = barrier ? barrier->Get<Visual>() : nullptr) image->SetTakesHits(true);
}

bool UnitDisplayedInLootTableRewardViewAction::CanStart() {
  return Screens::Flow() && SafeOpenUI::IsOpen();
}
void UnitDisplayedInLootTableRewardViewAction::Listen() {
  SafeOpenUI::OnUnitDisplayed.Add(this, &UnitDisplayedInLootTableRewardViewAction::UnitDisplayed);
}
void UnitDisplayedInLootTableRewardViewAction::StopListening() {
  SafeOpenUI::OnUnitDisplayed.Remove(this, &UnitDisplayedInLootTableRewardViewAction::UnitDisplayed);
}
void UnitDisplayedInLootTableRewardViewAction::UnitDisplayed(int32_t a_unitID) {
  // The event is raised for any displayed unit, so units before the wanted one leave the step
  // waiting.
  if (a_unitID == m_unitID) Happen();
}
StatefulAction::ActionResult UnitDisplayedInLootTableRewardViewAction::CheckResult(GameInstance* /*a_game*/) {
  // Closing the screen also ends the step, because the unit can no longer appear on it.
  return Happened() || !SafeOpenUI::IsOpen() ? Succeeded : InProgress;
}

void WaitForHUDClickBarrierAction::Listen() {
  HUDClickBarrier* barrier = HUDClickBarrier::HasInstance() ? HUDClickBarrier::Instance() : nullptr;
  // A barrier that is missing or not shown will not raise the hidden event, so the step happens at
  // once and does not subscribe.
  if (!barrier || !barrier->IsShown()) return Happen();
  barrier->del_OnScreenHidden.Add(this, &WaitForHUDClickBarrierAction::BarrierHidden);
}
void WaitForHUDClickBarrierAction::StopListening() {
  // The barrier may be gone by the time of the clean-up, so its existence is checked before the
  // instance is used.
  if (!HUDClickBarrier::HasInstance()) return;
  HUDClickBarrier::Instance()->del_OnScreenHidden.Remove(this, &WaitForHUDClickBarrierAction::BarrierHidden);
}

POICompletedAction::POICompletedAction() = default;
POICompletedAction::~POICompletedAction() = default;

static const WorldMapInstance* PlayersMap() {
  const PlayerInstance* player = Current::Player();
  return player ? player->Map.Get() : nullptr;
}
bool POICompletedAction::CanStart() {
  return PlayersMap() != nullptr;
}
void POICompletedAction::Listen() {
  // The map is checked again although CanStart requires it, since it may have gone in the
  // meantime.
  m_point = PlayersMap() ? PlayersMap()->GetPOI(m_poiID) : nullptr;
  // An unknown id counts as completed, so it ends the step instead of blocking the tutorial.
  if (!m_point || m_point->IsCompleted()) return Happen();
  m_point->OnStateChanged.Add(this, &POICompletedAction::StateChanged);
}
void POICompletedAction::StopListening() {
  // m_point is null if Listen found no point. If the point was already completed, the handler was
  // never added, and removing it must have no effect.
  if (m_point) m_point->OnStateChanged.Remove(this, &POICompletedAction::StateChanged);
  m_point = nullptr;
}
void POICompletedAction::StateChanged() {
  // The event reports any change of state, so the step goes on waiting until the new state is
  // completed.
  if (m_point && m_point->IsCompleted()) Happen();
}

}  // namespace qorv
