// A button for one provider: signs the player in there, or lets him choose how to leave. While something is under way,
// or he is being asked, it cannot be pressed.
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
  bool LoginPending() const { return m_loginPending; }  // an overlay lies over the screens meanwhile
  void SetLoginPending(bool a_pending);

  const Ref<LocalizationText>& CaptionStartLogout() const { return m_captionLogout; }
  const Ref<LocalizationText>& CaptionStartNewGame() const { return m_captionStartNewGame; }
  const Ref<LocalizationText>& MessageConfirmStartLogout() const { return m_messageConfirmLogout; }
  const Ref<LocalizationText>& MessageConfirmStartNewGame() const { return m_messageConfirmNewGame; }
  const Ref<LocalizationText>& MessageLogoutChoices() const { return m_messageLogoutChoices; }

  virtual void OnClick();

  // The back key closes nothing below the overlay: nobody would hear the answer.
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
  // A sign-in that follows the unlinking may fail, and the next one go well: only the end counts.
  void BeginUnlinking();
  void EndUnlinking(LoginResult a_result);
  void StartNewGameAfterFlush();
  // Once the server has all that was done there; nothing more is taken from now on.
  void LeaveTown(std::function<void()> a_signIn);
  void OnCancel() { SetInteractable(true); }

  // The box may also go without an answer.
  void Ask(MessageBox* a_box);
  // For buttons of boxes, which may outlive this one.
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

  // Set in the tree.
  AuthenProvider m_providerID = AuthenProvider::AP_UNSUPPORTED;
  Ref<Button> m_button;
  Ref<LocalizationText> m_captionLogout;
  Ref<LocalizationText> m_captionStartNewGame;
  Ref<LocalizationText> m_messageConfirmLogout;
  Ref<LocalizationText> m_messageConfirmNewGame;
  Ref<LocalizationText> m_messageLogoutChoices;

  bool m_loginPending = false;
  bool m_isSayingGoodbye = false;  // the server does not have all yet
  bool m_isToldAlready = false;    // the login manager has told the player what went wrong
  bool m_isUnlinking = false;
  bool m_hasLeftTown = false;  // the account is unlinked, and a sign-in has followed
  Ref<MessageBox> m_question;  // the last one
};

}  // namespace qorv
