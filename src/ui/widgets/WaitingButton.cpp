#include "ui/widgets/WaitingButton.h"

#include "engine/content/Content.h"
#include "engine/screen/Control.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(WaitingButton) {}

WaitingButton::WaitingButton() = default;
WaitingButton::~WaitingButton() = default;

void WaitingButton::Wait(Control& a_button, Ref<WaitObject> a_wait) {
  auto* waiting = a_button.Owner().GetOrAdd<WaitingButton>();
  waiting->m_wait = std::move(a_wait);
  waiting->SetWaiting(waiting->m_wait && waiting->m_wait->Waits());
}

void WaitingButton::Wait(Control& a_button, const Ref<Operation>& a_operation) {
  Wait(a_button, While::True([a_operation] { return a_operation && !a_operation->Done(); }));
}

bool WaitingButton::IsWaiting(const Control& a_button) {
  const auto* waiting = a_button.Get<WaitingButton>();
  return waiting && waiting->m_wait;
}

void WaitingButton::OnFrame() {
  if (m_wait && !m_wait->Waits()) SetWaiting(false);
}

// By a group of its own: whether the button is off for other reasons is its screen's business.
void WaitingButton::SetWaiting(bool a_waits) {
  if (!a_waits) m_wait = nullptr;
  Owner().GetOrAdd<FadeGroup>()->SetInteractive(!a_waits);
  if (a_waits && !m_mark) {
    if (const Ref<SceneObject> mark = Content::Load<SceneObject>("Stock/Waiting")) {
      m_mark = SceneObject::Clone(*mark, &Owner());
    }
  }
  if (m_mark) m_mark->SetActive(a_waits);
}

}  // namespace qorv
