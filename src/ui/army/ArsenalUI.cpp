#include "ui/army/ArsenalUI.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/ScrollView.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ArsenalUI::ArsenalTab) {
  QORV_MEMBERS(ArsenalUI::ArsenalTab, Units, Towers, Artifacts);
}
QORV_DESCRIBE(ArsenalUI) {
  type.Add("m_TitleText", &Self::m_TitleText);
  type.Add("m_titleArsenal", &Self::m_titleArsenal);
  type.Add("m_SlotsTitleText", &Self::m_SlotsTitleText);
  type.Add("m_slotTitleBattleSquad", &Self::m_slotTitleBattleSquad);
  type.Add("m_slotTitleTownDefense", &Self::m_slotTitleTownDefense);
  type.Add("m_TroopsFoundText", &Self::m_TroopsFoundText);
  type.Add("m_TowersFoundText", &Self::m_TowersFoundText);
  type.Add("m_AvailableUnitAttachPoint", &Self::m_AvailableUnitAttachPoint);
  type.Add("m_AvailableUnitScrollRect", &Self::m_AvailableUnitScrollRect);
  type.Add("m_AvailableUnitGrid", &Self::m_AvailableUnitGrid);
  type.Add("m_unitSlotParent", &Self::m_unitSlotParent);
  type.Add("m_UnitSlotsGO", &Self::m_UnitSlotsGO);
  type.Add("m_slotBackgroundGO", &Self::m_slotBackgroundGO);
  type.Add("m_DraggingUnitOverlayTransform", &Self::m_DraggingUnitOverlayTransform);
  type.Add("m_unitManagementSlotTID", &Self::m_unitManagementSlotTID);
  type.Add("m_arsenalTokenEntryTID", &Self::m_arsenalTokenEntryTID);
  type.Add("m_crystalInventoryUITID", &Self::m_crystalInventoryUITID);
  type.Add("m_arsenalCrystalParent", &Self::m_arsenalCrystalParent);
  type.Add("m_cleanseRadiationPanelUITID", &Self::m_cleanseRadiationPanelUITID);
  type.Add("m_cleanseRaditionPanelParent", &Self::m_cleanseRaditionPanelParent);
  type.Add("m_cleanseUnitPromptLT", &Self::m_cleanseUnitPromptLT);
  type.Add("m_cleanseSound", &Self::m_cleanseSound);
  type.Add("m_troopsTabActive", &Self::m_troopsTabActive);
  type.Add("m_troopsTabInactive", &Self::m_troopsTabInactive);
  type.Add("m_troopsTabBtn", &Self::m_troopsTabBtn);
  type.Add("m_towerTabActive", &Self::m_towerTabActive);
  type.Add("m_towerTabInactive", &Self::m_towerTabInactive);
  type.Add("m_towersTabBtn", &Self::m_towersTabBtn);
  type.Add("m_artifactsTabActive", &Self::m_artifactsTabActive);
  type.Add("m_artifactsTabInactive", &Self::m_artifactsTabInactive);
  type.Add("m_artifactsTabBtn", &Self::m_artifactsTabBtn);
  type.Add("m_troopNotificationGO", &Self::m_troopNotificationGO);
  type.Add("m_towerNotificationGO", &Self::m_towerNotificationGO);
  type.Add("m_artifactNotificationGO", &Self::m_artifactNotificationGO);
  type.Add("m_baseLibraryGO", &Self::m_baseLibraryGO);
  type.Add("m_baseCloseButton", &Self::m_baseCloseButton);
  type.Add("m_blockWorldScript", &Self::m_blockWorldScript);
  type.Add("m_blockWorldInteractionUI", &Self::m_blockWorldInteractionUI);
  type.Add("m_bgShade", &Self::m_bgShade);
  type.Add("m_unitClickBlocker", &Self::m_unitClickBlocker);
  type.Add("m_fullScreenUIScript", &Self::m_fullScreenUIScript);
  type.Add("m_towerSwapPopupLT", &Self::m_towerSwapPopupLT);
  type.Add("m_unitBackSideSprite", &Self::m_unitBackSideSprite);
  type.Add("m_towerBackSideSprite", &Self::m_towerBackSideSprite);
  type.Method("SwitchToTroopManagement", &Self::SwitchToTroopManagement);
  type.Method("SwitchToTowerManagement", &Self::SwitchToTowerManagement);
  type.Method("SwitchToCrystalMangement", static_cast<void (Self::*)()>(&Self::SwitchToCrystalMangement));
  type.Method("OnCloseButtonClicked", static_cast<void (Self::*)()>(&Self::OnCloseButtonClicked));
  type.Method("ShowBaseLibrary", &Self::ShowBaseLibrary);
  type.Method("OnUnitActionInspectClicked", &Self::OnUnitActionInspectClicked);
  type.Method("OnUnitActionClicked", &Self::OnUnitActionClicked);
  type.Method("OnUnitActionEquipClicked", &Self::OnUnitActionEquipClicked);
  type.Method("OnUnitActionCleanseUnitClicked", &Self::OnUnitActionCleanseUnitClicked);
  type.Method("ShowUnitActionsPopup", &Self::ShowUnitActionsPopup);
  type.Method("Animator_LoadEquippedUnits", &Self::Animator_LoadEquippedUnits);
  type.Method("Animator_OnIntroFinished", &Self::Animator_OnIntroFinished);
}

