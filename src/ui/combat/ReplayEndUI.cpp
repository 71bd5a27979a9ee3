#include "ui/combat/ReplayEndUI.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIPrefab.h"

namespace qorv {

QORV_DESCRIBE(TapToContinueView) {
  QORV_FIELDS(m_animator);
}
QORV_DESCRIBE(ReplayEndUI) {
  QORV_METHODS(OnBackButton, OnReplayButton);
}

TapToContinueView::TapToContinueView() = default;
TapToContinueView::~TapToContinueView() = default;

Animator* TapToContinueView::FindAnimator() {
  if (!m_animator) m_animator = Get<Animator>();
  return m_animator.Get();
}

void TapToContinueView::Show() {
  isShown = true;
  Animator* animator = FindAnimator();
  if (!animator) return;
  animator->SetEnabled(true);
  animator->Set("Exit", false);
  animator->Trigger("Start");
}

void TapToContinueView::Hide() {
  isShown = false;
  if (Animator* animator = FindAnimator()) animator->Set("Exit", true);
}

void ReplayEndUI::Init(std::function<void()> a_onBack, std::function<void()> a_onReplay) {
  m_onBackButton = std::move(a_onBack);
  m_onReplayButton = std::move(a_onReplay);
}

void ReplayEndUI::Leave(const std::function<void()>& a_callback) {
  if (a_callback) a_callback();
  if (UIPrefab* screen = Get<UIPrefab>()) screen->CloseSelf();
}

}  // namespace qorv
