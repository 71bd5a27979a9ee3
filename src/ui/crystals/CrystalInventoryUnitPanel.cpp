#include "ui/crystals/CrystalInventoryUnitPanel.h"

#include "client/NotBuilt.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "simulation/player/CitizenData.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/EquippedCrystalEntry.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryUnitPanel) {
  type.Add("m_unitEquippedCrystalsBarPrefab", &Self::m_unitEquippedCrystalsBarPrefab);
  type.Add("m_entryList", &Self::m_entryList);
  type.Add("m_scrollRect", &Self::m_scrollRect);
}

QORV_DESCRIBE(CrystalInventoryUnitPanel::EquipBarCrystalCullNodeData) {
  type.In<CrystalInventoryUnitPanel>();
}

Event<int32_t, int32_t> CrystalInventoryUnitPanel::OnEquipSlotSelected;
Event<CrystalInspectionUI*> CrystalInventoryUnitPanel::OnEquippedViewOpened;

// --- Its records ---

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

// --- The list ---

CrystalInventoryUnitPanel::CrystalInventoryUnitPanel() = default;
CrystalInventoryUnitPanel::~CrystalInventoryUnitPanel() = default;
void CrystalInventoryUnitPanel::Init(CrystalInventoryUI* /*a_parent*/, CitizenData* /*a_intialCitizenSelected*/) {
  NotBuilt("CrystalInventoryUnitPanel::Init");
}
void CrystalInventoryUnitPanel::Refresh(bool /*a_updateFitler*/) {
  NotBuilt("CrystalInventoryUnitPanel::Refresh");
}
void CrystalInventoryUnitPanel::RefreshUnit(CitizenData* /*a_unit*/) {
  NotBuilt("CrystalInventoryUnitPanel::RefreshUnit");
}
void CrystalInventoryUnitPanel::SlotSelected(int32_t /*a_slot*/, bool /*a_clearSelectedBar*/) {
  NotBuilt("CrystalInventoryUnitPanel::SlotSelected");
}
void CrystalInventoryUnitPanel::SlotSelected(EquippedCrystalEntry* /*a_crystalUI*/,
                                             CitizenData* /*a_citizenSelected*/) {
  NotBuilt("CrystalInventoryUnitPanel::SlotSelected");
}
void CrystalInventoryUnitPanel::UnselectSlot() {
  NotBuilt("CrystalInventoryUnitPanel::UnselectSlot");
}
void CrystalInventoryUnitPanel::UnselectSlots(bool /*a_clearCitizenBarSelected*/, int32_t /*a_slot*/) {
  NotBuilt("CrystalInventoryUnitPanel::UnselectSlots");
}
void CrystalInventoryUnitPanel::SetCitizenBarSelected(CitizenData* /*a_citizen*/) {
  NotBuilt("CrystalInventoryUnitPanel::SetCitizenBarSelected");
}
CrystalInspectionUI* CrystalInventoryUnitPanel::CrystalActionsUI() const {
  NotBuilt("CrystalInventoryUnitPanel::CrystalActionsUI");
}
void CrystalInventoryUnitPanel::UpdateFilter() {
  NotBuilt("CrystalInventoryUnitPanel::UpdateFilter");
}
void CrystalInventoryUnitPanel::UpdateHighlight() {
  NotBuilt("CrystalInventoryUnitPanel::UpdateHighlight");
}
void CrystalInventoryUnitPanel::HighlightPortraits() {
  NotBuilt("CrystalInventoryUnitPanel::HighlightPortraits");
}
void CrystalInventoryUnitPanel::UpdateDragInventoryView() {
  NotBuilt("CrystalInventoryUnitPanel::UpdateDragInventoryView");
}
void CrystalInventoryUnitPanel::UnselectDragHighlight() {
  NotBuilt("CrystalInventoryUnitPanel::UnselectDragHighlight");
}
void CrystalInventoryUnitPanel::PulsePrimarySortIcons() {
  NotBuilt("CrystalInventoryUnitPanel::PulsePrimarySortIcons");
}
std::vector<Ref<CrystalInventoryUnitPanel::Node>> CrystalInventoryUnitPanel::Entries() const {
  NotBuilt("CrystalInventoryUnitPanel::Entries");
}
bool CrystalInventoryUnitPanel::IsSmartFilter() const {
  NotBuilt("CrystalInventoryUnitPanel::IsSmartFilter");
}
CrystalInstance* CrystalInventoryUnitPanel::UnequippedSelectedCrystal() const {
  NotBuilt("CrystalInventoryUnitPanel::UnequippedSelectedCrystal");
}
int32_t CrystalInventoryUnitPanel::UnequippedSlotSelected() const {
  NotBuilt("CrystalInventoryUnitPanel::UnequippedSlotSelected");
}
CrystalInstance* CrystalInventoryUnitPanel::InventoryDraggingCrystal() const {
  NotBuilt("CrystalInventoryUnitPanel::InventoryDraggingCrystal");
}
CrystalInstance* CrystalInventoryUnitPanel::InventorySelectedCrystal() const {
  NotBuilt("CrystalInventoryUnitPanel::InventorySelectedCrystal");
}
void CrystalInventoryUnitPanel::OnCreated() {
  NotBuilt("CrystalInventoryUnitPanel::OnCreated");
}
void CrystalInventoryUnitPanel::OnDestroyed() {
  NotBuilt("CrystalInventoryUnitPanel::OnDestroyed");
}
CrystalInventoryUnitPanel::Node* CrystalInventoryUnitPanel::FindNode(const CitizenData* /*a_unit*/) const {
  NotBuilt("CrystalInventoryUnitPanel::FindNode");
}
void CrystalInventoryUnitPanel::ClearSelected(bool /*a_clearSelectedBar*/) {
  NotBuilt("CrystalInventoryUnitPanel::ClearSelected");
}
void CrystalInventoryUnitPanel::CloseDetailsWindow() {
  NotBuilt("CrystalInventoryUnitPanel::CloseDetailsWindow");
}
Routine CrystalInventoryUnitPanel::ScrollToTopCR() {
  NotBuilt("CrystalInventoryUnitPanel::ScrollToTopCR");
}
void CrystalInventoryUnitPanel::RegisterDetailsCallbacks() {
  NotBuilt("CrystalInventoryUnitPanel::RegisterDetailsCallbacks");
}
void CrystalInventoryUnitPanel::UnregisterDetailsCallbacks() {
  NotBuilt("CrystalInventoryUnitPanel::UnregisterDetailsCallbacks");
}
void CrystalInventoryUnitPanel::OnDetailsWindowClosed() {
  NotBuilt("CrystalInventoryUnitPanel::OnDetailsWindowClosed");
}
void CrystalInventoryUnitPanel::OnCrystalUpgraded(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUnitPanel::OnCrystalUpgraded");
}
void CrystalInventoryUnitPanel::OnUpgradeRequested(bool /*a_requested*/) {
  NotBuilt("CrystalInventoryUnitPanel::OnUpgradeRequested");
}
void CrystalInventoryUnitPanel::OnUpgradeScreenClosed() {
  NotBuilt("CrystalInventoryUnitPanel::OnUpgradeScreenClosed");
}
void CrystalInventoryUnitPanel::OnCrystalRemoved(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUnitPanel::OnCrystalRemoved");
}

CitizenData* CrystalInventoryUnitPanel::CitizenBarSelected() const {
  return m_citizenBarSelected.Get();
}

EquippedCrystalEntry* CrystalInventoryUnitPanel::CurrentlySelectedCrystalUI() const {
  return m_selectedEntry.Get();
}

}  // namespace qorv
