#include "ui/login/LinkAccountDialog.h"

#include "client/input/InputManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/TextInput.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/login/LoginClient.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(LinkAccountDialog) {
  QORV_FIELDS(m_codeInputField, m_linkAccountButton, m_failedToCreateAccountLink, m_accountLinkUnanswered);
  QORV_METHODS(OnLinkAccountsButtonClicked);
}

LinkAccountDialog::LinkAccountDialog() = default;
LinkAccountDialog::~LinkAccountDialog() = default;

void LinkAccountDialog::OnCreated() {
  if (LoginClient* client = LoginClient::Instance()) client->OnLogin().Add(this, &LinkAccountDialog::OnLogin);
  if (m_codeInputField) m_codeInputField->AddValidator(InputFieldValidator::Get());
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}
void LinkAccountDialog::OnDestroyed() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  if (OnClose) OnClose();
}
void LinkAccountDialog::CloseUI(bool /*a_force*/) {
  Destroy(&Owner());
}

void LinkAccountDialog::OnLinkAccountsButtonClicked() {
  if (!m_codeInputField || m_codeInputField->Text().empty()) return;
  UIUtils::SetInteractive(m_linkAccountButton, false);
  LoginClient::Get().ApplyAccountLinkCode(m_codeInputField->Text(), [self = Ref(this)](int32_t a_status) {
    if (self) self->OnRefused(a_status);
  });
}
void LinkAccountDialog::OnRefused(int32_t a_status) {
  const auto retry = [self = Ref(this)] {
    if (self) UIUtils::SetInteractive(self->m_linkAccountButton, true);
  };
  // Without a response, the account may have been linked nevertheless.
  const bool isAnswered = a_status != -1 || !m_accountLinkUnanswered;
  QorvPlatformMessageBox* box =
      QorvPlatformMessageBox::QorvOK(isAnswered ? m_failedToCreateAccountLink : m_accountLinkUnanswered, retry);
  // Closing the box without its button would leave m_linkAccountButton disabled.
  if (box) box->SetAllowBackButton(false);
}

void LinkAccountDialog::OnLogin(const LoginDetails& /*a_details*/) {
  LoginClient::Get().OnLogin().Remove(this, &LinkAccountDialog::OnLogin);
  if (UIPrefab* screen = Get<UIPrefab>()) screen->CloseSelf();
}

}  // namespace qorv
