// Collects the changes that the client makes to its copy of the player and sends them to the game server in batches:
// every 30 seconds, and sooner when many wait. All other requests that must not overtake them go through here too, one
// at a time. A server whose copy differs makes the client load the player anew.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "net/Account.h"
#include "net/VTSRequest.h"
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
  static inline bool& AuthenticationPending = Account::IsLeaving;  // while the account changes nothing is taken

  // Nothing is taken either while one of these exists: what happens meanwhile is no business of the server.
  class Silence {
   public:
    Silence() { ++s_count; }
    ~Silence() { --s_count; }
    Silence(const Silence&) = delete;
    Silence& operator=(const Silence&) = delete;
    static bool IsKept() { return s_count > 0; }

   private:
    static inline int32_t s_count = 0;
  };

  using VTSRequest = qorv::VTSRequest;
  using PendingVTSRequestContainer = qorv::PendingVTSRequestContainer;
  using Response = VTSRequest::Response;
  using Callback = VTSRequest::Callback;
  using Options = VTSRequest::Options;

  static void SendAction(Ref<ServerAction> a_action);
  // The next batch leaves in the next frame.
  static void PushActionsToVTSImmediately();
  // Sends what waits; called back once it is answered. Refused while a batch or a request is on its way, and while the
  // numbers start anew: then nobody is called back.
  void Flush(std::function<void()> a_onFlushComplete) { SendBatch(std::move(a_onFlushComplete), false); }
  // As soon as it is not refused. Calls back exactly once; a client that reconnects drops what waits.
  void FlushImmediate(std::function<void()> a_onFlushComplete);
  bool IsWaitingOnBatch() const { return m_batchRequest != nullptr; }
  void ResetBatchCounter();
  // What waits belongs to another player, or to this one as he was.
  void ForgetActions();

  // While the account changes, and behind one whose failure nobody takes care of, they are dropped: they fail in the
  // next frame.
  static Ref<VTSRequest> SendVTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form,
                                        Callback a_onDone, Options a_options);
  static Ref<VTSRequest> SendVTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form,
                                        Callback a_onDone) {
    return SendVTSRequest(std::move(a_relativeServiceURL), std::move(a_form), std::move(a_onDone), Options{});
  }
  void EnqueueVTSRequest(Ref<VTSRequest> a_req);

  // Begins anew with the player as the server has it.
  static void ForceRestart();
  // Over everything, until the player agrees.
  void AskToRetry(std::function<void()> a_onOK);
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
  static std::string Write(ActionBatch& a_batch);
  Routine TransmitBatch(Ref<ActionBatch> a_batch, std::string a_text, std::function<void()> a_onDone);
  void BatchProcessedResponse(const Response* a_response, const ActionBatch& a_batch);
  Routine FlushImmediateCR(std::function<void()> a_onFlushComplete);
  Routine ProcessVTSRequest();
  static Routine DropRequests(std::deque<Ref<VTSRequest>> a_requests);
  Routine WaitForBatch();
  Routine ResetBatchCounterCR();
  void OpenBox(Ref<LocalizationText> a_title, Ref<LocalizationText> a_text, std::function<void()> a_onOK);

  std::vector<Ref<ServerAction>> m_actions;
  std::deque<Ref<VTSRequest>> m_requestQueue;  // the first one is on its way
  Ref<VTSRequest> m_batchRequest;              // of the batch in flight; none: there is none
  int32_t m_batchNumber = 0;                   // of the next batch; -1 until the server starts anew
  float m_timeSinceLastDispatch = 0;
  std::string m_syncFailMessage;
  bool m_handlingVTSRequest = false;
  bool m_isResetting = false;
  bool m_isResetAsked = false;
  bool m_errorDialogOpen = false;
  bool m_restartsAfterBox = false;  // the connection was lost while a retry box was open
};
QORV_ENUM(ServerActionManager::ConnectionProblem)

}  // namespace qorv
