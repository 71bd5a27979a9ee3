#include "ui/crystals/CrystalInventoryUnitPanel.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/EquippedCrystalEntry.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryUnitPanel) {
  QORV_FIELDS(m_unitEquippedCrystalsBarPrefab, m_entryList, m_scrollRect);
}

QORV_DESCRIBE(CrystalInventoryUnitPanel::EquipBarCrystalCullNodeData) {
  type.In<CrystalInventoryUnitPanel>();
}

Event<int32_t, int32_t> CrystalInventoryUnitPanel::OnEquipSlotSelected;
Event<CrystalInspectionUI*> CrystalInventoryUnitPanel::OnEquippedViewOpened;

// --- EquipBarCrystalCullNodeData ---

CrystalInventoryUnitPanel::Node::EquipBarCrystalCullNodeData(Ref<EquipBarData> a_data,
                                                             CrystalInventoryUnitPanel* a_parent,
                                                             Ref<CullGameObjectPool> a_pool)
    : PoolCullNodeData(std::move(a_pool)), m_data(std::move(a_data)), m_parent(a_parent) {}
CrystalInventoryUnitPanel::Node::~EquipBarCrystalCullNodeData() = default;

bool CrystalInventoryUnitPanel::Node::Contains(const Object* a_object) const {
  const auto* other = dynamic_cast<const EquipBarData*>(a_object);
  return other && other->m_citizenData == m_data->m_citizenData;
}

void CrystalInventoryUnitPanel::Node::GetPoolInstance() {
  PoolCullNodeData::GetPoolInstance();
  Entry = m_instance ? m_instance->Get<UnitAndEquippedCrystalsEntry>() : nullptr;
  if (Entry) Entry->RefreshView(m_data, m_parent);
}
void CrystalInventoryUnitPanel::Node::ReleasePoolInstance() {
  if (Entry) Entry->Clear();
  Entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

// --- List ---

CrystalInventoryUnitPanel::CrystalInventoryUnitPanel() = default;
CrystalInventoryUnitPanel::~CrystalInventoryUnitPanel() = default;

void CrystalInventoryUnitPanel::OnCreated() {
  const Ref<SceneObject> slotTemplate = AssetCacher::Get().CacheAsset(GameSettings::Screens().EquippedCrystalTID());
  m_crystalCardPool = New<CullGameObjectPool>(slotTemplate, &Owner());
  m_equippedBarPool = New<CullGameObjectPool>(
      m_unitEquippedCrystalsBarPrefab ? &m_unitEquippedCrystalsBarPrefab->Owner() : nullptr, &Owner());
  CrystalInspectionUI::del_CrystalUnequiped.Add(this, &CrystalInventoryUnitPanel::OnCrystalRemoved);
}
void CrystalInventoryUnitPanel::OnDestroyed() {
  m_crystalCardPool->Clear();
  m_equippedBarPool->Clear();
}

void CrystalInventoryUnitPanel::Init(CrystalInventoryUI* a_parent, CitizenData* a_intialCitizenSelected) {
  m_parent = a_parent;
  Refresh(true);
  if (!a_intialCitizenSelected) return;
  SetCitizenBarSelected(a_intialCitizenSelected);
  UpdateFilter();
  Start(ScrollToSelectedBarCR());  // if the panel is hidden, OnEnabled starts it later
}
void CrystalInventoryUnitPanel::OnEnabled() {
  Start(ScrollToSelectedBarCR());
}

void CrystalInventoryUnitPanel::Refresh(bool a_updateFitler) {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Town) return;
  for (const Ref<CitizenData>& unit : player->Town->AllCitizens) {
    if (FindNode(unit.Get())) {
      RefreshUnit(unit.Get());
    } else {
      m_entries.push_back(New<Node>(New<EquipBarData>(unit, INVALID_SLOT), this, m_equippedBarPool));
      m_entryList->AddCullNode(m_entries.back());
    }
  }
  if (a_updateFitler) UpdateFilter();
}
void CrystalInventoryUnitPanel::RefreshUnit(CitizenData* a_unit) {
  Node* node = FindNode(a_unit);
  if (node && node->Entry) node->Entry->RefreshView(&node->Data(), this);
}

CrystalInventoryUnitPanel::Node* CrystalInventoryUnitPanel::FindNode(const CitizenData* a_unit) const {
  const auto found = std::ranges::find_if(
      m_entries, [&](const Ref<Node>& a_node) { return a_node->Data().m_citizenData.Get() == a_unit; });
  return found == m_entries.end() ? nullptr : found->Get();
}
std::vector<Ref<CrystalInventoryUnitPanel::Node>> CrystalInventoryUnitPanel::Entries() const {
  return m_entries;
}

