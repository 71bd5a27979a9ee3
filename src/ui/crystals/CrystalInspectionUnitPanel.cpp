#include "ui/crystals/CrystalInspectionUnitPanel.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionUnitPanel) {
  type.Add("m_3dPortrait", &Self::m_3dPortrait);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_efficiencyFillImage", &Self::m_efficiencyFillImage);
  type.Add("m_unitName", &Self::m_unitName);
  type.Add("m_crystalStatEntryTID", &Self::m_crystalStatEntryTID);
  type.Add("m_statEntryParent", &Self::m_statEntryParent);
  type.Add("m_placeholderStatImages", &Self::m_placeholderStatImages);
  type.Add("m_animateEfficiencyTime", &Self::m_animateEfficiencyTime);
  type.Method("Animator_OnFinishClose", &Self::Animator_OnFinishClose);
}

CrystalInspectionUnitPanel::CrystalInspectionUnitPanel() = default;
CrystalInspectionUnitPanel::~CrystalInspectionUnitPanel() = default;
void CrystalInspectionUnitPanel::Init(CitizenData* /*a_citizen*/, CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInspectionUnitPanel::Init");
}
void CrystalInspectionUnitPanel::AnimateUpgrade(bool /*a_success*/) {
  NotBuilt("CrystalInspectionUnitPanel::AnimateUpgrade");
}
void CrystalInspectionUnitPanel::UpdateStats() {
  NotBuilt("CrystalInspectionUnitPanel::UpdateStats");
}
void CrystalInspectionUnitPanel::Close() {
  NotBuilt("CrystalInspectionUnitPanel::Close");
}
CrystalInspectionStatEntry* CrystalInspectionUnitPanel::PrimaryStatBlock() const {
  NotBuilt("CrystalInspectionUnitPanel::PrimaryStatBlock");
}
void CrystalInspectionUnitPanel::Animator_OnFinishClose() {
  NotBuilt("CrystalInspectionUnitPanel::Animator_OnFinishClose");
}
void CrystalInspectionUnitPanel::OnDestroyed() {
  NotBuilt("CrystalInspectionUnitPanel::OnDestroyed");
}
void CrystalInspectionUnitPanel::CreateStatEntries() {
  NotBuilt("CrystalInspectionUnitPanel::CreateStatEntries");
}
void CrystalInspectionUnitPanel::DestroyStatEntries() {
  NotBuilt("CrystalInspectionUnitPanel::DestroyStatEntries");
}
float CrystalInspectionUnitPanel::Efficiency() const {
  NotBuilt("CrystalInspectionUnitPanel::Efficiency");
}
void CrystalInspectionUnitPanel::SetEfficiencyBarValue(float /*a_value*/) {
  NotBuilt("CrystalInspectionUnitPanel::SetEfficiencyBarValue");
}
Routine CrystalInspectionUnitPanel::AnimateUpgradeCR(bool /*a_success*/) {
  NotBuilt("CrystalInspectionUnitPanel::AnimateUpgradeCR");
}
Routine CrystalInspectionUnitPanel::AnimateEfficiencyCR() {
  NotBuilt("CrystalInspectionUnitPanel::AnimateEfficiencyCR");
}

}  // namespace qorv
