#include "ui/crystals/CrystalInventoryUI.h"

#include "client/NotBuilt.h"
#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Toggle.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "ui/army/ArsenalUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryUI) {
  type.Add("m_unitPanel", &Self::m_unitPanel);
  type.Add("m_crystalInventoryPanel", &Self::m_crystalInventoryPanel);
  type.Add("m_quantityText", &Self::m_quantityText);
  type.Add("m_smallColumnCount", &Self::m_smallColumnCount);
  type.Add("m_sellColumnCount", &Self::m_sellColumnCount);
  type.Add("m_layoutGroup", &Self::m_layoutGroup);
  type.Add("m_smallTransformParent", &Self::m_smallTransformParent);
  type.Add("m_sellTransformParent", &Self::m_sellTransformParent);
  type.Add("m_bottomButtonsBG", &Self::m_bottomButtonsBG);
  type.Add("m_smartFilterToggle", &Self::m_smartFilterToggle);
  type.Add("m_smartFilterToggleTextOutline", &Self::m_smartFilterToggleTextOutline);
  type.Add("m_smartButtonCheckmarkObject", &Self::m_smartButtonCheckmarkObject);
  type.Add("m_sellButtonToggle", &Self::m_sellButtonToggle);
  type.Add("m_sellButtonTextOutline", &Self::m_sellButtonTextOutline);
  type.Add("m_sellButtonCheckmarkObject", &Self::m_sellButtonCheckmarkObject);
  type.Add("m_sellButtonObject", &Self::m_sellButtonObject);
  type.Add("m_failedToEquipText", &Self::m_failedToEquipText);
  type.Add("m_toggleTextOutlineColorGreen", &Self::m_toggleTextOutlineColorGreen);
  type.Add("m_toggleTextOutlineColorBrown", &Self::m_toggleTextOutlineColorBrown);
  type.Add("m_sortSellPanelObject", &Self::m_sortSellPanelObject);
  type.Add("m_sortSellAnimator", &Self::m_sortSellAnimator);
  type.Add("m_crystalEquipAnimTime", &Self::m_crystalEquipAnimTime);
  type.Add("m_equipFinalScale", &Self::m_equipFinalScale);
  type.Add("m_equipSwooshSound", &Self::m_equipSwooshSound);
  type.Add("m_equipDropSound", &Self::m_equipDropSound);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Method("OnSmartFilter", &Self::OnSmartFilter);
  type.Method("OnSellMode", &Self::OnSellMode);
}

Event<bool> CrystalInventoryUI::OnCrystalEquipCallback;

