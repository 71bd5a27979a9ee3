// Base class of buttons that log in with one provider. If the player is already logged in, the button offers the
// choices for logging out. It is disabled while a request or a question is pending.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "services/login/LoginTypes.h"

namespace qorv {

class Button;
class LocalizationText;
class LoginDetails;
class MessageBox;
class Routine;

class LoginButtonFramework : public Component, public IQorvUIFocus {
  QORV_TYPE(LoginButtonFramework, Component)
 public:
  LoginButtonFramework();
  ~LoginButtonFramework() override;

  AuthenProvider ProviderID() const { return m_providerID; }
  bool Interactable() const;
  void SetInteractable(bool a_interactable);
  bool LoginPending() const { return m_loginPending; }  // while true, LoadingOverlay covers the screens
  void SetLoginPending(bool a_pending);

  const Ref<LocalizationText>& CaptionStartLogout() const { return m_captionLogout; }
  const Ref<LocalizationText>& CaptionStartNewGame() const { return m_captionStartNewGame; }
  const Ref<LocalizationText>& MessageConfirmStartLogout() const { return m_messageConfirmLogout; }
  const Ref<LocalizationText>& MessageConfirmStartNewGame() const { return m_messageConfirmNewGame; }
  const Ref<LocalizationText>& MessageLogoutChoices() const { return m_messageLogoutChoices; }

  virtual void OnClick();

  // Keeps the focus, so that the back key cannot close the screen below the overlay while a response is pending.
  void CloseUI(bool /*a_force*/) override {}

  void OnEnabled() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  virtual void HandleClickWhenLoggedIn() { DisplayLogoutChoices(); }
  virtual void HandleClickWhenLoggedOut() { StartLogin(); }
  virtual void DisplayLogoutChoices();
  virtual void AskConfirmStartLogout();
  virtual void AskConfirmStartNewGame();
  virtual void StartLogin() = 0;
  virtual void StartLogout() = 0;
  virtual void StartNewGame() = 0;
  virtual void OnLoginSuccess(AuthenProvider a_providerID);
  virtual void ReportError(AuthenProvider a_providerID, LoginResult a_result);
  // Between these calls, the results of individual logins are ignored: one may fail and the next one succeed. Only the
  // final result is reported.
  void BeginUnlinking();
  void EndUnlinking(LoginResult a_result);
  void StartNewGameAfterFlush();
  // Calls a_signIn when the server has received all changes to the current town. Changes made after this call are
  // discarded.
  void FlushTown(std::function<void()> a_signIn);
  void OnCancel() { SetInteractable(true); }

  // If the box is closed without an answer, the button is enabled again.
  void ShowQuestion(MessageBox* a_box);
  // Wraps a method as a callback for message boxes, which may outlive this button.
  template <class T>
  std::function<void()> Answer(void (T::*a_method)()) {
    return [self = Ref<T>(static_cast<T*>(this)), a_method] {
      if (self) (self.Get()->*a_method)();
    };
  }

 private:
  void OnLogin(const LoginDetails& a_details);
  void ReportLogin(AuthenProvider a_providerID, LoginResult a_result);
  Routine WaitForAnswerCR(Ref<MessageBox> a_box);

  // Set by the .tree file.
  AuthenProvider m_providerID = AuthenProvider::AP_UNSUPPORTED;
  Ref<Button> m_button;
  Ref<LocalizationText> m_captionLogout;
  Ref<LocalizationText> m_captionStartNewGame;
  Ref<LocalizationText> m_messageConfirmLogout;
  Ref<LocalizationText> m_messageConfirmNewGame;
  Ref<LocalizationText> m_messageLogoutChoices;

  bool m_loginPending = false;
  bool m_isFlushingTown = false;  // waiting for the server to receive the last changes to the town
  bool m_isErrorShown = false;    // QorvLoginManager has already shown the error
  bool m_isUnlinking = false;
  bool m_hasLeftTown = false;  // the account was unlinked, and another login has followed
  Ref<MessageBox> m_question;  // the most recent one
};

}  // namespace qorv
