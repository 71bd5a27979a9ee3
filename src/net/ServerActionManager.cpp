#include "net/ServerActionManager.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/Reachability.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/ServerAction.h"
#include "serialization/json/SerializerBridge.h"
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
  type.Add("m_syncErrorTitle", &Self::m_syncErrorTitle);
  type.Add("m_syncErrorBody", &Self::m_syncErrorBody);
  type.Add("m_serverErrorTitle", &Self::m_serverErrorTitle);
  type.Add("m_serverErrorBody", &Self::m_serverErrorBody);
  type.Add("m_noConnectionErrorBody", &Self::m_noConnectionErrorBody);
  type.Add("m_unableToConnectError", &Self::m_unableToConnectError);
  type.Add("m_debugBlockBatchSend", &Self::m_debugBlockBatchSend);
}
QORV_DESCRIBE(ServerActionManager::VTSRequest) {}
QORV_DESCRIBE(ServerActionManager::PendingVTSRequestContainer) {}

LogSubSystem& ServerActionManager::SubSys = LogSubSystem::Create("ServerActionManager", LogLevel::All);
bool ServerActionManager::AuthenticationPending = false;

ServerActionManager::ServerActionManager() = default;
ServerActionManager::~ServerActionManager() {
  DropRequests();
}

// The configuration may name none, and is not there at once.
static bool HasServer() {
  return ClientConfig::HasInstance() && !QVServiceClient::GetServiceBaseURL(false).empty();
}

// --- Actions ---

void ServerActionManager::SendAction(Ref<ServerAction> a_action) {
  ServerActionManager* manager = Instance();
  if (!manager || !a_action || AuthenticationPending) return;
  manager->m_actions.push_back(std::move(a_action));
  if (manager->m_actions.size() > c_actionPushCountLimit) manager->SendBatch(nullptr, false);
}

void ServerActionManager::PushActionsToVTSImmediately() {
  if (Instance()) Instance()->m_timeSinceLastDispatch = c_actionPushIntervalSecs;
}

// A refused batch is tried again in every frame.
void ServerActionManager::OnFrame() {
  m_timeSinceLastDispatch += Clock::Step();
  if (m_timeSinceLastDispatch >= c_actionPushIntervalSecs) SendBatch(nullptr, false);
}

bool ServerActionManager::RefusesBatch() const {
  return m_debugBlockBatchSend || m_awaitingVerification || m_batchNumber < 0 || ClientPort::IsReconnecting() ||
         !HasServer();
}

void ServerActionManager::SendBatch(std::function<void()> a_onSendComplete, bool a_vtsRequestFlush) {
  if (RefusesBatch()) return;
  if (m_actions.empty()) {
    m_timeSinceLastDispatch = 0;
    if (a_onSendComplete) a_onSendComplete();
    return;
  }
  if (m_handlingVTSRequest && !a_vtsRequestFlush) return;  // which sends them when it has to
  m_timeSinceLastDispatch = 0;
  const auto batch = New<ActionBatch>();
  batch->m_batchNumber = m_batchNumber++;
  batch->m_actions = std::exchange(m_actions, {});
  m_awaitingVerification = true;
  Start(TransmitBatch(batch, std::move(a_onSendComplete)));
}

Routine ServerActionManager::TransmitBatch(Ref<ActionBatch> a_batch, std::function<void()> a_onDone) {
  const auto request = New<VTSRequest>();
  request->m_vtsReqURL = "ServerActionProcess/ProcessBatch";
  request->m_vtsParams = {{"Batch", Value(SerializerBridge::ToJson(a_batch))},
                          {"HandleID", Value(LoginPort::Installed().HandleID())}};
  request->m_callNormalCallbackOnFailure = request->m_autoRetry = true;
  request->m_vtsCallback = [this, &a_batch, &a_onDone](const Response* a_response) {
    BatchProcessedResponse(a_response, *a_batch);
    if (a_onDone) a_onDone();
  };
  m_batchRequest = request;
  co_await Through(request->Process());
  if (m_batchRequest == request) m_batchRequest = nullptr;
}

