#include "ui/missions/MissionsUI.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/FlowServices.h"
#include "ui/hud/TownHUDUI.h"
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
  type.Method("OnAchievementsClicked", &Self::OnAchievementsClicked);
  type.Method("OnDailyMissionsClicked", &Self::OnDailyMissionsClicked);
  type.Method("BackButtonClicked", &Self::BackButtonClicked);
}

MissionsUI::MissionsUI() = default;
MissionsUI::~MissionsUI() = default;

void MissionsUI::Init(bool a_showDailyMissions) {
  if (m_dailyMissionsUI) m_dailyMissionsUI->Init(this);
  ShowDailyMissions(a_showDailyMissions);
}

void MissionsUI::ShowDailyMissions(bool a_show) {
  UIUtils::SetActive(m_dailyMissionsUI, a_show);
  UIUtils::SetActive(m_achievementsUI, !a_show);
  UpdateTabs(a_show);
}

void MissionsUI::UpdateTabs(bool a_showDailyMissions) {
  UIUtils::SetActive(m_dailyMissionsInactiveTab, !a_showDailyMissions);
  UIUtils::SetActive(m_achievementsInactiveTab, a_showDailyMissions);
  UIUtils::SetActive(m_dailyMissionsActiveTab, a_showDailyMissions);
  UIUtils::SetActive(m_achievementsActiveTab, !a_showDailyMissions);
}

void MissionsUI::OnAchievementsClicked() {
  if (m_achievementsUI && !m_achievementsUI->Owner().Active()) ShowDailyMissions(false);
}
void MissionsUI::OnDailyMissionsClicked() {
  if (m_dailyMissionsUI && !m_dailyMissionsUI->Owner().Active()) ShowDailyMissions(true);
}

void MissionsUI::BackButtonClicked() {
  if (TownHUDUI* town = FlowServices::TownHUD()) town->UpdatePvPButtons();
  QorvBaseUI::BackButtonClicked();
}

}  // namespace qorv
