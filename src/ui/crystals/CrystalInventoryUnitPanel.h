// The list of the player's units next to the grid of crystals, with one UnitAndEquippedCrystalsEntry ("bar") per unit.
// Stores which bar, which column of slots and which slot are selected.
#pragma once

#include <map>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "ui/crystals/CrystalInventorySorter.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

class CrystalInspectionUI;
class CrystalInventoryUI;

class CrystalInventoryUnitPanel final : public Component {
  QORV_TYPE(CrystalInventoryUnitPanel, Component)
 public:
  static constexpr int32_t INVALID_SLOT = -1;
  using EquipBarData = UnitAndEquippedCrystalsEntry::EquipBarData;

  class EquipBarCrystalCullNodeData final : public PoolCullNodeData {
    QORV_TYPE(EquipBarCrystalCullNodeData, PoolCullNodeData)
   public:
    EquipBarCrystalCullNodeData(Ref<EquipBarData> a_data, CrystalInventoryUnitPanel* a_parent,
                                Ref<CullGameObjectPool> a_pool);
    ~EquipBarCrystalCullNodeData() override;

    EquipBarData& Data() const { return *m_data; }
    bool Contains(const Object* a_object) const override;

    Ref<UnitAndEquippedCrystalsEntry> Entry;  // null while it is not visible

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;

   private:
    Ref<EquipBarData> m_data;
    CrystalInventoryUnitPanel* m_parent;
  };
  using Node = EquipBarCrystalCullNodeData;

  static Event<int32_t, int32_t> OnEquipSlotSelected;  // previous and new column
  static Event<CrystalInspectionUI*> OnEquippedViewOpened;

  CrystalInventoryUnitPanel();
  ~CrystalInventoryUnitPanel() override;

  void Init(CrystalInventoryUI* a_parent, CitizenData* a_intialCitizenSelected);
  void Refresh(bool a_updateFitler);
  void RefreshUnit(CitizenData* a_unit);

  // --- Selection ---
  void SlotSelected(int32_t a_slot, bool a_clearSelectedBar);
  void SlotSelected(EquippedCrystalEntry* a_crystalUI, CitizenData* a_citizenSelected);
  void UnselectSlot();
  void UnselectSlots(bool a_clearCitizenBarSelected, int32_t a_slot);
  void UnselectBar() { UnselectSlot(); }
  int32_t ColumnHighlighted() const { return m_columnHighlighted; }
  CitizenData* CitizenBarSelected() const;
  void SetCitizenBarSelected(CitizenData* a_citizen);
  CrystalInspectionUI* CrystalActionsUI() const;             // opened by this panel; may be null
  EquippedCrystalEntry* CurrentlySelectedCrystalUI() const;  // null while its bar is not visible

  // --- Display ---
  void UpdateFilter();
  void UpdateHighlight();
  void HighlightPortraits();
  void UpdateDragInventoryView();
  void UnselectDragHighlight();
  void PulsePrimarySortIcons();

  const Ref<CullGameObjectPool>& CrystalCardPool() const { return m_crystalCardPool; }
  std::vector<Ref<Node>> Entries() const;

  // --- State of the parent screen ---
  bool IsSmartFilter() const;
  CrystalInstance* UnequippedSelectedCrystal() const;
  int32_t UnequippedSlotSelected() const;
  CrystalInstance* InventoryDraggingCrystal() const;
  CrystalInstance* InventorySelectedCrystal() const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  Node* FindNode(const CitizenData* a_unit) const;  // null if there is none
  template <class Task>
  void ForEachBar(Task a_task);
  void ClearSelected(bool a_clearSelectedBar);
  void Inspect(CrystalInstance& a_crystal);
  void CloseDetailsWindow();
  Routine ScrollToTopCR();
  Routine ScrollToSelectedBarCR();

  void RegisterDetailsCallbacks();
  void UnregisterDetailsCallbacks();
  void OnDetailsWindowClosed();
  void OnCrystalUpgraded(CrystalInstance* a_crystal);
  void OnUpgradeRequested(bool a_requested);
  void OnUpgradeScreenClosed();
  void OnCrystalRemoved(CrystalInstance* a_crystal);

  // Set by the .tree file.
  Ref<UnitAndEquippedCrystalsEntry> m_unitEquippedCrystalsBarPrefab;
  Ref<CullToRect> m_entryList;
  Ref<ScrollView> m_scrollRect;

  Ref<CullGameObjectPool> m_crystalCardPool;
  std::vector<Ref<Node>> m_entries;  // one per unit, in the order in which they were added
  Ref<CullGameObjectPool> m_equippedBarPool;
  int32_t m_columnHighlighted = INVALID_SLOT;
  Ref<CitizenData> m_citizenBarSelected;
  Ref<CrystalInspectionUI> m_crystalActionsUI;
  CrystalInventoryUI* m_parent = nullptr;
  CrystalInventorySorter m_sorter;
};

}  // namespace qorv
