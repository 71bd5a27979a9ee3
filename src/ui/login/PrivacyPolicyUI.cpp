#include "ui/login/PrivacyPolicyUI.h"

#include "engine/device/Device.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedHyperlinkText.h"
#include "localisation/MadlibBlock.h"
#include "net/ports/MessageBoxPort.h"
#include "services/login/PrivacyPolicy.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/MessageBox.h"

namespace qorv {

QORV_DESCRIBE(PrivacyPolicyUI) {
  type.Implements<IPrivacyPolicyView>();
  QORV_FIELDS(m_messageOptOut, m_textConfirmOptOut, m_textDeclineOptOut, m_policy);
  QORV_METHODS(OnClickAccept, OnClickView, OnClickOptOut, OnClickExit);
}

PrivacyPolicyUI::PrivacyPolicyUI() = default;
PrivacyPolicyUI::~PrivacyPolicyUI() = default;

void PrivacyPolicyUI::OnCreated() {
  if (m_policy) m_policy->MadLibs()->AddArg("URL", PrivacyPolicy::GetPrivacyPolicyURL());
}
void PrivacyPolicyUI::OnStarted() {
  if (m_policy) Start(RefreshCR());
}
Routine PrivacyPolicyUI::RefreshCR() {
  co_await EndOfFrame();
  m_policy->RefreshText();
}

void PrivacyPolicyUI::OnClickAccept() {
  PrivacyPolicy::OptIn();
  if (const auto onClose = OnClose) onClose();
}
void PrivacyPolicyUI::OnClickView() {
  if (const std::string address = PrivacyPolicy::GetPrivacyPolicyURL(); !address.empty()) Device::OpenLink(address);
}

void PrivacyPolicyUI::OnClickOptOut() {
  if (!m_messageOptOut || !m_textConfirmOptOut || !m_textDeclineOptOut) return OnClickExit();
  const auto exit = [self = Ref(this)] {
    if (self) self->OnClickExit();
  };
  MessageBox::Custom(m_messageOptOut, {MessageBox::ButtonConfig(nullptr, m_textDeclineOptOut),
                                       MessageBox::ButtonConfig(exit, m_textConfirmOptOut)});
}

void PrivacyPolicyUI::OnClickExit() {
  PrivacyPolicy::OptOut();
  if (MainUICanvas::HasInstance()) {
    MessageBox::Quit();
    return;
  }
  // Before the game is loaded, only PlainMessageBox is available.
  MessageBoxPort::Box box;
  box.text = New<LocalizationText>("Login", "PolicyDeclined");
  box.onOK = [] { Device::Quit(); };
  box.hasCloseButton = false;
  MessageBoxPort::Get().QorvOK(std::move(box));
}

}  // namespace qorv
