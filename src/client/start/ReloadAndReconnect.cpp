// The part of QorvSimClient that saves before a pause and reloads the player's data, for example after an error, after
// a purchase or for another account.
#include <algorithm>
#include <optional>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/buildings/TownEdit.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/IdentityStages.h"
#include "client/start/QorvSimClient.h"
#include "client/start/StartupStages.h"
#include "client/start/UnsentBattles.h"
#include "client/town/TownClientManager.h"
#include "engine/content/Content.h"
#include "engine/storage/Preferences.h"
#include "foundation/Busy.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/ClientID.h"
#include "net/Outbox.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/pools/GameObjectPool.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/QorvLoginManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/TownViewPort.h"
#include "storage/LocalData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

// --- Pause ---

static bool IsBuilding() {
  return Screens::Buildings() && Screens::Buildings()->TownEditHUD();
}

Routine QorvSimClient::SaveForPause() {
  const Busy busy(m_suspending);
  const PlayerInstance* player = m_game ? m_game->Player.Get() : nullptr;
  if (player) {
    const auto analytics = New<StoreAnalyticsAction>();
    analytics->m_data = player->Data->Analytics;
    ServerActionManager::SendAction(analytics);
    ServerActionManager::SendAction(New<UpdateLastAccessTime>());
    Guarded(this, "storing the town", [] { TownEdit::Store(); });  // the other actions must be sent nevertheless
  }
  ServerActionManager* actions = ServerActionManager::Instance();
  if (!actions || ServerActionManager::AuthenticationPending || !player) co_return;
  // Waits until pending requests and these actions have been sent.
  const auto isSent = std::make_shared<bool>(false);
  actions->FlushImmediate([isSent] { *isSent = true; });
  co_await While([&isSent] { return ServerActionManager::HasInstance() && !*isSent; });
}

// Called once per frame while the program waits to quit.
bool QorvSimClient::IsSavingForQuit() {
  if (!m_suspending && IsBuilding()) {
    Screens::Buildings()->MoveModeServerSyncShutdown();
    Start(SaveForPause());  // waits until the layout was sent
  }
  return m_suspending;
}

// Called once per frame. A suspension of the device is not reported as a pause, but leaves a gap between two frames.
void QorvSimClient::ReloadAfterSuspension() {
  const double now = Clock::Real();
  const double passed = now - std::exchange(m_lastFrame, now);
  constexpr float c_shortestSuspension = 10;  // seconds; a shorter gap may be a slow frame
  if (passed >= double{std::max(TownViewPort::Get().SuspendTimeout(), c_shortestSuspension)}) ReloadWhenIdle();
}

static bool IsWaiting(const GameInstance& a_game) {
  return !LoadingScreen::IsHidden() || LoadingPopupUI::Instance() || SafeOpenUI::IsPreviewOpen() ||
         a_game.Combat->IsEndInterrupted();
}

// True while LoadPlayerCR or SendBattlesAndLoadCR waits for the server. Their requests are not in the request queue of
// ServerActionManager.
static bool s_isLoadingPlayer = false;

// Called once per frame. An error may have interrupted the code that would have ended the player's waiting. Time during
// which a slow server processes a request does not count.
void QorvSimClient::ReloadIfStuck() {
  constexpr float c_patience = 25;  // seconds; TutorialManager first helps new players without a tutorial
  const uint32_t errors = ReportedErrors();
  if (errors == m_handledErrors) return;
  const bool isWaiting = GameInitialized && (ReconnectingPlayer || IsWaiting(*m_game));
  if (isWaiting && UIManager::Get().IsOpen<QorvPlatformMessageBox>()) return;  // waits for the player's answer
  // With a bad connection, a response can take minutes. If the player were loaded again meanwhile, the second response
  // would undo what the player does after the first one.
  const ServerActionManager* actions = ServerActionManager::Instance();
  const bool isRequesting = !ReconnectingPlayer && actions && actions->IsProcessingRequests();
  if (isWaiting && (s_isLoadingPlayer || isRequesting)) return;
  m_secondsSinceError += Clock::RealStep();
  if (isWaiting && m_secondsSinceError < c_patience) return;
  m_handledErrors = errors;
  m_secondsSinceError = 0;
  if (isWaiting) ReloadPlayerData(false, true, true);
}

// --- Reloading the player's data ---

// Also returns true while the player scouts the town before the battle.
static bool IsAtCombat(const GameInstance& a_game) {
  return a_game.Combat->InCombat() || a_game.Combat->CurrentStage == CombatManager::Stage::PreCombat;
}

