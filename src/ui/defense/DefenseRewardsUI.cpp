#include "ui/defense/DefenseRewardsUI.h"

#include "client/NotBuilt.h"
#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "net/VTSRequest.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "ui/base/ImageSwapper.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/defense/PvPHistoryPopup.h"
#include "ui/defense/SurvivalRewardPopup.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(DefenseRewardsUI) {
  type.Add("m_timeRemainingTxt", &Self::m_timeRemainingTxt);
  type.Add("m_nextUpSafeGO", &Self::m_nextUpSafeGO);
  type.Add("m_nextUpSafeIcon", &Self::m_nextUpSafeIcon);
  type.Add("m_buildNextUpAnimator", &Self::m_buildNextUpAnimator);
  type.Add("m_defenseLogsNotificationGO", &Self::m_defenseLogsNotificationGO);
  type.Add("m_defenseLog", &Self::m_defenseLog);
  type.Add("m_attackStarAvgText", &Self::m_attackStarAvgText);
  type.Add("m_defenseStarAvgText", &Self::m_defenseStarAvgText);
  type.Add("m_totalStarText", &Self::m_totalStarText);
  type.Add("m_meterTotalText", &Self::m_meterTotalText);
  type.Add("m_PlayerScoreGO", &Self::m_PlayerScoreGO);
  type.Add("m_safeSlot0", &Self::m_safeSlot0);
  type.Add("m_safeSlot1", &Self::m_safeSlot1);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_bgFadeObject", &Self::m_bgFadeObject);
  type.Add("m_leaderboardInfoButton", &Self::m_leaderboardInfoButton);
  type.Add("m_rewardsPopupInfoButton", &Self::m_rewardsPopupInfoButton);
  type.Add("m_safesPanelObject", &Self::m_safesPanelObject);
  type.Add("m_barsObject", &Self::m_barsObject);
  type.Add("m_historyPopup", &Self::m_historyPopup);
  type.Add("m_closePopupClickblocker", &Self::m_closePopupClickblocker);
  type.Add("m_rewardsPopupTID", &Self::m_rewardsPopupTID);
  type.Add("m_inactiveRewardTab", &Self::m_inactiveRewardTab);
  type.Add("m_inactiveDefenseLogTab", &Self::m_inactiveDefenseLogTab);
  type.Add("m_activeRewardTab", &Self::m_activeRewardTab);
  type.Add("m_activeDefenseLogTab", &Self::m_activeDefenseLogTab);
  type.Add("m_bandFillImages", &Self::m_bandFillImages);
  type.Add("m_bandFXAnimator", &Self::m_bandFXAnimator);
  type.Add("m_bandThreholdText", &Self::m_bandThreholdText);
  type.Add("m_barFillSound", &Self::m_barFillSound);
}
Event<> DefenseRewardsUI::OnPvpRankUpdated;
DefenseRewardsUI::DefenseRewardsUI() = default;
DefenseRewardsUI::~DefenseRewardsUI() = default;
void DefenseRewardsUI::Init(bool /*a_showDefenseRewards*/) {
  NotBuilt("DefenseRewardsUI::Init");
}
void DefenseRewardsUI::UpdateView(bool /*a_defenseRewards*/) {
  NotBuilt("DefenseRewardsUI::UpdateView");
}
void DefenseRewardsUI::SetValues() {
  NotBuilt("DefenseRewardsUI::SetValues");
}
void DefenseRewardsUI::UpdateSurvivalScore() {
  NotBuilt("DefenseRewardsUI::UpdateSurvivalScore");
}
void DefenseRewardsUI::SetNextUpSafe(int32_t /*a_rankIndex*/) {
  NotBuilt("DefenseRewardsUI::SetNextUpSafe");
}
void DefenseRewardsUI::RepeatRequestWithDelay(int32_t /*a_frameDelay*/, std::function<void()> /*a_requestAction*/) {
  NotBuilt("DefenseRewardsUI::RepeatRequestWithDelay");
}
void DefenseRewardsUI::CollectButtonClicked(int32_t /*a_displayIndex*/) {
  NotBuilt("DefenseRewardsUI::CollectButtonClicked");
}
void DefenseRewardsUI::OnOpenBandInfoPopup() {
  NotBuilt("DefenseRewardsUI::OnOpenBandInfoPopup");
}
void DefenseRewardsUI::OpenHistoryPopup() {
  NotBuilt("DefenseRewardsUI::OpenHistoryPopup");
}
void DefenseRewardsUI::CloseHistoryPopup() {
  NotBuilt("DefenseRewardsUI::CloseHistoryPopup");
}
void DefenseRewardsUI::OpenRewards() {
  NotBuilt("DefenseRewardsUI::OpenRewards");
}
void DefenseRewardsUI::OpenLeaderboards() {
  NotBuilt("DefenseRewardsUI::OpenLeaderboards");
}
void DefenseRewardsUI::OnOpenSafeShown(bool /*a_shown*/) {
  NotBuilt("DefenseRewardsUI::OnOpenSafeShown");
}
void DefenseRewardsUI::OnGetBandLeaders(const QVServiceClient::ServiceResponse* /*a_response*/) {
  NotBuilt("DefenseRewardsUI::OnGetBandLeaders");
}
void DefenseRewardsUI::OnCreated() {}
void DefenseRewardsUI::OnEnabled() {}
void DefenseRewardsUI::OnDisabled() {}
void DefenseRewardsUI::OnDestroyed() {}
void DefenseRewardsUI::FinishClose() {
  NotBuilt("DefenseRewardsUI::FinishClose");
}

}  // namespace qorv
