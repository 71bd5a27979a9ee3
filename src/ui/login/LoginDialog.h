// Shows the account that is logged in with one provider, and a button for logging in or out.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "services/login/LoginDetails.h"
#include "ui/login/QorvLoginButton.h"

namespace qorv {

class LocalizedText;
class TexturePicture;

class LoginDialog final : public Component {
  QORV_TYPE(LoginDialog, Component)
 public:
  LoginDialog();
  ~LoginDialog() override;

  AuthenProvider ProviderID() const;  // AP_UNSUPPORTED if there is no button
  void Refresh();

  // Raised when the player logs in with this dialog's button.
  template <class T>
  void RegisterLoginSuccessEvent(T* a_subscriber, void (T::*a_method)(AuthenProvider)) {
    if (m_loginButton) m_loginButton->m_OnLoginSuccessEvent.Add(a_subscriber, a_method);
  }
  template <class T>
  void UnregisterLoginSuccessEvent(T* a_subscriber, void (T::*a_method)(AuthenProvider)) {
    if (m_loginButton) m_loginButton->m_OnLoginSuccessEvent.Remove(a_subscriber, a_method);
  }
  // Stops updating the dialog, because its owner closes it after the login.
  void EnableCloseOnLogin();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnLogin(const LoginDetails& /*a_details*/) { Refresh(); }
  void OnRenamed(const std::string& /*a_name*/) { Refresh(); }
  Routine ShowUserNameCR();
  void ShowUserName(AuthenProvider a_providerID);

  // Set by the .tree file.
  Ref<QorvLoginButton> m_loginButton;
  Ref<LocalizedText> m_buttonLabel;
  Ref<LocalizedText> m_message;
  Ref<TexturePicture> m_icon;
  Ref<LocalizationText> m_defaultMessage;
  Ref<LocalizationText> m_loginCaption;
  Ref<LocalizationText> m_logoutCaption;
  Ref<LocalizationText> m_userName;  // contains $USERNAME$

  RoutineHandle m_naming;
};

}  // namespace qorv