static void LeaveCombat(GameInstance& a_game) {
  a_game.Combat->ShutdownCombat(true);
  if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
  if (TownClientManager::HasInstance()) TownClientManager::Instance()->UnloadCombatPrefabs();
  GameObjectPool::UnloadEmptyPools(true, true);
  if (AssetCacher::HasInstance()) AssetCacher::Get().ClearCache(true);
}

// Id of the player whose data was requested by the last reload.
static std::string& RequestedHandleID() {
  static auto& s_handle = *new std::string;
  return s_handle;
}

constexpr const char* c_load = "PlayerDataStore/LoadPlayerData";

// Returns true if there are new actions or requests since the player's data was requested. Ignores other requests for
// the data, and returns false if the town of another account is shown.
static bool HasChanged() {
  const ServerActionManager* actions = ServerActionManager::Instance();
  if (!actions || !Account::IsSettled()) return false;
  const auto isOther = [](const Ref<VTSRequest>& a_request) { return a_request->URL() != c_load; };
  return !actions->WaitingActions().empty() || std::ranges::any_of(actions->WaitingRequests(), isOther);
}

// Waits for pending requests before it loads the player's data. Their responses would otherwise change the new data,
// which may already contain the change. If a_isReplaced is true, changes to the old data are not sent to the server.
static Routine LoadPlayerCR(QVServiceClient::Form a_form, VTSRequest::Callback a_onDone, bool a_isReplaced,
                            std::string a_player) {
  std::optional<Busy> loading(std::in_place, s_isLoadingPlayer);
  std::optional<ServerActionManager::SendingBlocker> sendingBlocker;
  if (a_isReplaced) sendingBlocker.emplace();
  if (const ServerActionManager* actions = ServerActionManager::Instance()) {
    const auto& requests = actions->WaitingRequests();
    const Ref<VTSRequest> request = requests.empty() ? nullptr : requests.front();
    const double end = Clock::Real() + ServerActionManager::c_vtsTimeoutInSeconds;
    const auto waits = [&] { return (request && !request->IsDone()) || actions->IsWaitingOnBatch(); };
    co_await While([&] { return waits() && Clock::Real() < end; });
    if (request) request->Drop();
  }
  co_await NextFrame();  // from the next frame on, UnsentBattles can send the dropped request again
  co_await Through(UnsentBattles::SendCR(std::move(a_player)));
  const auto waitsOnBatch = [] {
    return ServerActionManager::HasInstance() && ServerActionManager::Instance()->IsWaitingOnBatch();
  };
  const bool isAhead = waitsOnBatch();
  a_form.emplace_back("ClientID", Value(ClientID()));
  const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(c_load, std::move(a_form));
  if (call) co_await call;
  sendingBlocker.reset();
  loading.reset();
  a_onDone(call ? call->Response.Get() : nullptr);
  if (!isAhead || !a_isReplaced || !call || !call->Response) co_return;
  co_await While(waitsOnBatch);
  // The loaded data does not include the actions that were being processed.
  QorvSimClient::Get().ReloadWhenIdle();
}

static Routine SendBattlesAndLoadCR(std::string a_player, std::function<void()> a_load) {
  const Busy loading(s_isLoadingPlayer);
  co_await Through(UnsentBattles::SendCR(std::move(a_player)));
  a_load();
}

