#include "ui/crystals/EquippedCrystalEntry.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalEntry) {
  type.Add("m_backgroundImage", &Self::m_backgroundImage);
  type.Add("m_crystalViewTopParent", &Self::m_crystalViewTopParent);
  type.Add("m_crystalViewBotParent", &Self::m_crystalViewBotParent);
  type.Add("m_selectedObject", &Self::m_selectedObject);
  type.Add("m_darkenObject", &Self::m_darkenObject);
  type.Add("m_equipFXObject", &Self::m_equipFXObject);
  type.Add("m_crystalDragger", &Self::m_crystalDragger);
  type.Method("OnSlotSelected", &Self::OnSlotSelected);
}

LogSubSystem& EquippedCrystalEntry::SubSys = LogSubSystem::Create("EquippedCrystalEntry");

EquippedCrystalEntry::EquippedCrystalEntry() = default;
EquippedCrystalEntry::~EquippedCrystalEntry() = default;
void EquippedCrystalEntry::Init(int32_t /*a_slot*/, UnitAndEquippedCrystalsEntry* /*a_parent*/) {
  NotBuilt("EquippedCrystalEntry::Init");
}
void EquippedCrystalEntry::SetupDragger(SceneObject* /*a_parent*/) {
  NotBuilt("EquippedCrystalEntry::SetupDragger");
}
CitizenData* EquippedCrystalEntry::Citizen() const {
  NotBuilt("EquippedCrystalEntry::Citizen");
}
void EquippedCrystalEntry::UpdateSlotView() {
  NotBuilt("EquippedCrystalEntry::UpdateSlotView");
}
void EquippedCrystalEntry::Refresh(CrystalInstance* /*a_crystal*/) {
  NotBuilt("EquippedCrystalEntry::Refresh");
}
void EquippedCrystalEntry::ClearCrystal() {
  NotBuilt("EquippedCrystalEntry::ClearCrystal");
}
void EquippedCrystalEntry::Clear() {
  NotBuilt("EquippedCrystalEntry::Clear");
}
void EquippedCrystalEntry::UpdateSelect() {
  NotBuilt("EquippedCrystalEntry::UpdateSelect");
}
void EquippedCrystalEntry::UpdateDragView() {
  NotBuilt("EquippedCrystalEntry::UpdateDragView");
}
void EquippedCrystalEntry::DraggedCrystalOverSlot() {
  NotBuilt("EquippedCrystalEntry::DraggedCrystalOverSlot");
}
void EquippedCrystalEntry::ClearDragSelected() {
  NotBuilt("EquippedCrystalEntry::ClearDragSelected");
}
void EquippedCrystalEntry::PlayEquipFX() {
  NotBuilt("EquippedCrystalEntry::PlayEquipFX");
}
void EquippedCrystalEntry::OnSlotSelected() {
  NotBuilt("EquippedCrystalEntry::OnSlotSelected");
}
void EquippedCrystalEntry::ShowCrystal(bool /*a_show*/) {
  NotBuilt("EquippedCrystalEntry::ShowCrystal");
}
CrystalInstance* EquippedCrystalEntry::InHand() const {
  NotBuilt("EquippedCrystalEntry::InHand");
}
bool EquippedCrystalEntry::DoesNotFit() const {
  NotBuilt("EquippedCrystalEntry::DoesNotFit");
}
Routine EquippedCrystalEntry::PlayEquipFXCR() {
  NotBuilt("EquippedCrystalEntry::PlayEquipFXCR");
}

}  // namespace qorv
