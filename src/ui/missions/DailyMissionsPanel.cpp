#include "ui/missions/DailyMissionsPanel.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "ui/missions/DailyMissionRecord.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {

QORV_DESCRIBE(DailyMissionsPanel) {
  type.Add("m_icon", &Self::m_icon);
  type.Add("m_dailyMissionsIcon", &Self::m_dailyMissionsIcon);
  type.Add("m_missionARecord", &Self::m_missionARecord);
  type.Add("m_missionBRecord", &Self::m_missionBRecord);
  type.Add("m_missionGroupRecord", &Self::m_missionGroupRecord);
  type.Add("m_loadingPrompt", &Self::m_loadingPrompt);
  type.Add("m_noDailyMissionsPrompt", &Self::m_noDailyMissionsPrompt);
  type.Add("m_timeRemainingObject", &Self::m_timeRemainingObject);
  type.Add("m_timeRemainingText", &Self::m_timeRemainingText);
  type.Add("m_titleLT", &Self::m_titleLT);
  type.Add("m_DailyMissionsRecordTID", &Self::m_DailyMissionsRecordTID);
}
Event<MissionInstance*> DailyMissionsPanel::OnMissionRewardCollected;
Event<bool> DailyMissionsPanel::OnHasActions;
Event<bool> DailyMissionsPanel::OnCollectingRewards;
DailyMissionsPanel::DailyMissionsPanel() = default;
DailyMissionsPanel::~DailyMissionsPanel() = default;
DailyMissionsPanel* DailyMissionsPanel::Instance() {
  NotBuilt("DailyMissionsPanel::Instance");
}
bool DailyMissionsPanel::HasActions() {
  NotBuilt("DailyMissionsPanel::HasActions");
}
void DailyMissionsPanel::GetCompletedMissions(std::vector<Ref<AchievementData>>& /*a_completedMissions*/) {
  NotBuilt("DailyMissionsPanel::GetCompletedMissions");
}
void DailyMissionsPanel::Init(MissionsUI* /*a_parent*/) {
  NotBuilt("DailyMissionsPanel::Init");
}
void DailyMissionsPanel::RefreshRecords() {
  NotBuilt("DailyMissionsPanel::RefreshRecords");
}
void DailyMissionsPanel::OnRecordButtonClicked(DailyMissionRecord* /*a_record*/, bool /*a_advanceDailyMission*/) {
  NotBuilt("DailyMissionsPanel::OnRecordButtonClicked");
}
void DailyMissionsPanel::OnOpenSafeShown(bool /*a_shown*/) {
  NotBuilt("DailyMissionsPanel::OnOpenSafeShown");
}
void DailyMissionsPanel::ClosedCrateRewardsCallback() {
  NotBuilt("DailyMissionsPanel::ClosedCrateRewardsCallback");
}
void DailyMissionsPanel::OnStarted() {}
void DailyMissionsPanel::OnEnabled() {}
void DailyMissionsPanel::OnDisabled() {}
void DailyMissionsPanel::OnDestroyed() {}

}  // namespace qorv
