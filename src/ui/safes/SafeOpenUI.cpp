#include "ui/safes/SafeOpenUI.h"

#include "client/NotBuilt.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/SafeModelSettings.h"
#include "ui/safes/SafeOpenRewardsPanel.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenUI) {
  type.Implements<IQorvUIFocus>();
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_rewardView", &Self::m_rewardView);
  type.Add("m_numRewardBaseGO", &Self::m_numRewardBaseGO);
  type.Add("m_numRewards", &Self::m_numRewards);
  type.Add("m_rewardValueAdded", &Self::m_rewardValueAdded);
  type.Add("m_rewardValueAddedCanvasGroup", &Self::m_rewardValueAddedCanvasGroup);
  type.Add("m_rewardValueAddedStartPos", &Self::m_rewardValueAddedStartPos);
  type.Add("m_resourceShowerSettings", &Self::m_resourceShowerSettings);
  type.Add("m_tapToContinueAnimator", &Self::m_tapToContinueAnimator);
  type.Add("m_collectRewardsPanel", &Self::m_collectRewardsPanel);
  type.Add("m_collectRewardsPanelCG", &Self::m_collectRewardsPanelCG);
  type.Add("m_summaryPanelTID", &Self::m_summaryPanelTID);
  type.Add("m_summaryPanelAnchor", &Self::m_summaryPanelAnchor);
  type.Add("m_rewardCountPanelTrans", &Self::m_rewardCountPanelTrans);
  type.Add("m_positionScaleRatio", &Self::m_positionScaleRatio);
  type.Add("m_animationSound", &Self::m_animationSound);
  type.Add("m_crateNumberImage", &Self::m_crateNumberImage);
  type.Add("m_crateNumberText", &Self::m_crateNumberText);
  type.Add("m_crateLevelGO", &Self::m_crateLevelGO);
  type.Add("m_crateLevelValueText", &Self::m_crateLevelValueText);
  type.Add("m_cratePvPRankIcon", &Self::m_cratePvPRankIcon);
  type.Add("m_safeName", &Self::m_safeName);
  type.Add("m_unitRenderTexture", &Self::m_unitRenderTexture);
  type.Add("m_safeModelData", &Self::m_safeModelData);
  type.Add("m_scaleableSafeNode", &Self::m_scaleableSafeNode);
  type.Add("m_safeShadow", &Self::m_safeShadow);
  type.Add("m_safeNode", &Self::m_safeNode);
  type.Add("m_doorNode", &Self::m_doorNode);
  type.Add("m_lockNode", &Self::m_lockNode);
  type.Add("m_remainingRewardsAnimator", &Self::m_remainingRewardsAnimator);
  type.Add("m_dmBages", &Self::m_dmBages);
  type.Add("m_dmBadgesAnchor", &Self::m_dmBadgesAnchor);
  type.Method("Animator_UpdateCrateAssets", &Self::Animator_UpdateCrateAssets);
  type.Method("Animator_SetupNextReward", &Self::Animator_SetupNextReward);
  type.Method("Animator_SwapCrates", &Self::Animator_SwapCrates);
  type.Method("Animator_OnFadeInPeak", &Self::Animator_OnFadeInPeak);
  type.Method("Animator_OnFadeOutPeak", &Self::Animator_OnFadeOutPeak);
  type.Method("Animator_OnFadeOutBegin", &Self::Animator_OnFadeOutBegin);
  type.Method("Animator_DecrementRewardCounter", &Self::Animator_DecrementRewardCounter);
  type.Method("Animator_TriggerRewardIncrease", &Self::Animator_TriggerRewardIncrease);
  type.Method("Animator_ClearTapForNextStepTrigger", &Self::Animator_ClearTapForNextStepTrigger);
  type.Method("Animator_ShowTapToContinue", &Self::Animator_ShowTapToContinue);
  type.Method("Animator_HideTapToContinue", &Self::Animator_HideTapToContinue);
  type.Method("Animator_AllowTapToExit", &Self::Animator_AllowTapToExit);
  type.Method("Animator_DisallowTapToExit", &Self::Animator_DisallowTapToExit);
  type.Method("Animator_CreateDMBadge", &Self::Animator_CreateDMBadge);
  type.Method("Animator_OnClick", &Self::Animator_OnClick);
  type.Method("Animator_OnExit", &Self::Animator_OnExit);
  type.Method("Animator_SwapTokenBackIcon", &Self::Animator_SwapTokenBackIcon);
  type.Method("Animator_DMBoosterAnimComplete", &Self::Animator_DMBoosterAnimComplete);
  type.Method("Animator_TriggerSafeVolumeLightFX", &Self::Animator_TriggerSafeVolumeLightFX);
  type.Method("Animator_ClearVolumeLight", &Self::Animator_ClearVolumeLight);
  type.Method("Animator_ShowShadow", &Self::Animator_ShowShadow);
  type.Method("Animator_HideShadow", &Self::Animator_HideShadow);
  type.Method("Animator_CreateSummaryPanel", &Self::Animator_CreateSummaryPanel);
  type.Method("Animator_HideSummaryPanel", &Self::Animator_HideSummaryPanel);
  type.Method("Animator_TriggerSafeRevealSound", &Self::Animator_TriggerSafeRevealSound);
  type.Method("Animator_TriggerSafeDoorOpenSound", &Self::Animator_TriggerSafeDoorOpenSound);
  type.Method("Animator_TriggerSafeExitSound", &Self::Animator_TriggerSafeExitSound);
}

