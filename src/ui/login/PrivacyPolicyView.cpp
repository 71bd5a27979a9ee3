#include "ui/login/PrivacyPolicyView.h"

#include "client/input/InputManager.h"
#include "foundation/types/Describe.h"
#include "services/login/PrivacyPolicy.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(PrivacyPolicyView) {
  QORV_FIELDS(m_allowBackButton);
  QORV_METHODS(OptBackIn, OptOut);
}

PrivacyPolicyView* PrivacyPolicyView::Create(int32_t a_tid) {
  UIManager* manager = UIManager::Instance();
  PrivacyPolicyView* screen = manager ? manager->OpenUI<PrivacyPolicyView>(a_tid) : nullptr;
  InputManager* input = InputManager::Instance();
  if (screen && input) input->GiveFocus(screen);
  return screen;
}
PrivacyPolicyView* PrivacyPolicyView::Open() {
  PrivacyPolicyView* screen = Create(MAIN_POLICY_TID);
  if (screen) screen->OnClose = [self = Ref(screen)] { Close(self.Get()); };
  return screen;
}
PrivacyPolicyView* PrivacyPolicyView::OpenOptOut() {
  return Create(OPT_OUT_TID);
}

void PrivacyPolicyView::Close(PrivacyPolicyView* a_screen) {
  if (!a_screen) return;
  if (InputManager* input = InputManager::Instance()) input->UIClosed(a_screen);
  if (UIPrefab* screen = a_screen->Get<UIPrefab>()) screen->CloseSelf();
}
void PrivacyPolicyView::CloseUI(bool a_force) {
  if (m_allowBackButton || a_force) Close(this);
}
void PrivacyPolicyView::OnDisabled() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
}

void PrivacyPolicyView::OptBackIn() {
  Close(this);
  PrivacyPolicy::OptIn();
}

}  // namespace qorv
