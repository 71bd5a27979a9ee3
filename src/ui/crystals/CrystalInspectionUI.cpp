#include "ui/crystals/CrystalInspectionUI.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "engine/view/Drawn.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Particles.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/CitizenData.h"
#include "store/shop/QorvDustStoreCrystalSlotItem.h"
#include "ui/army/TokenView.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"
#include "ui/crystals/CrystalInspectionUnitPanel.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/EquippedCrystalsPanel.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionUI) {
  type.Add("m_TitleText", &Self::m_TitleText);
  type.Add("m_crystalImage", &Self::m_crystalImage);
  type.Add("m_setImage", &Self::m_setImage);
  type.Add("m_RarityTintItems", &Self::m_RarityTintItems);
  type.Add("m_levelGO", &Self::m_levelGO);
  type.Add("m_levelValueText", &Self::m_levelValueText);
  type.Add("m_tokenView", &Self::m_tokenView);
  type.Add("m_clickBlocker", &Self::m_clickBlocker);
  type.Add("m_fadeBG", &Self::m_fadeBG);
  type.Add("m_setPanelPopupButton", &Self::m_setPanelPopupButton);
  type.Add("m_mesh", &Self::m_mesh);
  type.Add("m_meshMaterial", &Self::m_meshMaterial);
  type.Add("m_meshSetIcon", &Self::m_meshSetIcon);
  type.Add("m_meshLevelText", &Self::m_meshLevelText);
  type.Add("m_explodeParticleRenderer", &Self::m_explodeParticleRenderer);
  type.Add("m_materializeParticleRenderer", &Self::m_materializeParticleRenderer);
  type.Add("m_unitPanelTID", &Self::m_unitPanelTID);
  type.Add("m_unitPanelParent", &Self::m_unitPanelParent);
  type.Add("m_primaryStatEntryTID", &Self::m_primaryStatEntryTID);
  type.Add("m_questionMarkPrimaryStatEntryTID", &Self::m_questionMarkPrimaryStatEntryTID);
  type.Add("m_primaryStatParent", &Self::m_primaryStatParent);
  type.Add("m_inspectionStatEntryTID", &Self::m_inspectionStatEntryTID);
  type.Add("m_secondaryStatParent", &Self::m_secondaryStatParent);
  type.Add("m_placeholderStatImages", &Self::m_placeholderStatImages);
  type.Add("m_placeholderParentObject", &Self::m_placeholderParentObject);
  type.Add("m_successSkipText", &Self::m_successSkipText);
  type.Add("m_failSkipText", &Self::m_failSkipText);
  type.Add("m_setContentGO", &Self::m_setContentGO);
  type.Add("m_setIcons", &Self::m_setIcons);
  type.Add("m_setDescriptionText", &Self::m_setDescriptionText);
  type.Add("m_setBonusPopupParent", &Self::m_setBonusPopupParent);
  type.Add("m_setBonusPopupTID", &Self::m_setBonusPopupTID);
  type.Add("m_buyButton", &Self::m_buyButton);
  type.Add("m_buyButtonIcon", &Self::m_buyButtonIcon);
  type.Add("m_buyButtonAmount", &Self::m_buyButtonAmount);
  type.Add("m_sellButton", &Self::m_sellButton);
  type.Add("m_recycleButton", &Self::m_recycleButton);
  type.Add("m_equipButton", &Self::m_equipButton);
  type.Add("m_unequipButton", &Self::m_unequipButton);
  type.Add("m_unequipButtonIcon", &Self::m_unequipButtonIcon);
  type.Add("m_unequipCostText", &Self::m_unequipCostText);
  type.Add("m_upgradeButton", &Self::m_upgradeButton);
  type.Add("m_upgradeButtonIcon", &Self::m_upgradeButtonIcon);
  type.Add("m_showUpgradeInfoBtn", &Self::m_showUpgradeInfoBtn);
  type.Add("m_hideUpgradeInfoBtn", &Self::m_hideUpgradeInfoBtn);
  type.Add("m_upgradeCostText", &Self::m_upgradeCostText);
  type.Add("m_maxLevelGO", &Self::m_maxLevelGO);
  type.Add("m_upgradeTextMoveTime", &Self::m_upgradeTextMoveTime);
  type.Add("m_debrisGradientsParticleSystems", &Self::m_debrisGradientsParticleSystems);
  type.Add("m_glowGradientsParticleSystems", &Self::m_glowGradientsParticleSystems);
  type.Add("m_maxValueText", &Self::m_maxValueText);
  type.Add("m_slots", &Self::m_slots);
  type.Add("m_isEquippable", &Self::m_isEquippable);
  type.Method("OnSellCrystalClicked", &Self::OnSellCrystalClicked);
  type.Method("OnRecycleCrystalClicked", &Self::OnRecycleCrystalClicked);
  type.Method("OnEquipCrystalClicked", &Self::OnEquipCrystalClicked);
  type.Method("OnUnequipCrystalClicked", &Self::OnUnequipCrystalClicked);
  type.Method("OnBuyCrystalClicked", &Self::OnBuyCrystalClicked);
  type.Method("OnClickedSetBonus", &Self::OnClickedSetBonus);
  type.Method("OnUpgradeCrystalClicked", &Self::OnUpgradeCrystalClicked);
  type.Method("ClickedShowUpgradeInfoButton", &Self::ClickedShowUpgradeInfoButton);
  type.Method("ClickedHideUpgradInfoButton", &Self::ClickedHideUpgradInfoButton);
  type.Method("AdvanceAnimation", &Self::AdvanceAnimation);
  type.Method("Animator_SeenOutcome", &Self::Animator_SeenOutcome);
  type.Method("Animator_UpdateLevelText", &Self::Animator_UpdateLevelText);
  type.Method("SetLevelText", &Self::SetLevelText);
  type.Method("Animator_UpdateAllStatValues", &Self::Animator_UpdateAllStatValues);
  type.Method("Animator_UpdateStatValuesWithDelay", &Self::Animator_UpdateStatValuesWithDelay);
  type.Method("Animator_ShowNextUpgradeValues", &Self::Animator_ShowNextUpgradeValues);
  type.Method("Animator_ShowNextLevelValue", &Self::Animator_ShowNextLevelValue);
  type.Method("Animator_OnUpgradeSucceedFinished", &Self::Animator_OnUpgradeSucceedFinished);
  type.Method("Animator_OnUpgradeFailFinished", &Self::Animator_OnUpgradeFailFinished);
  type.Method("Animator_OnShowNewStoreModel", &Self::Animator_OnShowNewStoreModel);
}

