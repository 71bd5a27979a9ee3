#include "ui/crystals/CrystalSetBonusPopup.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CrystalSetBonusPopup) {
  type.Add("m_twoSetDescriptionText", &Self::m_twoSetDescriptionText);
  type.Add("m_threeSetDescriptionText", &Self::m_threeSetDescriptionText);
  type.Add("m_twoSetImages", &Self::m_twoSetImages);
  type.Add("m_threeSetImages", &Self::m_threeSetImages);
  type.Add("m_threeSetParent", &Self::m_threeSetParent);
  type.Method("OnClose", &Self::OnClose);
}

void CrystalSetBonusPopup::Init(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalSetBonusPopup::Init");
}
void CrystalSetBonusPopup::Init(CrystalSlotSetIDData* /*a_crystalSlotSetData*/) {
  NotBuilt("CrystalSetBonusPopup::Init");
}
void CrystalSetBonusPopup::OnClose() {
  NotBuilt("CrystalSetBonusPopup::OnClose");
}
void CrystalSetBonusPopup::InitCommon(int32_t /*a_setID*/) {
  NotBuilt("CrystalSetBonusPopup::InitCommon");
}

}  // namespace qorv
