// A row for a daily mission: its description, progress and safe, and a button that leads to the place where it is
// played. New progress is animated by icons that fly into the progress bar. Used by DailyMissionsPanel and by the town
// HUD.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "ui/missions/DailyMissions.h"

namespace qorv {

class Button;
class Label;
class Picture;
class QorvProgressBar;
class RankIconPanel;
class RegionData;
class ResourceShowerSettings;
class SafeSlot;
class Sprite;

class DailyMissionRecord final : public Component {
  QORV_TYPE(DailyMissionRecord, Component)
 public:
  enum class AR_STATE : int32_t { INCOMPLETE, READY_TO_COLLECT, EXHAUSTED };
  using Missions = std::vector<Ref<MissionInstance>>;

  DailyMissionRecord();
  ~DailyMissionRecord() override;

  // The bool is true if collecting the reward also advances to the next region's mission.
  Event<DailyMissionRecord*, bool> ButtonClicked;

  // If a_requiredCompletedMissions is not null, the progress bar counts how many of these missions are complete.
  void UpdateView(Ref<MissionInstance> a_missionInstance, const Missions* a_requiredCompletedMissions,
                  int32_t a_subMissionIndex, bool a_forceShowRewardImage, bool a_advanceDailyMission);
  void UpdateView(Ref<MissionInstance> a_missionInstance, int32_t a_subMissionIndex, bool a_forceShowRewardImage,
                  bool a_advanceDailyMission);
  void UpdateView(Ref<MissionInstance> a_missionInstance, bool a_forceShowRewardImage, bool a_advanceDailyMission);
  void CollectingRewards(bool a_collecting);
  void ShowSafeInfo(bool a_value);
  void OnSafeInfoClosed();
  void OnButtonClicked();

  const Ref<MissionInstance>& Mission() const { return m_missionInstance; }
  int32_t index() const { return m_index; }
  bool IsCrateReward() const;
  Ref<Sprite> Icon() const;
  const Ref<QorvProgressBar>& ProgressBar() const { return m_progressBar; }
  Vector3 rewardPosition() const;
  Vector3 resourceEmitPoint() const;
  const Ref<ResourceShowerSettings>& resourceShowerSettings() const { return m_resourceShowerSettings; }
  bool isIncomplete() const { return m_state == AR_STATE::INCOMPLETE; }
  bool isComplete() const { return m_state == AR_STATE::READY_TO_COLLECT; }
  bool isExhausted() const { return m_state == AR_STATE::EXHAUSTED; }
  bool AreRequiredMissionsComplete() const;
  int32_t GetRequiredMissionsProgressCount() const;
  bool HasCompletedMission(const MissionInstance& a_mission) const;

  // Open the place where the mission is played.
  void OpenPvPBrochure();
  void OpenPvERegion();

  void OnStarted() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void SetCollected();
  void SetComplete();
  void SetIncomplete();
  void SetProgress();
  void ForgetProgress();
  void ShowReward(bool a_isShown);
  void ShowRank();
  void ShowIcon();
  void ShowSafe();

  Routine ShowerCR();
  SceneObject* ShowerStart() const;  // may be null
  void AnimateSingleIncrement();
  void AnimateFinalIncrement();
  static Routine OpenRegionCR(Ref<RegionData> a_region);
  static void CloseMissions();

  // Set by the .tree file. Each may be null.
  Ref<Picture> m_Icon;
  bool m_showRewardBeforeComplete = true;  // also shows the icon while the mission is not complete
  bool m_generatePvEProgressShower = false;
  bool m_generatePvPProgressShower = false;
  Ref<Label> m_Title;
  Ref<Label> m_Description;
  Ref<RankIconPanel> m_pvpRankIcon;
  Ref<SceneObject> m_goToMissionLocationButton;
  Ref<Button> m_CollectButton;
  Ref<Picture> m_rewardImage;
  Ref<Picture> m_placeHolderRewardImage;
  Ref<SceneObject> m_resourceEmitPoint;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Ref<QorvProgressBar> m_progressBar;
  Ref<SafeSlot> m_safeInfo;
  Ref<Sprite> m_region1Icon;
  Ref<Sprite> m_region2Icon;
  Ref<Sprite> m_region3Icon;
  Ref<Sprite> m_region4Icon;
  Ref<Sprite> m_region5Icon;
  Ref<Sprite> m_meteorsIcon;

  Ref<MissionInstance> m_missionInstance;
  Missions m_requiredCompletedMissions;
  bool m_hasRequiredMissions = false;
  Ref<SceneObject> m_safeInfoGO;
  bool m_advanceDailyMission = false;
  bool m_collectingReward = false;
  int32_t m_subMissionIndex = -1;
  bool m_progressInitComplete = false;
  int32_t m_currentProgress = 0;
  int32_t m_currentGoal = 0;
  int32_t m_reservedProgressAmt = 0;  // progress whose icons have not reached the bar yet
  bool m_generateShowerOnEnable = false;
  int32_t m_index = 0;
  AR_STATE m_state = AR_STATE::INCOMPLETE;
};
QORV_ENUM(DailyMissionRecord::AR_STATE)

}  // namespace qorv
