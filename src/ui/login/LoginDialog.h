// Shows for one provider who is signed in there, with a button to sign in or to leave.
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

  AuthenProvider ProviderID() const;  // unsupported without a button
  void Refresh();

  // When the player signs in with its button.
  template <class T>
  void RegisterLoginSuccessEvent(T* a_subscriber, void (T::*a_method)(AuthenProvider)) {
    if (m_loginButton) m_loginButton->m_OnLoginSuccessEvent.Add(a_subscriber, a_method);
  }
  template <class T>
  void UnregisterLoginSuccessEvent(T* a_subscriber, void (T::*a_method)(AuthenProvider)) {
    if (m_loginButton) m_loginButton->m_OnLoginSuccessEvent.Remove(a_subscriber, a_method);
  }
  // Whoever holds it closes it then: it no longer refreshes itself.
  void EnableCloseOnLogin();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnLogin(const LoginDetails& /*a_details*/) { Refresh(); }
  Routine ShowUserNameCR();
  void ShowUserName(AuthenProvider a_providerID);

  // Set in the tree.
  Ref<QorvLoginButton> m_loginButton;
  Ref<LocalizedText> m_buttonLabel;
  Ref<LocalizedText> m_message;
  Ref<TexturePicture> m_icon;
  Ref<LocalizationText> m_defaultMessage;
  Ref<LocalizationText> m_loginCaption;
  Ref<LocalizationText> m_logoutCaption;
  Ref<LocalizationText> m_userName;  // $USERNAME$

  RoutineHandle m_naming;
};

}  // namespace qorv
