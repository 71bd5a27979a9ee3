// The badge for achievements: shown while a reward can be collected and the list of achievements is not open.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/base/AlertUI.h"

namespace qorv {

class AchievementsAlert final : public AlertUI {
  QORV_TYPE(AchievementsAlert, AlertUI)
 public:
  AchievementsAlert() = default;

  void CheckAlertStatus() override;
  void AchievementsHaveActions(bool a_actions);
  void ShowingAchievements(bool a_showing);

  void OnStarted() override;

 private:
  Routine CheckOnceLoadedCR();

  bool m_achievementsHasActions = false;
  bool m_viewingAchievements = false;
};

}  // namespace qorv
