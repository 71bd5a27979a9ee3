#include "net/PersistManager.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/net/WebForm.h"
#include "foundation/time/Clock.h"
#include "localisation/LocalizationText.h"
#include "net/AccountTakeover.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/ports/LoginIDsPort.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "storage/PersistClient.h"

namespace qorv {

QORV_DESCRIBE(PersistManager) {
  type.Implements<IPersistManager>();
  QORV_FIELDS(MessageGenericLoginFailure, MessageConfirmAccountTakeoverNewAccountEmpty,
              MessageConfirmAccountTakeoverNewAccountValid, MessageConfirmAccountTakeoverBothAccountsValid);
  QORV_METHODS(CreateSingleton);
}

// Clones the authored object, which contains the texts: a login may happen before the game's scene is loaded.
Ref<PersistManager> PersistManager::CreateSingleton() {
  const Ref<SceneObject> authored = Content::Load<SceneObject>("Game/Storage");
  return authored ? SceneObject::Clone(*authored)->Get<PersistManager>() : nullptr;
}

TownData* PersistManager::GetPlayerTownData() {
  const GameInstance* game = Current::Game();
  return game && game->PlayerTown ? game->PlayerTown->Data.Get() : nullptr;
}

// --- Accounts ---

void PersistManager::StartPersistence(bool a_forceRestart, std::function<void()> a_onPersistenceStarted) {
  m_serverBaseURL = ClientConfig::Get().GetVeskarURL("PersistService");
  ServerActionManager::AuthenticationPending = false;
  const LoginPort& login = LoginPort::Get();
  if (!login.HasLoginManager()) return;
  Active = true;
  const AccountTakeover::Texts texts{MessageGenericLoginFailure, MessageConfirmAccountTakeoverNewAccountEmpty,
                                     MessageConfirmAccountTakeoverNewAccountValid,
                                     MessageConfirmAccountTakeoverBothAccountsValid};
  // Without a connection, nobody has signed in, and the game starts with the previous account.
  const bool isUndecided = login.IsUndecided() && !login.IsOffline();
  if (a_forceRestart && (login.HasPreviousLogin() || isUndecided)) {
    AccountTakeover::Begin(texts);
  } else if (SuppressConflictWarning && HandlingDataConflict) {
    // The player has not returned to his previous account, but the game still shows its town.
    if (!login.IsOffline()) {
      AccountTakeover::RequestNewTown(texts);
    } else if (ServerActionManager* actions = ServerActionManager::Instance()) {
      actions->AskToRetry(&AccountTakeover::GoBack);
    }
  }
  if (ClientPort::IsInstalled() && !ClientPort::Get().GameInitialized()) LoginPort::Get().MarkFirstLoginWithoutTown();
  SuppressConflictWarning = false;
  if (a_onPersistenceStarted) a_onPersistenceStarted();
}

void PersistManager::OnConfirmAccountTakeover() {
  AccountTakeover::Confirm();
}
void PersistManager::RestorePreviousAccount() {
  AccountTakeover::GoBack();
}

static void SendBookkeeping() {
  const GameInstance* game = Current::Game();
  if (!game || !game->Player) return;
  const auto analytics = New<StoreAnalyticsAction>();
  if (game->Player->Data) analytics->m_data = game->Player->Data->Analytics;
  ServerActionManager::SendAction(analytics);
  ServerActionManager::SendAction(New<UpdateLastAccessTime>());
}
void PersistManager::FlushData(std::function<void()> a_onFlushComplete) {
  SendBookkeeping();
  if (ServerActionManager::Instance()) ServerActionManager::Instance()->Flush(std::move(a_onFlushComplete));
}
void PersistManager::FlushImmediate(std::function<void()> a_onFlushComplete) {
  SendBookkeeping();
  ServerActionManager::AuthenticationPending = true;  // set before flushing: the callback may reset it
  if (ServerActionManager::Instance()) ServerActionManager::Instance()->FlushImmediate(std::move(a_onFlushComplete));
}
void PersistManager::LoadPlayerData() {
  LoginPort::Get().LoadLocalPlayerAvatar();
}

// --- Objects at the persistence service ---

PersistManager::DataID PersistManager::DataID::GlobalData(const std::string& a_objectID,
                                                          const std::string& a_contextID) {
  DataID id{LoginIDsPort::Get().CID(), "SERVER", a_contextID, a_objectID};
  std::ranges::replace(id.ContextID, '-', '_');
  return id;
}
PersistManager::DataID PersistManager::SummaryDataID(const std::string& a_handleID, const std::string& a_field) {
  return DataID::GlobalData(a_field, a_handleID + "s");
}

std::string PersistManager::GetServerContextID(const DataID& a_id) {
  const auto part = [](const std::string& a_text) { return a_text.empty() ? "0" : a_text; };
  return part(a_id.ProfileID) + "-" + part(a_id.ContextID) + "-VTS";
}
std::optional<std::string> PersistManager::DecodeServerContextID(const std::string& a_id) {
  return PersistClient::SplitServerContextID(a_id).contextID;
}

void PersistManager::Load(const DataID& a_id, std::function<void(Records)> a_callback) {
  Start(LoadCR(a_id, std::move(a_callback)));
}
Routine PersistManager::LoadCR(DataID a_id, std::function<void(Records)> a_callback) {
  WebForm form;
  form.Add("appId", ClientConfig::Get().Get("AppID"));
  form.Add("contextId", GetServerContextID(a_id));
  form.Add("addDataToJsonStructure", "true");
  if (!a_id.ContactID.empty()) form.Add("cid", a_id.ContactID);
  if (!a_id.ObjectID.empty()) form.Add("objectId", a_id.ObjectID);
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(m_serverBaseURL + "load", LoginIDsPort::Get().CID(), std::move(form));
  co_await request;
  Records records;
  for (const Json& item : request->json()["result"].Items()) {
    if (const Ref<PersistObjectWrap> record = PersistClient::DecodeFromWeb(item)) records.push_back(record);
  }
  a_callback(std::move(records));
}

// --- Summaries of other players ---

void PersistManager::OnFrame() {
  m_timeSinceLastUpdate += Clock::Step();
  if (m_timeSinceLastUpdate <= c_secondsBetweenUpdates) return;
  m_timeSinceLastUpdate -= c_secondsBetweenUpdates;
  m_summaries.ForgetOld();
}

Ref<PlayerSummaryData> PersistManager::GetSummaryFromCache(const std::string& a_playerID) const {
  return m_summaries.Find(a_playerID);
}
void PersistManager::GetPlayerSummaryInfo(const std::string& a_playerID,
                                          std::function<void(Ref<PlayerSummaryData>)> a_callback) {
  m_summaries.Get({a_playerID}, [a_callback](const Summaries& a_summaries) { a_callback(a_summaries.front()); });
}
void PersistManager::GetPlayerSummaryInfo(const std::vector<std::string>& a_playerIDs,
                                          std::function<void(Summaries)> a_callback) {
  m_summaries.Get(a_playerIDs, std::move(a_callback));
}

}  // namespace qorv