void QorvSimClient::ReloadPlayerData(bool a_forceNew, bool a_forceTranstion, bool a_resetUIForResync) {
  if (!m_game || !m_game->Player) {
    ReconnectingPlayer = false;  // there is nothing to reload; while this is true, no actions are sent
    return;
  }
  if (Account::IsToBeChosen) {  // one of the two towns is loaded after the choice
    if (a_forceTranstion) LoadingScreen::Hide();
    return;
  }
  if (IsAtCombat(*m_game)) {
    LeaveCombat(*m_game);
  } else {
    m_game->Combat->ConcludeAtOnce();
    if (Screens::Summary()) Screens::Summary()->HideCombatSummary();
  }
  const bool isAnother = a_forceNew || Account::ShownTown() != Account::Town::Own;
  if (BuildingPanels* panels = Screens::Buildings()) panels->MoveModeServerSyncShutdown(!isAnother);
  const bool useTransition = a_forceTranstion || a_forceNew;
  const LocalPlayerHandle* handle = QorvUserManager::LocalPlayerHandle();
  if (useTransition) {
    LoadingScreen::Show();
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->EnableSkybox(false);
  }
  if (InputManager* input = InputManager::Instance()) input->SetCanDragCamera(true);
  if (isAnother) Account::OnChanging.Raise();
  if (TutorialManager* tutorials = TutorialManager::Instance()) tutorials->AbortAll();
  m_game->Player->CancelAllQorvEventSyncListeners();

  // ForceNew replaces an existing town on the server, so only set it for the first login of an account.
  const LocalClientUser* user = QorvUserManager::LocalClientUser();
  const bool isNew = a_forceNew && user && user->FirstLogin();
  QVServiceClient::Form form{{"ID", Value(handle ? handle->id() : std::string())},
                             {"ForceNew", Value(isNew)},
                             {"FirstLogin", Value(isNew)},
                             {"UserName", Value(handle ? handle->userName() : std::string())}};
  const std::string asked = RequestedHandleID() = handle ? handle->id() : "";
  const auto onDone = [self = Ref<QorvSimClient>(this), asked, useTransition, a_forceNew,
                       a_resetUIForResync](const QVServiceClient::ServiceResponse* a_response) {
    static const QVServiceClient::ServiceResponse s_none(QVServiceClient::ERROR, std::nullopt);
    if (self && asked == RequestedHandleID()) {  // otherwise, the data of another account has been requested since
      self->OnReloadPlayerDataResponse(a_response ? *a_response : s_none, useTransition, a_forceNew,
                                       a_resetUIForResync);
    }
  };
  if (ReconnectingPlayer || isAnother || ServerActionManager::AuthenticationPending) {
    const bool isReplaced = ReconnectingPlayer && !isAnother;  // otherwise, the player can still return to the old town
    Start(LoadPlayerCR(std::move(form), onDone, isReplaced, isNew ? "" : asked));
    return;
  }
  // Use the normal request queue. The response then includes everything the player has done before, and no change is
  // counted twice.
  const auto onLoaded = [self = Ref<QorvSimClient>(this), onDone](const QVServiceClient::ServiceResponse* a_response) {
    const bool isLoadedByOthers = !a_response && self && self->ReconnectingPlayer;
    if (!isLoadedByOthers) onDone(a_response);
  };
  const auto load = [form, onLoaded] {
    ServerActionManager::SendVTSRequest(
        c_load, form, onLoaded, {.callNormalCallbackOnFailure = true, .autoRetry = false, .isOfAccount = false});
  };
  Outbox::HasUnanswered(asked) ? void(Start(SendBattlesAndLoadCR(asked, load))) : load();
}

// Several callers may be waiting, for example for the products of one purchase. The data is reloaded only once, after
// the last response.
Routine QorvSimClient::ReloadWhenIdleCR() {
  const Ref<PlayerData> player = PlayerDataContainer;
  const auto isLoadedByOthers = [&] { return ReconnectingPlayer || PlayerDataContainer != player; };
  const auto hasRequests = [] {
    return ServerActionManager::HasInstance() && !ServerActionManager::Instance()->WaitingRequests().empty();
  };
  co_await While([&] {
    // After a login, the player may choose to keep the current town.
    const bool isBusy = !m_game->Logic->CanReload() || !Account::IsSettled() || hasRequests();
    return isBusy && !isLoadedByOthers();
  });
  if (!isLoadedByOthers()) ReloadPlayerData(false, false, false);
}
void QorvSimClient::ReloadWhenIdle() {
  Start(ReloadWhenIdleCR());
}

// Closes the screens, which show the data of the previous account. Discards the actions that they send while closing,
// because the server would apply them to the new account.
static void CloseScreens() {
  const ServerActionManager::SendingBlocker sendingBlocker;
  if (InputManager* input = InputManager::Instance()) input->CloseFocusStack();
}

// Discards everything that was not sent yet, including the layout in the town editor. It belongs to the data that
// another device has changed since.
static void DiscardChanges() {
  if (IsBuilding()) Screens::Buildings()->MoveModeServerSyncShutdown(false);
  if (ServerActionManager* actions = ServerActionManager::Instance()) actions->DiscardActions();
}

