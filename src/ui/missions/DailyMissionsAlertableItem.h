// The missions of the day on the town's HUD: how far they are, that the crate can be opened, or when the next ones
// come.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class DailyMissionRecord;
class Label;
class MissionGroupInstance;
class MissionInstance;

class DailyMissionsAlertableItem final : public Component {
  QORV_TYPE(DailyMissionsAlertableItem, Component)
 public:
  static constexpr const char* m_hasMissionsParam = "bHasMissions";
  static constexpr const char* m_bCrateAvailableParam = "bCrateAvailable";

  DailyMissionsAlertableItem();
  ~DailyMissionsAlertableItem() override;

  void Refresh();
  // So much progress has arrived in the bar of a row.
  void PlayImpactAnimation();

  static bool HasCompletedMission(const MissionInstance& a_missionInstance, int32_t a_subIndex);
  // Those that were collected, not only done.
  bool AreRequiredMissionsComplete() const;
  int32_t GetRequiredMissionsProgressCount() const;

  void OnEnabled() override;

 private:
  Routine UpdateRecords();
  void ShowRecords();
  Routine RevealCrateCR();
  Routine UpdateTimerCR();
  bool IsWaiting() const;  // for the next missions
  void UpdateTimerText();
  bool AreBarsFull() const;

  // Set in the tree.
  Ref<DailyMissionRecord> m_missionARecord;
  Ref<DailyMissionRecord> m_missionBRecord;
  Ref<DailyMissionRecord> m_missionGroupRecord;
  Ref<SceneObject> m_timeRemainingObject;
  Ref<Label> m_timeRemainingText;
  Ref<Animator> m_animator;

  Ref<MissionGroupInstance> m_currentMissionsGroup;
  std::vector<Ref<MissionInstance>> m_requiredCompletedMissions;
  RoutineHandle m_recordsCR;
  RoutineHandle m_revealCR;
};

}  // namespace qorv