CrystalInventoryUI::CrystalInventoryUI() = default;
CrystalInventoryUI::~CrystalInventoryUI() = default;
void CrystalInventoryUI::Init(ArsenalUI* /*a_parent*/, CitizenData* /*a_citizenData*/) {
  NotBuilt("CrystalInventoryUI::Init");
}
bool CrystalInventoryUI::IsSmartFilter() const {
  NotBuilt("CrystalInventoryUI::IsSmartFilter");
}
Button* CrystalInventoryUI::CloseButton() const {
  NotBuilt("CrystalInventoryUI::CloseButton");
}
int32_t CrystalInventoryUI::EquipSlotSelected() const {
  NotBuilt("CrystalInventoryUI::EquipSlotSelected");
}
CitizenData* CrystalInventoryUI::CurrentlySelectedCitizen() const {
  NotBuilt("CrystalInventoryUI::CurrentlySelectedCitizen");
}
CrystalInstance* CrystalInventoryUI::UnequippedSelectedCrystal() const {
  NotBuilt("CrystalInventoryUI::UnequippedSelectedCrystal");
}
int32_t CrystalInventoryUI::UnequippedSlotSelected() const {
  NotBuilt("CrystalInventoryUI::UnequippedSlotSelected");
}
CrystalInstance* CrystalInventoryUI::InventorySelectedCrystal() const {
  NotBuilt("CrystalInventoryUI::InventorySelectedCrystal");
}
void CrystalInventoryUI::EquipCrystal(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUI::EquipCrystal");
}
void CrystalInventoryUI::CrystalRemovedFromUnit(CitizenData* /*a_owner*/) {
  NotBuilt("CrystalInventoryUI::CrystalRemovedFromUnit");
}
void CrystalInventoryUI::CrystalSold() {
  NotBuilt("CrystalInventoryUI::CrystalSold");
}
void CrystalInventoryUI::InventoryDetailWindowClosed() {
  NotBuilt("CrystalInventoryUI::InventoryDetailWindowClosed");
}
void CrystalInventoryUI::UnitsDetailWindowClosed() {
  NotBuilt("CrystalInventoryUI::UnitsDetailWindowClosed");
}
void CrystalInventoryUI::UnselectEquipButton() {
  NotBuilt("CrystalInventoryUI::UnselectEquipButton");
}
void CrystalInventoryUI::RefreshCount() {
  NotBuilt("CrystalInventoryUI::RefreshCount");
}
void CrystalInventoryUI::CloseSellScreen() {
  NotBuilt("CrystalInventoryUI::CloseSellScreen");
}
void CrystalInventoryUI::AnimateCrystalReveal() {
  NotBuilt("CrystalInventoryUI::AnimateCrystalReveal");
}
void CrystalInventoryUI::SortUnitToTop(CitizenData* /*a_unit*/) {
  NotBuilt("CrystalInventoryUI::SortUnitToTop");
}
void CrystalInventoryUI::ShowSortSellPanel(bool /*a_show*/) {
  NotBuilt("CrystalInventoryUI::ShowSortSellPanel");
}
void CrystalInventoryUI::OnSmartFilter(bool /*a_filter*/) {
  NotBuilt("CrystalInventoryUI::OnSmartFilter");
}
void CrystalInventoryUI::OnSellMode(bool /*a_sellMode*/) {
  NotBuilt("CrystalInventoryUI::OnSellMode");
}
void CrystalInventoryUI::OnCreated() {
  NotBuilt("CrystalInventoryUI::OnCreated");
}
void CrystalInventoryUI::OnStarted() {
  NotBuilt("CrystalInventoryUI::OnStarted");
}
void CrystalInventoryUI::OnDisabled() {
  NotBuilt("CrystalInventoryUI::OnDisabled");
}
void CrystalInventoryUI::OnDestroyed() {
  NotBuilt("CrystalInventoryUI::OnDestroyed");
}
void CrystalInventoryUI::OnUnequippedViewOpened(CrystalInspectionUI* /*a_view*/) {
  NotBuilt("CrystalInventoryUI::OnUnequippedViewOpened");
}
void CrystalInventoryUI::OnEquippedSlotSelected(int32_t /*a_previous*/, int32_t /*a_slot*/) {
  NotBuilt("CrystalInventoryUI::OnEquippedSlotSelected");
}
void CrystalInventoryUI::OnStartCrystalDrag(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUI::OnStartCrystalDrag");
}
void CrystalInventoryUI::OnEndCrystalDrag(CrystalInstance* /*a_crystal*/, bool /*a_success*/) {
  NotBuilt("CrystalInventoryUI::OnEndCrystalDrag");
}
void CrystalInventoryUI::OnStartUnequipCrystalDrag(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUI::OnStartUnequipCrystalDrag");
}
void CrystalInventoryUI::OnEndUnequipCrystalDrag(CrystalInstance* /*a_crystal*/, bool /*a_success*/) {
  NotBuilt("CrystalInventoryUI::OnEndUnequipCrystalDrag");
}
void CrystalInventoryUI::OnShowCrystalInspection(bool /*a_show*/) {
  NotBuilt("CrystalInventoryUI::OnShowCrystalInspection");
}
void CrystalInventoryUI::OnCrystalRemovedFromUnitInDetails(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUI::OnCrystalRemovedFromUnitInDetails");
}
void CrystalInventoryUI::OnCitizenDetailsOpened() {
  NotBuilt("CrystalInventoryUI::OnCitizenDetailsOpened");
}
void CrystalInventoryUI::OnEquippedCrystal(bool /*a_success*/) {
  NotBuilt("CrystalInventoryUI::OnEquippedCrystal");
}
void CrystalInventoryUI::BeginDrag(CrystalInstance* /*a_crystal*/) {
  NotBuilt("CrystalInventoryUI::BeginDrag");
}
void CrystalInventoryUI::FinishDrag() {
  NotBuilt("CrystalInventoryUI::FinishDrag");
}
void CrystalInventoryUI::InspectSelectedSlot(CrystalInspectionUI& /*a_view*/) {
  NotBuilt("CrystalInventoryUI::InspectSelectedSlot");
}
void CrystalInventoryUI::ShowSwitches() {
  NotBuilt("CrystalInventoryUI::ShowSwitches");
}
void CrystalInventoryUI::CompleteEquipCrystal(CrystalInstance* /*a_crystal*/, bool /*a_playEquipFX*/) {
  NotBuilt("CrystalInventoryUI::CompleteEquipCrystal");
}
Routine CrystalInventoryUI::PulseSortIconsCR() {
  NotBuilt("CrystalInventoryUI::PulseSortIconsCR");
}
Routine CrystalInventoryUI::AnimateEquipCR() {
  NotBuilt("CrystalInventoryUI::AnimateEquipCR");
}

CrystalInstance* CrystalInventoryUI::InventoryDraggingCrystal() const {
  return m_inventoryDraggingCrystal.Get();
}

}  // namespace qorv
