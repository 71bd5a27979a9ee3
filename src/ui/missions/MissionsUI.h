// The missions screen: the missions of the day on one tab, the achievements on the other. The town HUD opens it, and a
// tap on the banner of something achieved.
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
  // Set in the tree.
  Ref<SceneObject> m_dailyMissionsInactiveTab;
  Ref<SceneObject> m_achievementsInactiveTab;
  Ref<SceneObject> m_dailyMissionsActiveTab;
  Ref<SceneObject> m_achievementsActiveTab;
  Ref<DailyMissionsPanel> m_dailyMissionsUI;
  Ref<AchievementsPanel> m_achievementsUI;
};

}  // namespace qorv
