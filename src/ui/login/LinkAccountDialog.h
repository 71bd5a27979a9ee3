// Takes the code of another device, and brings its town to this one.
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

  std::function<void()> OnClose;  // it is gone
  void OnLinkAccountsButtonClicked();
  void CloseUI(bool a_force) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnLogin(const LoginDetails& a_details);
  void OnRefused(int32_t a_status);

  // Set in the tree.
  Ref<TextInput> m_codeInputField;
  Ref<Button> m_linkAccountButton;
  Ref<LocalizationText> m_failedToCreateAccountLink;
  Ref<LocalizationText> m_accountLinkUnanswered;
};

}  // namespace qorv
