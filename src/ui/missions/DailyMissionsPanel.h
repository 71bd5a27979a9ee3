// The daily missions tab of MissionsUI: a mission for fights against players, a mission for a region, and the crate for
// completing both. After the crate was collected, it shows the time until the next missions.
#pragma once

#include <map>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "ui/widgets/TabbedUI.h"

namespace qorv {

class AchievementData;
class DailyMissionRecord;
class Label;
class LocalizationText;
class LootTableRewards;
class MissionGroupInstance;
class MissionInstance;
class MissionsUI;
class Picture;
class SafeTemplate;
class Sprite;

class DailyMissionsPanel final : public TabPanelContents {
  QORV_TYPE(DailyMissionsPanel, TabPanelContents)
 public:
  static Event<MissionInstance*> OnMissionRewardCollected;
  static Event<bool> OnHasActions;
  static Event<bool> OnCollectingRewards;  // true: a request has begun, false: it has ended

  DailyMissionsPanel();
  ~DailyMissionsPanel() override;

  static DailyMissionsPanel* Instance();  // null if the panel is not open
  // Returns true if a reward can be collected, and raises OnHasActions with the result.
  static bool HasActions();
  // Appends the completed missions for which a banner can be shown.
  static void GetCompletedMissions(std::vector<Ref<AchievementData>>& a_completedMissions);

  void Init(MissionsUI* a_parent);
  void RefreshRecords();
  void OnRecordButtonClicked(DailyMissionRecord* a_record, bool a_advanceDailyMission);
  void OnOpenSafeShown(bool a_shown);
  void ClosedCrateRewardsCallback();

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void Synchronise();
  Routine InitializeRecords();
  void ShowGroup(const Ref<MissionGroupInstance>& a_group);
  void List(const Ref<DailyMissionRecord>& a_record, Ref<MissionInstance> a_mission);
  Routine UpdateTimer();
  bool ShowTimeRemaining(TimeSpan& a_remaining);
  static void OnCollected(const Ref<LootTableRewards>& a_rewards, const Ref<DailyMissionsPanel>& a_panel,
                          const Ref<DailyMissionRecord>& a_row, const Ref<MissionInstance>& a_mission,
                          const Ref<SafeTemplate>& a_crate, bool a_advanceDailyMission);

  static Ref<DailyMissionsPanel> sm_instance;

  // Set by the .tree file.
  Ref<Picture> m_icon;
  Ref<Sprite> m_dailyMissionsIcon;
  Ref<DailyMissionRecord> m_missionARecord;
  Ref<DailyMissionRecord> m_missionBRecord;
  Ref<DailyMissionRecord> m_missionGroupRecord;
  Ref<SceneObject> m_loadingPrompt;
  Ref<SceneObject> m_noDailyMissionsPrompt;
  Ref<SceneObject> m_timeRemainingObject;
  Ref<Label> m_timeRemainingText;
  Ref<LocalizationText> m_titleLT;
  int32_t m_DailyMissionsRecordTID = 0;

  Ref<MissionGroupInstance> m_currentMissionsGroup;
  RoutineHandle m_updateTimeCR;
  RoutineHandle m_initializeCR;
  std::vector<Ref<DailyMissionRecord>> m_dailyMissionsRecords;
  std::map<DailyMissionRecord*, Ref<MissionInstance>> m_missionDictionary;  // the mission of each row
  std::vector<Ref<MissionInstance>> m_dailyMissions;                        // the missions required for the crate
  Ref<MissionsUI> m_parent;
  bool m_showingMissionARecord = true;
  bool m_showingMissionBRecord = true;
  bool m_waitingForRewards = false;
};

}  // namespace qorv
