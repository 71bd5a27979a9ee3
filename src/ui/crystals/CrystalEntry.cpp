#include "ui/crystals/CrystalEntry.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/safes/CostTableManager.h"

namespace qorv {

QORV_DESCRIBE(CrystalEntry) {
  type.Add("m_primaryIcon", &Self::m_primaryIcon);
  type.Add("m_levelBackground", &Self::m_levelBackground);
  type.Add("m_levelText", &Self::m_levelText);
  type.Add("m_crystalSlotImage", &Self::m_crystalSlotImage);
  type.Add("m_crystalImage", &Self::m_crystalImage);
  type.Add("m_setImage", &Self::m_setImage);
  type.Add("m_setTintCitizen", &Self::m_setTintCitizen);
  type.Add("m_showRarityBackground", &Self::m_showRarityBackground);
  type.Add("m_rarityBackground", &Self::m_rarityBackground);
  type.Add("m_removeCostGO", &Self::m_removeCostGO);
  type.Add("m_removeCostText", &Self::m_removeCostText);
  type.Add("m_newObject", &Self::m_newObject);
  type.Add("m_maxValueText", &Self::m_maxValueText);
}

CrystalEntry::~CrystalEntry() = default;
void CrystalEntry::Clear() {
  NotBuilt("CrystalEntry::Clear");
}
void CrystalEntry::Refresh(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalEntry::Refresh");
}
void CrystalEntry::ShowRemoveCost(bool /*a_show*/) {
  NotBuilt("CrystalEntry::ShowRemoveCost");
}
void CrystalEntry::RequestRemove(std::function<void(bool)> /*a_callback*/) {
  NotBuilt("CrystalEntry::RequestRemove");
}
CostTableAddress CrystalEntry::GetRemoveCostTableAddress(const CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalEntry::GetRemoveCostTableAddress");
}
CrystalEntry::CrystalEntry() = default;

CrystalInstance* CrystalEntry::Data() const {
  return m_data.Get();
}

}  // namespace qorv
