#include "ui/missions/AchievementsAlert.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AchievementsAlert) {}
void AchievementsAlert::CheckAlertStatus() {
  NotBuilt("AchievementsAlert::CheckAlertStatus");
}
void AchievementsAlert::AchievementsHaveActions(bool /*a_actions*/) {
  NotBuilt("AchievementsAlert::AchievementsHaveActions");
}
void AchievementsAlert::ShowingAchievements(bool /*a_showing*/) {
  NotBuilt("AchievementsAlert::ShowingAchievements");
}
void AchievementsAlert::OnStarted() {}
void AchievementsAlert::OnDestroyed() {}

}  // namespace qorv
