// A plain bar that tells how far the player has come with what he is taught. It goes when the player is loaded anew.
// Each call runs a clip and then calls the given function, at once when there is nothing to show.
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
  void Complete(Callback a_complete);  // it goes afterwards
  void SetProgessLevel(int32_t a_progress, Callback a_complete);

  // Called by its clips.
  void HideComplete();
  void RevealComplete();
  void CompleteComplete();
  void OnProgressUpdateComplete();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static const NameHash HIDE_TRIGGER;
  static const NameHash COMPLETE_TRIGGER;
  static const NameHash PROGRESS_KEY;

  void OnPlayerReloaded();

  // Set in the tree.
  Ref<Animator> m_panelAnimator;
  Ref<Animator> m_progressAnimator;

  Event<> del_hideComplete;
  Event<> del_revealComplete;
  Event<> del_onProgressComplete;
  Event<> del_onCompleteComplete;
};

}  // namespace qorv
