// A bar that shows the player's progress in the tutorial. Destroyed when the player data is reloaded. Each function
// calls its callback when its animation ends, or immediately if there is nothing to animate.
#pragma once

#include <functional>

#include "engine/animation/NameHash.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;

class TutorialProgressBar final : public Component {
  QORV_TYPE(TutorialProgressBar, Component)
 public:
  using Callback = std::function<void()>;

  TutorialProgressBar();
  ~TutorialProgressBar() override;

  void Hide(Callback a_complete);
  void Reveal(Callback a_complete);
  void SetRevealEvent(Callback a_complete);
  void Complete(Callback a_complete);  // also destroys the bar at the end
  void SetProgessLevel(int32_t a_progress, Callback a_complete);

  // Called by animation clips.
  void HideComplete();
  void RevealComplete();
  void CompleteComplete();
  void OnProgressUpdateComplete();

  void OnCreated() override;

 private:
  static const NameHash HIDE_TRIGGER;
  static const NameHash COMPLETE_TRIGGER;
  static const NameHash PROGRESS_KEY;

  void OnPlayerReloaded();

  // Set by the .tree file.
  Ref<Animator> m_panelAnimator;
  Ref<Animator> m_progressAnimator;

  Event<> del_hideComplete;
  Event<> del_revealComplete;
  Event<> del_onProgressComplete;
  Event<> del_onCompleteComplete;
};

}  // namespace qorv
