// Links the player's town to an account of a login provider, and unlinks it. If the account already has a town, that
// town replaces the current one.
#pragma once

#include "ui/login/LoginButtonFramework.h"

namespace qorv {

class LinkAccountButton : public LoginButtonFramework {
  QORV_TYPE(LinkAccountButton, LoginButtonFramework)
 public:
  // The choices for a player who is already linked. Logoff: start a new game; Unlink: unlink or replace the account.
  enum class LogoutBehavior : int32_t { None = 0, Logoff = 1, Unlink = 2, All = 3 };

  LinkAccountButton();
  ~LinkAccountButton() override;

  const Ref<LocalizationText>& CaptionReplaceAccount() const { return m_captionReplaceAccount; }
  const Ref<LocalizationText>& MessageConfirmReplaceAccount() const { return m_messageConfirmReplaceAccount; }
  const Ref<LocalizationText>& MessageUnlinkChoices() const { return m_messageUnlinkChoices; }

 protected:
  void DisplayLogoutChoices() override;
  void StartLogin() override;
  void StartLogout() override;
  void StartNewGame() override;
  virtual void StartReplaceAccount();
  virtual void StartTakeoverAccount();

 private:
  void DisplayUnlinkChoices();
  void AskChooseUnlinkOption();
  void AskConfirmReplaceAccount();
  void OnAccountChanged(LoginResult a_result);
  std::function<void(LoginResult)> ResultHandler();

  // Set by the .tree file.
  Ref<LocalizationText> m_captionReplaceAccount;
  Ref<LocalizationText> m_messageConfirmReplaceAccount;
  Ref<LocalizationText> m_messageUnlinkChoices;
  LogoutBehavior m_logoutBehavior = LogoutBehavior::Logoff;
};
QORV_ENUM(LinkAccountButton::LogoutBehavior)

}  // namespace qorv
