// Shows the player's current task during the tutorial, with a row of pips for the progress. Destroyed when the player
// data is reloaded.
//
// The callbacks are called when the animation of a completed step ends.
#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Label;
class LocalizationText;

class TutorialMissionPanel final : public Component {
  QORV_TYPE(TutorialMissionPanel, Component)
 public:
  using Callback = std::function<void()>;

  TutorialMissionPanel();
  ~TutorialMissionPanel() override;

  void SetMissionText(Ref<LocalizationText> a_text);
  void SetIdleState();
  // The text changes to a_nextMission, if it is not null, halfway through the animation. After the final mission the
  // panel is destroyed.
  void MissionComplete(Ref<LocalizationText> a_nextMission, bool a_finalMission, Callback a_animComplete);
  // Calls the callback immediately if the panel already shows this progress.
  void SetProgessLevel(int32_t a_progress, Callback a_OnProgressComplete);
  void SetProgressImmediate(int32_t a_progress);
  void HidePanel(bool a_hide);

  Event<> CompleteAnimComplete;
  Event<> CloseAnimComplete;
  Event<> del_onProgressComplete;

  // Called by animation clips.
  void SetNextMissionText();
  void Animator_ProgressUpdate();
  void MissionCompleteAnimationComplete();
  void TutorialCompleteAnimationComplete();
  void OnProgressUpdateComplete();

  void OnCreated() override;

 private:
  void OnPlayerReloaded();

  // Set by the .tree file.
  Ref<Label> m_activeGoalText;
  Ref<Animator> m_animator;
  Ref<Animator> m_progressAnimator;

  Ref<LocalizationText> m_missionText;
  int32_t m_newProgress = -1;  // -1: no change
};

// For the object with the pips: forwards the call of its animation clips to the panel.
class TutorialProgressPips final : public Component {
  QORV_TYPE(TutorialProgressPips, Component)
 public:
  void OnStepComplete();

 private:
  Ref<TutorialMissionPanel> m_progressBar;
};

}  // namespace qorv
