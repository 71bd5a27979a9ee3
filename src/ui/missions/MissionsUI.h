// The missions screen, with a tab for daily missions and a tab for achievements. Opened by the town HUD, and by tapping
// the banner of a completed mission.
#pragma once

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class AchievementsPanel;
class DailyMissionsPanel;

class MissionsUI final : public QorvBaseUI {
  QORV_TYPE(MissionsUI, QorvBaseUI)
 public:
  MissionsUI();
  ~MissionsUI() override;

  void Init(bool a_showDailyMissions);
  void ShowDailyMissions(bool a_show);
  void UpdateTabs(bool a_showDailyMissions);
  void OnAchievementsClicked();
  void OnDailyMissionsClicked();
  void BackButtonClicked() override;

 private:
  // Set by the .tree file.
  Ref<SceneObject> m_dailyMissionsInactiveTab;
  Ref<SceneObject> m_achievementsInactiveTab;
  Ref<SceneObject> m_dailyMissionsActiveTab;
  Ref<SceneObject> m_achievementsActiveTab;
  Ref<DailyMissionsPanel> m_dailyMissionsUI;
  Ref<AchievementsPanel> m_achievementsUI;
};

}  // namespace qorv
