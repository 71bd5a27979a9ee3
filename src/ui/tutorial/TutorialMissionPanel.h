// What the player is to do next while he is taught, and how far he has come: a text and a row of pips. It goes when the
// player is loaded anew.
//
// A step that was done runs its clip first; then the given function is called.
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
  // The next text, if there is one, shows when the clip is half through. After the last mission the panel goes.
  void MissionComplete(Ref<LocalizationText> a_nextMission, bool a_finalMission, Callback a_animComplete);
  // At once when it already shows as much.
  void SetProgessLevel(int32_t a_progress, Callback a_OnProgressComplete);
  void SetProgressImmediate(int32_t a_progress);
  void HidePanel(bool a_hide);

  Event<> CompleteAnimComplete;
  Event<> CloseAnimComplete;
  Event<> del_onProgressComplete;

  // Called by its clips.
  void SetNextMissionText();
  void Animator_ProgressUpdate();
  void MissionCompleteAnimationComplete();
  void TutorialCompleteAnimationComplete();
  void OnProgressUpdateComplete();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnPlayerReloaded();

  // Set in the tree.
  Ref<Label> m_activeGoalText;
  Ref<Animator> m_animator;
  Ref<Animator> m_progressAnimator;

  Ref<LocalizationText> m_missionText;
  int32_t m_newProgress = -1;  // to be shown; -1: none
};

// On the pips themselves: their clips call it there.
class TutorialProgressPips final : public Component {
  QORV_TYPE(TutorialProgressPips, Component)
 public:
  void OnStepComplete();

 private:
  Ref<TutorialMissionPanel> m_progressBar;
};

}  // namespace qorv
