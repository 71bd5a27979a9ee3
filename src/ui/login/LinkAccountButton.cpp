#include "ui/login/LinkAccountButton.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "services/login/ClientSocial.h"
#include "services/login/LocalUserAccount.h"
#include "services/login/LoginClient.h"
#include "ui/base/boxes/MessageBox.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LinkAccountButton::LogoutBehavior) {
  type.In<LinkAccountButton>();
  QORV_MEMBERS(LinkAccountButton::LogoutBehavior, None, Logoff, Unlink, All);
}
QORV_DESCRIBE(LinkAccountButton) {
  QORV_FIELDS(m_captionReplaceAccount, m_messageConfirmReplaceAccount, m_messageUnlinkChoices, m_logoutBehavior);
}

LinkAccountButton::LinkAccountButton() = default;
LinkAccountButton::~LinkAccountButton() = default;

// --- Choices ---

void LinkAccountButton::DisplayLogoutChoices() {
  switch (m_logoutBehavior) {
    case LogoutBehavior::All:
      return LoginButtonFramework::DisplayLogoutChoices();
    case LogoutBehavior::Logoff:
      return AskConfirmStartNewGame();
    case LogoutBehavior::Unlink:
      return DisplayUnlinkChoices();
    case LogoutBehavior::None:
      break;
  }
  throw std::logic_error("Invalid Logout Behavior");
}

// A player with another linked account can only unlink this one. Otherwise, it can also be replaced.
void LinkAccountButton::DisplayUnlinkChoices() {
  const LocalClientUser& user = LoginClient::Get().LocalUser();
  const bool hasOther = std::ranges::any_of(Enum<AuthenProvider>::Values(), [&](AuthenProvider a_provider) {
    return a_provider != ProviderID() && AuthenProvider_Extension::IsConcreteAuthenticator(a_provider) &&
           user.GetAccount(a_provider);
  });
  hasOther ? AskConfirmStartLogout() : AskChooseUnlinkOption();
}
void LinkAccountButton::AskChooseUnlinkOption() {
  using Config = MessageBox::ButtonConfig;
  const Config logout(Answer(&LinkAccountButton::AskConfirmStartLogout), CaptionStartLogout());
  const Config replace(Answer(&LinkAccountButton::AskConfirmReplaceAccount), m_captionReplaceAccount);
  ShowQuestion(MessageBox::Custom(m_messageUnlinkChoices, {logout, replace}));
}
void LinkAccountButton::AskConfirmReplaceAccount() {
  ShowQuestion(MessageBox::YesNo(m_messageConfirmReplaceAccount, Answer(&LinkAccountButton::StartReplaceAccount),
                                 Answer(&LinkAccountButton::OnCancel)));
}

// --- Requests ---

std::function<void(LoginResult)> LinkAccountButton::ResultHandler() {
  return [self = Ref(this), provider = ProviderID()](LoginResult a_result) {
    if (self) return self->OnAccountChanged(a_result);
    if (ClientSocial* social = ClientSocial::Active()) social->UnlinkForeignAccount(provider);
  };
}
void LinkAccountButton::OnAccountChanged(LoginResult a_result) {
  SetLoginPending(false);
  if (a_result == LoginResult::LR_AUTHENTICATOR_IN_USE) return StartTakeoverAccount();
  a_result == LoginResult::LR_OK ? OnLoginSuccess(ProviderID()) : ReportError(ProviderID(), a_result);
}

void LinkAccountButton::StartLogin() {
  SetLoginPending(true);
  ClientSocial* social = ClientSocial::Active();
  if (!social || social->GetAuthenticator(ProviderID())) {
    LoginClient::Get().Login(ProviderID(), true, false);
  } else {
    social->AddAccount(ProviderID(), false, ResultHandler());
  }
}
void LinkAccountButton::StartLogout() {
  BeginUnlinking();
  Ref(ClientSocial::Active())->RemoveAccount(ProviderID(), [self = Ref(this)](LoginResult a_result) {
    if (self) self->EndUnlinking(a_result);
  });
}
void LinkAccountButton::StartReplaceAccount() {
  SetLoginPending(true);
  Ref(ClientSocial::Active())->ReplaceAccount(ProviderID(), false, ResultHandler());
}
void LinkAccountButton::StartTakeoverAccount() {
  SetLoginPending(true);
  LoginClient::Get().Login(ProviderID(), true, false);
}
void LinkAccountButton::StartNewGame() {
  SetLoginPending(true);
  LoginClient::Get().Logoff(true);
}

}  // namespace qorv
