#include "services/login/QorvLoginManager.h"

#include <algorithm>
#include <memory>

#include "assets/AssetFactory.h"
#include "assets/patching/AssetFactoryPatcher.h"
#include "client/start/CreateQorvGameManagers.h"
#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/PersistManager.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClient.h"
#include "simulation/ports/LoginPort.h"
#include "storage/LocalData.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(QorvLoginManager) {
  QORV_FIELDS(m_messageFacebookGenericLoginFailure, m_messageGameCenterGenericLoginFailure,
              m_messageGooglePlayGenericLoginFailure);
  QORV_METHODS(CreateSingleton);
}

namespace {

class Port final : public LoginPort {
  static QorvLoginManager* Manager() { return LoginManager::HasInstance() ? QorvLoginManager::Instance() : nullptr; }
  static LocalData* Stored() {
    return QorvSimClient::Instance() ? QorvSimClient::Instance()->LocalDataContainer.Get() : nullptr;
  }

  bool HasLoggedIn() const override { return Manager() && Manager()->HasLoggedIn(); }
  bool IsInDisconnectedState() const override { return Manager() && Manager()->IsInDisconnectedState(); }
  bool HasLoginManager() const override { return Manager() != nullptr; }
  bool HasPreviousLogin() const override { return Manager() && !Manager()->IsFirstLogin(); }
  bool IsAuthenticated() const override { return QorvLoginManager::IsAuthenticated(); }
  std::string StoredHandleID() const override { return Stored() ? Stored()->HandleID.ToString() : ""; }
  void MarkFirstLoginWithoutTown() override {
    LocalClientUser* user = QorvUserManager::LocalClientUser();
    if (user && Stored() && !Stored()->TownCreated) user->SetFirstLogin(true);
  }
  void RevertToPreviousLogin() override {
    if (LoginClient::HasInstance()) LoginClient::Instance()->RevertToPreviousLogin();
  }
  void KeepPreviousLogin() override {
    if (LoginClient::HasInstance()) LoginClient::Instance()->KeepPreviousLogin();
  }
  void ConfirmLogin() override {
    if (LoginClient::HasInstance()) LoginClient::Instance()->ConfirmLogin();
  }
  bool IsPreviousAccount() const override {
    return LoginClient::HasInstance() && LoginClient::Instance()->IsPreviousAccount();
  }
  bool IsOffline() const override {
    return LoginClient::HasInstance() &&
           LoginClient::Instance()->GetLoginState() == LoginResult::LR_NETWORK_UNAVAILABLE;
  }
  bool IsUndecided() const override { return LoginClient::HasInstance() && LoginClient::Instance()->IsUndecided(); }
  void LoadLocalPlayerAvatar() override {
    if (QorvUserManager* users = QorvUserManager::Instance()) users->LoadLocalPlayerAvatar(nullptr);
  }
  std::string HandleID() const override { return QorvUserManager::LocalPlayerHandleID(); }
  void FindPlayers(const std::string& a_name, std::function<void(const std::vector<PlayerName>&)> a_onFound) override {
    if (!QorvUserManager::Instance()) return a_onFound({});
    QorvUserManager::Instance()->FindUserByName(a_name, [a_onFound](const PlatformUsers& a_users) {
      std::vector<PlayerName> players;
      for (const InterfaceRef<IPlatformUserProfile>& user : a_users) players.push_back({user->id(), user->userName()});
      a_onFound(players);
    });
  }
};

}  // namespace

QorvLoginManager* QorvLoginManager::Instance() {
  return dynamic_cast<QorvLoginManager*>(LoginManager::Instance());
}

Component* QorvLoginManager::CreateSingleton() {
  constexpr const char* c_tree = "Game/LoginManager";
  if (LoginManager::HasInstance()) return nullptr;
  Component* manager = AssetFactory::Get().InstantiateComponent<QorvLoginManager>(AssetPath(c_tree));
  if (!manager) throw std::logic_error(std::string("No login manager in ") + c_tree);
  return manager;
}

