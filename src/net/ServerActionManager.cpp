#include "net/ServerActionManager.h"

#include "foundation/logging/Log.h"
#include "net/server_actions/ServerAction.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ServerActionManager::ConnectionProblem) {
  QORV_MEMBERS(ServerActionManager::ConnectionProblem, None, SyncError, CommsError);
}
QORV_DESCRIBE(ServerActionManager) {}
QORV_DESCRIBE(ServerActionManager::VTSRequest) {}

LogSubSystem& ServerActionManager::SubSys = LogSubSystem::Create("ServerActionManager", LogLevel::All);

ServerActionManager::ServerActionManager() = default;
ServerActionManager::~ServerActionManager() = default;

void ServerActionManager::SendAction(Ref<ServerAction> a_action) {
  if (ServerActionManager* manager = Instance()) manager->m_actions.push_back(std::move(a_action));
}

void ServerActionManager::PushActionsToVTSImmediately() {}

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
  if (ServerActionManager* manager = Instance()) manager->m_requestQueue.push_back(request);
  return request;
}

void ServerActionManager::ForceRestart() {
  if (ClientPort* client = ClientPort::Installed()) client->ReloadPlayerData();
}

void ServerActionManager::Disconnected(ConnectionProblem, const std::string&) {}

void ServerActionManager::VTSRequest::OnSuccess(const Response* a_response) {
  try {
    // What a callback holds may hold the request.
    const Callback callback = std::exchange(m_vtsCallback, nullptr);
    m_vtsCallbackFail = nullptr;
    if (callback) callback(a_response);
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "A reply of " + m_vtsReqURL + " could not be handled: " + error.what());
  }
  m_done = true;
}

bool ServerActionManager::VTSRequest::OnFail() {
  if (m_failCalled) return true;
  if (!m_vtsCallbackFail) return m_callNormalCallbackOnFailure;
  m_failCalled = true;
  const auto callback = std::exchange(m_vtsCallbackFail, nullptr);
  m_vtsCallback = nullptr;
  callback();
  m_done = true;
  return true;
}

}  // namespace qorv