Event<CrystalInstance*> CrystalInspectionUI::del_CrystalUnequiped;
Event<bool> CrystalInspectionUI::OnShowCrystalInspection;
Event<CrystalInstance*> CrystalInspectionUI::OnShowUpgradeScreen;
LogSubSystem& CrystalInspectionUI::SubSys = LogSubSystem::Create("CrystalInspectionUI");

CrystalInspectionUI::CrystalInspectionUI() = default;
CrystalInspectionUI::~CrystalInspectionUI() = default;
void CrystalInspectionUI::UpdateView(Crystal* /*a_crystal*/, Enums::Position /*a_position*/) {
  NotBuilt("CrystalInspectionUI::UpdateView");
}
void CrystalInspectionUI::UpdateView(Crystal* /*a_crystal*/, Ref<CrystalInventory> /*a_inventory*/,
                                     Enums::Position /*a_position*/) {
  NotBuilt("CrystalInspectionUI::UpdateView");
}
void CrystalInspectionUI::UpdateView(Crystal* /*a_crystal*/, Ref<CrystalSlotData> /*a_slotData*/,
                                     Enums::Position /*a_position*/) {
  NotBuilt("CrystalInspectionUI::UpdateView");
}
void CrystalInspectionUI::UpdateWithStoreView(Ref<QorvDustStoreCrystalSlotItem> /*a_item*/,
                                              std::function<void()> /*a_buyCallback*/) {
  NotBuilt("CrystalInspectionUI::UpdateWithStoreView");
}
void CrystalInspectionUI::CrystalPurchaseSuccess(Crystal* /*a_crystal*/) {
  NotBuilt("CrystalInspectionUI::CrystalPurchaseSuccess");
}
void CrystalInspectionUI::SetOwner(CitizenData* /*a_citizen*/) {
  NotBuilt("CrystalInspectionUI::SetOwner");
}
CitizenData* CrystalInspectionUI::GetOwner() const {
  NotBuilt("CrystalInspectionUI::GetOwner");
}
void CrystalInspectionUI::UpdateInspectionCitizenAndSlot(CitizenData* /*a_citizen*/, int32_t /*a_slot*/) {
  NotBuilt("CrystalInspectionUI::UpdateInspectionCitizenAndSlot");
}
void CrystalInspectionUI::SetInspectingCitizen(CitizenData* /*a_citizen*/) {
  NotBuilt("CrystalInspectionUI::SetInspectingCitizen");
}
void CrystalInspectionUI::ListenForCloseEvent(CrystalInventoryUI* /*a_ui*/) {
  NotBuilt("CrystalInspectionUI::ListenForCloseEvent");
}
void CrystalInspectionUI::StopListeningForCloseEvent(CrystalInventoryUI* /*a_ui*/) {
  NotBuilt("CrystalInspectionUI::StopListeningForCloseEvent");
}
void CrystalInspectionUI::SetRequestingUpgrade(bool /*a_requesting*/) {
  NotBuilt("CrystalInspectionUI::SetRequestingUpgrade");
}
void CrystalInspectionUI::EquipCrystal(std::function<void()> /*a_callback*/,
                                       std::function<void()> /*a_failedCallback*/) {
  NotBuilt("CrystalInspectionUI::EquipCrystal");
}
bool CrystalInspectionUI::CanUnequipCrystal() {
  NotBuilt("CrystalInspectionUI::CanUnequipCrystal");
}
void CrystalInspectionUI::SetAsViewed() {
  NotBuilt("CrystalInspectionUI::SetAsViewed");
}
void CrystalInspectionUI::RefreshSellButton() {
  NotBuilt("CrystalInspectionUI::RefreshSellButton");
}
void CrystalInspectionUI::RefreshEquipButton() {
  NotBuilt("CrystalInspectionUI::RefreshEquipButton");
}
void CrystalInspectionUI::UnselectEquipButton() {
  NotBuilt("CrystalInspectionUI::UnselectEquipButton");
}
void CrystalInspectionUI::PulsePrimaryStatIcon() {
  NotBuilt("CrystalInspectionUI::PulsePrimaryStatIcon");
}
void CrystalInspectionUI::Destroy() {
  NotBuilt("CrystalInspectionUI::Destroy");
}
void CrystalInspectionUI::OnSellCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnSellCrystalClicked");
}
void CrystalInspectionUI::OnRecycleCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnRecycleCrystalClicked");
}
void CrystalInspectionUI::OnEquipCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnEquipCrystalClicked");
}
void CrystalInspectionUI::OnUnequipCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnUnequipCrystalClicked");
}
void CrystalInspectionUI::OnBuyCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnBuyCrystalClicked");
}
void CrystalInspectionUI::OnClickedSetBonus() {
  NotBuilt("CrystalInspectionUI::OnClickedSetBonus");
}
void CrystalInspectionUI::OnUpgradeCrystalClicked() {
  NotBuilt("CrystalInspectionUI::OnUpgradeCrystalClicked");
}
void CrystalInspectionUI::ClickedShowUpgradeInfoButton() {
  NotBuilt("CrystalInspectionUI::ClickedShowUpgradeInfoButton");
}
void CrystalInspectionUI::ClickedHideUpgradInfoButton() {
  NotBuilt("CrystalInspectionUI::ClickedHideUpgradInfoButton");
}
void CrystalInspectionUI::AdvanceAnimation() {
  NotBuilt("CrystalInspectionUI::AdvanceAnimation");
}
void CrystalInspectionUI::Animator_UpdateAllStatValues() {
  NotBuilt("CrystalInspectionUI::Animator_UpdateAllStatValues");
}
void CrystalInspectionUI::Animator_UpdateStatValuesWithDelay(float /*a_delay*/) {
  NotBuilt("CrystalInspectionUI::Animator_UpdateStatValuesWithDelay");
}
void CrystalInspectionUI::Animator_ShowNextUpgradeValues() {
  NotBuilt("CrystalInspectionUI::Animator_ShowNextUpgradeValues");
}
void CrystalInspectionUI::Animator_ShowNextLevelValue() {
  NotBuilt("CrystalInspectionUI::Animator_ShowNextLevelValue");
}
void CrystalInspectionUI::Animator_OnUpgradeSucceedFinished() {
  NotBuilt("CrystalInspectionUI::Animator_OnUpgradeSucceedFinished");
}
void CrystalInspectionUI::Animator_OnUpgradeFailFinished() {
  NotBuilt("CrystalInspectionUI::Animator_OnUpgradeFailFinished");
}
void CrystalInspectionUI::Animator_OnShowNewStoreModel() {
  NotBuilt("CrystalInspectionUI::Animator_OnShowNewStoreModel");
}
void CrystalInspectionUI::OnEnabled() {
  NotBuilt("CrystalInspectionUI::OnEnabled");
}
void CrystalInspectionUI::OnStarted() {
  NotBuilt("CrystalInspectionUI::OnStarted");
}
void CrystalInspectionUI::OnDisabled() {
  NotBuilt("CrystalInspectionUI::OnDisabled");
}
void CrystalInspectionUI::FinishInit() {
  NotBuilt("CrystalInspectionUI::FinishInit");
}
void CrystalInspectionUI::SetLevelText() {
  NotBuilt("CrystalInspectionUI::SetLevelText");
}
void CrystalInspectionUI::SetRarityTint(Enums::RARITY /*a_rarity*/) {
  NotBuilt("CrystalInspectionUI::SetRarityTint");
}
void CrystalInspectionUI::UpdateButtons() {
  NotBuilt("CrystalInspectionUI::UpdateButtons");
}
void CrystalInspectionUI::CreateStatEntries() {
  NotBuilt("CrystalInspectionUI::CreateStatEntries");
}
void CrystalInspectionUI::CreatePrimaryRow() {
  NotBuilt("CrystalInspectionUI::CreatePrimaryRow");
}
void CrystalInspectionUI::DestroyStatEntries() {
  NotBuilt("CrystalInspectionUI::DestroyStatEntries");
}
void CrystalInspectionUI::RefreshSetHighlighting(int32_t /*a_setIndex*/, Crystal* /*a_crystal*/) {
  NotBuilt("CrystalInspectionUI::RefreshSetHighlighting");
}
void CrystalInspectionUI::SetCrystalMesh(int32_t /*a_slot*/, Enums::FACTION /*a_faction*/, int32_t /*a_setIndex*/) {
  NotBuilt("CrystalInspectionUI::SetCrystalMesh");
}
void CrystalInspectionUI::OnShowingNextUpgradeStatsChanged(bool /*a_showing*/) {
  NotBuilt("CrystalInspectionUI::OnShowingNextUpgradeStatsChanged");
}
void CrystalInspectionUI::ConfirmSell() {
  NotBuilt("CrystalInspectionUI::ConfirmSell");
}
void CrystalInspectionUI::ConfirmRecycle() {
  NotBuilt("CrystalInspectionUI::ConfirmRecycle");
}
void CrystalInspectionUI::CompleteRecycling() {
  NotBuilt("CrystalInspectionUI::CompleteRecycling");
}
void CrystalInspectionUI::OnCrystalEquipped(bool /*a_success*/) {
  NotBuilt("CrystalInspectionUI::OnCrystalEquipped");
}
void CrystalInspectionUI::OnCrystalUnequipped(bool /*a_success*/) {
  NotBuilt("CrystalInspectionUI::OnCrystalUnequipped");
}
void CrystalInspectionUI::CrystalUpgradeRequested() {
  NotBuilt("CrystalInspectionUI::CrystalUpgradeRequested");
}
void CrystalInspectionUI::CompleteCrystalUpgrade(Enums::RTYPE /*a_primaryType*/, int32_t /*a_primaryAmount*/,
                                                 Ref<PayThroughTemplate> /*a_payThroughTemplate*/,
                                                 int32_t /*a_secondaryAmount*/) {
  NotBuilt("CrystalInspectionUI::CompleteCrystalUpgrade");
}
void CrystalInspectionUI::CrystalUpgradeFailed() {
  NotBuilt("CrystalInspectionUI::CrystalUpgradeFailed");
}
void CrystalInspectionUI::OnUpgradeRequestResponse(const QVServiceClient::ServiceResponse* /*a_response*/) {
  NotBuilt("CrystalInspectionUI::OnUpgradeRequestResponse");
}
void CrystalInspectionUI::AnimatePanel(bool /*a_success*/, bool /*a_max*/) {
  NotBuilt("CrystalInspectionUI::AnimatePanel");
}
void CrystalInspectionUI::AnimateSecondaryStats(bool /*a_unlockFail*/) {
  NotBuilt("CrystalInspectionUI::AnimateSecondaryStats");
}
void CrystalInspectionUI::AnimateUpdates(Crystal* /*a_crystal*/) {
  NotBuilt("CrystalInspectionUI::AnimateUpdates");
}
void CrystalInspectionUI::CrystalUpgradeSuccess() {
  NotBuilt("CrystalInspectionUI::CrystalUpgradeSuccess");
}
void CrystalInspectionUI::UpgradeFinished() {
  NotBuilt("CrystalInspectionUI::UpgradeFinished");
}
void CrystalInspectionUI::OnMoveUpgradeFinished() {
  NotBuilt("CrystalInspectionUI::OnMoveUpgradeFinished");
}
void CrystalInspectionUI::OnCrystalUpgradeCallback(Crystal* /*a_crystal*/) {
  NotBuilt("CrystalInspectionUI::OnCrystalUpgradeCallback");
}
Routine CrystalInspectionUI::UpdateStatValuesCR(float /*a_delay*/) {
  NotBuilt("CrystalInspectionUI::UpdateStatValuesCR");
}

CrystalInspectionUI::Crystal* CrystalInspectionUI::CrystalInstance() const {
  return m_crystalInstance.Get();
}

CitizenData* CrystalInspectionUI::InspectingCitizen() const {
  return m_inspectingCitizen.Get();
}

void CrystalInspectionUI::SetForEvent(MeteorMeltdownEventDetailsPanel* a_panel) {
  m_eventParent = a_panel;
}

}  // namespace qorv
