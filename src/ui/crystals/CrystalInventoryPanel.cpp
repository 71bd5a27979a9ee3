/*
 * Keeps one node for each crystal of the player's inventory and lends it a pooled cell while the
 * list needs one. Init or InitForEvents stores the screen that owns the grid, and Refresh then
 * adds nodes, updates cells, drops nodes without a crystal and sorts; OnFrame runs it again when
 * the inventory object is replaced. A tap ends up in CrystalSelected, which either marks the
 * crystal for sale or displays it in CrystalInspectionUI, whose events come back to the callbacks
 * registered here. Sale marks live in the nodes and survive scrolling, but the selection is held
 * as a cell.
 */
#include "ui/crystals/CrystalInventoryPanel.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/Layout.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/CrystalActions.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/player/CitizenData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/crystals/CrystalBulkSellUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryPanel) {
  QORV_FIELDS(m_detailsParent, m_bulkSellUITID, m_bulkSellParent, m_noItemsObject, m_crystalEntryPrefab, m_scrollRect,
              m_entryList, m_emptyArtifactSlotPlaceholders);
}

QORV_DESCRIBE(CrystalInventoryPanel::CrystalInventoryCullNodeData) {
  type.In<CrystalInventoryPanel>();
}

Event<CrystalInspectionUI*> CrystalInventoryPanel::OnUnequippedViewOpened;
LogSubSystem& CrystalInventoryPanel::SubSys = LogSubSystem::Create("CrystalInventoryPanel");

// --- CrystalInventoryCullNodeData ---

CrystalInventoryPanel::Node::CrystalInventoryCullNodeData(Ref<CrystalInstance> a_data, CrystalInventoryPanel* a_parent,
                                                          Ref<CullGameObjectPool> a_pool)
    : PoolCullNodeData(std::move(a_pool)),
      m_data(std::move(a_data)),
      m_parent(a_parent),
      m_category(m_data->GetPrimaryPropertyModifier()->Category()) {}
CrystalInventoryPanel::Node::~CrystalInventoryCullNodeData() = default;

CrystalInstance* CrystalInventoryPanel::Node::Data() const {
  return m_data.Get();
}
bool CrystalInventoryPanel::Node::Contains(const Object* a_object) const {
  return a_object && a_object == m_data.Get();
}
// A node without a cell ignores this and remembers nothing, unlike SetForSell.
void CrystalInventoryPanel::Node::SetSelected(const CrystalInstance* a_crystal) {
  if (Entry) Entry->SelectSlot(a_crystal);
}
void CrystalInventoryPanel::Node::SetHighlighted() {
  if (Entry) Entry->HighlightSlot();
}
// The mark is stored in the node first, because the cell may be missing or go back to the pool.
// GetPoolInstance hands the stored mark to the next cell.
void CrystalInventoryPanel::Node::SetForSell(bool a_sell) {
  m_selectedForSell = a_sell;
  if (Entry) Entry->SelectSlotForSell(a_sell);
}

void CrystalInventoryPanel::Node::GetPoolInstance() {
  // The base class has to run first, since m_instance is read right after it.
  PoolCullNodeData::GetPoolInstance();
  Entry = m_instance ? m_instance->Get<CrystalInventoryEntry>() : nullptr;
  if (!Entry) return;
  Entry->RefreshView(m_data.Get(), m_selectedForSell, m_parent);
  Runnable::Run(RevealCR(m_parent, Entry), "reveal");
}

// Plays the animation of a single cell, unless PlaySpawnAnimationsCR is revealing all cells one by one.
Routine CrystalInventoryPanel::Node::RevealCR(Ref<CrystalInventoryPanel> a_parent, Ref<CrystalInventoryEntry> a_entry) {
  // The flag is tested one frame later, so a reveal of the whole grid that starts in the meantime,
  // as in Init after Refresh, still suppresses this animation.
  co_await NextFrame();
  if (a_parent && a_entry && !a_parent->m_animatingReveal) a_entry->PlayRevealAnim();
}

