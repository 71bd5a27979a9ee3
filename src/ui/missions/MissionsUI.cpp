#include "ui/missions/MissionsUI.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyMissionsPanel.h"

namespace qorv {

QORV_DESCRIBE(MissionsUI) {
  type.Add("m_dailyMissionsInactiveTab", &Self::m_dailyMissionsInactiveTab);
  type.Add("m_achievementsInactiveTab", &Self::m_achievementsInactiveTab);
  type.Add("m_dailyMissionsActiveTab", &Self::m_dailyMissionsActiveTab);
  type.Add("m_achievementsActiveTab", &Self::m_achievementsActiveTab);
  type.Add("m_dailyMissionsUI", &Self::m_dailyMissionsUI);
  type.Add("m_achievementsUI", &Self::m_achievementsUI);
}
MissionsUI::MissionsUI() = default;
MissionsUI::~MissionsUI() = default;
void MissionsUI::Init(bool /*a_showDailyMissions*/) {
  NotBuilt("MissionsUI::Init");
}
void MissionsUI::ShowDailyMissions(bool /*a_show*/) {
  NotBuilt("MissionsUI::ShowDailyMissions");
}
void MissionsUI::UpdateTabs(bool /*a_showDailyMissions*/) {
  NotBuilt("MissionsUI::UpdateTabs");
}
void MissionsUI::OnAchievementsClicked() {
  NotBuilt("MissionsUI::OnAchievementsClicked");
}
void MissionsUI::OnDailyMissionsClicked() {
  NotBuilt("MissionsUI::OnDailyMissionsClicked");
}
void MissionsUI::BackButtonClicked() {
  NotBuilt("MissionsUI::BackButtonClicked");
}

}  // namespace qorv
