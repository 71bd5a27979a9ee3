/*
 * Plays cloud transitions by setting triggers on an Animator and reports their end through
 * callbacks. AnimateIn and AnimateAway queue a callback and activate the object; the two Animator_
 * methods, which can be called by name, later empty the matching queue. Callbacks of overlapping
 * calls therefore run together.
 */
#include "ui/widgets/CloudsView.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

LogSubSystem& CloudsView::SubSys = LogSubSystem::Create("CloudsView", LogLevel::All);

QORV_DESCRIBE(CloudsView) {
  QORV_FIELDS(m_baseGO, m_animator);
  type.Method("Animator_OnHideComplete", &Self::Animator_OnHideComplete).With(New<AwaitedCall>());
  type.Method("Animator_OnRevealComplete", &Self::Animator_OnRevealComplete).With(New<AwaitedCall>());
}

CloudsView::CloudsView() = default;
CloudsView::~CloudsView() = default;

static void CallAll(std::vector<CloudsView::Callback>& a_callbacks) {
  // The list is emptied before the calls, so that a callback can start a new transition and queue
  // another callback without disturbing this loop.
  for (const CloudsView::Callback& callback : std::exchange(a_callbacks, {})) {
    if (callback) callback();
  }
}

void CloudsView::OnStarted() {
  Owner().SetActive(false);
}

void CloudsView::AnimateIn(bool a_startWithCloudsShown, Callback a_callback) {
  del_animateInCompleteCallback.push_back(std::move(a_callback));
  Owner().SetActive(true);
  Start(CoverCR(a_startWithCloudsShown));
}

void CloudsView::AnimateAway(bool a_startWithCloudsShown, Callback a_callback) {
  del_animateOutCompleteCallback.push_back(std::move(a_callback));
  Owner().SetActive(true);
  if (a_startWithCloudsShown) {
    Start(CoverCR(true));
  } else {
    UIUtils::SetTrigger(m_animator, "Reveal");
  }
}

Routine CloudsView::CoverCR(bool a_startWithCloudsShown) {
  if (!m_animator) co_return;
  co_await While([this] { return m_animator && !m_animator->Ready(); });
  if (Owner().Parent()) Owner().Parent()->MoveLast();
  // Without the immediate cover, the callbacks wait for Animator_OnHideComplete.
  if (!a_startWithCloudsShown) co_return;
  UIUtils::SetTrigger(m_animator, "StartHidden");
  UIUtils::SetTrigger(m_animator, "Reveal");
  co_await NextFrame();
  CallAll(del_animateInCompleteCallback);
}

void CloudsView::Animator_OnHideComplete() {
  CallAll(del_animateInCompleteCallback);
}
void CloudsView::Animator_OnRevealComplete() {
  // Deactivated before the callbacks run, or a transition started by one of them would be switched
  // off again.
  Owner().SetActive(false);
  CallAll(del_animateOutCompleteCallback);
}

}  // namespace qorv
