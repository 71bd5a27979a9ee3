// The item for daily missions in the town HUD. Shows their progress, an available crate, or the time until the next
// missions.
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
  // Called for each icon that reaches the progress bar of a row.
  void PlayImpactAnimation();

  static bool HasCompletedMission(const MissionInstance& a_missionInstance, int32_t a_subIndex);
  // Count only missions whose reward was collected.
  bool AreRequiredMissionsComplete() const;
  int32_t GetRequiredMissionsProgressCount() const;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  Routine UpdateRecords();
  void ShowRecords();
  Routine RevealCrateCR();
  Routine UpdateTimerCR();
  bool IsWaiting() const;  // true until the next missions are available
  void UpdateTimerText();
  bool AreBarsFull() const;

  // Set by the .tree file.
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
