#include "ui/base/QorvBaseUI.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(QorvBaseUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_baseAnimator);
  QORV_METHODS(BackButtonClicked);
  type.Method("Animator_OnFinishClosing", &Self::Animator_OnFinishClosing).With(New<AwaitedCall>());
}

QorvBaseUI::QorvBaseUI() = default;
QorvBaseUI::~QorvBaseUI() = default;

void QorvBaseUI::OnEnabled() {
  if (InputManager::HasInstance()) {
    InputManager::Instance()->DeselectCurrentObject();
    InputManager::Instance()->GiveFocus(this);
  }
  m_uiPrefab = Get<UIPrefab>();
  m_closing = false;
}

void QorvBaseUI::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}

void QorvBaseUI::CloseUI(bool /*a_force*/) {
  if (!m_closing) BackButtonClicked();
}

void QorvBaseUI::BaseClose(bool a_animate) {
  if (m_closing) return;
  m_closing = true;
  if (!a_animate || !m_baseAnimator) Animator_OnFinishClosing();
  if (m_baseAnimator) m_baseAnimator->Trigger("tExit");
}

// Also destroys the screen after an error. It is invisible by now, but would cover all others.
void QorvBaseUI::Animator_OnFinishClosing() {
  if (!Guarded(this, "FinishClose", [this] { FinishClose(); })) DestroySelf();
}

void QorvBaseUI::DestroySelf() {
  if (!m_uiPrefab) {
    Destroy(&Owner());
  } else if (UIManager* manager = UIManager::Instance()) {
    manager->CloseUI(m_uiPrefab.Get());
  }
}

}  // namespace qorv
