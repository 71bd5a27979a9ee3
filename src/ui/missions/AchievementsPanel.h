// The achievements tab of MissionsUI: a list of mission chains, each showing its current mission. If the player taps
// several rewards, they are requested one after the other.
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
  static Event<bool> OnShowAchievements;  // true: shown, false: hidden

  AchievementsPanel();
  ~AchievementsPanel() override;

  static AchievementsPanel* Instance();  // null if the panel is not open
  // Returns true if a reward can be collected, and raises OnHasActions with the result.
  static bool HasActions();
  // Appends the completed missions for which a banner can be shown.
  static void GetCompletedMissions(std::vector<Ref<AchievementData>>& a_completedMissions);
  // Shows the group's first mission whose reward was not collected yet. With a_creating, without the sliding animation.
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
  void RebuildList();
  static void OnCollected(const Ref<LootTableRewards>& a_rewards, const Ref<AchievementsPanel>& a_panel,
                          const Ref<AchievementEntry>& a_entry, const Ref<MissionInstance>& a_mission,
                          const Ref<SafeTemplate>& a_crate);

  static Ref<AchievementsPanel> sm_instance;

  // Set by the .tree file.
  Ref<Picture> m_icon;
  Ref<Sprite> m_achievementsIcon;
  Ref<SceneObject> m_rootViewGO;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_loadingPrompt;
  Ref<SceneObject> m_noAchievementsPrompt;
  Ref<ScrollView> m_scrollRect;
  Ref<LocalizationText> m_titleLT;
  int32_t m_AchievementsRecordTID = 0;

  Ref<PlayerMissionData> m_missions;                        // the listed missions
  std::vector<Ref<AchievementEntry>> m_achievementEntries;  // in order of creation
  std::deque<Ref<AchievementEntry>> m_recordsToBeCollected;
  bool m_initialSetup = true;
  bool m_waitingForRewards = false;
};

}  // namespace qorv
