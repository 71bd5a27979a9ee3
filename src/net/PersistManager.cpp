#include "net/PersistManager.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/net/WebForm.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/ports/LoginIDsPort.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/PlayerActions.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/progression/Experience.h"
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

// With its texts, also when a login comes before the game's scene.
Ref<PersistManager> PersistManager::CreateSingleton() {
  const Ref<SceneObject> authored = Content::Load<SceneObject>("Game/Storage");
  return authored ? SceneObject::Clone(*authored)->Get<PersistManager>() : nullptr;
}

static GameInstance* CurrentGame() {
  return ClientPort::Installed() ? ClientPort::Installed()->Game() : nullptr;
}
TownData* PersistManager::GetPlayerTownData() {
  const GameInstance* game = CurrentGame();
  return game && game->PlayerTown ? game->PlayerTown->Data.Get() : nullptr;
}

// --- Accounts ---

void PersistManager::StartPersistence(bool a_forceRestart, std::function<void()> a_onPersistenceStarted) {
  m_serverBaseURL = ClientConfig::Instance()->GetVeskarURL("PersistService");
  ServerActionManager::AuthenticationPending = false;
  const LoginPort& login = LoginPort::Installed();
  if (!login.HasLoginManager()) return;
  Active = true;
  ClientPort* client = ClientPort::Installed();
  if (a_forceRestart && (login.HasPreviousLogin() || login.IsUndecided())) {
    if (ServerActionManager::Instance()) ServerActionManager::Instance()->ResetBatchCounter();
    if (!login.IsAuthenticated()) {
      HandlingDataConflict = false;
      const bool isAnother = login.HandleID().empty() || login.HandleID() != login.StoredHandleID();
      if (client && client->GameInitialized()) client->ReloadPlayerData(isAnother, isAnother);
    } else if (SuppressConflictWarning) {
      OnConfirmAccountTakeover();
    } else {
      AskAboutTakeover();
    }
  } else if (SuppressConflictWarning && HandlingDataConflict && ServerActionManager::Instance()) {
    // The account before has not come back, and the game shows its town.
    ServerActionManager::Instance()->AskToRetry([this] { RestorePreviousAccount(); });
  }
  if (client && !client->GameInitialized()) LoginPort::Installed().MarkFirstLoginWithoutTown();
  SuppressConflictWarning = false;
  if (a_onPersistenceStarted) a_onPersistenceStarted();
}

void PersistManager::AskAboutTakeover() {
  HandlingDataConflict = true;
  LoginPort::Installed().HoldLogin();
  const bool isSent = QVServiceClient::Request("PlayerDataStore/GetPlayerTownInfo",
                                               {{"a_playerHandleID", Value(LoginPort::Installed().HandleID())}},
                                               [this](const QVServiceClient::ServiceResponse* a_response) {
                                                 if (!a_response || a_response->StatusCode != 0) {
                                                   ShowLoginFailure();
                                                 } else {
                                                   ShowTakeover(a_response->Get<Ref<TownData>>().Get());
                                                 }
                                               });
  if (!isSent) ShowLoginFailure();
}

void PersistManager::ShowLoginFailure() {
  MessageBoxPort::Box box;
  box.text = MessageGenericLoginFailure;
  box.hasCloseButton = false;  // until then the game shows the town of the one, and is signed in as the other
  box.onOK = [this] { RestorePreviousAccount(); };
  MessageBoxPort::Installed().QorvOK(std::move(box));
}

void PersistManager::ShowTakeover(TownData* a_town) {
  MessageBoxPort::Box box;
  box.text = MessageConfirmAccountTakeoverNewAccountEmpty;
  box.arguments = New<MadlibBlock>();
  const auto tell = [&box](const std::string& a_which, const TownData& a_told) {
    box.arguments->AddArg(a_which + "_TOWN_NAME", a_told.TownName);
    box.arguments->AddArg(a_which + "_TOWN_LEVEL", a_told.XP ? a_told.XP->Level() : 0);
  };
  if (a_town) {
    box.text = MessageConfirmAccountTakeoverNewAccountValid;
    tell("NEW", *a_town);
    if (const TownData* present = GetPlayerTownData()) {
      box.text = MessageConfirmAccountTakeoverBothAccountsValid;
      tell("OLD", *present);
    }
  }
  box.onOK = [this] { OnConfirmAccountTakeover(); };
  box.onNo = [this] { RestorePreviousAccount(); };
  MessageBoxPort::Installed().QorvYesNo(std::move(box));
}

void PersistManager::OnConfirmAccountTakeover() {
  HandlingDataConflict = false;
  LoginPort::Installed().ConfirmLogin();
  ClientPort* client = ClientPort::Installed();
  if (client && client->GameInitialized()) client->ReloadPlayerData(false, true);
}
void PersistManager::RestorePreviousAccount() {
  SuppressConflictWarning = true;
  LoginPort::Installed().RevertToPreviousLogin();
}

