#include "ui/login/QorvLoginButton.h"

#include "analytics/marketing/QSMarketingManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginInterfaces.h"
#include "services/login/QorvLoginManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(QorvLoginButton) {
  QORV_FIELDS(m_checkBoxImage, m_OnLogoutEvent, m_displayComponents);
}

using enum AuthenProvider;

QorvLoginButton::QorvLoginButton() = default;
QorvLoginButton::~QorvLoginButton() = default;

// --- Appearance ---

void QorvLoginButton::OnEnabled() {
  RefreshCheckBox();
  SetButtonActive(ProviderID() != AP_GAME_CENTER || !s_GameCenterAuthenticationFailed);
}
// Another login may also change the state, such as a return to the previous account.
void QorvLoginButton::OnStarted() {
  LinkAccountButton::OnStarted();
  if (ILoginClient* client = LoginClientFactory::LoginClient()) {
    client->OnLogin().Add(this, &QorvLoginButton::OnAnyLogin);
  }
}
void QorvLoginButton::RefreshCheckBox() {
  const ILoginClient* client = LoginClientFactory::LoginClient();
  UIUtils::SetActive(m_checkBoxImage, client && client->IsLoggedIn(ProviderID()));
}
void QorvLoginButton::SetButtonActive(bool a_active) {
  SetInteractable(a_active);
  for (const Ref<Visual>& part : m_displayComponents) {
    if (!part) continue;
    Color color = part->GetColor();
    color.a = a_active ? ACTIVE_ALPHA : INACTIVE_ALPHA;
    part->SetColor(color);
  }
}

// --- Requests ---

void QorvLoginButton::AskConfirmStartNewGame() {
  ShowQuestion(QorvPlatformMessageBox::ConfirmCancel(nullptr, MessageConfirmStartNewGame(),
                                                     Answer(&QorvLoginButton::StartNewGameAfterFlush), nullptr, nullptr,
                                                     Answer(&QorvLoginButton::OnCancel)));
}
void QorvLoginButton::StartLogin() {
  if (QorvLoginManager* manager = QorvLoginManager::Instance()) manager->LastLoggedInProvider = ProviderID();
  ReportNextAccount();
  LinkAccountButton::StartLogin();
}
void QorvLoginButton::StartNewGame() {
  ReportNextAccount();
  m_startingNewGame = true;
  LinkAccountButton::StartNewGame();
}
void QorvLoginButton::StartTakeoverAccount() {
  m_startingNewGame = true;
  FlushTown(Answer(&QorvLoginButton::TakeOverAfterFlush));
}

// --- Results ---

void QorvLoginButton::OnLoginSuccess(AuthenProvider a_providerID) {
  m_OnLoginSuccessEvent.Raise(a_providerID);
  RefreshCheckBox();
  if (!QorvLoginManager::IsAuthenticated() || m_startingNewGame) {
    m_startingNewGame = false;
    m_OnLogoutEvent.Raise();
  }
  LinkAccountButton::OnLoginSuccess(a_providerID);
}
void QorvLoginButton::ReportError(AuthenProvider a_providerID, LoginResult a_result) {
  m_OnLoginSuccessEvent.Remove(this, &QorvLoginButton::OnAccountAttached);
  m_startingNewGame = false;
  RefreshCheckBox();
  OnFailed.Raise();
  LinkAccountButton::ReportError(a_providerID, a_result);
  if (ProviderID() != AP_GAME_CENTER || a_result == LoginResult::LR_AUTHENTICATOR_IN_USE) return;
  s_GameCenterAuthenticationFailed = true;
  SetButtonActive(false);
}

void QorvLoginButton::ReportNextAccount() {
  m_OnLoginSuccessEvent.Remove(this, &QorvLoginButton::OnAccountAttached);
  m_OnLoginSuccessEvent.Add(this, &QorvLoginButton::OnAccountAttached);
}
void QorvLoginButton::OnAccountAttached(AuthenProvider a_providerID) {
  m_OnLoginSuccessEvent.Remove(this, &QorvLoginButton::OnAccountAttached);
  if (QorvLoginManager::IsValidAuthenticator(a_providerID)) {
    QSMarketingManager::LogRegistrationWithAppsFlyer(Enum_Extension::GetDescription(a_providerID));
  }
  if (a_providerID == AP_FACEBOOK && !m_startingNewGame) HandleFacebookAchievement();
}

void QorvLoginButton::HandleFacebookAchievement() {
  ServerActionManager::SendAction(New<ConnectToFacebookAction>());
  QorvSimClient::Get().HandleMissionEvent(New<MissionConnectToFacebookData>(), false, true);
}

}  // namespace qorv
