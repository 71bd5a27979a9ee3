// The bar of a unit in CrystalInventoryUnitPanel: portrait, five crystal slots, and the rating of its crystals.
// Crystals can be dropped anywhere on the bar.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class CitizenData;
class CrystalInstance;
class CrystalInventoryUnitPanel;
class EquippedCrystalEntry;
class Picture;
class Visual;

class UnitAndEquippedCrystalsEntry final : public Component {
  QORV_TYPE(UnitAndEquippedCrystalsEntry, Component)
 public:
  // The state of a bar. It is kept while the bar is not visible.
  class EquipBarData final : public Object {
    QORV_TYPE(EquipBarData, Object)
   public:
    EquipBarData(Ref<CitizenData> a_citizenData, int32_t a_slotSelected);
    ~EquipBarData() override;

    Ref<CitizenData> m_citizenData;
    bool m_barSelected = false;
    int32_t m_slotSelected;  // from 1; -1 if none
  };

  static Event<> OnCitizenDetailsOpened;

  UnitAndEquippedCrystalsEntry();
  ~UnitAndEquippedCrystalsEntry() override;

  void RefreshView(Ref<EquipBarData> a_data, CrystalInventoryUnitPanel* a_parent);
  void Clear();
  void UpdateHighlight();
  void UpdateDragView();
  void SetPortraitHighlighted();
  void UpdateEfficiencyBar();
  void PulseSortIcon();
  void DraggedCrystalOverUnit();
  void ClearDragSelected();
  void SlotSelected(EquippedCrystalEntry* a_entry);
  void UnselectSlot();

  CitizenData* Citizen() const;                                  // may be null
  EquippedCrystalEntry* GetCrystalSlot(int32_t a_slotId) const;  // may be null
  const std::vector<Ref<EquippedCrystalEntry>>& EquippedCrystals() const { return m_equippedCrystals; }
  EquippedCrystalEntry* SlotUISelected() const;  // may be null
  int32_t EquipSlotSelected() const;             // in this bar; -1 if none
  int32_t EquipSlotHighlighted() const;          // the column that is selected in all bars
  int32_t UnequippedSlotSelected() const;
  CrystalInstance* InventorySelectedCrystal() const;
  CrystalInstance* InventoryDraggingCrystal() const;

  // Called by name from .tree and .graph files.
  void ShowUnitDetails();
  void UnselectBar();

  void OnCreated() override;

 private:
  void MakeSlots();
  void ShowCrystals();
  void ShowUnit();
  void ShowSortIcon(Enums::StatBlockType a_stat);
  Enums::StatBlockType StatThatGrows(const CrystalInstance& a_crystal) const;
  void SetEfficiencyBarValue(float a_value);
  Routine AnimateEfficiencyCR(float a_seconds);
  void OnEquipSlotSelected(int32_t a_previous, int32_t a_slot);
  void OnDetailsViewClosed();

  // Set by the .tree file.
  Ref<Picture> m_unitImage;
  Ref<Picture> m_unitIconImage;
  Ref<Picture> m_levelPanelImage;
  Ref<Visual> m_levelPanelText;
  Ref<SceneObject> m_portraitDarkenObject;
  Ref<SceneObject> m_unitSelectedBorderObject;
  Ref<SceneObject> m_equipCrystalUIParent;
  Ref<Animator> m_sortIconAnimator;
  Ref<Picture> m_sortIcon;
  Ref<Picture> m_sortIconGlow;
  std::vector<int32_t> m_slotOrder;
  Ref<Picture> m_efficiencyFill;

  Ref<EquipBarData> m_data;
  std::vector<Ref<EquippedCrystalEntry>> m_equippedCrystals;
  CrystalInventoryUnitPanel* m_parent = nullptr;
  RoutineHandle m_efficiencyCR;
  float m_currentEfficiencyPercent = -1;  // -1: nothing has been displayed yet
};

}  // namespace qorv
