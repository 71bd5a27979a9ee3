// The achievements, on the missions screen: chains of missions, of which each entry shows the next one. Taps on several
// entries are served one after the other.
#pragma once

#include <deque>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class AchievementData;
class AchievementEntry;
class LocalizationText;
class LogSubSystem;
class LootTableRewards;
class MissionGroupInstance;
class MissionInstance;
class Picture;
class PlayerMissionData;
class SafeTemplate;
class ScrollView;
class Sprite;

class AchievementsPanel final : public Component {
  QORV_TYPE(AchievementsPanel, Component)
 public:
  static LogSubSystem& SubSys;
  static Event<MissionInstance*> OnMissionRewardCollected;
  static Event<bool> OnHasActions;
  static Event<bool> OnShowAchievements;  // false: they are hidden again

  AchievementsPanel();
  ~AchievementsPanel() override;

  static AchievementsPanel* Instance();  // the open one; may be none
  // Whether a reward waits; OnHasActions tells it, too.
  static bool HasActions();
  // What deserves a banner; they are added.
  static void GetCompletedMissions(std::vector<Ref<AchievementData>>& a_completedMissions);
  // Shows the first mission of the group that is still to be collected. Creating: at once, not sliding.
  static void InitializeMissionGroupDisplay(MissionGroupInstance& a_groupInstance, AchievementEntry& a_record,
                                            bool a_creating);

  void CreateRecords();
  void CreateMissionGroupDisplay(MissionGroupInstance& a_groupInstance);
  void ScrollToTop();
  void OnRecordButtonClicked(AchievementEntry* a_record);
  void OnOpenSafeShown(bool a_shown);
  static void ClosedCrateRewardsCallback();

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Routine InitializeRecords();
  void SortRecords();
  void ListAnew();
  static void OnCollected(const Ref<LootTableRewards>& a_rewards, const Ref<AchievementsPanel>& a_panel,
                          const Ref<AchievementEntry>& a_entry, const Ref<MissionInstance>& a_mission,
                          const Ref<SafeTemplate>& a_crate);

  static Ref<AchievementsPanel> sm_instance;

  // Set in the tree.
  Ref<Picture> m_icon;
  Ref<Sprite> m_achievementsIcon;
  Ref<SceneObject> m_rootViewGO;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_loadingPrompt;
  Ref<SceneObject> m_noAchievementsPrompt;
  Ref<ScrollView> m_scrollRect;
  Ref<LocalizationText> m_titleLT;
  int32_t m_AchievementsRecordTID = 0;

  Ref<PlayerMissionData> m_missions;                        // that are listed
  std::vector<Ref<AchievementEntry>> m_achievementEntries;  // in the order of their making
  std::deque<Ref<AchievementEntry>> m_recordsToBeCollected;
  bool m_initialSetup = true;
  bool m_waitingForRewards = false;
};

}  // namespace qorv
