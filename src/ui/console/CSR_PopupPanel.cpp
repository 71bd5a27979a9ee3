/*
 * Shows a prompt with a text field and hands the entered text to a callback on accept; accepting
 * and cancelling both destroy the panel.
 */
#include "ui/console/CSR_PopupPanel.h"

#include "engine/screen/Label.h"
#include "engine/screen/TextInput.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CSR_PopupPanel) {
  QORV_FIELDS(m_inputField, m_promptText);
  QORV_METHODS(AcceptClicked, CancelClicked);
}

CSR_PopupPanel::CSR_PopupPanel() = default;
CSR_PopupPanel::~CSR_PopupPanel() = default;

void CSR_PopupPanel::Initialize(const std::string& a_prompt, AcceptCallback a_acceptCallback) {
  if (m_promptText) m_promptText->SetText(a_prompt);
  // A second Initialize replaces the earlier callback instead of adding to it, and an empty
  // callback is not added.
  del_acceptClicked.Clear();
  if (a_acceptCallback) del_acceptClicked.Add(nullptr, std::move(a_acceptCallback));
}

void CSR_PopupPanel::AcceptClicked() {
  del_acceptClicked.Raise(m_inputField ? m_inputField->Text() : "");
  Destroy(&Owner());
}
void CSR_PopupPanel::CancelClicked() {
  Destroy(&Owner());
}

}  // namespace qorv
