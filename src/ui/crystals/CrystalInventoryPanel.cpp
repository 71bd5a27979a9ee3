#include "ui/crystals/CrystalInventoryPanel.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/player/CitizenData.h"
#include "ui/crystals/CrystalBulkSellUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryPanel) {
  type.Add("m_detailsParent", &Self::m_detailsParent);
  type.Add("m_bulkSellUITID", &Self::m_bulkSellUITID);
  type.Add("m_bulkSellParent", &Self::m_bulkSellParent);
  type.Add("m_noItemsObject", &Self::m_noItemsObject);
  type.Add("m_crystalEntryPrefab", &Self::m_crystalEntryPrefab);
  type.Add("m_scrollRect", &Self::m_scrollRect);
  type.Add("m_entryList", &Self::m_entryList);
  type.Add("m_emptyArtifactSlotPlaceholders", &Self::m_emptyArtifactSlotPlaceholders);
}

QORV_DESCRIBE(CrystalInventoryPanel::CrystalInventoryCullNodeData) {
  type.In<CrystalInventoryPanel>();
}

Event<CrystalInspectionUI*> CrystalInventoryPanel::OnUnequippedViewOpened;
LogSubSystem& CrystalInventoryPanel::SubSys = LogSubSystem::Create("CrystalInventoryPanel");

// --- Its records ---

CrystalInventoryPanel::Node::CrystalInventoryCullNodeData(Ref<CrystalInstance> a_data, CrystalInventoryPanel* a_parent,
                                                          Ref<CullGameObjectPool> a_pool)
    : PoolCullNodeData(std::move(a_pool)), m_data(std::move(a_data)), m_parent(a_parent) {}
CrystalInventoryPanel::Node::~CrystalInventoryCullNodeData() = default;

bool CrystalInventoryPanel::Node::Contains(const Object* a_object) const {
  return a_object && a_object == m_data.Get();
}
void CrystalInventoryPanel::Node::SetSelected(const CrystalInstance* a_crystal) {
  if (Entry) Entry->SelectSlot(a_crystal);
}
void CrystalInventoryPanel::Node::SetHighlighted() {
  if (Entry) Entry->HighlightSlot();
}
void CrystalInventoryPanel::Node::SetForSell(bool a_sell) {
  m_selectedForSell = a_sell;
  if (Entry) Entry->SelectSlotForSell(a_sell);
}

void CrystalInventoryPanel::Node::GetPoolInstance() {
  PoolCullNodeData::GetPoolInstance();
  Entry = m_instance ? m_instance->Get<CrystalInventoryEntry>() : nullptr;
  if (!Entry) return;
  Entry->RefreshView(m_data.Get(), m_selectedForSell, m_parent);
  Runnable::Run(RevealCR(m_parent, Entry), "reveal");
}

// The first cells appear one by one: see PlaySpawnAnimationsCR.
Routine CrystalInventoryPanel::Node::RevealCR(Ref<CrystalInventoryPanel> a_parent, Ref<CrystalInventoryEntry> a_entry) {
  co_await NextFrame();
  if (a_parent && a_entry && !a_parent->m_animatingReveal) a_entry->PlayRevealAnim();
}

