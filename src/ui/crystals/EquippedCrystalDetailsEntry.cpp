#include "ui/crystals/EquippedCrystalDetailsEntry.h"

#include "client/NotBuilt.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalDetailsEntry) {
  type.Add("m_slotNum", &Self::m_slotNum);
  type.Add("m_crystalBGImage", &Self::m_crystalBGImage);
  type.Add("m_crystalImage", &Self::m_crystalImage);
  type.Add("m_setImage", &Self::m_setImage);
  type.Add("m_rarityBG", &Self::m_rarityBG);
  type.Add("m_primaryEffectIcon", &Self::m_primaryEffectIcon);
  type.Add("m_levelBG", &Self::m_levelBG);
  type.Add("m_levelValueText", &Self::m_levelValueText);
  type.Add("m_openButton", &Self::m_openButton);
  type.Add("m_maxValueText", &Self::m_maxValueText);
  type.Add("m_bgTintCitizen", &Self::m_bgTintCitizen);
  type.Add("m_setTintCitizen", &Self::m_setTintCitizen);
  type.Method("OnShowDetails", &Self::OnShowDetails);
}

EquippedCrystalDetailsEntry::EquippedCrystalDetailsEntry() = default;
EquippedCrystalDetailsEntry::~EquippedCrystalDetailsEntry() = default;
void EquippedCrystalDetailsEntry::UpdateView(Crystal* /*a_crystalInstance*/, Ref<CrystalSlotData> /*a_crystalSlotData*/,
                                             int32_t /*a_emptySlotNum*/) {
  NotBuilt("EquippedCrystalDetailsEntry::UpdateView");
}
void EquippedCrystalDetailsEntry::SetEmpty(int32_t /*a_slotNum*/) {
  NotBuilt("EquippedCrystalDetailsEntry::SetEmpty");
}
void EquippedCrystalDetailsEntry::SetOpenButtonInteractive(bool /*a_interactive*/) {
  NotBuilt("EquippedCrystalDetailsEntry::SetOpenButtonInteractive");
}
void EquippedCrystalDetailsEntry::OnShowDetails() {
  NotBuilt("EquippedCrystalDetailsEntry::OnShowDetails");
}
void EquippedCrystalDetailsEntry::OnStarted() {
  NotBuilt("EquippedCrystalDetailsEntry::OnStarted");
}
void EquippedCrystalDetailsEntry::ShowView(Crystal* /*a_crystalInstance*/, int32_t /*a_emptySlotNum*/) {
  NotBuilt("EquippedCrystalDetailsEntry::ShowView");
}
void EquippedCrystalDetailsEntry::SetAsViewed() {
  NotBuilt("EquippedCrystalDetailsEntry::SetAsViewed");
}

EquippedCrystalDetailsEntry::Crystal* EquippedCrystalDetailsEntry::CrystalInstance() const {
  return m_crystalInstance.Get();
}

}  // namespace qorv
