#include "ui/missions/AchievementsPanel.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/view/Sprite.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/missions/AchievementEntry.h"

namespace qorv {

QORV_DESCRIBE(AchievementsPanel) {
  type.Add("m_icon", &Self::m_icon);
  type.Add("m_achievementsIcon", &Self::m_achievementsIcon);
  type.Add("m_rootViewGO", &Self::m_rootViewGO);
  type.Add("m_listAttachObj", &Self::m_listAttachObj);
  type.Add("m_loadingPrompt", &Self::m_loadingPrompt);
  type.Add("m_noAchievementsPrompt", &Self::m_noAchievementsPrompt);
  type.Add("m_scrollRect", &Self::m_scrollRect);
  type.Add("m_titleLT", &Self::m_titleLT);
  type.Add("m_AchievementsRecordTID", &Self::m_AchievementsRecordTID);
}
Event<MissionInstance*> AchievementsPanel::OnMissionRewardCollected;
Event<bool> AchievementsPanel::OnHasActions;
Event<bool> AchievementsPanel::OnShowAchievements;

LogSubSystem& AchievementsPanel::SubSys = LogSubSystem::Create("AchievementsPanel", LogLevel::All);

AchievementsPanel::AchievementsPanel() = default;
AchievementsPanel::~AchievementsPanel() = default;
AchievementsPanel* AchievementsPanel::Instance() {
  NotBuilt("AchievementsPanel::Instance");
}
bool AchievementsPanel::HasActions() {
  NotBuilt("AchievementsPanel::HasActions");
}
void AchievementsPanel::GetCompletedMissions(std::vector<Ref<AchievementData>>& /*a_completedMissions*/) {
  NotBuilt("AchievementsPanel::GetCompletedMissions");
}
void AchievementsPanel::InitializeMissionGroupDisplay(MissionGroupInstance& /*a_groupInstance*/,
                                                      AchievementEntry& /*a_record*/, bool /*a_creating*/) {
  NotBuilt("AchievementsPanel::InitializeMissionGroupDisplay");
}
void AchievementsPanel::CreateRecords() {
  NotBuilt("AchievementsPanel::CreateRecords");
}
void AchievementsPanel::CreateMissionGroupDisplay(MissionGroupInstance& /*a_groupInstance*/) {
  NotBuilt("AchievementsPanel::CreateMissionGroupDisplay");
}
void AchievementsPanel::ScrollToTop() {
  NotBuilt("AchievementsPanel::ScrollToTop");
}
void AchievementsPanel::OnRecordButtonClicked(AchievementEntry* /*a_record*/) {
  NotBuilt("AchievementsPanel::OnRecordButtonClicked");
}
void AchievementsPanel::OnOpenSafeShown(bool /*a_shown*/) {
  NotBuilt("AchievementsPanel::OnOpenSafeShown");
}
void AchievementsPanel::ClosedCrateRewardsCallback() {
  NotBuilt("AchievementsPanel::ClosedCrateRewardsCallback");
}
void AchievementsPanel::OnStarted() {}
void AchievementsPanel::OnEnabled() {}
void AchievementsPanel::OnDisabled() {}
void AchievementsPanel::OnFrame() {}
void AchievementsPanel::OnDestroyed() {}

}  // namespace qorv
