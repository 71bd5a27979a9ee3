// A row in the list of achievements. It shows the current mission of a chain, its progress and its reward. After the
// reward has been collected, the row slides out and returns with the next mission.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;
class Button;
class ImageSwapper;
class Label;
class MissionGroupInstance;
class MissionInstance;
class Picture;
class QorvProgressBar;
class ResourceShowerSettings;

class AchievementEntry final : public Component {
  QORV_TYPE(AchievementEntry, Component)
 public:
  enum class AR_STATE : int32_t { INCOMPLETE, READY_TO_COLLECT, EXHAUSTED, SLIDING };

  AchievementEntry();
  ~AchievementEntry() override;

  Event<AchievementEntry*> ButtonClicked;

  // With a_creating, shows the mission without the sliding animation.
  void UpdateView(Ref<MissionGroupInstance> a_groupInstance, int32_t a_submissionIndex, bool a_creating);
  void ShowInProgress(bool a_inProgress);  // true while the reward is being requested
  void OnButtonClicked();
  void Animator_SlideOutComplete();  // called by an animation clip

  const Ref<MissionGroupInstance>& Group() const { return m_groupInstance; }
  int32_t index() const { return m_index; }
  bool IsCrateReward() const;
  Vector3 rewardPosition() const;
  Vector3 resourceEmitPoint() const;
  const Ref<ResourceShowerSettings>& resourceShowerSettings() const { return m_resourceShowerSettings; }
  bool isIncomplete() const { return m_state == AR_STATE::INCOMPLETE; }
  bool isComplete() const { return m_state == AR_STATE::READY_TO_COLLECT; }
  bool isExhausted() const { return m_state == AR_STATE::EXHAUSTED; }

  void OnEnabled() override;

 private:
  void ShowState(AR_STATE a_state);
  void UpdatePanel();
  void SetCollected();
  void SetComplete();
  void SetIncomplete();
  void AnimateSlideInAndOut(AR_STATE a_transitionToState);

  // Set by the .tree file. Each may be null.
  Ref<Picture> m_Icon;
  Ref<Label> m_Title;
  Ref<Label> m_Description;
  Ref<Label> m_resourceValueText;
  Ref<Button> m_CollectButton;
  Ref<Label> m_CollectButtonText;
  Ref<SceneObject> m_swirlyObject;
  Ref<ImageSwapper> m_rewardImageSwapper;  // sprites by reward: gold, food, TP, crate, experience
  Ref<Animator> m_stateAnimator;
  Ref<SceneObject> m_resourceEmitPoint;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Ref<QorvProgressBar> m_progressBar;
  Ref<SceneObject> m_collectedMark;
  std::string m_lastState;  // animator trigger that is set on each activation

  Ref<MissionInstance> m_currentSubmission;
  Ref<MissionGroupInstance> m_groupInstance;
  int32_t m_submissionIndex = 0;
  AR_STATE m_targetState = AR_STATE::INCOMPLETE;  // the state after the sliding animation
  int32_t m_index = 0;                            // template id of the mission group
  AR_STATE m_state = AR_STATE::INCOMPLETE;
};
QORV_ENUM(AchievementEntry::AR_STATE)

}  // namespace qorv