// The selected one keeps its cell while it is scrolled away.
void CrystalInventoryPanel::Node::ReleasePoolInstance() {
  if (m_data && m_data.Get() == m_parent->CurrentlySelectedCrystalData()) return;
  if (Entry) Entry->Clear();
  Entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

// --- The grid ---

CrystalInventoryPanel::CrystalInventoryPanel() = default;
CrystalInventoryPanel::~CrystalInventoryPanel() = default;
void CrystalInventoryPanel::Init(CrystalInventoryUI* /*a_parent*/) {
  NotBuilt("CrystalInventoryPanel::Init");
}
void CrystalInventoryPanel::InitForEvents(MeteorMeltdownEventDetailsPanel* /*a_parent*/) {
  NotBuilt("CrystalInventoryPanel::InitForEvents");
}
void CrystalInventoryPanel::Refresh() {
  NotBuilt("CrystalInventoryPanel::Refresh");
}
void CrystalInventoryPanel::SortInventory() {
  NotBuilt("CrystalInventoryPanel::SortInventory");
}
void CrystalInventoryPanel::PlaySpawnAnimations() {
  NotBuilt("CrystalInventoryPanel::PlaySpawnAnimations");
}
void CrystalInventoryPanel::CrystalSelected(CrystalInventoryEntry* /*a_entry*/) {
  NotBuilt("CrystalInventoryPanel::CrystalSelected");
}
void CrystalInventoryPanel::UnselectCrystal() {
  NotBuilt("CrystalInventoryPanel::UnselectCrystal");
}
void CrystalInventoryPanel::UnselectAll() {
  NotBuilt("CrystalInventoryPanel::UnselectAll");
}
void CrystalInventoryPanel::HighlightSlots() {
  NotBuilt("CrystalInventoryPanel::HighlightSlots");
}
void CrystalInventoryPanel::UnselectEquipButton() {
  NotBuilt("CrystalInventoryPanel::UnselectEquipButton");
}
void CrystalInventoryPanel::CloseDetailsWindow() {
  NotBuilt("CrystalInventoryPanel::CloseDetailsWindow");
}
CrystalInstance* CrystalInventoryPanel::CurrentlySelectedCrystalData() const {
  NotBuilt("CrystalInventoryPanel::CurrentlySelectedCrystalData");
}
CrystalInspectionUI* CrystalInventoryPanel::CrystalActionsUI() const {
  NotBuilt("CrystalInventoryPanel::CrystalActionsUI");
}
void CrystalInventoryPanel::RemoveCrystalFromInventory(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::RemoveCrystalFromInventory");
}
void CrystalInventoryPanel::RemoveEquippedCrystal(bool /*a_remove*/, CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::RemoveEquippedCrystal");
}
bool CrystalInventoryPanel::IsSellMode() const {
  NotBuilt("CrystalInventoryPanel::IsSellMode");
}
int32_t CrystalInventoryPanel::EquipSlotSelected() const {
  NotBuilt("CrystalInventoryPanel::EquipSlotSelected");
}
CitizenData* CrystalInventoryPanel::CurrentlySelectedCitizen() const {
  NotBuilt("CrystalInventoryPanel::CurrentlySelectedCitizen");
}
SceneObject* CrystalInventoryPanel::DragParent() const {
  NotBuilt("CrystalInventoryPanel::DragParent");
}
std::vector<Ref<CrystalInventoryPanel::Node>> CrystalInventoryPanel::Entries() const {
  NotBuilt("CrystalInventoryPanel::Entries");
}
void CrystalInventoryPanel::ScrollToCrystal(const CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::ScrollToCrystal");
}
void CrystalInventoryPanel::ScrollToGroup(int32_t /*a_slot*/) {
  NotBuilt("CrystalInventoryPanel::ScrollToGroup");
}
void CrystalInventoryPanel::ScrollToTop() {
  NotBuilt("CrystalInventoryPanel::ScrollToTop");
}
void CrystalInventoryPanel::LockScrollRect(bool /*a_lock*/) {
  NotBuilt("CrystalInventoryPanel::LockScrollRect");
}
void CrystalInventoryPanel::MarkAllCrystalsViewed() {
  NotBuilt("CrystalInventoryPanel::MarkAllCrystalsViewed");
}
void CrystalInventoryPanel::InitForSell(bool /*a_sellMode*/) {
  NotBuilt("CrystalInventoryPanel::InitForSell");
}
void CrystalInventoryPanel::CrystalSelectedForSell(CrystalInventoryEntry* /*a_entry*/) {
  NotBuilt("CrystalInventoryPanel::CrystalSelectedForSell");
}
void CrystalInventoryPanel::OnSellCrystals() {
  NotBuilt("CrystalInventoryPanel::OnSellCrystals");
}
void CrystalInventoryPanel::OnRecycleCrystals() {
  NotBuilt("CrystalInventoryPanel::OnRecycleCrystals");
}
void CrystalInventoryPanel::CompleteRecycle() {
  NotBuilt("CrystalInventoryPanel::CompleteRecycle");
}
void CrystalInventoryPanel::OnCancelSell() {
  NotBuilt("CrystalInventoryPanel::OnCancelSell");
}
void CrystalInventoryPanel::UnselectAllForSell() {
  NotBuilt("CrystalInventoryPanel::UnselectAllForSell");
}
void CrystalInventoryPanel::OnCreated() {
  NotBuilt("CrystalInventoryPanel::OnCreated");
}
void CrystalInventoryPanel::OnDestroyed() {
  NotBuilt("CrystalInventoryPanel::OnDestroyed");
}
void CrystalInventoryPanel::EnsurePool() {
  NotBuilt("CrystalInventoryPanel::EnsurePool");
}
CrystalInventory* CrystalInventoryPanel::Inventory() const {
  NotBuilt("CrystalInventoryPanel::Inventory");
}
void CrystalInventoryPanel::ShowPlaceholders() {
  NotBuilt("CrystalInventoryPanel::ShowPlaceholders");
}
Routine CrystalInventoryPanel::PlaySpawnAnimationsCR() {
  NotBuilt("CrystalInventoryPanel::PlaySpawnAnimationsCR");
}
Routine CrystalInventoryPanel::ScrollToTopCR() {
  NotBuilt("CrystalInventoryPanel::ScrollToTopCR");
}
void CrystalInventoryPanel::DropNode(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::DropNode");
}
void CrystalInventoryPanel::LeaveSellModeWhenEmpty() {
  NotBuilt("CrystalInventoryPanel::LeaveSellModeWhenEmpty");
}
void CrystalInventoryPanel::RegisterDetailsCallbacks() {
  NotBuilt("CrystalInventoryPanel::RegisterDetailsCallbacks");
}
void CrystalInventoryPanel::UnregisterDetailsCallbacks() {
  NotBuilt("CrystalInventoryPanel::UnregisterDetailsCallbacks");
}
void CrystalInventoryPanel::OnEquipButton(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::OnEquipButton");
}
void CrystalInventoryPanel::OnDetailsWindowClosed() {
  NotBuilt("CrystalInventoryPanel::OnDetailsWindowClosed");
}
void CrystalInventoryPanel::OnCrystalSold(CrystalInspectionUI* /*a_view*/) {
  NotBuilt("CrystalInventoryPanel::OnCrystalSold");
}
void CrystalInventoryPanel::OnCrystalUpgraded(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryPanel::OnCrystalUpgraded");
}
void CrystalInventoryPanel::OnUpgradeRequested(bool /*a_requested*/) {
  NotBuilt("CrystalInventoryPanel::OnUpgradeRequested");
}

CrystalInstance* CrystalInventoryPanel::Node::Data() const {
  return m_data.Get();
}

CrystalInventoryEntry* CrystalInventoryPanel::CurrentlySelectedCrystal() const {
  return m_currentlySelectedCrystal.Get();
}

MeteorMeltdownEventDetailsPanel* CrystalInventoryPanel::EventParent() const {
  return m_eventParent.Get();
}

}  // namespace qorv