void ServerActionManager::BatchProcessedResponse(const Response* a_response, const ActionBatch& a_batch) {
  m_awaitingVerification = false;
  if (!a_response) return;
  if (a_response->StatusCode != 0) {
    const std::optional<ErrorCodes> error = a_response->Error();
    if (error == ErrorCodes::ActionBatchFail || error == ErrorCodes::BatchSaveStartFail) {
      m_syncFailMessage = a_response->StatusMessage;
      Disconnected(ConnectionProblem::SyncError, "BatchProcessedResponse");
    }
    if (error != ErrorCodes::OK) return;
  }
  const auto results = a_response->Get<std::vector<Value>>();
  for (size_t i = 0; i < std::min(results.size(), a_batch.m_actions.size()); ++i) {
    ServerAction& action = *a_batch.m_actions[i];
    if (!action.OnActionProcessed) continue;
    try {
      action.OnActionProcessed(action, results[i]);
    } catch (const std::exception& error) {
      log::Final(SubSys.Error() + "The result of " + action.Type().Name() + " could not be handled: " + error.what());
    }
  }
}

void ServerActionManager::FlushImmediate(std::function<void()> a_onFlushComplete) {
  Start(FlushImmediateCR(std::move(a_onFlushComplete)));
}
Routine ServerActionManager::FlushImmediateCR(std::function<void()> a_onFlushComplete) {
  co_await While([this] { return !ClientPort::IsReconnecting() && (RefusesBatch() || m_handlingVTSRequest); });
  if (ClientPort::IsReconnecting()) {
    m_actions.clear();  // the player is loaded anew anyway
  } else {
    SendBatch(nullptr, false);
    co_await While([this] { return m_awaitingVerification; });
  }
  if (a_onFlushComplete) a_onFlushComplete();
}

// --- Requests, one at a time ---

Ref<ServerActionManager::VTSRequest> ServerActionManager::SendVTSRequest(std::string a_relativeServiceURL,
                                                                         QVServiceClient::Form a_form,
                                                                         Callback a_onDone, Options a_options) {
  const auto request = New<VTSRequest>();
  request->m_vtsReqURL = std::move(a_relativeServiceURL);
  request->m_vtsParams = std::move(a_form);
  request->m_vtsCallback = std::move(a_onDone);
  request->m_vtsCallbackFail = std::move(a_options.onFail);
  request->m_callNormalCallbackOnFailure = a_options.callNormalCallbackOnFailure;
  request->m_autoRetry = a_options.autoRetry;
  request->m_waitForPendingActions = a_options.waitForActions;
  if (ServerActionManager* manager = Instance()) manager->EnqueueVTSRequest(request);
  return request;
}

void ServerActionManager::EnqueueVTSRequest(Ref<VTSRequest> a_req) {
  if (!a_req) return;
  if (AuthenticationPending) return a_req->Drop();
  m_requestQueue.push_back(std::move(a_req));
  if (!std::exchange(m_handlingVTSRequest, true)) Start(ProcessVTSRequest());
}

Routine ServerActionManager::ProcessVTSRequest() {
  co_await While([] { return !HasServer(); });
  while (!m_requestQueue.empty()) {
    const Ref<VTSRequest> request = m_requestQueue.front();
    if (request->WaitForActions() && !request->Canceled) {
      co_await Through(WaitForBatch());
      if (!ClientPort::IsReconnecting()) SendBatch(nullptr, true);
      co_await Through(WaitForBatch());
    }
    if (ClientPort::IsReconnecting()) break;
    if (!request->Canceled) {
      co_await Through(request->Process());
      if (!request->Success() && !request->OnFail()) {
        Disconnected(ConnectionProblem::CommsError, request->URL());
        break;
      }
    }
    m_requestQueue.pop_front();
  }
  DropRequests();
  m_handlingVTSRequest = false;
}