SafeOpenUI::SafeOpenUI() = default;
SafeOpenUI::~SafeOpenUI() = default;

void SafeOpenUI::OpenSafeOpen(Ref<LootTableRewards> /*a_rewards*/, Ref<SafeTemplate> /*a_crate*/,
                              std::function<void()> /*a_closedCallback*/, PrefabType /*a_type*/,
                              int32_t /*a_forcedPvPBand*/) {
  NotBuilt("SafeOpenUI::OpenSafeOpen");
}

void SafeOpenUI::OpenSafeOpen(Ref<LootRewardInfo> /*a_reward*/, std::function<void()> /*a_closedCallback*/,
                              bool /*a_triggerCallbackEarly*/, PrefabType /*a_type*/, int32_t /*a_forcedPvPBand*/) {
  NotBuilt("SafeOpenUI::OpenSafeOpen");
}

void SafeOpenUI::OpenSafeOpen(Rewards /*a_rewardInfos*/, std::function<void()> /*a_closedCallback*/,
                              bool /*a_triggerCallbackEarly*/, PrefabType /*a_type*/, bool /*a_isPvE*/,
                              int32_t /*a_forcedPvPBand*/, bool /*a_noGold*/, bool /*a_skipClose*/) {
  NotBuilt("SafeOpenUI::OpenSafeOpen");
}

void SafeOpenUI::OpenSafePreview(PrefabType /*a_type*/) {
  NotBuilt("SafeOpenUI::OpenSafePreview");
}

static int32_t TemplateOfScreen() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client && client->UISettings() ? client->UISettings()->SafeOpenUITID() : 0;
}
void SafeOpenUI::CloseSafeOpen() {
  if (UIManager* screens = UIManager::Instance()) screens->CloseUI(TemplateOfScreen());
}

bool SafeOpenUI::IsOpen() {
  const UIManager* screens = UIManager::Instance();
  return screens && screens->IsOpen(TemplateOfScreen());
}

Event<bool> SafeOpenUI::OnOpened;

Event<bool> SafeOpenUI::OnFadeInOutPeak;

Event<bool> SafeOpenUI::OnFadeOutBegin;

Event<int32_t> SafeOpenUI::OnUnitDisplayed;

void SafeOpenUI::Show(Rewards /*a_rewardInfos*/, std::function<void()> /*a_closedCallback*/,
                      bool /*a_triggerCallbackEarly*/, PrefabType /*a_type*/, bool /*a_isPvE*/,
                      int32_t /*a_forcedPvPBand*/, bool /*a_noGold*/, bool /*a_skipClose*/) {
  NotBuilt("SafeOpenUI::Show");
}

void SafeOpenUI::CloseUI(bool /*a_force*/) {
  NotBuilt("SafeOpenUI::CloseUI");
}

