#include "net/ServerActionManager.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "foundation/Busy.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/Outbox.h"
#include "net/Reachability.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/ServerAction.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/CameraPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ServerActionManager::ConnectionProblem) {
  QORV_MEMBERS(ServerActionManager::ConnectionProblem, None, SyncError, CommsError);
}
QORV_DESCRIBE(ServerActionManager) {
  QORV_FIELDS(m_syncErrorTitle, m_syncErrorBody, m_serverErrorTitle, m_serverErrorBody, m_noConnectionErrorBody,
              m_unableToConnectError, m_debugBlockBatchSend);
}

LogSubSystem& ServerActionManager::SubSys = LogSubSystem::Create("ServerActionManager", LogLevel::All);

ServerActionManager::ServerActionManager() = default;
ServerActionManager::~ServerActionManager() {
  for (const Ref<VTSRequest>& request : m_requestQueue) request->GiveUp();
}

// False while the configuration is not loaded, and if it contains no game server.
static bool HasServer() {
  return ClientConfig::HasInstance() && !QVServiceClient::GetServiceBaseURL(false).empty();
}

static bool IsSendingBlocked() {
  return ServerActionManager::AuthenticationPending || ServerActionManager::SendingBlocker::IsActive();
}

// --- Actions ---

static void Answer(ServerAction& a_action, const Value& a_result) {
  const auto callback = std::exchange(a_action.OnActionProcessed, nullptr);
  if (callback) Guarded(&a_action, "the callback of an action", [&] { callback(a_action, a_result); });
}

// Notifies awaited actions in the next frame that there will be no result.
static Routine DropActions(std::vector<Ref<ServerAction>> a_actions) {
  co_await NextFrame();
  for (const Ref<ServerAction>& action : a_actions) {
    if (action->IsAwaited) Answer(*action, Value());
  }
}

void ServerActionManager::SendAction(Ref<ServerAction> a_action) {
  ServerActionManager* manager = Instance();
  if (!manager || !a_action) return;
  if (IsSendingBlocked()) {
    manager->Start(DropActions({std::move(a_action)}));
    return;
  }
  manager->m_actions.push_back(std::move(a_action));
  if (manager->m_actions.size() > c_actionPushCountLimit) manager->SendBatch(nullptr, false);
}

void ServerActionManager::PushActionsToVTSImmediately() {
  if (Instance()) Instance()->m_timeSinceLastDispatch = c_actionPushIntervalSecs;
}

// A refused batch does not reset the time, so it is retried in every frame.
void ServerActionManager::OnFrame() {
  m_timeSinceLastDispatch += Clock::Step();
  if (m_timeSinceLastDispatch >= c_actionPushIntervalSecs) SendBatch(nullptr, false);
}

bool ServerActionManager::IsBatchBlocked() const {
  return m_debugBlockBatchSend || m_batchRequest || m_batchNumber < 0 || ClientPort::Get().ReconnectingPlayer() ||
         !HasServer();
}

void ServerActionManager::DiscardActions() {
  Start(DropActions(std::exchange(m_actions, {})));
}

void ServerActionManager::SendBatch(std::function<void()> a_onSendComplete, bool a_vtsRequestFlush) {
  if (IsBatchBlocked()) return;
  if (m_actions.empty()) {
    m_timeSinceLastDispatch = 0;
    if (a_onSendComplete) a_onSendComplete();
    return;
  }
  if (Account::ShowsTownOfAnother()) return;               // the server would apply them to the signed-in account
  if (m_handlingVTSRequest && !a_vtsRequestFlush) return;  // ProcessVTSRequest sends them if necessary
  m_timeSinceLastDispatch = 0;
  const auto batch = New<ActionBatch>();
  batch->m_batchNumber = m_batchNumber;
  batch->m_actions = std::exchange(m_actions, {});
  std::string text = Write(*batch);
  if (batch->m_actions.empty()) {
    if (a_onSendComplete) a_onSendComplete();
    return;
  }
  ++m_batchNumber;
  Start(TransmitBatch(batch, std::move(text), std::move(a_onSendComplete)));
}

// Removes actions that cannot be serialized from the batch.
std::string ServerActionManager::Write(ActionBatch& a_batch) {
  try {
    return SerializerBridge::ToJson(Value(Ref<ActionBatch>(&a_batch)));
  } catch (const std::exception&) {  // at least one action cannot be serialized
  }
  std::erase_if(a_batch.m_actions, [](const Ref<ServerAction>& a_action) {
    const bool isFaulty =
        !Guarded(a_action.Get(), "serializing an action", [&] { SerializerBridge::ToJson(Value(a_action)); });
    if (isFaulty) Instance()->Start(DropActions({a_action}));
    return isFaulty;
  });
  return SerializerBridge::ToJson(Value(Ref<ActionBatch>(&a_batch)));
}

