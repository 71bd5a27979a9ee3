// Part of ArsenalUI: the slots of the army or of the town's defence, and how drags and taps change them.
#include <algorithm>

#include "client/buildings/PlacementManager.h"
#include "client/town/TownClientManager.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/tasks/Runnable.h"
#include "simulation/game/Current.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingDataSwappable.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

// --- Filling the slots ---

void ArsenalUI::CreateSlots() {
  if (!m_slotContainer) return;
  const int32_t count = m_slotContainer->GetSlotCount();
  while (static_cast<int32_t>(m_unitManagementSlots.size()) < count) {
    auto* seat = GameObjectPool::GetFromPool<ArsenalSelectedUnitEntry>(m_unitManagementSlotTID);
    if (!seat) return;
    seat->SetArsenalUI(this);
    seat->Owner().SetParent(m_unitSlotParent.Get(), Keep::Local);
    seat->OnItemClicked.Add(this, &ArsenalUI::UnitSlotSelected);
    seat->SetSlotNumber(static_cast<int32_t>(m_unitManagementSlots.size()));
    m_unitManagementSlots.push_back(seat);
  }
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) {
    UIUtils::SetActive(seat, seat->SlotNumber() < count);
  }
}

void ArsenalUI::ResetUnitSlots() {
  for (const Ref<ArsenalSelectedUnitEntry>& seat : m_unitManagementSlots) {
    if (seat->Owner().Active()) seat->ClearOldData();
  }
}

void ArsenalUI::RefreshSlotsData() {
  TownInstance* town = Current::PlayerTown();
  if (!m_slotContainer || !town) return;
  m_currentlySlottedUnitIDs.clear();
  m_lastSlotCount = m_slotContainer->GetSlotCount();
  if (m_building && !m_unitManagementSlots.empty()) return m_unitManagementSlots[0]->LoadData(m_building.Get());
  for (int32_t slot = 0; slot < m_lastSlotCount; ++slot) {
    const int32_t occupant = m_slotContainer->GetOccupant(slot);
    if (m_currentTab == ArsenalTab::Towers) {
      m_currentlySlottedUnitIDs.push_back(occupant);
      UpdateTowerSlot(town->Data->GetTowerDataByID(occupant), slot);
      continue;
    }
    if (occupant > 0) m_currentlySlottedUnitIDs.push_back(occupant);
    UpdateCitizenSlot(occupant > 0 ? town->Data->GetCitizenDataByID(occupant) : nullptr, slot,
                      m_slotContainer->IsSlotLocked(slot));
  }
  RefreshAvailableUnits();
}

void ArsenalUI::UpdateCitizenSlot(CitizenData* a_citizen, int32_t a_ndx, bool a_locked) {
  if (a_ndx < 0 || a_ndx >= static_cast<int32_t>(m_unitManagementSlots.size())) return;
  ArsenalSelectedUnitEntry& seat = *m_unitManagementSlots[static_cast<size_t>(a_ndx)];
  if (!a_citizen) return seat.ClearOldData();
  seat.LoadData(a_citizen, a_locked, m_showExhaustion);
  if (seat.UnitDragger()) seat.UnitDragger()->SetOverlayTransform(m_DraggingUnitOverlayTransform.Get());
}

void ArsenalUI::UpdateTowerSlot(DefenseTowerUnitData* a_tower, int32_t ndx) {
  if (ndx < 0 || ndx >= static_cast<int32_t>(m_unitManagementSlots.size())) return;
  ArsenalSelectedUnitEntry& seat = *m_unitManagementSlots[static_cast<size_t>(ndx)];
  UIUtils::SetActive(&seat, true);
  if (a_tower || ndx < Current::PlayerTown()->GetTowerSlotCount()) {
    seat.LoadData(a_tower);
  } else {
    seat.LoadLockedTowerSlot(ndx);
  }
}