// Sorts the units. With the smart filter, the order depends on the selected crystal and unit, and remains the same if
// nothing is selected.
void CrystalInventoryUnitPanel::UpdateFilter() {
  CrystalInstance* crystal = InventorySelectedCrystal();
  const bool isSmart = IsSmartFilter();
  if (!isSmart || crystal || m_citizenBarSelected) {
    m_sorter.SetSettings(isSmart, crystal, CitizenBarSelected());
    m_entryList->SortNodes([this](CullNodeData* a_left, CullNodeData* a_right) {
      return m_sorter.Compare(*static_cast<Node*>(a_left)->Data().m_citizenData,
                              *static_cast<Node*>(a_right)->Data().m_citizenData);
    });
  }
  if (isSmart) Start(ScrollToTopCR());
}
Routine CrystalInventoryUnitPanel::ScrollToTopCR() {
  co_await NextFrame();
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
}
Routine CrystalInventoryUnitPanel::ScrollToSelectedBarCR() {
  co_await NextFrame();
  const Node* node = FindNode(m_citizenBarSelected.Get());
  if (node && node->CullNode()) ScrollRectUtils::CenterScrollRectToItem(m_scrollRect, node->CullNode()->Rect(), 0);
}

template <class Task>
void CrystalInventoryUnitPanel::ForEachBar(Task a_task) {
  for (const Ref<Node>& node : m_entries) {
    if (node->Entry) a_task(*node->Entry);
  }
}
void CrystalInventoryUnitPanel::UpdateHighlight() {
  ForEachBar([](UnitAndEquippedCrystalsEntry& a_bar) { a_bar.UpdateHighlight(); });
}
// Includes the slots, which are darkened if the selected crystal does not fit.
void CrystalInventoryUnitPanel::HighlightPortraits() {
  UpdateHighlight();
}
void CrystalInventoryUnitPanel::UpdateDragInventoryView() {
  ForEachBar([](UnitAndEquippedCrystalsEntry& a_bar) { a_bar.UpdateDragView(); });
  UnselectDragHighlight();
}
void CrystalInventoryUnitPanel::UnselectDragHighlight() {
  ForEachBar([](UnitAndEquippedCrystalsEntry& a_bar) { a_bar.ClearDragSelected(); });
}
void CrystalInventoryUnitPanel::PulsePrimarySortIcons() {
  ForEachBar([](UnitAndEquippedCrystalsEntry& a_bar) { a_bar.PulseSortIcon(); });
}

// --- State of the parent screen ---

bool CrystalInventoryUnitPanel::IsSmartFilter() const {
  return m_parent && m_parent->IsSmartFilter();
}
CrystalInstance* CrystalInventoryUnitPanel::UnequippedSelectedCrystal() const {
  return m_parent ? m_parent->UnequippedSelectedCrystal() : nullptr;
}
int32_t CrystalInventoryUnitPanel::UnequippedSlotSelected() const {
  return m_parent ? m_parent->UnequippedSlotSelected() : INVALID_SLOT;
}
CrystalInstance* CrystalInventoryUnitPanel::InventoryDraggingCrystal() const {
  return m_parent ? m_parent->InventoryDraggingCrystal() : nullptr;
}
CrystalInstance* CrystalInventoryUnitPanel::InventorySelectedCrystal() const {
  return m_parent ? m_parent->InventorySelectedCrystal() : nullptr;
}

// --- Selection ---

CitizenData* CrystalInventoryUnitPanel::CitizenBarSelected() const {
  return m_citizenBarSelected.Get();
}
void CrystalInventoryUnitPanel::SetCitizenBarSelected(CitizenData* a_citizen) {
  if (a_citizen == m_citizenBarSelected.Get()) return;
  if (Node* node = FindNode(m_citizenBarSelected.Get())) node->Data().m_barSelected = false;
  m_citizenBarSelected = a_citizen;
  if (Node* node = FindNode(a_citizen)) node->Data().m_barSelected = true;
}
EquippedCrystalEntry* CrystalInventoryUnitPanel::CurrentlySelectedCrystalUI() const {
  const Node* node = FindNode(m_citizenBarSelected.Get());
  return node && node->Entry ? node->Entry->SlotUISelected() : nullptr;
}
CrystalInspectionUI* CrystalInventoryUnitPanel::CrystalActionsUI() const {
  return m_crystalActionsUI && !m_crystalActionsUI->IsClosing() ? m_crystalActionsUI.Get() : nullptr;
}

void CrystalInventoryUnitPanel::SlotSelected(int32_t a_slot, bool a_clearSelectedBar) {
  const int32_t previous = std::exchange(m_columnHighlighted, a_slot);
  ClearSelected(a_clearSelectedBar);
  UpdateHighlight();
  OnEquipSlotSelected.Raise(previous, a_slot);
}
void CrystalInventoryUnitPanel::ClearSelected(bool a_clearSelectedBar) {
  for (const Ref<Node>& node : m_entries) {
    const bool isSelected = m_citizenBarSelected && node->Data().m_citizenData == m_citizenBarSelected;
    if (a_clearSelectedBar || !isSelected) node->Data().m_slotSelected = INVALID_SLOT;
  }
}

