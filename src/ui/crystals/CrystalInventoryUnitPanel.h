// The player's units beside the grid of crystals, one bar for each. It knows which bar, which column of places and
// which place is selected; the bars draw that.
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

    Ref<UnitAndEquippedCrystalsEntry> Entry;  // none while it is not seen

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;

   private:
    Ref<EquipBarData> m_data;
    CrystalInventoryUnitPanel* m_parent;
  };
  using Node = EquipBarCrystalCullNodeData;

  static Event<int32_t, int32_t> OnEquipSlotSelected;  // the column before, and the new one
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
  CrystalInspectionUI* CrystalActionsUI() const;             // opened here; may be none
  EquippedCrystalEntry* CurrentlySelectedCrystalUI() const;  // none while its bar is not seen

  // --- What is drawn ---
  void UpdateFilter();
  void UpdateHighlight();
  void HighlightPortraits();
  void UpdateDragInventoryView();
  void UnselectDragHighlight();
  void PulsePrimarySortIcons();

  const Ref<CullGameObjectPool>& CrystalCardPool() const { return m_crystalCardPool; }
  std::vector<Ref<Node>> Entries() const;

  // --- What the screen says ---
  bool IsSmartFilter() const;
  CrystalInstance* UnequippedSelectedCrystal() const;
  int32_t UnequippedSlotSelected() const;
  CrystalInstance* InventoryDraggingCrystal() const;
  CrystalInstance* InventorySelectedCrystal() const;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  Node* FindNode(const CitizenData* a_unit) const;  // may be none
  template <class Task>
  void ForEachBar(Task a_task);
  void ClearSelected(bool a_clearSelectedBar);
  void Inspect(CrystalInstance& a_crystal);
  void CloseDetailsWindow();
  Routine ScrollToTopCR();

  void RegisterDetailsCallbacks();
  void UnregisterDetailsCallbacks();
  void OnDetailsWindowClosed();
  void OnCrystalUpgraded(CrystalInstance* a_crystal);
  void OnUpgradeRequested(bool a_requested);
  void OnUpgradeScreenClosed();
  void OnCrystalRemoved(CrystalInstance* a_crystal);

  // Set in the tree.
  Ref<UnitAndEquippedCrystalsEntry> m_unitEquippedCrystalsBarPrefab;
  Ref<CullToRect> m_entryList;
  Ref<ScrollView> m_scrollRect;

  Ref<CullGameObjectPool> m_crystalCardPool;
  std::vector<Ref<Node>> m_entries;  // one for each unit, in the order of their coming
  Ref<CullGameObjectPool> m_equippedBarPool;
  int32_t m_columnHighlighted = INVALID_SLOT;
  Ref<CitizenData> m_citizenBarSelected;
  Ref<CrystalInspectionUI> m_crystalActionsUI;
  CrystalInventoryUI* m_parent = nullptr;
  CrystalInventorySorter m_sorter;
};

}  // namespace qorv
