// Two small pieces of the end of a battle: the prompt that blinks when a tap leads on, and the screen after a replay.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;

class TapToContinueView final : public Component {
  QORV_TYPE(TapToContinueView, Component)
 public:
  TapToContinueView();
  ~TapToContinueView() override;

  void Show();
  void Hide();

  bool isShown = false;

 private:
  Animator* FindAnimator();

  // Set in the tree, or the one of the own object.
  Ref<Animator> m_animator;
};

class ReplayEndUI final : public Component {
  QORV_TYPE(ReplayEndUI, Component)
 public:
  ReplayEndUI() = default;

  // Each may be empty.
  void Init(std::function<void()> a_onBack, std::function<void()> a_onReplay);
  void OnBackButton() { Leave(m_onBackButton); }
  void OnReplayButton() { Leave(m_onReplayButton); }

 private:
  void Leave(const std::function<void()>& a_callback);

  std::function<void()> m_onBackButton;
  std::function<void()> m_onReplayButton;
};

}  // namespace qorv