void QorvLoginManager::OnCreated() {
  LoginManagerV2::OnCreated();
  static Port port;
  static const LoginPort::Installation s_installed(port);
}

// --- State ---

bool QorvLoginManager::IsClientLoaded() const {
  return QorvSimClient::Instance() && CreateQorvGameManagers::Loaded();
}
bool QorvLoginManager::HasReceievedLoginResponse() const {
  return HasLoggedIn() || InvalidTokenState() || IsClientOutOfDate() || IsDataOutOfDate() || IsPlayerBanned();
}
bool QorvLoginManager::IsInDisconnectedState() const {
  return !HasLoggedIn() || InvalidTokenState() || IsClientOutOfDate() || IsClientOutOfDatePending() ||
         IsDataOutOfDate() || IsPlayerBanned() || IsPlayerInvalid();
}

bool QorvLoginManager::IsValidAuthenticator(AuthenProvider a_providerID) {
  return AuthenProvider_Extension::IsConcreteAuthenticator(a_providerID);
}
bool QorvLoginManager::IsAuthenticated() {
  return LoginClient::HasInstance() && LoginClient::Instance()->IsLoggedIn();
}
bool QorvLoginManager::AreExternalAuthenticatorsAvailable() {
  return std::ranges::any_of(Enum<AuthenProvider>::Values(), [](AuthenProvider a_provider) {
    return IsValidAuthenticator(a_provider) && LoginClient::Get().CanLogin(a_provider);
  });
}

void QorvLoginManager::RemoveAllAuthenticators() {
  Start(RemoveAllAuthenticatorsCR());
}
Routine QorvLoginManager::RemoveAllAuthenticatorsCR() {
  for (const AuthenProvider provider : LoginClient::Get().CurrentAuthenProviders()) {
    if (!IsValidAuthenticator(provider)) continue;
    co_await Done(Runnable::Run(RemoveAuthenticator(provider), "RemoveAuthenticator"));
  }
}
Routine QorvLoginManager::RemoveAuthenticator(AuthenProvider a_providerID) {
  co_await Seconds(5);
  ClientSocial* social = ClientSocial::Active();
  if (!social) co_return;
  const auto isAnswered = std::make_shared<bool>(false);
  social->RemoveAccount(a_providerID, [isAnswered](LoginResult) { *isAnswered = true; });
  co_await While([&isAnswered] { return !*isAnswered; });
}

// --- Messages ---

void QorvLoginManager::ShowClientOutOfDate() {
  const Ref<MadlibBlock> arguments = New<MadlibBlock>();
  arguments->AddArg("DBG", "");
  Keep(QorvPlatformMessageBox::QorvOK(MessageOutOfDateClient(), &AssetFactoryPatcher::QuitForUpdate, arguments));
}
void QorvLoginManager::ShowDataOutOfDate() {
  Keep(QorvPlatformMessageBox::QorvOK(MessageOutOfDateData(), &AssetFactoryPatcher::QuitForUpdate));
}

const Ref<LocalizationText>& QorvLoginManager::MessageGenericLoginFailure() const {
  if (LastLoggedInProvider == AuthenProvider::AP_GOOGLE_PLAY) return m_messageGooglePlayGenericLoginFailure;
  if (LastLoggedInProvider == AuthenProvider::AP_GAME_CENTER) return m_messageGameCenterGenericLoginFailure;
  return m_messageFacebookGenericLoginFailure;
}
// After a start without a connection, the avatar could not be loaded at the login.
void QorvLoginManager::OnPlayerHandleDownloaded() {
  LoginPort::Get().LoadLocalPlayerAvatar();
}
void QorvLoginManager::BeforePersistence() {
  if (PersistManager* storage = PersistManager::Instance()) {
    storage->MessageGenericLoginFailure = MessageGenericLoginFailure();
  }
}

}  // namespace qorv
