// One of the five crystal slots in UnitAndEquippedCrystalsEntry. A tap selects its column and inspects its crystal; a
// drag removes the crystal from the unit.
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
  int32_t Slot() const { return m_slot; }  // from 1
  CitizenData* Citizen() const;            // the unit of this bar; may be null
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

  // Called by name from .tree and .graph files.
  void OnSlotSelected();

  void OnDisabled() override;

 private:
  void ShowCrystal(bool a_show);
  CrystalInstance* HeldCrystal() const;  // the selected or dragged crystal; may be null
  bool DoesNotFit() const;               // true if that crystal is for another faction
  Routine PlayEquipFXCR();

  // Set by the .tree file.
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
