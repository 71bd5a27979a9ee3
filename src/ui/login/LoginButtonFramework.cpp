#include "ui/login/LoginButtonFramework.h"

#include <stdexcept>

#include "client/input/InputManager.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "platform/instances/CoreManagers.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/LoginDetails.h"
#include "services/login/LoginInterfaces.h"
#include "services/login/QorvLoginManager.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"

namespace qorv {

QORV_DESCRIBE(LoginButtonFramework) {
  QORV_FIELDS(m_providerID, m_button, m_captionLogout, m_captionStartNewGame, m_messageConfirmLogout,
              m_messageConfirmNewGame, m_messageLogoutChoices);
  QORV_METHODS(OnClick);
}

using enum AuthenProvider;
using enum LoginResult;

LoginButtonFramework::LoginButtonFramework() = default;
LoginButtonFramework::~LoginButtonFramework() = default;

void LoginButtonFramework::OnEnabled() {
  SetInteractable(true);
}
void LoginButtonFramework::OnStarted() {
  if (!AuthenProvider_Extension::IsConcreteAuthenticator(m_providerID) || m_providerID == AP_UNSUBSCRIBED) {
    throw std::logic_error("LoginButton should be configured for login to an external authenticator");
  }
  if (ILoginClient* client = LoginClientFactory::LoginClient()) {
    client->OnLogin().Add(this, &LoginButtonFramework::OnLogin);
  }
}
void LoginButtonFramework::OnDestroyed() {
  SetLoginPending(false);  // otherwise the overlay would stay open
  if (!m_isFlushingTown) return;
  Account::IsLeaving = false;  // the player data was reloaded, and the player keeps the current town
  if (ClientSocial* social = ClientSocial::Active()) social->UnlinkForeignAccount(m_providerID);
}

bool LoginButtonFramework::Interactable() const {
  return m_button && m_button->Interactive();
}
void LoginButtonFramework::SetInteractable(bool a_interactable) {
  if (m_button) m_button->SetInteractive(a_interactable);
}
void LoginButtonFramework::SetLoginPending(bool a_pending) {
  if (std::exchange(m_loginPending, a_pending) == a_pending) return;
  constexpr const char* c_request = "LOGIN";
  a_pending ? LoadingOverlay::Push(c_request) : LoadingOverlay::Pop(c_request);
  InputManager* input = InputManager::Instance();
  if (input) a_pending ? input->GiveFocus(this) : input->UIClosed(this);
}

// --- Choices ---

void LoginButtonFramework::OnClick() {
  if (m_loginPending) return;
  SetInteractable(false);
  const ILoginClient* client = LoginClientFactory::LoginClient();
  client && client->IsLoggedIn(m_providerID) ? HandleClickWhenLoggedIn() : HandleClickWhenLoggedOut();
}

void LoginButtonFramework::ShowQuestion(MessageBox* a_box) {
  m_question = a_box;
  if (a_box) a_box->ProtectFirstAnswer();  // unlinking or a new game can cost the player his town
  Start(WaitForAnswerCR(a_box));
}
Routine LoginButtonFramework::WaitForAnswerCR(Ref<MessageBox> a_box) {
  co_await While([&a_box] { return a_box && a_box->Owner().Active(); });
  if (m_question.Peek() == a_box.Peek() && !m_loginPending) OnCancel();
}

void LoginButtonFramework::DisplayLogoutChoices() {
  using Config = MessageBox::ButtonConfig;
  const Config logout(Answer(&LoginButtonFramework::AskConfirmStartLogout), m_captionLogout);
  const Config newGame(Answer(&LoginButtonFramework::AskConfirmStartNewGame), m_captionStartNewGame);
  ShowQuestion(MessageBox::Custom(m_messageLogoutChoices, {logout, newGame}));
}
void LoginButtonFramework::AskConfirmStartLogout() {
  ShowQuestion(MessageBox::YesNo(m_messageConfirmLogout, Answer(&LoginButtonFramework::StartLogout),
                                 Answer(&LoginButtonFramework::OnCancel)));
}
void LoginButtonFramework::AskConfirmStartNewGame() {
  ShowQuestion(MessageBox::YesNo(m_messageConfirmNewGame, Answer(&LoginButtonFramework::StartNewGameAfterFlush),
                                 Answer(&LoginButtonFramework::OnCancel)));
}

void LoginButtonFramework::StartNewGameAfterFlush() {
  FlushTown(Answer(&LoginButtonFramework::StartNewGame));
}
void LoginButtonFramework::FlushTown(std::function<void()> a_signIn) {
  SetLoginPending(true);
  IPersistManager* storage = CoreManagers::PersistManager();
  if (!storage) return a_signIn();
  m_isFlushingTown = true;
  storage->FlushImmediate([self = Ref(this), a_signIn = std::move(a_signIn)] {
    if (!self) return;
    self->m_isFlushingTown = false;
    a_signIn();
  });
}

// --- Results ---

void LoginButtonFramework::OnLogin(const LoginDetails& a_details) {
  if (!m_loginPending) return;
  if (m_isUnlinking) {
    m_hasLeftTown = true;
    return;
  }
  SetLoginPending(false);
  for (const AuthenProvider provider : {m_providerID, AP_UNSUBSCRIBED, AP_ANON}) {
    const LoginResult* result = a_details.Of(provider);
    if (!result) continue;
    if (*result == LR_OK) return OnLoginSuccess(provider);
    return ReportLogin(provider, *result);
  }
  SetInteractable(true);
}
void LoginButtonFramework::ReportLogin(AuthenProvider a_providerID, LoginResult a_result) {
  m_isErrorShown = a_result == LR_AUTHENTICATOR_DISABLED;
  ReportError(a_providerID, a_result);
  m_isErrorShown = false;
}

void LoginButtonFramework::BeginUnlinking() {
  SetLoginPending(true);
  m_isUnlinking = true;
}
void LoginButtonFramework::EndUnlinking(LoginResult a_result) {
  SetLoginPending(false);
  m_isUnlinking = false;
  if (a_result == LR_OK) {
    OnLoginSuccess(m_providerID);
  } else {
    m_hasLeftTown ? ReportLogin(m_providerID, a_result) : ReportError(m_providerID, a_result);
  }
  m_hasLeftTown = false;
}

void LoginButtonFramework::OnLoginSuccess(AuthenProvider /*a_providerID*/) {
  SetInteractable(true);
}

void LoginButtonFramework::ReportError(AuthenProvider /*a_providerID*/, LoginResult a_result) {
  SetInteractable(true);
  const QorvLoginManager* manager = QorvLoginManager::Instance();
  if (!manager || m_isErrorShown) return;
  Ref<LocalizationText> text;
  if (a_result == LR_AUTHENTICATOR_DISABLED) text = manager->MessageSignInDisabled();
  if (a_result == LR_INTERNAL_ERROR) text = manager->MessageInternalError();
  if (a_result == LR_NETWORK_UNAVAILABLE) text = manager->MessageNetworkUnavailable();
  // It is unknown whether the new game was created.
  if (a_result == LR_INTERNAL_ERROR && m_hasLeftTown) text = New<LocalizationText>("Login", "UnlinkUnanswered");
  if (text) MessageBox::OK(text);
}

}  // namespace qorv
