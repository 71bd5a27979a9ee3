// One of the five places for crystals on the bar of a unit: tapped to select its column and inspect what is in it,
// dragged to take that off.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/crystals/CrystalEntry.h"

namespace qorv {

class CrystalUnequipDragger;
class LogSubSystem;
class UnitAndEquippedCrystalsEntry;

class EquippedCrystalEntry final : public CrystalEntry {
  QORV_TYPE(EquippedCrystalEntry, CrystalEntry)
 public:
  static LogSubSystem& SubSys;

  EquippedCrystalEntry();
  ~EquippedCrystalEntry() override;

  void Init(int32_t a_slot, UnitAndEquippedCrystalsEntry* a_parent);
  void SetupDragger(SceneObject* a_parent);
  int32_t Slot() const { return m_slot; }  // from 1 on
  CitizenData* Citizen() const;            // of the bar
  const Ref<CrystalUnequipDragger>& Dragger() const { return m_crystalDragger; }

  void UpdateSlotView();
  void Refresh(CrystalInstance* a_crystal) override;
  void ClearCrystal();
  void Clear() override;
  bool IsSellMode() const override { return false; }

  void UpdateSelect();
  void UpdateDragView();
  void DraggedCrystalOverSlot();
  void ClearDragSelected();
  void PlayEquipFX();

  // Called by name.
  void OnSlotSelected();

  void OnDisabled() override;

 private:
  void ShowCrystal(bool a_show);
  CrystalInstance* InHand() const;  // may be none
  bool DoesNotFit() const;          // what is in hand, for its faction
  Routine PlayEquipFXCR();

  // Set in the tree.
  Ref<Picture> m_backgroundImage;
  Ref<SceneObject> m_crystalViewTopParent;
  Ref<SceneObject> m_crystalViewBotParent;
  Ref<SceneObject> m_selectedObject;
  Ref<SceneObject> m_darkenObject;
  Ref<SceneObject> m_equipFXObject;
  Ref<CrystalUnequipDragger> m_crystalDragger;

  int32_t m_slot = 0;
  UnitAndEquippedCrystalsEntry* m_parent = nullptr;
};

}  // namespace qorv
