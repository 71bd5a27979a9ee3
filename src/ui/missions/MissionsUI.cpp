#include "ui/missions/MissionsUI.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyMissionsPanel.h"

namespace qorv {

QORV_DESCRIBE(MissionsUI) {
  QORV_FIELDS(m_dailyMissionsInactiveTab, m_achievementsInactiveTab, m_dailyMissionsActiveTab, m_achievementsActiveTab,
              m_dailyMissionsUI, m_achievementsUI);
  QORV_METHODS(OnAchievementsClicked, OnDailyMissionsClicked, BackButtonClicked);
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
  if (TownHUDUI* town = Screens::TownHUD()) town->UpdatePvPButtons();
  QorvBaseUI::BackButtonClicked();
}

}  // namespace qorv