// The selected crystal keeps its cell when it is scrolled out of view.
void CrystalInventoryPanel::Node::ReleasePoolInstance() {
  // Returning here skips the base class too, so both Entry and the pooled instance stay assigned.
  // The test of m_data matters because CurrentlySelectedCrystalData returns null without a
  // selection, and two nulls would count as a match.
  if (m_data && m_data.Get() == m_parent->CurrentlySelectedCrystalData()) return;
  if (Entry) Entry->Clear();
  Entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

int CrystalInventoryPanel::Node::Compare(const CrystalInventoryCullNodeData& a_other) const {
  const CrystalAttributeData& left = *m_data->AttributeData;
  const CrystalAttributeData& right = *a_other.m_data->AttributeData;
  // Yields 1, 0 or -1, so the first criterion that differs decides and equal values fall through
  // to the next one.
  const auto order = [](auto a_left, auto a_right) { return (a_left > a_right) - (a_left < a_right); };
  if (const int slot = order(left.Slot, right.Slot)) return slot;
  // The operands are swapped to put high rarities first: with 5 on the left and 3 on the right,
  // order(3, 5) is -1 and the left crystal leads.
  if (const int rarity = order(right.Rarity, left.Rarity)) return rarity;
  // The category was read once in the constructor, while the other criteria are read from
  // AttributeData on each comparison.
  if (const int category = order(m_category, a_other.m_category)) return category;
  if (const int faction = order(left.Faction, right.Faction)) return faction;
  if (left.PrimaryModifierName != right.PrimaryModifierName) {
    // Names that differ but compare as equal text do not end the comparison; the set index decides
    // then.
    const std::strong_ordering name = CompareText(left.PrimaryModifierName, right.PrimaryModifierName);
    if (name != 0) return name < 0 ? -1 : 1;
  }
  return order(left.SetIndex, right.SetIndex);
}

// --- Grid ---

CrystalInventoryPanel::CrystalInventoryPanel() = default;
CrystalInventoryPanel::~CrystalInventoryPanel() = default;

void CrystalInventoryPanel::OnCreated() {
  EnsurePool();
}
void CrystalInventoryPanel::OnDestroyed() {
  if (m_crystalCardPool) m_crystalCardPool->Clear();
}
// Called from OnCreated and from Refresh, whichever comes first. The nodes get this pool in their
// constructor, so it must exist before the first one is built.
void CrystalInventoryPanel::EnsurePool() {
  if (m_crystalCardPool) return;
  m_crystalCardPool =
      New<CullGameObjectPool>(m_crystalEntryPrefab ? &m_crystalEntryPrefab->Owner() : nullptr, &Owner());
}

void CrystalInventoryPanel::Init(CrystalInventoryUI* a_parent) {
  // Must be set before Refresh, which updates the count of the parent screen. The nodes must exist
  // before the reveal animation collects them.
  m_parent = a_parent;
  Refresh();
  PlaySpawnAnimations();
}
void CrystalInventoryPanel::InitForEvents(MeteorMeltdownEventDetailsPanel* a_parent) {
  m_eventParent = a_parent;
  Refresh();
  PlaySpawnAnimations();
}

void CrystalInventoryPanel::OnFrame() {
  // Checked in each frame, because the number of crystals, the inspection screen and the
  // orientation of the display can all change without a call to this panel.
  FitSpaceBelow();
  const CrystalInventory* inventory = CrystalServices::Inventory();
  // Before the first Refresh, m_inventory is null and nothing happens here, so the initial filling
  // is left to Init or InitForEvents.
  if (!m_inventory || !inventory || m_inventory == inventory) return;
  // The player was reloaded, so display the new crystals.
  m_sellList.clear();
  Refresh();
  // Null marks nothing and only brings the total in line with the emptied list.
  if (IsSellMode()) CrystalSelectedForSell(nullptr);
}

void CrystalInventoryPanel::Refresh() {
  EnsurePool();
  CrystalInventory* inventory = CrystalServices::Inventory();
  if (!inventory) return;
  m_inventory = inventory;
  UIUtils::SetActive(m_noItemsObject, inventory->CrystalCount() == 0);
  for (const Ref<CrystalInstance>& crystal : inventory->AllCrystals()) {
    // For an unknown crystal, the lookup inserts a null entry, which is filled at once. Known
    // crystals keep their node and with it their sale mark.
    Ref<Node>& node = m_entries[crystal.Get()];
    if (!node) {
      node = New<Node>(crystal, this, m_crystalCardPool);
      m_entryList->AddCullNode(node);
    } else if (node->Entry) {
      // Nodes without a cell need no update, since GetPoolInstance passes the current data to the
      // next cell.
      node->Entry->RefreshView(crystal.Get(), node->SelectedForSell(), this);
    }
  }
  // Must come after the loop above, because DropMissing relies on each crystal of the inventory
  // having a node. It must precede the sorting, which counts the remaining nodes for the
  // placeholders.
  DropMissing(*inventory);
  SortInventory();
  if (m_parent) m_parent->RefreshCount();
}

// Removing a cell may end its recycling animation, whose callback refreshes the grid again.
void CrystalInventoryPanel::DropMissing(const CrystalInventory& a_inventory) {
  m_tempRemoveList.clear();
  // Refresh has just added the new crystals, so surplus nodes are the only possible difference. If
  // a reload replaces 3 crystals by 3 others, there are 6 nodes for 3 crystals and the search goes
  // on.
  if (m_entries.size() == a_inventory.AllCrystals().size()) return;  // all crystals still exist
  for (const auto& [crystal, node] : m_entries) {
    // Only collects, because erasing from m_entries here would invalidate the iterator of this
    // loop.
    if (a_inventory.GetIndexOfCrystal(crystal) < 0) m_tempRemoveList.push_back(node->Data());
  }
  // Takes one crystal at a time, since a nested Refresh clears and refills this list. If A and B
  // are missing and dropping B refreshes the grid, the nested call drops A, and this loop then
  // finds the list empty and ends.
  while (!m_tempRemoveList.empty()) {
    const Ref<CrystalInstance> crystal = std::move(m_tempRemoveList.back());
    m_tempRemoveList.pop_back();
    DropNode(crystal.Get());
  }
}

Ref<CrystalInventoryPanel::Node> CrystalInventoryPanel::FindNode(const CrystalInstance* a_crystal) const {
  const auto found = m_entries.find(a_crystal);
  return found == m_entries.end() ? nullptr : found->second;
}

void CrystalInventoryPanel::DropNode(CrystalInstance* a_crystal) {
  // This reference keeps the node, and through it the crystal, alive after the map entry is
  // erased.
  const Ref<Node> node = FindNode(a_crystal);
  if (!node) return;
  // Otherwise it would keep its cell.
  if (CurrentlySelectedCrystalData() == a_crystal) m_currentlySelectedCrystal = nullptr;
  // The entry goes first, so a Refresh triggered by RemoveCullNode no longer finds this node in
  // the map.
  m_entries.erase(a_crystal);
  m_entryList->RemoveCullNode(node.Get());
}

void CrystalInventoryPanel::SortInventory() {
  m_entryList->SortNodes([](CullNodeData* a_left, CullNodeData* a_right) {
    // The casts hold because Refresh adds nothing but Nodes to this list.
    return static_cast<Node*>(a_left)->Compare(*static_cast<Node*>(a_right));
  });
  // Has to follow the sorting, since it moves the empty cells behind those of the crystals.
  ShowPlaceholders();
}

// Displays empty cells up to the end of the last row, or another row if that one is full, and at least two rows.
// Without crystals there are none.
void CrystalInventoryPanel::ShowPlaceholders() {
  constexpr size_t c_row = 3;
  // Five are needed in the worst case: a single crystal leaves 2 cells in its row and 3 in the
  // next.
  if (m_emptyArtifactSlotPlaceholders.size() < 5) return;
  const size_t count = m_entries.size();
  // Four crystals give 3 - 1 = 2 empty cells, and six give 3 - 0 = 3, a whole extra row. For two
  // crystals this is 1, and the next line raises it to 4.
  size_t shown = count == 0 ? 0 : c_row - count % c_row;
  if (count == 1 || count == 2) shown += c_row;
  for (size_t i = 0; i < m_emptyArtifactSlotPlaceholders.size(); ++i) {
    const Ref<SceneObject>& placeholder = m_emptyArtifactSlotPlaceholders[i];
    // Hidden placeholders are moved as well, which keeps all of them in their original order
    // behind the crystals.
    if (placeholder) placeholder->MoveLast();
    UIUtils::SetActive(placeholder, i < shown);
  }
}

std::vector<Ref<CrystalInventoryPanel::Node>> CrystalInventoryPanel::Entries() const {
  std::vector<Ref<Node>> nodes;
  // Read from the list and not from m_entries, which is a hash map and has no useful order.
  m_entryList->GetCullNodes(nodes);
  return nodes;
}

// Includes crystals that are not in the grid yet, because the server marks all of them.
void CrystalInventoryPanel::MarkAllCrystalsViewed() {
  // The local flags are reset even if no action can be sent below.
  if (const CrystalInventory* inventory = CrystalServices::Inventory()) {
    for (const Ref<CrystalInstance>& crystal : inventory->AllCrystals()) crystal->SetIsNew(false);
  }
  if (ServerActionManager::HasInstance() && VTSServerTime::HasInstance()) {
    ServerActionManager::SendAction(New<MarkAllPlayerCrystalsViewedAction>());
  }
}

// --- Reveal animation ---

void CrystalInventoryPanel::PlaySpawnAnimations() {
  // Two routines at once would share m_tempCullList and m_animatingReveal, and the first to finish
  // would clear both for the other.
  m_revealCR.Stop();
  m_revealCR = Start(PlaySpawnAnimationsCR());
}

Routine CrystalInventoryPanel::PlaySpawnAnimationsCR() {
  // Keeps RevealCR from animating single cells until the last cell is shown.
  m_animatingReveal = true;
  m_tempCullList.clear();
  m_entryList->GetCullNodes(m_tempCullList);
  co_await NextFrame();
  for (const Ref<Node>& node : m_tempCullList) UIUtils::SetActive(node->Entry, false);
  co_await NextFrame();
  for (size_t i = 0; i < m_tempCullList.size(); ++i) {
    // Nodes without a cell are skipped without waiting, so 40 nodes with 12 cells take 12 frames.
    // Entry is read again after each frame, because scrolling can assign or release cells in
    // between.
    if (!m_tempCullList[i]->Entry) continue;
    UIUtils::SetActive(m_tempCullList[i]->Entry, true);
    co_await NextFrame();
  }
  m_tempCullList.clear();
  m_animatingReveal = false;
}

// If the panel is hidden during the reveal animation, shows all cells at once.
void CrystalInventoryPanel::OnDisabled() {
  if (!m_revealCR.Running()) return;
  m_revealCR.Stop();
  // The routine may have stopped after hiding the cells, so they are shown here while the list
  // still knows them.
  for (const Ref<Node>& node : m_tempCullList) UIUtils::SetActive(node->Entry, true);
  m_tempCullList.clear();
  m_animatingReveal = false;
}

// --- State of the parent screen ---

bool CrystalInventoryPanel::IsSellMode() const {
  if (m_parent) return m_parent->IsSellMode();
  return m_eventParent && m_eventParent->IsInSellMode;
}
int32_t CrystalInventoryPanel::EquipSlotSelected() const {
  return m_parent ? m_parent->EquipSlotSelected() : -1;
}
CitizenData* CrystalInventoryPanel::CurrentlySelectedCitizen() const {
  return m_parent ? m_parent->CurrentlySelectedCitizen() : nullptr;
}
SceneObject* CrystalInventoryPanel::DragParent() const {
  return m_parent ? &m_parent->Owner() : nullptr;
}
MeteorMeltdownEventDetailsPanel* CrystalInventoryPanel::EventParent() const {
  return m_eventParent;
}

// --- Selection ---

CrystalInventoryEntry* CrystalInventoryPanel::CurrentlySelectedCrystal() const {
  return m_currentlySelectedCrystal.Get();
}
CrystalInstance* CrystalInventoryPanel::CurrentlySelectedCrystalData() const {
  // The crystal is read from the selected cell, so the selection is only valid while that cell
  // keeps its crystal. ReleasePoolInstance and DropNode take care of this.
  return m_currentlySelectedCrystal ? m_currentlySelectedCrystal->Data() : nullptr;
}
CrystalInspectionUI* CrystalInventoryPanel::CrystalActionsUI() const {
  // A closing screen counts as none, so the next selection opens a new one instead of filling one
  // that is about to vanish.
  return m_crystalActionsUI && !m_crystalActionsUI->IsClosing() ? m_crystalActionsUI.Get() : nullptr;
}

void CrystalInventoryPanel::CrystalSelected(CrystalInventoryEntry* a_entry) {
  // Only this path accepts null; below, a_entry is dereferenced.
  if (IsSellMode()) return CrystalSelectedForSell(a_entry);
  m_currentlySelectedCrystal = a_entry;
  const Ref<CrystalInstance> crystal{a_entry->Data()};
  if (CrystalActionsUI()) {
    // An open screen is reused. Its callbacks are removed here and added again below, because
    // otherwise each further selection would register them once more.
    UnregisterDetailsCallbacks();
  } else {
    UIManager* manager = UIManager::Instance();
    m_crystalActionsUI =
        manager ? manager->OpenUI<CrystalInspectionUI>(GameSettings::Screens().CrystalInspectionTID()) : nullptr;
  }
  if (CrystalInspectionUI* view = CrystalActionsUI()) {
    if (m_eventParent) view->SetForEvent(m_eventParent);
    view->m_inventoryData = CrystalServices::Inventory();
    view->UpdateView(crystal.Get(), m_eventParent ? Enums::Position::Left : Enums::Position::Right);
    if (m_eventParent) view->Entry = a_entry;
    RegisterDetailsCallbacks();
    OnUnequippedViewOpened.Raise(view);
  }
  // Each node gets the new crystal, so the cell selected before is updated along with the new one.
  for (const auto& [key, node] : m_entries) node->SetSelected(crystal.Get());
  // The space must be added before scrolling, or a crystal in the last rows could not move up far
  // enough.
  FitSpaceBelow();
  ScrollToCrystal(crystal.Get());
}

void CrystalInventoryPanel::UnselectCrystal() {
  CloseDetailsWindow();
  // Called directly, because CloseDetailsWindow removes the callbacks before it destroys the
  // screen.
  OnDetailsWindowClosed();
}
void CrystalInventoryPanel::UnselectAll() {
  m_currentlySelectedCrystal = nullptr;
  for (const auto& [key, node] : m_entries) node->SetSelected(nullptr);
}
void CrystalInventoryPanel::HighlightSlots() {
  for (const auto& [key, node] : m_entries) node->SetHighlighted();
}
void CrystalInventoryPanel::UnselectEquipButton() {
  if (CrystalInspectionUI* view = CrystalActionsUI()) view->UnselectEquipButton();
}
void CrystalInventoryPanel::CloseDetailsWindow() {
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  UnregisterDetailsCallbacks();
  view->Destroy();
}

void CrystalInventoryPanel::RemoveCrystalFromInventory(CrystalInstance* a_crystal) {
  // Only the grid changes here. If the crystal is still in the inventory, the next Refresh gives
  // it a new node.
  DropNode(a_crystal);
  m_currentlySelectedCrystal = nullptr;
  CloseDetailsWindow();
  if (m_parent) m_parent->RefreshCount();
}
void CrystalInventoryPanel::RemoveEquippedCrystal(bool a_remove, CrystalInstance* a_crystal) {
  if (a_remove) RemoveCrystalFromInventory(a_crystal);
}

// --- Callbacks of CrystalInspectionUI ---

void CrystalInventoryPanel::RegisterDetailsCallbacks() {
  // Whatever is added here must also be removed in UnregisterDetailsCallbacks, which
  // CrystalSelected relies on when it reuses the screen.
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  view->OnEquipCrystal.Add(this, &CrystalInventoryPanel::OnEquipButton);
  view->OnCloseButton.Add(this, &CrystalInventoryPanel::OnDetailsWindowClosed);
  view->del_CrystalSold.Add(this, &CrystalInventoryPanel::OnCrystalSold);
  view->del_CrystalUpgraded.Add(this, &CrystalInventoryPanel::OnCrystalUpgraded);
  view->OnUpgradeRequested.Add(this, &CrystalInventoryPanel::OnUpgradeRequested);
  if (m_parent) view->ListenForCloseEvent(m_parent);
}
void CrystalInventoryPanel::UnregisterDetailsCallbacks() {
  // A closing screen is not found here and keeps its callbacks, so it can still report a sale to
  // OnCrystalSold.
  CrystalInspectionUI* view = CrystalActionsUI();
  if (!view) return;
  view->OnEquipCrystal.Remove(this, &CrystalInventoryPanel::OnEquipButton);
  view->OnCloseButton.Remove(this, &CrystalInventoryPanel::OnDetailsWindowClosed);
  view->del_CrystalSold.Remove(this, &CrystalInventoryPanel::OnCrystalSold);
  view->del_CrystalUpgraded.Remove(this, &CrystalInventoryPanel::OnCrystalUpgraded);
  view->OnUpgradeRequested.Remove(this, &CrystalInventoryPanel::OnUpgradeRequested);
  if (m_parent) view->StopListeningForCloseEvent(m_parent);
}

void CrystalInventoryPanel::OnEquipButton(CrystalInstance* a_crystal) {
  ScrollToCrystal(CurrentlySelectedCrystalData());
  if (m_parent) m_parent->EquipCrystal(a_crystal);
}
void CrystalInventoryPanel::OnDetailsWindowClosed() {
  UnselectAll();
  if (m_parent) m_parent->InventoryDetailWindowClosed();
  HighlightSlots();
}
void CrystalInventoryPanel::OnCrystalUpgraded(CrystalInstance* a_crystal) {
  if (m_currentlySelectedCrystal) m_currentlySelectedCrystal->Refresh(a_crystal);
}
void CrystalInventoryPanel::OnUpgradeRequested(bool a_requested) {
  if (m_parent) UIUtils::SetInteractive(m_parent->CloseButton(), !a_requested);
}
// Also called when a_view has already been closed.
void CrystalInventoryPanel::OnCrystalSold(CrystalInspectionUI* a_view) {
  CrystalInstance* sold = a_view->CrystalInstance();
  const CrystalInstance* selected = CurrentlySelectedCrystalData();
  // If the player taps B while A is being recycled, only the node of A is dropped and the screen
  // showing B stays open. Without another selection, the screen is closed too.
  const bool hasNext = selected && selected != sold;  // selected during the recycling animation
  hasNext ? DropNode(sold) : RemoveCrystalFromInventory(sold);
  if (m_parent) m_parent->CrystalSold();
  Refresh();
}

// --- Scrolling ---

template <class Test>
void CrystalInventoryPanel::ScrollToFirst(Test a_test) {
  m_tempScrollList.clear();
  m_entryList->GetCullNodes(m_tempScrollList);
  const auto found =
      std::ranges::find_if(m_tempScrollList, [&](const Ref<Node>& a_node) { return a_test(*a_node->Data()); });
  // Nothing scrolls if no crystal matches or the node has no place in the list yet.
  if (found != m_tempScrollList.end() && (*found)->CullNode()) {
    ScrollRectUtils::ScrollRectToTopCenterItem(m_scrollRect, (*found)->CullNode()->Rect(), 0, 0);
  }
  // Emptied at once, so that the list does not keep dropped nodes alive until the next call.
  m_tempScrollList.clear();
}
void CrystalInventoryPanel::ScrollToCrystal(const CrystalInstance* a_crystal) {
  // Compares addresses, so null matches nothing and leaves the position unchanged.
  ScrollToFirst([&](const CrystalInstance& a_other) { return &a_other == a_crystal; });
}
void CrystalInventoryPanel::ScrollToGroup(int32_t a_slot) {
  // Since crystals are sorted by slot and then by rarity, the first match is one of the highest
  // rarity in this slot.
  ScrollToFirst([&](const CrystalInstance& a_other) { return a_other.AttributeData->Slot == a_slot; });
}
// On upright displays, CrystalInspectionUI covers all but the first two visible rows. While it is open, this function
// adds space below the last row, so that the list can scroll any selected crystal into these two rows.
void CrystalInventoryPanel::FitSpaceBelow() {
  auto* cells = m_scrollRect && m_scrollRect->Content() ? m_scrollRect->Content()->Owner().Get<CellLayout>() : nullptr;
  if (!cells) return;
  const bool hasMoreRows = m_entries.size() > 2 * static_cast<size_t>(cells->FixedCount());
  const bool isCovered = hasMoreRows && m_parent && CrystalActionsUI() && Display::IsUpright();
  // Two rows and the gap between them: cells of 200 with a spacing of 20 leave 420 uncovered, so a
  // view of 1000 needs 580 below.
  const float uncovered = 2 * cells->CellSize().y + cells->Spacing().y;
  const float space = isCovered ? std::max(m_scrollRect->View().Height() - uncovered, 0.0f) : 0;
  if (space == m_spaceBelow) return;
  Insets padding = cells->Padding();
  // Adds only the difference to the last value, which preserves the padding of the layout itself:
  // 30 becomes 610 with a space of 580, and 30 again when the space returns to 0.
  padding.bottom += space - m_spaceBelow;
  m_spaceBelow = space;
  cells->SetPadding(padding);
  // The layout has to run now, because the scrolling below depends on the new height.
  Layout::Run();
  if (isCovered) ScrollToCrystal(CurrentlySelectedCrystalData());
}
void CrystalInventoryPanel::ScrollToTop() {
  Start(ScrollToTopCR());
}
Routine CrystalInventoryPanel::ScrollToTopCR() {
  co_await NextFrame();
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
}
void CrystalInventoryPanel::LockScrollRect(bool a_lock) {
  UIUtils::SetEnabled(m_scrollRect, !a_lock);
}

}  // namespace qorv
