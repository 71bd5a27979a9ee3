// The grid of all crystals that no unit wears. In CrystalInventoryUI, they can be inspected, dragged onto units and
// sold. In the details of an event, they are recycled for its currency. Only visible crystals have a cell.
// Selling and recycling several crystals at once is implemented in CrystalInventorySale.cpp.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

class CitizenData;
class CrystalBulkSellUI;
class CrystalInspectionUI;
class CrystalInstance;
class CrystalInventory;
class CrystalInventoryEntry;
class CrystalInventoryUI;
class LogSubSystem;
class MeteorMeltdownEventDetailsPanel;

class CrystalInventoryPanel final : public Component {
  QORV_TYPE(CrystalInventoryPanel, Component)
 public:
  class CrystalInventoryCullNodeData final : public PoolCullNodeData {
    QORV_TYPE(CrystalInventoryCullNodeData, PoolCullNodeData)
   public:
    CrystalInventoryCullNodeData(Ref<CrystalInstance> a_data, CrystalInventoryPanel* a_parent,
                                 Ref<CullGameObjectPool> a_pool);
    ~CrystalInventoryCullNodeData() override;

    CrystalInstance* Data() const;
    bool Contains(const Object* a_object) const override;
    bool SelectedForSell() const { return m_selectedForSell; }
    void SetSelected(const CrystalInstance* a_crystal);
    void SetHighlighted();
    void SetForSell(bool a_sell);
    // Sorts by slot, rarity (highest first), category, faction, modifier and set. Negative if this one comes first.
    int Compare(const CrystalInventoryCullNodeData& a_other) const;

    Ref<CrystalInventoryEntry> Entry;  // null while it is not visible

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;

   private:
    static Routine RevealCR(Ref<CrystalInventoryPanel> a_parent, Ref<CrystalInventoryEntry> a_entry);

    Ref<CrystalInstance> m_data;
    CrystalInventoryPanel* m_parent;
    Enums::CrystalModifierCategory m_category;  // of the primary modifier
    bool m_selectedForSell = false;
  };
  using Node = CrystalInventoryCullNodeData;

  static LogSubSystem& SubSys;
  // Also raised when the open screen displays another crystal.
  static Event<CrystalInspectionUI*> OnUnequippedViewOpened;

  CrystalInventoryPanel();
  ~CrystalInventoryPanel() override;

  void Init(CrystalInventoryUI* a_parent);
  void InitForEvents(MeteorMeltdownEventDetailsPanel* a_parent);
  void Refresh();
  void SortInventory();
  void PlaySpawnAnimations();

  // --- Selection ---
  void CrystalSelected(CrystalInventoryEntry* a_entry);
  void UnselectCrystal();
  void UnselectAll();
  void HighlightSlots();
  void UnselectEquipButton();
  void CloseDetailsWindow();
  CrystalInventoryEntry* CurrentlySelectedCrystal() const;
  CrystalInstance* CurrentlySelectedCrystalData() const;
  CrystalInspectionUI* CrystalActionsUI() const;  // opened by this panel; may be null
  void RemoveCrystalFromInventory(CrystalInstance* a_crystal);
  void RemoveEquippedCrystal(bool a_remove, CrystalInstance* a_crystal);

  // --- State of the parent screen ---
  bool IsSellMode() const;
  int32_t EquipSlotSelected() const;              // -1 if none
  CitizenData* CurrentlySelectedCitizen() const;  // may be null
  SceneObject* DragParent() const;                // null: dragging is disabled
  MeteorMeltdownEventDetailsPanel* EventParent() const;
  bool AnimatingReveal() const { return m_animatingReveal; }
  std::vector<Ref<Node>> Entries() const;

  // --- Scrolling ---
  void ScrollToCrystal(const CrystalInstance* a_crystal);
  void ScrollToGroup(int32_t a_slot);
  void ScrollToTop();
  void LockScrollRect(bool a_lock);

  void MarkAllCrystalsViewed();

  // --- Selling and recycling several crystals ---
  void InitForSell(bool a_sellMode);
  void CrystalSelectedForSell(CrystalInventoryEntry* a_entry);  // null: only updates the total
  void OnSellCrystals();
  void OnRecycleCrystals();
  void CompleteRecycle();
  void OnCancelSell();
  void UnselectAllForSell();

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void EnsurePool();
  void DropMissing(const CrystalInventory& a_inventory);
  void ShowPlaceholders();
  Routine PlaySpawnAnimationsCR();
  Routine ScrollToTopCR();
  template <class Test>
  void ScrollToFirst(Test a_test);
  void FitSpaceBelow();
  void DropNode(CrystalInstance* a_crystal);
  void OpenBulkPanel();
  void CloseBulkPanel();
  void FinishSale();
  Ref<Node> FindNode(const CrystalInstance* a_crystal) const;  // null if there is none

  void RegisterDetailsCallbacks();
  void UnregisterDetailsCallbacks();
  void OnEquipButton(CrystalInstance* a_crystal);
  void OnDetailsWindowClosed();
  void OnCrystalSold(CrystalInspectionUI* a_view);
  void OnCrystalUpgraded(CrystalInstance* a_crystal);
  void OnUpgradeRequested(bool a_requested);

  // Set by the .tree file.
  Ref<SceneObject> m_detailsParent;
  int32_t m_bulkSellUITID = 0;
  Ref<SceneObject> m_bulkSellParent;  // currency effects start here, too
  Ref<SceneObject> m_noItemsObject;
  Ref<CrystalInventoryEntry> m_crystalEntryPrefab;
  Ref<ScrollView> m_scrollRect;
  Ref<CullToRect> m_entryList;
  std::vector<Ref<SceneObject>> m_emptyArtifactSlotPlaceholders;

  Ref<CullGameObjectPool> m_crystalCardPool;
  Ref<CrystalInventory> m_inventory;  // the displayed one; null before the first Refresh
  std::unordered_map<const CrystalInstance*, Ref<Node>> m_entries;
  std::vector<Ref<CrystalInstance>> m_tempRemoveList;
  Ref<CrystalInventoryEntry> m_currentlySelectedCrystal;
  Ref<CrystalInspectionUI> m_crystalActionsUI;
  Ref<CrystalBulkSellUI> m_bulkSellUI;
  CrystalInventoryUI* m_parent = nullptr;
  MeteorMeltdownEventDetailsPanel* m_eventParent = nullptr;
  std::vector<Ref<Node>> m_tempScrollList;
  std::vector<Ref<Node>> m_tempCullList;
  bool m_animatingReveal = true;
  float m_spaceBelow = 0;  // see FitSpaceBelow
  RoutineHandle m_revealCR;
  std::vector<Ref<Node>> m_sellList;  // in the order in which they were marked
};

}  // namespace qorv