void SafeOpenUI::Animator_UpdateCrateAssets() {
  NotBuilt("SafeOpenUI::Animator_UpdateCrateAssets");
}

void SafeOpenUI::Animator_SetupNextReward() {
  NotBuilt("SafeOpenUI::Animator_SetupNextReward");
}

void SafeOpenUI::Animator_SwapCrates() {}

void SafeOpenUI::Animator_OnFadeInPeak() {
  NotBuilt("SafeOpenUI::Animator_OnFadeInPeak");
}

void SafeOpenUI::Animator_OnFadeOutPeak() {
  NotBuilt("SafeOpenUI::Animator_OnFadeOutPeak");
}

void SafeOpenUI::Animator_OnFadeOutBegin() {
  NotBuilt("SafeOpenUI::Animator_OnFadeOutBegin");
}

void SafeOpenUI::Animator_DecrementRewardCounter() {
  NotBuilt("SafeOpenUI::Animator_DecrementRewardCounter");
}

void SafeOpenUI::Animator_TriggerRewardIncrease() {
  NotBuilt("SafeOpenUI::Animator_TriggerRewardIncrease");
}

void SafeOpenUI::Animator_ClearTapForNextStepTrigger() {
  NotBuilt("SafeOpenUI::Animator_ClearTapForNextStepTrigger");
}

void SafeOpenUI::Animator_ShowTapToContinue() {
  NotBuilt("SafeOpenUI::Animator_ShowTapToContinue");
}

void SafeOpenUI::Animator_HideTapToContinue() {
  NotBuilt("SafeOpenUI::Animator_HideTapToContinue");
}

void SafeOpenUI::Animator_AllowTapToExit() {
  NotBuilt("SafeOpenUI::Animator_AllowTapToExit");
}

void SafeOpenUI::Animator_DisallowTapToExit() {
  NotBuilt("SafeOpenUI::Animator_DisallowTapToExit");
}

void SafeOpenUI::Animator_CreateDMBadge(int32_t /*a_index*/) {
  NotBuilt("SafeOpenUI::Animator_CreateDMBadge");
}

void SafeOpenUI::Animator_OnClick() {
  NotBuilt("SafeOpenUI::Animator_OnClick");
}

void SafeOpenUI::Animator_OnExit() {
  NotBuilt("SafeOpenUI::Animator_OnExit");
}

void SafeOpenUI::Animator_SwapTokenBackIcon() {
  NotBuilt("SafeOpenUI::Animator_SwapTokenBackIcon");
}

void SafeOpenUI::Animator_DMBoosterAnimComplete() {
  NotBuilt("SafeOpenUI::Animator_DMBoosterAnimComplete");
}

void SafeOpenUI::Animator_TriggerSafeVolumeLightFX() {
  NotBuilt("SafeOpenUI::Animator_TriggerSafeVolumeLightFX");
}

void SafeOpenUI::Animator_ClearVolumeLight() {
  NotBuilt("SafeOpenUI::Animator_ClearVolumeLight");
}

void SafeOpenUI::Animator_ShowShadow() {
  NotBuilt("SafeOpenUI::Animator_ShowShadow");
}

void SafeOpenUI::Animator_HideShadow() {
  NotBuilt("SafeOpenUI::Animator_HideShadow");
}

void SafeOpenUI::Animator_CreateSummaryPanel() {
  NotBuilt("SafeOpenUI::Animator_CreateSummaryPanel");
}

void SafeOpenUI::Animator_HideSummaryPanel() {
  NotBuilt("SafeOpenUI::Animator_HideSummaryPanel");
}

void SafeOpenUI::Animator_TriggerSafeRevealSound() {
  NotBuilt("SafeOpenUI::Animator_TriggerSafeRevealSound");
}

void SafeOpenUI::Animator_TriggerSafeDoorOpenSound() {
  NotBuilt("SafeOpenUI::Animator_TriggerSafeDoorOpenSound");
}

void SafeOpenUI::Animator_TriggerSafeExitSound() {
  NotBuilt("SafeOpenUI::Animator_TriggerSafeExitSound");
}

}  // namespace qorv