// Hides the library cards of units and towers that are in a slot, and fits the others to the library.
void ArsenalUI::RefreshAvailableUnits() {
  for (const Ref<ArsenalTokenEntry>& entry : m_tokenEntries) {
    const bool isSeated = std::ranges::count(m_currentlySlottedUnitIDs, entry->GetUnitID()) > 0;
    entry->SetEquipped(isSeated);
    UIUtils::SetActive(entry, !isSeated);
  }
  const bool isEmpty = std::ranges::all_of(m_tokenEntries, [](const auto& a_entry) { return a_entry->Equipped(); });
  UIUtils::SetActive(m_nobodyLeftGO, m_isLibraryBuilt && isEmpty && !m_tokenEntries.empty());
  FitLibrary();
}

void ArsenalUI::CheckSlotCount() {
  const TownInstance* town = Current::PlayerTown();
  if (m_currentTab != ArsenalTab::Towers || !town || town->GetTowerSlotCount() <= m_lastSlotCount) return;
  CreateSlots();
  RefreshSlotsData();
}

ArsenalSelectedUnitEntry* ArsenalUI::GetUnitSlotByID(int32_t a_id) const {
  const auto found =
      std::ranges::find_if(m_unitManagementSlots, [&](const auto& a_seat) { return a_seat->GetUnitID() == a_id; });
  return found == m_unitManagementSlots.end() ? nullptr : found->Get();
}

// --- Swapping by drag and drop ---

bool ArsenalUI::Swap(ArsenalTokenEntry* a_unit, ArsenalSelectedUnitEntry* a_slot) {
  if (m_building) return ChooseAppearance(*a_unit, *a_slot);
  const int32_t id = a_unit->GetUnitID();
  a_unit->SetAsViewed();
  MarkSeatedAsViewed(*a_slot);
  bool isSwapped = false;
  if (m_isMoveModeTowerSwap) {
    ChangeTower(a_slot->SlotNumber(), id);
  } else if (m_currentTab == ArsenalTab::Towers) {
    AskToChangeTower(*a_slot, id);
  } else if (m_slotContainer && m_slotContainer->ReplaceOccupant(a_slot->SlotNumber(), id)) {
    isSwapped = true;
    if (PlayerData* player = PlayerData::Current(); player && player->Analytics) player->Analytics->LogArmySwap();
    const bool isScouting = Screens::Fight() && Screens::Fight()->IsScouting();
    TownInstance* town = Current::PlayerTown();
    if (!isScouting && town && town == Current::Town() && a_unit->GetCitizenData()) {
      town->InsertNewActiveCitizen(*a_unit->GetCitizenData());
    }
  } else {
    ShowSwapRefused(a_unit->Owner());
    a_unit->SetSelected(false);
  }
  return FinishSwap(*a_slot, isSwapped);
}

bool ArsenalUI::Swap(ArsenalSelectedUnitEntry* a_draggingSlot, ArsenalSelectedUnitEntry* a_targetSlot) {
  const int32_t id = a_draggingSlot->GetUnitID();
  const int32_t target = a_targetSlot->SlotNumber();
  bool isSwapped = false;
  if (m_isMoveModeTowerSwap) {
    isSwapped = ChangeTower(target, id);
    if (isSwapped) MarkSeatedAsViewed(*a_targetSlot);
  } else if (m_currentTab == ArsenalTab::Towers) {
    if (Current::PlayerTown() && target < Current::PlayerTown()->GetTowerSlotCount())
      AskToChangeTower(*a_targetSlot, id);
  } else {
    MarkSeatedAsViewed(*a_targetSlot);
    isSwapped = m_slotContainer && m_slotContainer->SwapSlottedOccupant(target, a_draggingSlot->SlotNumber());
    if (isSwapped) {
      if (PlayerData* player = PlayerData::Current(); player && player->Analytics) player->Analytics->LogArmySwap();
    } else {
      ShowSwapRefused(a_draggingSlot->Owner());
      a_draggingSlot->SetSelected(false);
    }
  }
  return FinishSwap(*a_targetSlot, isSwapped);
}

bool ArsenalUI::FinishSwap(ArsenalSelectedUnitEntry& a_seat, bool a_isSwapped) {
  ClearSelection();
  RefreshSlotsData();
  if (a_isSwapped) a_seat.Slam();
  OnUnitSwapped.Raise();
  return a_isSwapped;
}

