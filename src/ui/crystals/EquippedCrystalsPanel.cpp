#include "ui/crystals/EquippedCrystalsPanel.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "ui/crystals/EquippedCrystalDetailsEntry.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalsPanel) {
  type.Add("m_equippedCrystalDetailsEntryTID", &Self::m_equippedCrystalDetailsEntryTID);
  type.Add("m_crystalViewsParent", &Self::m_crystalViewsParent);
}

EquippedCrystalsPanel::EquippedCrystalsPanel() = default;
EquippedCrystalsPanel::~EquippedCrystalsPanel() = default;
void EquippedCrystalsPanel::CreateCrystalSlots(UICrystalViewClicked /*a_onCrystalClicked*/) {
  NotBuilt("EquippedCrystalsPanel::CreateCrystalSlots");
}
EquippedCrystalDetailsEntry* EquippedCrystalsPanel::GetSlot(int32_t /*m_slotNum*/) const {
  NotBuilt("EquippedCrystalsPanel::GetSlot");
}
void EquippedCrystalsPanel::SetData(Ref<CrystalSlotData> /*a_data*/) {
  NotBuilt("EquippedCrystalsPanel::SetData");
}
void EquippedCrystalsPanel::RequestEquipCrystal(CrystalInstance* /*a_crystalInstance*/,
                                                std::function<void(bool)> /*a_callback*/,
                                                std::function<void()> /*a_failedCallback*/) {
  NotBuilt("EquippedCrystalsPanel::RequestEquipCrystal");
}
void EquippedCrystalsPanel::RequestUnequipCrystal(CrystalInstance* /*a_crystalInstance*/,
                                                  std::function<void(bool)> /*a_callback*/) {
  NotBuilt("EquippedCrystalsPanel::RequestUnequipCrystal");
}
void EquippedCrystalsPanel::FinalizeUnequipCrystal(CrystalInstance* /*a_crystalInstance*/, bool /*a_success*/) {
  NotBuilt("EquippedCrystalsPanel::FinalizeUnequipCrystal");
}
void EquippedCrystalsPanel::CrystalUpdatedFromDetails(CrystalInstance* /*a_crystalInstance*/) {
  NotBuilt("EquippedCrystalsPanel::CrystalUpdatedFromDetails");
}
EquippedCrystalDetailsEntry* EquippedCrystalsPanel::ViewOf(const CrystalInstance& /*a_crystal*/) const {
  NotBuilt("EquippedCrystalsPanel::ViewOf");
}

CrystalSlotData* EquippedCrystalsPanel::data() const {
  return m_data.Get();
}

}  // namespace qorv