void ServerActionManager::DropRequests() {
  for (const Ref<VTSRequest>& request : std::exchange(m_requestQueue, {})) request->Drop();
}

// The batch in flight is answered before anything else leaves.
Routine ServerActionManager::WaitForBatch() {
  co_await While([this] { return m_awaitingVerification; });
}

void ServerActionManager::VTSRequest::Drop() {
  m_success = false;
  m_done = true;
  // What they hold may hold the request.
  const auto unused = std::exchange(m_vtsCallback, nullptr);
  const auto unusedToo = std::exchange(m_vtsCallbackFail, nullptr);
}

void ServerActionManager::VTSRequest::OnSuccess(const Response* a_response) {
  // What a callback holds may hold the request.
  const Callback callback = std::exchange(m_vtsCallback, nullptr);
  const auto unused = std::exchange(m_vtsCallbackFail, nullptr);
  m_done = true;
  try {
    if (callback && !m_isGivenUp) callback(a_response);
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "A reply of " + m_vtsReqURL + " could not be handled: " + error.what());
  }
}

bool ServerActionManager::VTSRequest::OnFail() {
  if (m_failCalled) return true;
  if (!m_vtsCallbackFail) return m_callNormalCallbackOnFailure;
  m_failCalled = true;
  const auto callback = std::exchange(m_vtsCallbackFail, nullptr);
  const auto unused = std::exchange(m_vtsCallback, nullptr);
  try {
    callback();
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "The failure of " + m_vtsReqURL + " could not be handled: " + error.what());
  }
  m_done = true;
  return true;
}

Routine ServerActionManager::VTSRequest::Process() {
  const Ref<VTSRequest> self(this);
  ServerActionManager& manager = *ServerActionManager::Instance();
  for (int retries = 3; !m_done && !m_isGivenUp;) {
    const Ref<QVServiceClient::ServiceRequest> call = QVServiceClient::Request(m_vtsReqURL, m_vtsParams);
    if (call) co_await call;
    if (m_isGivenUp || m_done) break;
    if (call && call->Response) {
      m_success = call->Response->StatusCode == 0;
      if (m_success || m_callNormalCallbackOnFailure) {
        OnSuccess(call->Response.Get());
        m_failCalled = m_failCalled || !m_success;
      } else {
        OnFail();
      }
      break;
    }

    // Nobody has answered. Without a connection there is no use in trying again by itself.
    const bool isOffline = call && Reachability::CurrentStatus() == ReachabilityStatus::No_Connection;
    const bool isUnableToSend = !call || isOffline;
    if (isOffline || (call && !m_autoRetry)) retries = 0;
    if (retries > 0) {
      --retries;
      co_await Seconds(4);
      continue;
    }
    co_await While([] { return LoginPort::Installed().IsInDisconnectedState(); });
    if (!m_autoRetry && !isUnableToSend) {
      m_success = false;
      if (m_callNormalCallbackOnFailure) {
        OnSuccess(nullptr);
      } else {
        OnFail();
      }
      m_failCalled = true;  // silence alone does not end the connection
      break;
    }
    m_userWantsRetry = false;
    manager.OpenBox(manager.m_serverErrorTitle,
                    Reachability::CurrentStatus() == ReachabilityStatus::No_Connection ? manager.m_noConnectionErrorBody
                                                                                       : manager.m_serverErrorBody,
                    [self] { self->m_userWantsRetry = true; });
    co_await While([this] { return !m_userWantsRetry && !m_isGivenUp; });
    if (isUnableToSend) co_await Seconds(0.5f);
    retries = 3;
  }
  m_done = true;
}

// The box has no other way out than OK.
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
  MessageBoxPort::Installed().QorvOK(std::move(box));
}

// --- Losing the connection ---

