#include "ui/tutorial/TutorialProgressBar.h"

#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "foundation/types/Describe.h"
#include "ui/tutorial/CallOnce.h"

namespace qorv {

QORV_DESCRIBE(TutorialProgressBar) {
  QORV_FIELDS(m_panelAnimator, m_progressAnimator);
  QORV_METHODS(OnProgressUpdateComplete);
  type.Method("HideComplete", &Self::HideComplete).With(New<AwaitedCall>());
  type.Method("RevealComplete", &Self::RevealComplete).With(New<AwaitedCall>());
  type.Method("CompleteComplete", &Self::CompleteComplete).With(New<AwaitedCall>());
}

const NameHash TutorialProgressBar::HIDE_TRIGGER("Hide");
const NameHash TutorialProgressBar::COMPLETE_TRIGGER("Complete");
const NameHash TutorialProgressBar::PROGRESS_KEY("StepLevel");

TutorialProgressBar::TutorialProgressBar() = default;
TutorialProgressBar::~TutorialProgressBar() = default;

void TutorialProgressBar::OnCreated() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &TutorialProgressBar::OnPlayerReloaded);
  }
  Owner().SetOrder(1);
}
void TutorialProgressBar::OnPlayerReloaded() {
  Destroy(&Owner());
}

void TutorialProgressBar::Hide(Callback a_complete) {
  if (m_panelAnimator && m_panelAnimator->GetBool(HIDE_TRIGGER)) {
    if (a_complete) a_complete();
    return;
  }
  SetOnly(del_hideComplete, std::move(a_complete));
  if (m_panelAnimator) m_panelAnimator->Set(HIDE_TRIGGER, true);
}
void TutorialProgressBar::Reveal(Callback a_complete) {
  if (m_panelAnimator && !m_panelAnimator->GetBool(HIDE_TRIGGER)) {
    if (a_complete) a_complete();
    return;
  }
  SetOnly(del_revealComplete, std::move(a_complete));
  if (m_panelAnimator) m_panelAnimator->Set(HIDE_TRIGGER, false);
}
void TutorialProgressBar::SetRevealEvent(Callback a_complete) {
  SetOnly(del_revealComplete, std::move(a_complete));
}
void TutorialProgressBar::Complete(Callback a_complete) {
  SetOnly(del_onCompleteComplete, std::move(a_complete));
  if (m_panelAnimator) m_panelAnimator->Trigger(COMPLETE_TRIGGER);
}
void TutorialProgressBar::SetProgessLevel(int32_t a_progress, Callback a_complete) {
  const auto progress = static_cast<float>(a_progress);
  if (m_progressAnimator && m_progressAnimator->GetFloat(PROGRESS_KEY) >= progress) {
    if (a_complete) a_complete();
    return;
  }
  SetOnly(del_onProgressComplete, std::move(a_complete));
  if (m_progressAnimator) m_progressAnimator->Set(PROGRESS_KEY, progress);
}

void TutorialProgressBar::HideComplete() {
  CallOnce(del_hideComplete);
}
void TutorialProgressBar::RevealComplete() {
  CallOnce(del_revealComplete);
}
void TutorialProgressBar::OnProgressUpdateComplete() {
  CallOnce(del_onProgressComplete);
}
void TutorialProgressBar::CompleteComplete() {
  CallOnce(del_onCompleteComplete);
  Destroy(&Owner());
}

}  // namespace qorv
