// Collects the changes that the client makes to its copy of the player and sends them to the game server in batches.
// All other requests that must not overtake them go through here too, one at a time.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "net/QVServiceClient.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;
class ServerAction;

class ServerActionManager : public MonoSingleton<ServerActionManager> {
  QORV_TYPE(ServerActionManager, MonoSingleton<ServerActionManager>)
 public:
  enum class ConnectionProblem : int32_t { None, SyncError, CommsError };

  static LogSubSystem& SubSys;

  using Response = QVServiceClient::ServiceResponse;
  using Callback = std::function<void(const Response*)>;  // none: no answer came

  class VTSRequest : public Object {
    QORV_TYPE(VTSRequest, Object)
   public:
    bool IsDone() const { return m_done; }  // answered, or given up
    bool WaitForActions() const { return m_waitForPendingActions; }
    const std::string& URL() const { return m_vtsReqURL; }
    const QVServiceClient::Form& Params() const { return m_vtsParams; }
    void OnSuccess(const Response* a_response);
    // False when nobody takes care of the failure.
    bool OnFail();

    bool Canceled = false;

   private:
    friend class ServerActionManager;
    std::string m_vtsReqURL;
    QVServiceClient::Form m_vtsParams;
    Callback m_vtsCallback;
    std::function<void()> m_vtsCallbackFail;
    bool m_callNormalCallbackOnFailure = false;
    bool m_autoRetry = false;
    bool m_waitForPendingActions = false;
    bool m_failCalled = false;
    bool m_done = false;
  };

  static void SendAction(Ref<ServerAction> a_action);
  // The next batch leaves in the next frame.
  static void PushActionsToVTSImmediately();

  struct Options {
    std::function<void()> onFail = nullptr;
    bool callNormalCallbackOnFailure = false;
    bool autoRetry = true;
    bool waitForActions = true;
  };
  static Ref<VTSRequest> SendVTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form,
                                        Callback a_onDone, Options a_options);
  static Ref<VTSRequest> SendVTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form,
                                        Callback a_onDone) {
    return SendVTSRequest(std::move(a_relativeServiceURL), std::move(a_form), std::move(a_onDone), Options{});
  }
  // Begins anew with the player as the server has it.
  static void ForceRestart();
  // The connection is lost, or the server's copy of the player differs.
  void Disconnected(ConnectionProblem a_problem, const std::string& a_source);

  // Those that no batch has taken yet.
  const std::vector<Ref<ServerAction>>& WaitingActions() const { return m_actions; }
  const std::deque<Ref<VTSRequest>>& WaitingRequests() const { return m_requestQueue; }

  ServerActionManager();
  ~ServerActionManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

 private:
  std::vector<Ref<ServerAction>> m_actions;
  std::deque<Ref<VTSRequest>> m_requestQueue;
};
QORV_ENUM(ServerActionManager::ConnectionProblem)

}  // namespace qorv