void ServerActionManager::Disconnected(ConnectionProblem a_problem, const std::string&) {
  m_awaitingVerification = false;
  if (const Ref<VTSRequest> batch = std::exchange(m_batchRequest, nullptr)) batch->m_isGivenUp = true;
  CameraPort::Installed().CancelFollow();
  ClientPort* client = ClientPort::Installed();
  if (client && client->Game() && client->Game()->PlayerTown) client->Game()->PlayerTown->DespawnActiveCitizens();
  if (!client || client->ReconnectingPlayer()) return;
  client->SetReconnectingPlayer();
  if (m_errorDialogOpen) {
    m_restartsAfterBox = true;
    return;
  }
  if (a_problem == ConnectionProblem::CommsError) {
    AnalyticsPort::Installed().ClientResync(2, "");
    OpenBox(m_serverErrorTitle, m_serverErrorBody, &ForceRestart);
  } else if (a_problem == ConnectionProblem::SyncError) {
    AnalyticsPort::Installed().ClientResync(1, m_syncFailMessage);
    OpenBox(m_syncErrorTitle, m_syncErrorBody, &ForceRestart);
  }
}

void ServerActionManager::ForceRestart() {
  if (Instance()) {
    Instance()->m_errorDialogOpen = false;
    Instance()->ResetBatchCounter();
  }
  if (ClientPort* client = ClientPort::Installed()) client->ReloadPlayerData();
}

void ServerActionManager::ResetBatchCounter() {
  m_batchNumber = -1;
  Start(ResetBatchCounterCR());
}

Routine ServerActionManager::ResetBatchCounterCR() {
  co_await While([this] { return m_awaitingVerification || !HasServer(); });
  const auto request = New<VTSRequest>();
  request->m_vtsReqURL = "ServerActionProcess/ResetBatchCounter";
  request->m_autoRetry = true;
  request->m_vtsCallback = [this](const Response*) { m_batchNumber = 0; };
  request->m_vtsCallbackFail = [this] {
    if (!m_errorDialogOpen) OpenBox(nullptr, m_unableToConnectError, &Device::Quit);
  };
  co_await Through(request->Process());
}

// --- One request of a kind ---

using PendingContainer = ServerActionManager::PendingVTSRequestContainer;

PendingContainer::PendingVTSRequestContainer(std::string a_url, Callback a_onDone, std::function<void()> a_onFail)
    : m_url(std::move(a_url)), m_onDone(std::move(a_onDone)), m_onFail(std::move(a_onFail)) {}

void PendingContainer::Cleanup() {
  m_active = false;
  if (const Ref<VTSRequest> request = std::exchange(m_activeRequest, nullptr)) request->Canceled = true;
}

void PendingContainer::Send(QVServiceClient::Form a_form, Callback a_onDone, std::function<void()> a_onFail) {
  if (!m_active) return;
  if (m_activeRequest) m_activeRequest->Canceled = true;
  const auto request = New<VTSRequest>();
  m_activeRequest = request;
  request->m_vtsReqURL = m_url;
  request->m_vtsParams = std::move(a_form);
  request->m_autoRetry = request->m_waitForPendingActions = true;
  // An answer to a request that was replaced meanwhile is for nobody.
  const auto finish = [self = Ref<PendingVTSRequestContainer>(this), asked = request.Get()](const auto& a_call) {
    if (!self->m_activeRequest || self->m_activeRequest.Get() != asked || asked->Canceled) return;
    a_call(*self);
    if (self->m_activeRequest.Get() == asked) self->m_activeRequest = nullptr;
  };
  request->m_vtsCallback = [finish, a_onDone = std::move(a_onDone)](const Response* a_response) {
    finish([&](PendingVTSRequestContainer& a_self) {
      if (a_self.m_onDone) a_self.m_onDone(a_response);
      if (a_onDone) a_onDone(a_response);
    });
  };
  request->m_vtsCallbackFail = [finish, a_onFail = std::move(a_onFail)] {
    finish([&](PendingVTSRequestContainer& a_self) {
      if (a_self.m_onFail) a_self.m_onFail();
      if (a_onFail) a_onFail();
    });
  };
  if (Instance()) Instance()->EnqueueVTSRequest(request);
}

}  // namespace qorv
