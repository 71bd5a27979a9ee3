#include "ui/login/LoginDialog.h"

#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClientFactory.h"
#include "ui/friends/TownNamer.h"

namespace qorv {

QORV_DESCRIBE(LoginDialog) {
  QORV_FIELDS(m_loginButton, m_buttonLabel, m_message, m_icon, m_defaultMessage, m_loginCaption, m_logoutCaption,
              m_userName);
}

LoginDialog::LoginDialog() = default;
LoginDialog::~LoginDialog() = default;

AuthenProvider LoginDialog::ProviderID() const {
  return m_loginButton ? m_loginButton->ProviderID() : AuthenProvider::AP_UNSUPPORTED;
}

void LoginDialog::OnCreated() {
  TownNamer::NameCreated.AddWhileRunning(this, &LoginDialog::OnRenamed);
  if (m_loginButton) m_loginButton->OnFailed.AddWhileRunning(this, &LoginDialog::Refresh);
}
void LoginDialog::OnEnabled() {
  Refresh();
  if (ILoginClient* client = LoginClientFactory::LoginClient()) client->OnLogin().Add(this, &LoginDialog::OnLogin);
  ClientSocial::OnAuthenticatorsUpdated.Add(this, &LoginDialog::Refresh);
}
void LoginDialog::OnDisabled() {
  EnableCloseOnLogin();
  m_naming.Stop();
}
void LoginDialog::EnableCloseOnLogin() {
  if (ILoginClient* client = LoginClientFactory::LoginClient()) client->OnLogin().Remove(this, &LoginDialog::OnLogin);
  ClientSocial::OnAuthenticatorsUpdated.Remove(this, &LoginDialog::Refresh);
}

static void SetText(const Ref<LocalizedText>& a_label, const Ref<LocalizationText>& a_text) {
  if (!a_label) return;
  a_label->SetLocalizationText(a_text.Get());
  a_label->RefreshText();
}

void LoginDialog::Refresh() {
  QorvUserManager* users = QorvUserManager::Instance();
  if (m_icon && users) m_icon->SetTexture(users->DefaultProfileIcon());
  m_naming.Stop();
  const ILoginClient* client = LoginClientFactory::LoginClient();
  LocalClientUser* user = QorvUserManager::LocalClientUser();
  if (!client || !client->IsLoggedIn(ProviderID()) || !user || !users) {
    SetText(m_message, m_defaultMessage);
    SetText(m_buttonLabel, m_loginCaption);
    return;
  }
  if (m_icon) {
    users->LoadImage(*user, [self = Ref(this)](const Ref<Texture>& a_picture) {
      if (self && self->m_icon) self->m_icon->SetTexture(a_picture);
    });
  }
  ShowUserName(ProviderID());
  m_naming = Start(ShowUserNameCR());
  SetText(m_buttonLabel, m_logoutCaption);
}

void LoginDialog::ShowUserName(AuthenProvider a_providerID) {
  if (!m_message) return;
  const std::string name = QorvUserManager::Get().GetUserName(QorvUserManager::LocalClientUser(), a_providerID);
  m_message->MadLibs()->AddArg("USERNAME", EscapeTags(name));
  SetText(m_message, m_userName);
}
// The name may be available only some time after the login.
Routine LoginDialog::ShowUserNameCR() {
  co_await While([] {
    const LocalClientUser* user = QorvUserManager::LocalClientUser();
    return !user || user->userName().empty();
  });
  ShowUserName(AuthenProvider::AP_UNSUPPORTED);
}

}  // namespace qorv