void ArsenalUI::MarkSeatedAsViewed(const ArsenalSelectedUnitEntry& a_seat) {
  if (ArsenalTokenEntry* entry = a_seat.GetUnitID() != -1 ? FindEntry(a_seat.GetUnitID()) : nullptr) {
    entry->SetAsViewed();
  }
}

bool ArsenalUI::RequiresRestedUnits() const {
  return dynamic_cast<const TownArmyExhaustionList*>(m_slotContainer.Get());
}
// Displays why a swap was refused: this army does not accept exhausted units.
void ArsenalUI::ShowSwapRefused(SceneObject& a_token) const {
  if (!RequiresRestedUnits()) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("HUD", "IconID_Exhausted"), &a_token, {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

// --- Changing towers ---

// Returns false if the town does not have this slot yet.
bool ArsenalUI::ChangeTower(int32_t a_slot, int32_t a_newTower) {
  TownInstance* town = Current::PlayerTown();
  if (!town || a_slot >= town->GetTowerSlotCount()) return false;
  const int32_t before = town->GetDefenseTowerBySlotIndex(a_slot);
  town->SetTowerInSlot(a_slot, a_newTower);
  del_newTowerInSlot.Raise(before > 0 ? before : -1, a_newTower);
  return true;
}

void ArsenalUI::AskToChangeTower(const ArsenalSelectedUnitEntry& a_seat, int32_t a_newTower) {
  const TownHUDUI* hud = Screens::TownHUD();
  if (!hud || !hud->CanAccessMoveMode()) return;
  const int32_t slot = a_seat.SlotNumber();
  const Ref<ArsenalUI> self = this;
  QorvPlatformMessageBox::QorvYesNo(nullptr, m_towerSwapPopupLT, [self, slot, a_newTower] {
    if (self) self->LeaveForMovePanel(slot, a_newTower);
  });
}

// Takes the snapshot before the change, so that "Start over" in the town editor restores the replaced tower and all its
// copies.
void ArsenalUI::EditWithTower(int32_t a_slot, int32_t a_newTower) {
  if (TownInstance* town = Current::PlayerTown()) town->TakeTownSnapshot();
  ChangeTower(a_slot, a_newTower);
  if (BuildingPanels* panels = Screens::Buildings()) panels->OpenBuildingMovePanel(false);
}

// The arsenal has already been closed when this routine resumes, so only Peek() returns it.
Routine ArsenalUI::ReturnToMovePanelCR(Ref<ArsenalUI> a_arsenal, int32_t a_slot, int32_t a_newTower) {
  const int32_t account = Account::Number();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->BackToTown();
  if (!Account::HasChangedSince(account)) a_arsenal.Peek()->EditWithTower(a_slot, a_newTower);
}

void ArsenalUI::LeaveForMovePanel(int32_t a_slot, int32_t a_newTower) {
  OnCloseButtonClicked(false);
  if (Screens::IsMapOpen()) {
    LoadingScreen::Show();
    Runnable::Run(ReturnToMovePanelCR(this, a_slot, a_newTower), "LoadingScreenShown");
    return;
  }
  UIUtils::SetEnabled(m_fullScreenUIScript, false);
  EditWithTower(a_slot, a_newTower);
}

// --- Selection ---

void ArsenalUI::ClearSelection() {
  if (m_currentSelectedUnitItem) m_currentSelectedUnitItem->SetSelected(false);
  m_currentSelectedUnitItem = nullptr;
  m_currentSelectedUnitSlot = nullptr;
}

// Selecting the selected card again deselects it. OnUnitActionInspectClicked relies on this to end the selection.
void ArsenalUI::UnitItemSelected(ArsenalTokenEntry* a_entry) {
  if (m_dragginUnit) return;
  const Ref<ArsenalTokenEntry> before = std::exchange(m_currentSelectedUnitItem, nullptr);
  if (before) before->SetSelected(false);
  if (!a_entry || before == a_entry || !a_entry->CanSelect()) return;
  m_currentSelectedUnitItem = a_entry;
  a_entry->SetSelected(true);
  OnUnitActionInspectClicked();
  CheckItemSlotMatch();
}

void ArsenalUI::OnUnitActionInspectClicked() {
  const Ref<ArsenalTokenEntry> entry = m_currentSelectedUnitItem;
  if (!entry || (entry->UnitDragger() && entry->UnitDragger()->IsDragging())) return;
  if (UnitDetailsUI* details = entry->OnInspectClicked()) {
    ShowNotifications(false);
    const Ref<ArsenalUI> self = this;
    details->del_windowClosed = [self] {
      if (self) self->OnUnitDetailsWindowClosed();
    };
  }
  UnitItemSelected(entry.Get());
}

void ArsenalUI::UnitSlotSelected(ArsenalSelectedUnitEntry* a_slot) {
  if (m_currentTab == ArsenalTab::Artifacts) return;
  m_currentSelectedUnitSlot = a_slot;
  CheckItemSlotMatch();
}

void ArsenalUI::CheckItemSlotMatch() {
  const Ref<ArsenalSelectedUnitEntry> seat = m_currentSelectedUnitSlot;
  if (!seat || m_currentSelectedUnitItem) return;
  if (!m_isMoveModeTowerSwap || !m_baseLibraryGO || m_baseLibraryGO->Active()) {
    ArsenalTokenEntry* entry = ScrollToUnit(seat->GetUnitID());
    if (!entry && !seat->IsEmpty()) entry = seat->TokenEntry().Get();
    m_currentSelectedUnitSlot = nullptr;
    return UnitItemSelected(entry);
  }
  // The town editor shows only the slots. Tapping one places another copy of its tower.
  const TownInstance* town = Current::PlayerTown();
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(seat->GetUnitID());
  if (!town || !tower || !town->CanAffordBuildingPlacementCost(*tower)) return;
  PlacementManager& placement = PlacementManager::Get();
  const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(tower.Get());
  if (group.empty()) return;
  placement.TryPositionBuildingGroup(group, true, true);
  m_currentSelectedUnitSlot = nullptr;
}

ArsenalTokenEntry* ArsenalUI::FindEntry(int32_t a_id) const {
  const auto found =
      std::ranges::find_if(m_tokenEntries, [&](const auto& a_entry) { return a_entry->GetUnitID() == a_id; });
  return found == m_tokenEntries.end() ? nullptr : found->Get();
}

ArsenalTokenEntry* ArsenalUI::ScrollToUnit(int32_t a_id) {
  ArsenalTokenEntry* entry = a_id == -1 ? nullptr : FindEntry(a_id);
  if (entry && entry->Owner().Shown()) UIUtils::MoveScrollRectToItem(m_AvailableUnitScrollRect, entry->Owner().Rect());
  return entry;
}

void ArsenalUI::SelectUnitByID(int32_t a_id) {
  if (m_unitLoadComplete) {
    UnitItemSelected(ScrollToUnit(a_id));
  } else {
    m_unitToSelect = a_id;
  }
}
void ArsenalUI::SelectUnitBySlot(int32_t a_slot) {
  if (a_slot < 0 || a_slot >= static_cast<int32_t>(m_unitManagementSlots.size())) return;
  UnitSlotSelected(m_unitManagementSlots[static_cast<size_t>(a_slot)].Get());
}

// --- Buttons of the selected card ---

void ArsenalUI::OnUnitActionClicked() {
  if (m_currentSelectedUnitItem) m_currentSelectedUnitItem->OnClick();
}
void ArsenalUI::OnUnitActionCleanseUnitClicked() {
  if (m_currentSelectedUnitItem) m_currentSelectedUnitItem->OnCleanseClicked();
}
void ArsenalUI::ShowUnitActionsPopup(bool a_show) {
  if (a_show) OnUnitActionInspectClicked();
}
void ArsenalUI::OnUnitActionEquipClicked() {
  const TownInstance* town = Current::PlayerTown();
  if (!m_isMoveModeTowerSwap || !town || !town->HasEmptyTowerSlots()) return;
  ClearSelection();
  RefreshSlotsData();
}

}  // namespace qorv