void CrystalInventoryUnitPanel::SlotSelected(EquippedCrystalEntry* a_crystalUI, CitizenData* a_citizenSelected) {
  const Ref<CrystalInstance> crystal{a_crystalUI->Data()};
  SetCitizenBarSelected(a_citizenSelected);
  SlotSelected(a_crystalUI->Slot(), false);
  if (crystal) {
    Inspect(*crystal);
  } else {
    CloseDetailsWindow();
  }
  UpdateHighlight();
}

void CrystalInventoryUnitPanel::Inspect(CrystalInstance& a_crystal) {
  if (CrystalActionsUI()) {
    UnregisterDetailsCallbacks();
  } else {
    UIManager* manager = UIManager::Instance();
    m_crystalActionsUI =
        manager ? manager->OpenUI<CrystalInspectionUI>(GameSettings::Screens().CrystalInspectionTID()) : nullptr;
  }
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  view->UpdateView(&a_crystal, Enums::Position::Left);
  view->SetOwner(CitizenBarSelected());
  RegisterDetailsCallbacks();
  OnEquippedViewOpened.Raise(view);
}

void CrystalInventoryUnitPanel::UnselectSlots(bool a_clearCitizenBarSelected, int32_t a_slot) {
  m_columnHighlighted = INVALID_SLOT;
  if (a_clearCitizenBarSelected) SetCitizenBarSelected(nullptr);
  ClearSelected(false);
  if (Node* node = FindNode(m_citizenBarSelected.Get())) node->Data().m_slotSelected = a_slot;
  UpdateHighlight();
  CloseDetailsWindow();
}
void CrystalInventoryUnitPanel::UnselectSlot() {
  SetCitizenBarSelected(nullptr);
  UnselectSlots(false, INVALID_SLOT);
  if (!m_parent) return;
  m_parent->UnitsDetailWindowClosed();
  m_parent->UnselectEquipButton();
}

// --- Callbacks of CrystalInspectionUI ---

void CrystalInventoryUnitPanel::CloseDetailsWindow() {
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  UnregisterDetailsCallbacks();
  view->Destroy();
}
void CrystalInventoryUnitPanel::RegisterDetailsCallbacks() {
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  view->OnCloseButton.Add(this, &CrystalInventoryUnitPanel::OnDetailsWindowClosed);
  view->del_CrystalUpgraded.Add(this, &CrystalInventoryUnitPanel::OnCrystalUpgraded);
  view->OnUpgradeRequested.Add(this, &CrystalInventoryUnitPanel::OnUpgradeRequested);
  view->OnUpgradeScreenClose.Add(this, &CrystalInventoryUnitPanel::OnUpgradeScreenClosed);
  if (m_parent) view->ListenForCloseEvent(m_parent);
}
void CrystalInventoryUnitPanel::UnregisterDetailsCallbacks() {
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  view->OnCloseButton.Remove(this, &CrystalInventoryUnitPanel::OnDetailsWindowClosed);
  view->del_CrystalUpgraded.Remove(this, &CrystalInventoryUnitPanel::OnCrystalUpgraded);
  view->OnUpgradeRequested.Remove(this, &CrystalInventoryUnitPanel::OnUpgradeRequested);
  view->OnUpgradeScreenClose.Remove(this, &CrystalInventoryUnitPanel::OnUpgradeScreenClosed);
  if (m_parent) view->StopListeningForCloseEvent(m_parent);
}

void CrystalInventoryUnitPanel::OnDetailsWindowClosed() {
  m_columnHighlighted = INVALID_SLOT;
  SetCitizenBarSelected(nullptr);
  ClearSelected(false);
  UpdateHighlight();
  if (m_parent) m_parent->UnitsDetailWindowClosed();
}
void CrystalInventoryUnitPanel::OnCrystalUpgraded(CrystalInstance* a_crystal) {
  if (EquippedCrystalEntry* slot = CurrentlySelectedCrystalUI()) slot->Refresh(a_crystal);
}
void CrystalInventoryUnitPanel::OnUpgradeRequested(bool a_requested) {
  if (m_parent) UIUtils::SetInteractive(m_parent->CloseButton(), !a_requested);
}
void CrystalInventoryUnitPanel::OnUpgradeScreenClosed() {
  if (CrystalInspectionUI* view = CrystalActionsUI()) view->Destroy();
}
void CrystalInventoryUnitPanel::OnCrystalRemoved(CrystalInstance* /*a_crystal*/) {
  if (m_parent) m_parent->CrystalRemovedFromUnit(nullptr);
}

}  // namespace qorv