Event<ArsenalUI*> ArsenalUI::OnClosed;
std::set<int32_t> ArsenalUI::sm_viewedLevelableUnits;
std::set<int32_t> ArsenalUI::sm_viewedLevelableTowers;

ArsenalUI* ArsenalUI::OpenArsenalUI(bool /*a_animateOpen*/) {
  NotBuilt("ArsenalUI::OpenArsenalUI");
}
ArsenalUI* ArsenalUI::OpenArsenalUI(bool /*a_isTowerSwapScreen*/, bool /*a_animateOpen*/) {
  NotBuilt("ArsenalUI::OpenArsenalUI");
}
void ArsenalUI::InitArsenal(ArsenalTab /*a_startingTab*/, ITemplateSlotContainer* /*a_slotContainer*/,
                            bool /*a_preventInspection*/, bool /*a_isSwapScreen*/, bool /*a_showExhaustion*/,
                            bool /*a_animateOpen*/) {
  NotBuilt("ArsenalUI::InitArsenal");
}
void ArsenalUI::InitCrystalArsenal(CitizenData* /*a_citizenData*/, bool /*a_animateOpen*/) {
  NotBuilt("ArsenalUI::InitCrystalArsenal");
}
void ArsenalUI::SwitchToCrystalMangement(CitizenData* /*a_citizen*/) {
  NotBuilt("ArsenalUI::SwitchToCrystalMangement");
}
void ArsenalUI::RefreshLibrary(bool /*a_staggerSpawn*/) {
  NotBuilt("ArsenalUI::RefreshLibrary");
}
void ArsenalUI::OnNewUnitGained() {
  NotBuilt("ArsenalUI::OnNewUnitGained");
}
void ArsenalUI::UpdateCitizen(CitizenData* /*a_citizen*/) {
  NotBuilt("ArsenalUI::UpdateCitizen");
}
void ArsenalUI::UpdateTower(DefenseTowerUnitData* /*a_tower*/) {
  NotBuilt("ArsenalUI::UpdateTower");
}
bool ArsenalUI::FactionIsSelected(Enums::FACTION /*a_faction*/) const {
  NotBuilt("ArsenalUI::FactionIsSelected");
}
ArsenalTokenEntry* ArsenalUI::GetArsenalTokenEntry(UnitTemplate* /*a_unit*/) const {
  NotBuilt("ArsenalUI::GetArsenalTokenEntry");
}
ArsenalTokenEntry* ArsenalUI::GetArsenalTokenEntry(DefenseTowerUnitData* /*a_tower*/) const {
  NotBuilt("ArsenalUI::GetArsenalTokenEntry");
}
void ArsenalUI::ScrollToEntry(int32_t /*a_index*/) {
  NotBuilt("ArsenalUI::ScrollToEntry");
}
ArsenalSelectedUnitEntry* ArsenalUI::GetUnitSlotByID(int32_t /*a_id*/) const {
  NotBuilt("ArsenalUI::GetUnitSlotByID");
}
void ArsenalUI::CreateSlots() {
  NotBuilt("ArsenalUI::CreateSlots");
}
void ArsenalUI::ResetUnitSlots() {
  NotBuilt("ArsenalUI::ResetUnitSlots");
}
void ArsenalUI::RefreshSlotsData() {
  NotBuilt("ArsenalUI::RefreshSlotsData");
}
void ArsenalUI::UpdateCitizenSlot(CitizenData* /*a_citizen*/, int32_t /*a_ndx*/, bool /*a_locked*/) {
  NotBuilt("ArsenalUI::UpdateCitizenSlot");
}
void ArsenalUI::UpdateTowerSlot(DefenseTowerUnitData* /*a_tower*/, int32_t /*ndx*/) {
  NotBuilt("ArsenalUI::UpdateTowerSlot");
}
void ArsenalUI::RefreshAvailableUnits() {
  NotBuilt("ArsenalUI::RefreshAvailableUnits");
}
void ArsenalUI::CheckSlotCount() {
  NotBuilt("ArsenalUI::CheckSlotCount");
}
bool ArsenalUI::Swap(ArsenalTokenEntry* /*a_unit*/, ArsenalSelectedUnitEntry* /*a_slot*/) {
  NotBuilt("ArsenalUI::Swap");
}
bool ArsenalUI::Swap(ArsenalSelectedUnitEntry* /*a_draggingSlot*/, ArsenalSelectedUnitEntry* /*a_targetSlot*/) {
  NotBuilt("ArsenalUI::Swap");
}
void ArsenalUI::UnitItemSelected(ArsenalTokenEntry* /*a_entry*/) {
  NotBuilt("ArsenalUI::UnitItemSelected");
}
void ArsenalUI::UnitSlotSelected(ArsenalSelectedUnitEntry* /*a_slot*/) {
  NotBuilt("ArsenalUI::UnitSlotSelected");
}
void ArsenalUI::SelectUnitByID(int32_t /*a_id*/) {
  NotBuilt("ArsenalUI::SelectUnitByID");
}
void ArsenalUI::SelectUnitBySlot(int32_t /*a_slot*/) {
  NotBuilt("ArsenalUI::SelectUnitBySlot");
}
ArsenalTokenEntry* ArsenalUI::ScrollToUnit(int32_t /*a_id*/) {
  NotBuilt("ArsenalUI::ScrollToUnit");
}
void ArsenalUI::UpdateRadiatedPanelVisibility(int32_t /*a_radiatedCount*/) {
  NotBuilt("ArsenalUI::UpdateRadiatedPanelVisibility");
}
void ArsenalUI::ShowCleanseAllPanel(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowCleanseAllPanel");
}
TimeSpan ArsenalUI::GetTimeTilCleanse() const {
  NotBuilt("ArsenalUI::GetTimeTilCleanse");
}
void ArsenalUI::CleanseUnit(ArsenalTokenEntry* /*a_entry*/) {
  NotBuilt("ArsenalUI::CleanseUnit");
}
void ArsenalUI::CleanseUnit(int32_t /*a_unitTemplateID*/) {
  NotBuilt("ArsenalUI::CleanseUnit");
}
void ArsenalUI::OnCleanseConfirmButtonClicked(Enums::RTYPE /*a_costType*/, int32_t /*a_amountPaid*/) {
  NotBuilt("ArsenalUI::OnCleanseConfirmButtonClicked");
}
void ArsenalUI::OnCleanseAllClicked() {
  NotBuilt("ArsenalUI::OnCleanseAllClicked");
}
void ArsenalUI::OnCleanseAllConfirmed() {
  NotBuilt("ArsenalUI::OnCleanseAllConfirmed");
}
void ArsenalUI::OnSingleUnitExhaustionCleared(int32_t /*a_unitTemplateID*/) {
  NotBuilt("ArsenalUI::OnSingleUnitExhaustionCleared");
}
void ArsenalUI::OnAllExhaustionCleared() {
  NotBuilt("ArsenalUI::OnAllExhaustionCleared");
}
CrystalInventoryUI* ArsenalUI::CrystalInventory() const {
  NotBuilt("ArsenalUI::CrystalInventory");
}
void ArsenalUI::SetClickBlockerActive(bool /*a_active*/) {
  NotBuilt("ArsenalUI::SetClickBlockerActive");
}
void ArsenalUI::DraggingUnit(bool /*a_dragging*/) {
  NotBuilt("ArsenalUI::DraggingUnit");
}
void ArsenalUI::ShowHighlights(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowHighlights");
}
void ArsenalUI::ShowShade(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowShade");
}
void ArsenalUI::ShowExhausted(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowExhausted");
}
void ArsenalUI::StartCheckingForDMOffers() {
  NotBuilt("ArsenalUI::StartCheckingForDMOffers");
}
void ArsenalUI::AllowedToShowDMOffer(bool /*a_allowed*/) {
  NotBuilt("ArsenalUI::AllowedToShowDMOffer");
}
void ArsenalUI::StopCheckingForDMOffers() {
  NotBuilt("ArsenalUI::StopCheckingForDMOffers");
}
void ArsenalUI::CreatePreDMOfferUI(std::function<void()> /*a_onClosed*/) {
  NotBuilt("ArsenalUI::CreatePreDMOfferUI");
}
void ArsenalUI::OnCloseButtonClicked(bool /*a_destroyImmediate*/) {
  NotBuilt("ArsenalUI::OnCloseButtonClicked");
}
void ArsenalUI::BackButtonClicked() {
  NotBuilt("ArsenalUI::BackButtonClicked");
}
void ArsenalUI::SwitchToTroopManagement() {
  NotBuilt("ArsenalUI::SwitchToTroopManagement");
}
void ArsenalUI::SwitchToTowerManagement() {
  NotBuilt("ArsenalUI::SwitchToTowerManagement");
}
void ArsenalUI::SwitchToCrystalMangement() {
  NotBuilt("ArsenalUI::SwitchToCrystalMangement");
}
void ArsenalUI::OnCloseButtonClicked() {
  NotBuilt("ArsenalUI::OnCloseButtonClicked");
}
void ArsenalUI::ShowBaseLibrary(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowBaseLibrary");
}
void ArsenalUI::OnUnitActionInspectClicked() {
  NotBuilt("ArsenalUI::OnUnitActionInspectClicked");
}
void ArsenalUI::OnUnitActionClicked() {
  NotBuilt("ArsenalUI::OnUnitActionClicked");
}
void ArsenalUI::OnUnitActionEquipClicked() {
  NotBuilt("ArsenalUI::OnUnitActionEquipClicked");
}
void ArsenalUI::OnUnitActionCleanseUnitClicked() {
  NotBuilt("ArsenalUI::OnUnitActionCleanseUnitClicked");
}
void ArsenalUI::ShowUnitActionsPopup(bool /*a_show*/) {
  NotBuilt("ArsenalUI::ShowUnitActionsPopup");
}
void ArsenalUI::Animator_LoadEquippedUnits() {
  NotBuilt("ArsenalUI::Animator_LoadEquippedUnits");
}
void ArsenalUI::Animator_OnIntroFinished() {
  NotBuilt("ArsenalUI::Animator_OnIntroFinished");
}
void ArsenalUI::OnCreated() {
  NotBuilt("ArsenalUI::OnCreated");
}
void ArsenalUI::OnDisabled() {
  NotBuilt("ArsenalUI::OnDisabled");
}
void ArsenalUI::OnFrame() {
  NotBuilt("ArsenalUI::OnFrame");
}
void ArsenalUI::OnDestroyed() {
  NotBuilt("ArsenalUI::OnDestroyed");
}
void ArsenalUI::FinishClose() {
  NotBuilt("ArsenalUI::FinishClose");
}

}  // namespace qorv
