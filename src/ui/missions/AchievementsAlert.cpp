#include "ui/missions/AchievementsAlert.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/player/PlayerData.h"
#include "ui/missions/AchievementsPanel.h"

namespace qorv {

QORV_DESCRIBE(AchievementsAlert) {}

void AchievementsAlert::OnStarted() {
  AchievementsPanel::OnHasActions.Add(this, &AchievementsAlert::AchievementsHaveActions);
  AchievementsPanel::OnShowAchievements.Add(this, &AchievementsAlert::ShowingAchievements);
  Start(CheckOnceLoadedCR());
}

Routine AchievementsAlert::CheckOnceLoadedCR() {
  co_await While([] { return !PlayerData::Current(); });
  AchievementsPanel::HasActions();
  CheckAlertStatus();
}

void AchievementsAlert::AchievementsHaveActions(bool a_actions) {
  m_achievementsHasActions = a_actions;
  CheckAlertStatus();
}
void AchievementsAlert::ShowingAchievements(bool a_showing) {
  m_viewingAchievements = a_showing;
  CheckAlertStatus();
}
void AchievementsAlert::CheckAlertStatus() {
  EnableAlert(m_achievementsHasActions && !m_viewingAchievements);
}

}  // namespace qorv
