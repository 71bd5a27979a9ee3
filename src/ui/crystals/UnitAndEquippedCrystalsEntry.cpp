#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"

namespace qorv {

QORV_DESCRIBE(UnitAndEquippedCrystalsEntry) {
  type.Add("m_unitImage", &Self::m_unitImage);
  type.Add("m_unitIconImage", &Self::m_unitIconImage);
  type.Add("m_levelPanelImage", &Self::m_levelPanelImage);
  type.Add("m_levelPanelText", &Self::m_levelPanelText);
  type.Add("m_portraitDarkenObject", &Self::m_portraitDarkenObject);
  type.Add("m_unitSelectedBorderObject", &Self::m_unitSelectedBorderObject);
  type.Add("m_equipCrystalUIParent", &Self::m_equipCrystalUIParent);
  type.Add("m_sortIconAnimator", &Self::m_sortIconAnimator);
  type.Add("m_sortIcon", &Self::m_sortIcon);
  type.Add("m_sortIconGlow", &Self::m_sortIconGlow);
  type.Add("m_slotOrder", &Self::m_slotOrder);
  type.Add("m_efficiencyFill", &Self::m_efficiencyFill);
  type.Method("ShowUnitDetails", &Self::ShowUnitDetails);
  type.Method("UnselectBar", &Self::UnselectBar);
}

QORV_DESCRIBE(UnitAndEquippedCrystalsEntry::EquipBarData) {
  type.In<UnitAndEquippedCrystalsEntry>();
}

Event<> UnitAndEquippedCrystalsEntry::OnCitizenDetailsOpened;

UnitAndEquippedCrystalsEntry::EquipBarData::EquipBarData(Ref<CitizenData> a_citizenData, int32_t a_slotSelected)
    : m_citizenData(std::move(a_citizenData)), m_slotSelected(a_slotSelected) {}
UnitAndEquippedCrystalsEntry::EquipBarData::~EquipBarData() = default;

UnitAndEquippedCrystalsEntry::UnitAndEquippedCrystalsEntry() = default;
UnitAndEquippedCrystalsEntry::~UnitAndEquippedCrystalsEntry() = default;
void UnitAndEquippedCrystalsEntry::RefreshView(Ref<EquipBarData> /*a_data*/, CrystalInventoryUnitPanel* /*a_parent*/) {
  NotBuilt("UnitAndEquippedCrystalsEntry::RefreshView");
}
void UnitAndEquippedCrystalsEntry::Clear() {
  NotBuilt("UnitAndEquippedCrystalsEntry::Clear");
}
void UnitAndEquippedCrystalsEntry::UpdateHighlight() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UpdateHighlight");
}
void UnitAndEquippedCrystalsEntry::UpdateDragView() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UpdateDragView");
}
void UnitAndEquippedCrystalsEntry::SetPortraitHighlighted() {
  NotBuilt("UnitAndEquippedCrystalsEntry::SetPortraitHighlighted");
}
void UnitAndEquippedCrystalsEntry::UpdateEfficiencyBar() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UpdateEfficiencyBar");
}
void UnitAndEquippedCrystalsEntry::PulseSortIcon() {
  NotBuilt("UnitAndEquippedCrystalsEntry::PulseSortIcon");
}
void UnitAndEquippedCrystalsEntry::DraggedCrystalOverUnit() {
  NotBuilt("UnitAndEquippedCrystalsEntry::DraggedCrystalOverUnit");
}
void UnitAndEquippedCrystalsEntry::ClearDragSelected() {
  NotBuilt("UnitAndEquippedCrystalsEntry::ClearDragSelected");
}
void UnitAndEquippedCrystalsEntry::SlotSelected(EquippedCrystalEntry* /*a_entry*/) {
  NotBuilt("UnitAndEquippedCrystalsEntry::SlotSelected");
}
void UnitAndEquippedCrystalsEntry::UnselectSlot() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UnselectSlot");
}
CitizenData* UnitAndEquippedCrystalsEntry::Citizen() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::Citizen");
}
EquippedCrystalEntry* UnitAndEquippedCrystalsEntry::GetCrystalSlot(int32_t /*a_slotId*/) const {
  NotBuilt("UnitAndEquippedCrystalsEntry::GetCrystalSlot");
}
EquippedCrystalEntry* UnitAndEquippedCrystalsEntry::SlotUISelected() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::SlotUISelected");
}
int32_t UnitAndEquippedCrystalsEntry::EquipSlotSelected() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::EquipSlotSelected");
}
int32_t UnitAndEquippedCrystalsEntry::EquipSlotHighlighted() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::EquipSlotHighlighted");
}
int32_t UnitAndEquippedCrystalsEntry::UnequippedSlotSelected() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::UnequippedSlotSelected");
}
CrystalInstance* UnitAndEquippedCrystalsEntry::InventorySelectedCrystal() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::InventorySelectedCrystal");
}
CrystalInstance* UnitAndEquippedCrystalsEntry::InventoryDraggingCrystal() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::InventoryDraggingCrystal");
}
void UnitAndEquippedCrystalsEntry::ShowUnitDetails() {
  NotBuilt("UnitAndEquippedCrystalsEntry::ShowUnitDetails");
}
void UnitAndEquippedCrystalsEntry::UnselectBar() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UnselectBar");
}
void UnitAndEquippedCrystalsEntry::OnCreated() {
  NotBuilt("UnitAndEquippedCrystalsEntry::OnCreated");
}
void UnitAndEquippedCrystalsEntry::OnDestroyed() {
  NotBuilt("UnitAndEquippedCrystalsEntry::OnDestroyed");
}
void UnitAndEquippedCrystalsEntry::MakeSlots() {
  NotBuilt("UnitAndEquippedCrystalsEntry::MakeSlots");
}
void UnitAndEquippedCrystalsEntry::ShowCrystals() {
  NotBuilt("UnitAndEquippedCrystalsEntry::ShowCrystals");
}
void UnitAndEquippedCrystalsEntry::ShowUnit() {
  NotBuilt("UnitAndEquippedCrystalsEntry::ShowUnit");
}
void UnitAndEquippedCrystalsEntry::UpdateSortIcon() {
  NotBuilt("UnitAndEquippedCrystalsEntry::UpdateSortIcon");
}
Enums::StatBlockType UnitAndEquippedCrystalsEntry::StatThatGrows(const CrystalInstance& /*a_crystal*/) const {
  NotBuilt("UnitAndEquippedCrystalsEntry::StatThatGrows");
}
float UnitAndEquippedCrystalsEntry::Efficiency() const {
  NotBuilt("UnitAndEquippedCrystalsEntry::Efficiency");
}
void UnitAndEquippedCrystalsEntry::SetEfficiencyBarValue(float /*a_value*/) {
  NotBuilt("UnitAndEquippedCrystalsEntry::SetEfficiencyBarValue");
}
Routine UnitAndEquippedCrystalsEntry::AnimateEfficiencyCR(float /*a_seconds*/) {
  NotBuilt("UnitAndEquippedCrystalsEntry::AnimateEfficiencyCR");
}
void UnitAndEquippedCrystalsEntry::OnEquipSlotSelected(int32_t /*a_previous*/, int32_t /*a_slot*/) {
  NotBuilt("UnitAndEquippedCrystalsEntry::OnEquipSlotSelected");
}
void UnitAndEquippedCrystalsEntry::OnDetailsViewClosed() {
  NotBuilt("UnitAndEquippedCrystalsEntry::OnDetailsViewClosed");
}

}  // namespace qorv