void QorvSimClient::OnReloadPlayerDataResponse(const QVServiceClient::ServiceResponse& a_response, bool a_useTransition,
                                               bool a_forceNew, bool a_resetUIForResync) {
  // Reset ReconnectingPlayer even if the data is invalid or an error occurs, because no actions are sent until then.
  const struct Answered {
    ~Answered() { client.ReconnectingPlayer = false; }
    QorvSimClient& client;
  } answered{*this};
  Ref<PlayerData> player;
  Guarded(this, "decoding the player's data", [&] {
    if (a_response.StatusCode == 0) player = StartupStages::DecodePlayerData(a_response.Data.value_or(""));
  });
  if (!player || !player->Town || !player->Info) {
    const QorvLoginManager* login = QorvLoginManager::Instance();
    if (login && login->IsInDisconnectedState()) return;  // handled by the login
    const auto reload = [self = Ref<QorvSimClient>(this), a_useTransition, a_forceNew](ReachabilityStatus) {
      if (self) self->ReloadPlayerData(a_forceNew, a_useTransition, true);
    };
    // Requests fail without being sent until the connection has been checked again. After a long outage, the next
    // regular check may be minutes away.
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Server", "ServerErrorTitle"),
                                   New<LocalizationText>("Server", "ServerErrorBody"),
                                   [reload] { Reachability::Check(reload); });
    return;
  }
  if (a_response.StatusMessage == "Replaced") DiscardChanges();
  if (IsBuilding() || (!ReconnectingPlayer && HasChanged())) {
    // The data does not include what the player has done since the request. Load it again.
    ReconnectingPlayer = false;
    return ReloadPlayerData(a_forceNew, a_useTransition, a_resetUIForResync);
  }
  if (IsAtCombat(*m_game)) LeaveCombat(*m_game);  // the battle may have started after the request
  // If another account is just signing in, its data is loaded afterwards.
  const std::string handle = RequestedHandleID().empty() ? QorvUserManager::LocalPlayerHandleID() : RequestedHandleID();
  const bool isAnother = LocalDataContainer && !handle.empty() && LocalDataContainer->HandleID.ToString() != handle;
  if (isAnother) {
    LocalDataContainer->HandleID = GUID(handle);
    LocalDataContainer->Save();
    // These actions belong to the previous account. They were kept until now because the player could have returned to
    // it.
    if (ServerActionManager* actions = ServerActionManager::Instance()) actions->DiscardActions();
    // A battle may have ended after the request. Its summary would lead to the map.
    if (FightSummary* summary = Screens::Summary()) summary->HideCombatSummary();
  }
  StartupStages::SendArmyChanges(*player);
  PlayerDataContainer = player;
  LoadingPopupUI::HideLoadingPopup();  // the code that opened it may not receive a response anymore
  Guarded(this, "reloading the town", [] {
    if (TownClientManager::HasInstance()) TownClientManager::Instance()->ReloadPlayerTown();
  });
  if (isAnother) Account::OnChanged.Raise();
  Guarded(this, "refreshing the top bar", [&] {
    if (!WorldRegionTownNameHUDUI::HasInstance()) return;
    WorldRegionTownNameHUDUI& topBar = *WorldRegionTownNameHUDUI::Instance();
    a_resetUIForResync ? topBar.ResetUIAfterResync() : topBar.RefreshUIOnReload(a_forceNew);
  });
  if (isAnother) Guarded(this, "closing the open screens", &CloseScreens);
  if (a_useTransition && Screens::Startup()) {
    Screens::Startup()->HideLoadingScreenAfterTownLoads();
  }
  GameInitStageLoadLocalData::UploadStoredDuel();  // the reload may have cancelled the upload
}

void QorvSimClient::ReconnectPlayer() {
  QorvAnalytics::ClientResync(2, "");
  if (ServerActionManager* actions = ServerActionManager::Instance()) actions->ResetBatchCounter();
  ReloadPlayerData(false, false, false);
}

Routine QorvSimClient::TryToReconnect() {
  co_await Seconds(static_cast<float>(m_connectionRetryTime));
  const QorvLoginManager* login = QorvLoginManager::Instance();
  if (IsFullConnection(m_lastReachabilityStatus) || ReconnectingPlayer || (login && login->IsInDisconnectedState())) {
    co_return;
  }
  ReconnectingPlayer = true;
  const char* body = m_game->Combat->InCombat() ? "ServerErrorBodyCombat" : "ServerErrorBody";
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Server", "ServerErrorTitle"),
                                 New<LocalizationText>("Server", body), [this] { ReconnectPlayer(); });
}

// --- Connection ---

void QorvSimClient::ConnectivityStatusChanged(Connectivity::ConnectionStrength a_strength) {
  if (std::exchange(m_lastConnectionStrength, a_strength) == a_strength) return;
  if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->SetConnectivityStatus(a_strength);
}
void QorvSimClient::ReachabilityStatusChanged(ReachabilityStatus a_status) {
  m_lastReachabilityStatus = a_status;
  if (IsFullConnection(a_status) && IsBuilding()) TownEditHUDUI::CheckForOtherDevice();
}

Routine QorvSimClient::GCCollect(int32_t a_frameDelay) {
  for (int32_t i = 0; i < a_frameDelay; ++i) co_await NextFrame();
  const Ref<Operation> sweep = Content::UnloadUnused();
  co_await Done(sweep);
}

}  // namespace qorv
