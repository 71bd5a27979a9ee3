#include "ui/safes/SafeSlot.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/safes/CrateData.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/missions/DailyArtifactsPanel.h"

namespace qorv {

QORV_DESCRIBE(SafeSlot) {
  type.Add("m_EmptyState", &Self::m_EmptyState);
  type.Add("m_LockedState", &Self::m_LockedState);
  type.Add("m_UnlockingState", &Self::m_UnlockingState);
  type.Add("m_UnlockedState", &Self::m_UnlockedState);
  type.Add("m_commonObject", &Self::m_commonObject);
  type.Add("m_lockedActionButton", &Self::m_lockedActionButton);
  type.Add("m_lockedActionButtonInactiveTooltip", &Self::m_lockedActionButtonInactiveTooltip);
  type.Add("m_lockedButtonAnimator", &Self::m_lockedButtonAnimator);
  type.Add("m_lockedTime", &Self::m_lockedTime);
  type.Add("m_lockedSafeIcon", &Self::m_lockedSafeIcon);
  type.Add("m_lockedSelected", &Self::m_lockedSelected);
  type.Add("m_unlockPromptGO", &Self::m_unlockPromptGO);
  type.Add("m_unlockingButtonAnimator", &Self::m_unlockingButtonAnimator);
  type.Add("m_unlockingActionButton", &Self::m_unlockingActionButton);
  type.Add("m_unlockingTime", &Self::m_unlockingTime);
  type.Add("m_unlockingSafeIcon", &Self::m_unlockingSafeIcon);
  type.Add("m_unlockingCostText", &Self::m_unlockingCostText);
  type.Add("m_unlockingFillImg", &Self::m_unlockingFillImg);
  type.Add("m_unlockingSelected", &Self::m_unlockingSelected);
  type.Add("m_unlockedButtonAnimator", &Self::m_unlockedButtonAnimator);
  type.Add("m_unlockedActionButton", &Self::m_unlockedActionButton);
  type.Add("m_unlockedSafeIcon", &Self::m_unlockedSafeIcon);
  type.Add("m_SafeInfoPanel", &Self::m_SafeInfoPanel);
  type.Add("m_safeName", &Self::m_safeName);
  type.Add("m_safeDescription", &Self::m_safeDescription);
  type.Add("m_safeRarity", &Self::m_safeRarity);
  type.Add("m_infoPanelSafeIcon", &Self::m_infoPanelSafeIcon);
  type.Add("m_levelGO", &Self::m_levelGO);
  type.Add("m_levelText", &Self::m_levelText);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_commonSafeGOs", &Self::m_commonSafeGOs);
  type.Add("m_rareSafeGOs", &Self::m_rareSafeGOs);
  type.Add("m_epicSafeGOs", &Self::m_epicSafeGOs);
  type.Add("m_legendarySafeGOs", &Self::m_legendarySafeGOs);
  type.Add("m_goldRangeText", &Self::m_goldRangeText);
  type.Add("m_dustRangeText", &Self::m_dustRangeText);
  type.Add("m_tpRangeText", &Self::m_tpRangeText);
  type.Add("m_numTokensText", &Self::m_numTokensText);
  type.Add("m_extraTokensGO", &Self::m_extraTokensGO);
  type.Add("m_numRareTokensText", &Self::m_numRareTokensText);
  type.Add("m_numEpicTokensText", &Self::m_numEpicTokensText);
  type.Add("m_numLegendaryTokensText", &Self::m_numLegendaryTokensText);
  type.Add("m_chanceAtTokensGO", &Self::m_chanceAtTokensGO);
  type.Add("m_numRareTokensChanceAtText", &Self::m_numRareTokensChanceAtText);
  type.Add("m_numEpicTokensChanceAtText", &Self::m_numEpicTokensChanceAtText);
  type.Add("m_numLegendaryTokensChanceAtText", &Self::m_numLegendaryTokensChanceAtText);
  type.Add("m_guaranteedTokenTitleText", &Self::m_guaranteedTokenTitleText);
  type.Add("m_guaranteeLabel", &Self::m_guaranteeLabel);
  type.Add("m_detailRankIconView", &Self::m_detailRankIconView);
  type.Add("m_dailyArtifactsPanel", &Self::m_dailyArtifactsPanel);
  type.Add("m_rebuildRect", &Self::m_rebuildRect);
  type.Add("m_tokenRewardEntryTID", &Self::m_tokenRewardEntryTID);
  type.Add("m_blockTokenRewardEntryTID", &Self::m_blockTokenRewardEntryTID);
  type.Add("m_tokenParent", &Self::m_tokenParent);
  type.Add("m_characterAnimator", &Self::m_characterAnimator);
  type.Add("m_purchaseIcon", &Self::m_purchaseIcon);
  type.Add("m_purchaseCostText", &Self::m_purchaseCostText);
  type.Add("m_rankIcons", &Self::m_rankIcons);
  type.Add("m_rewardBandImage", &Self::m_rewardBandImage);
  type.Add("m_safeLevelText", &Self::m_safeLevelText);
  type.Add("m_safeLevelPanel", &Self::m_safeLevelPanel);
  type.Add("m_glowFXObject", &Self::m_glowFXObject);
  type.Method("OnContinueButton", &Self::OnContinueButton);
  type.Method("OnCancelButton", &Self::OnCancelButton);
  type.Method("ShowExpandedSafeInfo", &Self::ShowExpandedSafeInfo);
  type.Method("StartButtonClicked", &Self::StartButtonClicked);
  type.Method("DisabledStartButtonClicked", &Self::DisabledStartButtonClicked);
  type.Method("UnlockingButtonClicked", &Self::UnlockingButtonClicked);
  type.Method("UnlockedButtonClicked", &Self::UnlockedButtonClicked);
}

SafeSlot::SafeSlot() = default;
SafeSlot::~SafeSlot() = default;

qorv::SafeData* SafeSlot::SafeData() const {
  return m_data.Get();
}

int32_t SafeSlot::CurrentUnlockEarlyCost() const {
  NotBuilt("SafeSlot::CurrentUnlockEarlyCost");
}

Enums::RARITY SafeSlot::GetRarity() const {
  NotBuilt("SafeSlot::GetRarity");
}

SafePrefabType SafeSlot::GetPrefabType() const {
  NotBuilt("SafeSlot::GetPrefabType");
}

void SafeSlot::SetupSlot(int32_t /*a_slotNum*/, Ref<qorv::SafeData> /*a_data*/, SlotStatus /*a_status*/,
                         bool /*a_forceShowRMT*/, bool /*a_forceRefresh*/) {
  NotBuilt("SafeSlot::SetupSlot");
}

void SafeSlot::SetupSlot(Ref<CrateData> /*a_data*/, bool /*a_forceRefresh*/) {
  NotBuilt("SafeSlot::SetupSlot");
}

void SafeSlot::Clear(bool /*a_forceRefresh*/) {
  NotBuilt("SafeSlot::Clear");
}

void SafeSlot::SetState(SlotStatus /*a_status*/, bool /*a_forceRefresh*/) {
  NotBuilt("SafeSlot::SetState");
}

void SafeSlot::SetupInfoPanel(SafeTemplate& /*a_safeTemplate*/, LootAmountsTemplate& /*a_amounts*/,
                              bool /*a_useSafeLevel*/) {
  NotBuilt("SafeSlot::SetupInfoPanel");
}

void SafeSlot::SetBand(Enums::SURVIVALREWARDBAND /*a_band*/) {
  NotBuilt("SafeSlot::SetBand");
}

void SafeSlot::AdoptPlayerBand() {
  NotBuilt("SafeSlot::AdoptPlayerBand");
}

void SafeSlot::SetLevelText(int32_t /*a_level*/) {
  NotBuilt("SafeSlot::SetLevelText");
}

void SafeSlot::SetInteractable(bool /*a_interactable*/) {
  NotBuilt("SafeSlot::SetInteractable");
}

void SafeSlot::ShowGlowFX(bool /*a_show*/) {
  NotBuilt("SafeSlot::ShowGlowFX");
}

void SafeSlot::UpdatePurchaseButtonImage(Enums::RTYPE /*a_type*/) {
  NotBuilt("SafeSlot::UpdatePurchaseButtonImage");
}

void SafeSlot::UpdatePurchaseButtonImage(int32_t /*a_spriteTID*/) {
  NotBuilt("SafeSlot::UpdatePurchaseButtonImage");
}

void SafeSlot::UpdatePurchaseButtonText(int32_t /*a_cost*/) {
  NotBuilt("SafeSlot::UpdatePurchaseButtonText");
}

void SafeSlot::SetButtonCallbackActions(std::function<void()> /*a_onContinue*/, std::function<void()> /*a_onCancel*/) {
  NotBuilt("SafeSlot::SetButtonCallbackActions");
}

void SafeSlot::OnContinueButton() {
  NotBuilt("SafeSlot::OnContinueButton");
}

void SafeSlot::OnCancelButton() {
  NotBuilt("SafeSlot::OnCancelButton");
}

void SafeSlot::SetSelected(bool /*a_selected*/) {
  NotBuilt("SafeSlot::SetSelected");
}

bool SafeSlot::IsSelected() const {
  NotBuilt("SafeSlot::IsSelected");
}

void SafeSlot::Unselect() {
  NotBuilt("SafeSlot::Unselect");
}

void SafeSlot::ShowUnlockPrompt(bool /*a_show*/) {
  NotBuilt("SafeSlot::ShowUnlockPrompt");
}

void SafeSlot::ShowExpandedSafeInfo() {
  NotBuilt("SafeSlot::ShowExpandedSafeInfo");
}

void SafeSlot::RefreshExpandedSafeInfo() {
  NotBuilt("SafeSlot::RefreshExpandedSafeInfo");
}

void SafeSlot::UpdateInfoSafeView() {
  NotBuilt("SafeSlot::UpdateInfoSafeView");
}

void SafeSlot::Hide() {
  NotBuilt("SafeSlot::Hide");
}

void SafeSlot::StartButtonClicked() {
  NotBuilt("SafeSlot::StartButtonClicked");
}

void SafeSlot::DisabledStartButtonClicked() {
  NotBuilt("SafeSlot::DisabledStartButtonClicked");
}

void SafeSlot::UnlockingButtonClicked() {
  NotBuilt("SafeSlot::UnlockingButtonClicked");
}

void SafeSlot::UnlockedButtonClicked() {
  NotBuilt("SafeSlot::UnlockedButtonClicked");
}

}  // namespace qorv