Routine ServerActionManager::TransmitBatch(Ref<ActionBatch> a_batch, std::string a_text,
                                           std::function<void()> a_onDone) {
  QVServiceClient::Form form{{"Batch", Value(a_text)}, {"HandleID", Value(LoginPort::Get().HandleID())}};
  const auto onDone = [this, &a_batch, &a_onDone](const Response* a_response) {
    m_batchRequest = nullptr;
    BatchProcessedResponse(a_response, *a_batch);
    if (a_onDone) a_onDone();
  };
  const auto request = New<VTSRequest>("ServerActionProcess/ProcessBatch", std::move(form), onDone,
                                       Options{.callNormalCallbackOnFailure = true, .waitForActions = false});
  m_batchRequest = request;
  co_await Through(request->Process());
  Start(DropActions(std::move(a_batch->m_actions)));  // only notifies actions that got no result
}

void ServerActionManager::BatchProcessedResponse(const Response* a_response, const ActionBatch& a_batch) {
  if (!a_response) return;
  const std::optional<ErrorCodes> error = a_response->StatusCode == 0 ? ErrorCodes::OK : a_response->Error();
  if (error == ErrorCodes::ActionBatchFail || error == ErrorCodes::BatchSaveStartFail) {
    return ReportSyncError(*a_response);
  }
  std::vector<Value> results;
  if (error == ErrorCodes::OK) results = a_response->GetEach();
  const size_t answered = std::min(results.size(), a_batch.m_actions.size());
  for (size_t i = 0; i < answered; ++i) Answer(*a_batch.m_actions[i], results[i]);
}

static bool IsFighting() {
  const GameInstance* game = ClientPort::IsInstalled() ? ClientPort::Get().Game() : nullptr;
  if (!game || !game->Combat) return false;
  const CombatManager::Stage stage = game->Combat->CurrentStage;
  return stage == CombatManager::Stage::CombatUnderWay || stage == CombatManager::Stage::PostCombat;
}

void ServerActionManager::ReportSyncError(const Response& a_response) {
  m_syncFailMessage = a_response.StatusMessage;
  if (!m_isReportingSyncError) Start(ReportSyncErrorCR());
}
// Waits until the current battle and its summary have ended, because the reload would end the battle, and a duel would
// count as lost. The server still accepts the battle's result, although it refuses the actions of this device.
Routine ServerActionManager::ReportSyncErrorCR() {
  const Busy busy(m_isReportingSyncError);
  const int32_t account = Account::Number();
  co_await While(&IsFighting);
  if (!Account::HasChangedSince(account)) Disconnected(ConnectionProblem::SyncError, "BatchProcessedResponse");
}

void ServerActionManager::FlushImmediate(std::function<void()> a_onFlushComplete) {
  Start(FlushImmediateCR(std::move(a_onFlushComplete)));
}
Routine ServerActionManager::FlushImmediateCR(std::function<void()> a_onFlushComplete) {
  co_await While(
      [this] { return !ClientPort::Get().ReconnectingPlayer() && (IsBatchBlocked() || m_handlingVTSRequest); });
  if (ClientPort::Get().ReconnectingPlayer()) {
    DiscardActions();  // the player is being reloaded from the server
  } else {
    SendBatch(nullptr, false);
    co_await While([this] { return IsWaitingOnBatch(); });
  }
  if (a_onFlushComplete) a_onFlushComplete();
}

// --- Requests ---

Ref<ServerActionManager::VTSRequest> ServerActionManager::SendVTSRequest(std::string a_relativeServiceURL,
                                                                         QVServiceClient::Form a_form,
                                                                         Callback a_onDone, Options a_options) {
  const bool outlivesProgram = a_options.outlivesProgram;
  const auto request =
      New<VTSRequest>(std::move(a_relativeServiceURL), std::move(a_form), std::move(a_onDone), std::move(a_options));
  if (outlivesProgram) Outbox::Keep(request);
  if (ServerActionManager* manager = Instance()) manager->EnqueueVTSRequest(request);
  return request;
}

void ServerActionManager::EnqueueVTSRequest(Ref<VTSRequest> a_req) {
  if (!a_req) return;
  if (IsSendingBlocked() || Account::ShowsTownOfAnother()) {
    Start(DropRequests({std::move(a_req)}));
    return;
  }
  m_requestQueue.push_back(std::move(a_req));
  if (!m_handlingVTSRequest) Start(ProcessVTSRequest());
}

Routine ServerActionManager::ProcessVTSRequest() {
  const Busy busy(m_handlingVTSRequest);
  co_await While([] { return !HasServer(); });
  while (!m_requestQueue.empty()) {
    const Ref<VTSRequest> request = m_requestQueue.front();
    if (request->WaitForActions() && !request->Canceled) {
      co_await Through(WaitForBatch());
      if (!ClientPort::Get().ReconnectingPlayer()) SendBatch(nullptr, true);
      co_await Through(WaitForBatch());
    }
    if (ClientPort::Get().ReconnectingPlayer() || Account::ShowsTownOfAnother()) break;
    if (!request->Canceled) {
      co_await Through(request->Process());
      if (!request->Success() && !request->OnFail()) {
        Disconnected(ConnectionProblem::CommsError, request->URL());
        break;
      }
    }
    m_requestQueue.pop_front();
  }
  if (!m_requestQueue.empty()) Start(DropRequests(std::exchange(m_requestQueue, {})));
}

