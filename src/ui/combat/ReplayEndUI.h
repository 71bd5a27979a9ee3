// The "tap to continue" prompt (TapToContinueView), and the screen after a replay (ReplayEndUI).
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

  // Set by the .tree file. If null, the Animator of the same object is used.
  Ref<Animator> m_animator;
};

class ReplayEndUI final : public Component {
  QORV_TYPE(ReplayEndUI, Component)
 public:
  ReplayEndUI() = default;

  // Each callback may be empty.
  void Init(std::function<void()> a_onBack, std::function<void()> a_onReplay);
  void OnBackButton() { Leave(m_onBackButton); }
  void OnReplayButton() { Leave(m_onReplayButton); }

 private:
  void Leave(const std::function<void()>& a_callback);

  std::function<void()> m_onBackButton;
  std::function<void()> m_onReplayButton;
};

}  // namespace qorv
