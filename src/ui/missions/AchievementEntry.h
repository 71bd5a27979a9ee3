// An achievement in its list: the next mission of the chain, how far it is, what it brings. When that was collected the
// entry slides out and comes back with the mission after it.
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

  // Creating: the content changes at once.
  void UpdateView(Ref<MissionGroupInstance> a_groupInstance, int32_t a_submissionIndex, bool a_creating);
  void ShowInProgress(bool a_inProgress);  // its reward is being collected
  void OnButtonClicked();
  void Animator_SlideOutComplete();  // called by the animation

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

  // Set in the tree; each may be missing.
  Ref<Picture> m_Icon;
  Ref<Label> m_Title;
  Ref<Label> m_Description;
  Ref<Label> m_resourceValueText;
  Ref<Button> m_CollectButton;
  Ref<Label> m_CollectButtonText;
  Ref<SceneObject> m_swirlyObject;
  Ref<ImageSwapper> m_rewardImageSwapper;  // gold, food, TP, crate, experience
  Ref<Animator> m_stateAnimator;
  Ref<SceneObject> m_resourceEmitPoint;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Ref<QorvProgressBar> m_progressBar;
  std::string m_lastState;  // a trigger for each time that it is shown

  Ref<MissionInstance> m_currentSubmission;
  Ref<MissionGroupInstance> m_groupInstance;
  int32_t m_submissionIndex = 0;
  AR_STATE m_targetState = AR_STATE::INCOMPLETE;  // after sliding
  int32_t m_index = 0;                            // of the group's template
  AR_STATE m_state = AR_STATE::INCOMPLETE;
};
QORV_ENUM(AchievementEntry::AR_STATE)

}  // namespace qorv