// Waits for the next frame: a callback that immediately repeats its request would otherwise cause endless recursion.
Routine ServerActionManager::DropRequests(std::deque<Ref<VTSRequest>> a_requests) {
  co_await NextFrame();
  for (const Ref<VTSRequest>& request : a_requests) {
    if (!request->Canceled) request->Drop();
  }
}

// Waits until the current batch has been answered and the batch number has been reset.
Routine ServerActionManager::WaitForBatch() {
  co_await While(
      [this] { return IsWaitingOnBatch() || (m_batchNumber < 0 && !ClientPort::Get().ReconnectingPlayer()); });
}

// The player can close the box only with the OK button.
void ServerActionManager::OpenBox(Ref<LocalizationText> a_title, Ref<LocalizationText> a_text,
                                  std::function<void()> a_onOK) {
  m_errorDialogOpen = true;
  MessageBoxPort::Box box;
  box.title = std::move(a_title);
  box.text = std::move(a_text);
  box.hasCloseButton = false;
  box.onOK = [this, a_onOK = std::move(a_onOK)] {
    m_errorDialogOpen = false;
    a_onOK();
    if (std::exchange(m_restartsAfterBox, false)) ForceRestart();
  };
  MessageBoxPort::Get().QorvOK(std::move(box));
}

void ServerActionManager::AskToRetry(std::function<void()> a_onOK) {
  m_retries.push_back(std::move(a_onOK));
  if (m_errorDialogOpen && m_retries.size() > 1) return;  // OK in the open box also retries this request
  const bool isOffline = Reachability::CurrentStatus() == ReachabilityStatus::No_Connection;
  OpenBox(m_serverErrorTitle, isOffline ? m_noConnectionErrorBody : m_serverErrorBody, [this] {
    for (const auto& retry : std::exchange(m_retries, {})) retry();
  });
}

// --- Disconnecting and reloading ---

void ServerActionManager::Disconnected(ConnectionProblem a_problem, const std::string&) {
  if (const Ref<VTSRequest> batch = std::exchange(m_batchRequest, nullptr)) batch->GiveUp();
  CameraPort::Get().CancelFollow();
  if (!ClientPort::IsInstalled()) return;
  ClientPort& client = ClientPort::Get();
  if (client.Game() && client.Game()->PlayerTown) client.Game()->PlayerTown->DespawnActiveCitizens();
  if (client.ReconnectingPlayer()) return;
  client.SetReconnectingPlayer();
  if (m_errorDialogOpen) {
    m_restartsAfterBox = true;
    return;
  }
  if (a_problem == ConnectionProblem::CommsError) {
    AnalyticsPort::Get().ClientResync(2, "");
    OpenBox(m_serverErrorTitle, m_serverErrorBody, &ForceRestart);
  } else if (a_problem == ConnectionProblem::SyncError) {
    const std::string reason = std::exchange(m_syncFailMessage, "");
    AnalyticsPort::Get().ClientResync(1, reason);
    // The client's content is older than the server's, and shows another price.
    const bool isPriceOld = reason.starts_with("NewPrice");
    const auto text = isPriceOld ? New<LocalizationText>("Server", "NewPrice") : m_syncErrorBody;
    OpenBox(isPriceOld ? nullptr : m_syncErrorTitle, text, [] {
      // Another device may have changed the town since. Drops the layout that the town editor sends when it is closed.
      const SendingBlocker sendingBlocker;
      ForceRestart();
    });
  }
}

void ServerActionManager::ForceRestart() {
  if (Instance()) {
    Instance()->m_errorDialogOpen = !Instance()->m_retries.empty();  // the box of AskToRetry stays open
    // After an absence, the actions are still valid. They are sent before the player is loaded.
    if (ClientPort::Get().ReconnectingPlayer()) Instance()->DiscardActions();
    Instance()->ResetBatchCounter();
  }
  ClientPort::Get().ReloadPlayerData();
}

void ServerActionManager::ResetBatchCounter() {
  m_batchNumber = -1;
  m_isResetAsked = true;
  if (!m_isResetting) Start(ResetBatchCounterCR());
}

// Sends one reset at a time, so that a late response cannot reset a number that is already in use. Sends another one if
// ResetBatchCounter was called meanwhile, possibly for another account. If a reset fails while a box is open, it is
// repeated after the player has closed the box.
Routine ServerActionManager::ResetBatchCounterCR() {
  const Busy busy(m_isResetting);
  while (std::exchange(m_isResetAsked, false)) {
    co_await While([this] { return IsWaitingOnBatch() || m_errorDialogOpen || !HasServer(); });
    const auto onDone = [this](const Response*) {
      if (!m_isResetAsked) m_batchNumber = 0;
    };
    Options options;
    options.onFail = [this, account = Account::Number()] {
      if (m_errorDialogOpen || Account::HasChangedSince(account)) {
        m_isResetAsked = true;
      } else {
        OpenBox(nullptr, m_unableToConnectError, &Device::Quit);
      }
    };
    const auto request =
        New<VTSRequest>("ServerActionProcess/ResetBatchCounter", QVServiceClient::Form(), onDone, std::move(options));
    co_await Through(request->Process());
  }
}

}  // namespace qorv