static void SendBookkeeping() {
  const GameInstance* game = CurrentGame();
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
  if (ServerActionManager::Instance()) ServerActionManager::Instance()->FlushImmediate(std::move(a_onFlushComplete));
  ServerActionManager::AuthenticationPending = true;
}
void PersistManager::LoadPlayerData() {
  LoginPort::Installed().LoadLocalPlayerAvatar();
}

// --- Objects at the persistence service ---

PersistManager::DataID PersistManager::DataID::GlobalData(const std::string& a_objectID,
                                                          const std::string& a_contextID) {
  DataID id{LoginIDsPort::Installed().CID(), "SERVER", a_contextID, a_objectID};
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
  form.Add("appId", ClientConfig::Instance()->Get("AppID"));
  form.Add("contextId", GetServerContextID(a_id));
  form.Add("addDataToJsonStructure", "true");
  if (!a_id.ContactID.empty()) form.Add("cid", a_id.ContactID);
  if (!a_id.ObjectID.empty()) form.Add("objectId", a_id.ObjectID);
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(m_serverBaseURL + "load", LoginIDsPort::Installed().CID(), std::move(form));
  co_await request;
  Records records;
  for (const Json& item : request->json()["result"].Items()) {
    if (const Ref<PersistObjectWrap> record = PersistClient::DecodeFromWeb(item)) records.push_back(record);
  }
  a_callback(std::move(records));
}

// --- Summaries of other players ---

Ref<PlayerSummaryData> PersistManager::GetSummaryFromCache(const std::string& a_playerID) const {
  const auto found = m_playerSummaryCache.find(a_playerID);
  if (found == m_playerSummaryCache.end()) return nullptr;
  const TimeSpan age = Clock::Local() - found->second->LoadedTime;
  return age.TotalMinutes() < c_summaryCacheExpiryMinutes ? found->second : nullptr;
}

void PersistManager::OnFrame() {
  m_timeSinceLastUpdate += Clock::Step();
  if (m_timeSinceLastUpdate <= c_secondsBetweenUpdates) return;
  m_timeSinceLastUpdate -= c_secondsBetweenUpdates;
  std::erase_if(m_playerSummaryCache, [this](const auto& a_entry) { return !GetSummaryFromCache(a_entry.first); });
}

// The persistence service is asked for each player, the game server once for all that it does not know.
struct PersistManager::SummaryRequest : Object {
  std::vector<std::string> ids;
  std::map<std::string, Ref<PlayerSummaryData>> found;
  std::vector<std::string> unknown;
  size_t remaining = 0;
  std::function<void(Summaries)> callback;

  void Answer() {
    Summaries summaries;
    for (const std::string& id : ids) summaries.push_back(found[id]);
    callback(std::move(summaries));
  }
};

void PersistManager::GetPlayerSummaryInfo(const std::string& a_playerID,
                                          std::function<void(Ref<PlayerSummaryData>)> a_callback) {
  GetPlayerSummaryInfo(std::vector{a_playerID},
                       [a_callback](const Summaries& a_summaries) { a_callback(a_summaries.front()); });
}

void PersistManager::GetPlayerSummaryInfo(const std::vector<std::string>& a_playerIDs,
                                          std::function<void(Summaries)> a_callback) {
  const auto request = New<SummaryRequest>();
  request->ids = a_playerIDs;
  request->callback = std::move(a_callback);
  std::vector<std::string> missing;
  for (const std::string& id : a_playerIDs) {
    Ref<PlayerSummaryData>& summary = request->found[id];
    summary = GetSummaryFromCache(id);
    if (!summary && std::ranges::find(missing, id) == missing.end()) missing.push_back(id);
  }
  request->remaining = missing.size();
  if (missing.empty()) request->Answer();
  for (const std::string& id : missing) {
    Load(SummaryDataID(id, ""), [this, request, id](const Records& a_records) {
      try {
        if (a_records.size() >= PlayerSummaryData::c_minValidFields) {
          request->found[id] = m_playerSummaryCache[id] = New<PlayerSummaryData>(a_records);
        }
      } catch (const std::exception&) {  // the game server will know
      }
      if (!request->found[id]) request->unknown.push_back(id);
      if (--request->remaining == 0) Finish(request);
    });
  }
}

void PersistManager::Finish(const Ref<SummaryRequest>& a_request) {
  if (a_request->unknown.empty()) {
    a_request->Answer();
    return;
  }
  ServerActionManager::Options options;
  options.onFail = [a_request] { a_request->Answer(); };
  ServerActionManager::SendVTSRequest(
      "PlayerSummary/GetPlayerSummaryInfo", {{"PlayerIDs", Value(SerializerBridge::ToJson(Value(a_request->unknown)))}},
      [this, a_request](const ServerActionManager::Response* a_response) {
        const Summaries summaries = a_response ? a_response->Get<Summaries>() : Summaries();
        for (size_t i = 0; i < std::min(summaries.size(), a_request->unknown.size()); ++i) {
          if (!summaries[i]) continue;
          m_playerSummaryCache[a_request->unknown[i]] = a_request->found[a_request->unknown[i]] = summaries[i];
        }
        a_request->Answer();
      },
      options);
}

}  // namespace qorv
