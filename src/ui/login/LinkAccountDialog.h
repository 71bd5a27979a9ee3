// Asks for the link code of another device, and loads the town of that device's account.
#pragma once

#include <functional>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class Button;
class LocalizationText;
class LoginDetails;
class TextInput;

class LinkAccountDialog final : public Component, public IQorvUIFocus {
  QORV_TYPE(LinkAccountDialog, Component)
 public:
  LinkAccountDialog();
  ~LinkAccountDialog() override;

  std::function<void()> OnClose;  // called when the dialog is destroyed
  void OnLinkAccountsButtonClicked();
  void CloseUI(bool a_force) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnLogin(const LoginDetails& a_details);
  void OnRefused(int32_t a_status);

  // Set by the .tree file.
  Ref<TextInput> m_codeInputField;
  Ref<Button> m_linkAccountButton;
  Ref<LocalizationText> m_failedToCreateAccountLink;
  Ref<LocalizationText> m_accountLinkUnanswered;
};

}  // namespace qorv
