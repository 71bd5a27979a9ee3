// Collects the changes that the client makes to its copy of the player and sends them to the game server in batches:
// every 30 seconds, and sooner when many wait. All other requests that must not overtake them go through here too, one
// at a time. A server whose copy differs makes the client load the player anew.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "net/QVServiceClient.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class ActionBatch;
class LocalizationText;
class LogSubSystem;
class ServerAction;

class ServerActionManager : public MonoSingleton<ServerActionManager> {
  QORV_TYPE(ServerActionManager, MonoSingleton<ServerActionManager>)
 public:
  enum class ConnectionProblem : int32_t { None, SyncError, CommsError };

  static constexpr float c_vtsTimeoutInSeconds = 10;
  static constexpr float c_actionPushIntervalSecs = 30;
  static constexpr size_t c_actionPushCountLimit = 20;
  static LogSubSystem& SubSys;
  static bool AuthenticationPending;  // while the account changes nothing is taken

  using Response = QVServiceClient::ServiceResponse;
  using Callback = std::function<void(const Response*)>;  // none: no answer came

  // Others of their own kind override Process and OnFail.
  class VTSRequest : public Object {
    QORV_TYPE(VTSRequest, Object)
   public:
    // Runs the request to its end: tries again, and asks the player, while nobody answers.
    virtual Routine Process();
    // False when nobody takes care of the failure.
    virtual bool OnFail();
    void OnSuccess(const Response* a_response);

    bool IsDone() const { return m_done; }  // answered, given up, or dropped
    bool Success() const { return m_success; }
    bool WaitForActions() const { return m_waitForPendingActions; }
    const std::string& URL() const { return m_vtsReqURL; }
    const QVServiceClient::Form& Params() const { return m_vtsParams; }

    bool Canceled = false;  // one that has not started is skipped

   private:
    friend class ServerActionManager;
    void Drop();  // nobody is called back

    std::string m_vtsReqURL;
    QVServiceClient::Form m_vtsParams;
    Callback m_vtsCallback;
    std::function<void()> m_vtsCallbackFail;
    bool m_callNormalCallbackOnFailure = false;
    bool m_autoRetry = false;
    bool m_waitForPendingActions = false;
    bool m_failCalled = false;
    bool m_success = true;
    bool m_done = false;
    bool m_userWantsRetry = false;
    bool m_isGivenUp = false;  // its answer changes nothing any more
  };

  // Keeps one request of a kind: a newer one takes the place of the one before.
  class PendingVTSRequestContainer : public Object {
    QORV_TYPE(PendingVTSRequestContainer, Object)
   public:
    PendingVTSRequestContainer(std::string a_url, Callback a_onDone, std::function<void()> a_onFail);
    void Send(QVServiceClient::Form a_form, Callback a_onDone = nullptr, std::function<void()> a_onFail = nullptr);
    void Cleanup();  // for good

   private:
    std::string m_url;
    Callback m_onDone;
    std::function<void()> m_onFail;
    Ref<VTSRequest> m_activeRequest;
    bool m_active = true;
  };

  static void SendAction(Ref<ServerAction> a_action);
  // The next batch leaves in the next frame.
  static void PushActionsToVTSImmediately();
  // Sends what waits; called back once it is answered. Refused while a batch or a request is on its way, and while the
  // numbers start anew: then nobody is called back.
  void Flush(std::function<void()> a_onFlushComplete) { SendBatch(std::move(a_onFlushComplete), false); }
  // As soon as it is not refused. Calls back exactly once; a client that reconnects drops what waits.
  void FlushImmediate(std::function<void()> a_onFlushComplete);
  bool IsWaitingOnBatch() const { return m_awaitingVerification; }
  void ResetBatchCounter();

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
  void EnqueueVTSRequest(Ref<VTSRequest> a_req);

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
  void OnFrame() override;

  Ref<LocalizationText> m_syncErrorTitle;
  Ref<LocalizationText> m_syncErrorBody;
  Ref<LocalizationText> m_serverErrorTitle;
  Ref<LocalizationText> m_serverErrorBody;
  Ref<LocalizationText> m_noConnectionErrorBody;
  Ref<LocalizationText> m_unableToConnectError;
  bool m_debugBlockBatchSend = false;

 private:
  bool RefusesBatch() const;
  void SendBatch(std::function<void()> a_onSendComplete, bool a_vtsRequestFlush);
  Routine TransmitBatch(Ref<ActionBatch> a_batch, std::function<void()> a_onDone);
  void BatchProcessedResponse(const Response* a_response, const ActionBatch& a_batch);
  Routine FlushImmediateCR(std::function<void()> a_onFlushComplete);
  Routine ProcessVTSRequest();
  void DropRequests();
  Routine WaitForBatch();
  Routine ResetBatchCounterCR();
  void OpenBox(Ref<LocalizationText> a_title, Ref<LocalizationText> a_text, std::function<void()> a_onOK);

  std::vector<Ref<ServerAction>> m_actions;
  std::deque<Ref<VTSRequest>> m_requestQueue;  // the first one is on its way
  Ref<VTSRequest> m_batchRequest;
  int32_t m_batchNumber = 0;  // of the next batch; -1 until the server starts anew
  float m_timeSinceLastDispatch = 0;
  bool m_awaitingVerification = false;
  std::string m_syncFailMessage;
  bool m_handlingVTSRequest = false;
  bool m_errorDialogOpen = false;
  bool m_restartsAfterBox = false;  // the connection was lost while a retry box was open
};
QORV_ENUM(ServerActionManager::ConnectionProblem)

}  // namespace qorv
