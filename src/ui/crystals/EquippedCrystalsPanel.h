// The five crystal slots in UnitDetailsUI, with functions to equip and remove crystals.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class CrystalInstance;
class CrystalSlotData;
class EquippedCrystalDetailsEntry;

class EquippedCrystalsPanel final : public Component {
  QORV_TYPE(EquippedCrystalsPanel, Component)
 public:
  using UICrystalViewClicked = std::function<void(EquippedCrystalDetailsEntry*)>;

  Event<> del_SetEffectsUpdated;

  EquippedCrystalsPanel();
  ~EquippedCrystalsPanel() override;

  // Must be called before SetData(). Further calls are ignored.
  void CreateCrystalSlots(UICrystalViewClicked a_onCrystalClicked);
  EquippedCrystalDetailsEntry* GetSlot(int32_t m_slotNum) const;  // from 0; may return null
  const std::vector<Ref<EquippedCrystalDetailsEntry>>& CrystalSlots() const { return m_crystalSlots; }

  CrystalSlotData* data() const;
  void SetData(Ref<CrystalSlotData> a_data);  // null: all slots are empty

  void RequestEquipCrystal(CrystalInstance* a_crystalInstance, std::function<void(bool)> a_callback,
                           std::function<void()> a_failedCallback);
  void RequestUnequipCrystal(CrystalInstance* a_crystalInstance, std::function<void(bool)> a_callback);
  void FinalizeUnequipCrystal(CrystalInstance* a_crystalInstance, bool a_success);
  void CrystalUpdatedFromDetails(CrystalInstance* a_crystalInstance);

 private:
  void ShowEquipped(CrystalInstance& a_crystal);
  EquippedCrystalDetailsEntry* ViewOf(const CrystalInstance& a_crystal) const;  // the slot for a_crystal; may be null

  // Set by the .tree file.
  int32_t m_equippedCrystalDetailsEntryTID = 0;
  Ref<SceneObject> m_crystalViewsParent;

  std::vector<Ref<EquippedCrystalDetailsEntry>> m_crystalSlots;
  Ref<CrystalSlotData> m_data;
};

}  // namespace qorv
