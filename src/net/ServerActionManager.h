// Sends the changes that the client makes to its copy of the player to the game server, in batches every 30 seconds, or
// earlier if more than 20 actions are waiting. Also sends the requests that must not overtake these changes, one at a
// time. If the server's copy of the player differs, the client reloads the player.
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
  static inline bool& AuthenticationPending = Account::IsLeaving;  // if true, new actions and requests are dropped

  // New actions and requests are also dropped while an instance of this class exists. Use it for changes that the
  // server must not apply.
  class SendingBlocker {
   public:
    SendingBlocker() { ++s_count; }
    ~SendingBlocker() { --s_count; }
    SendingBlocker(const SendingBlocker&) = delete;
    SendingBlocker& operator=(const SendingBlocker&) = delete;
    static bool IsActive() { return s_count > 0; }

   private:
    static inline int32_t s_count = 0;
  };

  using VTSRequest = qorv::VTSRequest;
  using PendingVTSRequestContainer = qorv::PendingVTSRequestContainer;
  using Response = VTSRequest::Response;
  using Callback = VTSRequest::Callback;
  using Options = VTSRequest::Options;

  static void SendAction(Ref<ServerAction> a_action);
  // Sends the waiting actions in the next frame.
  static void PushActionsToVTSImmediately();
  // Sends the waiting actions and calls a_onFlushComplete after the response, or at once if there are none. If no batch
  // can be sent at the moment, for example because another batch or a request is in progress, does nothing and never
  // calls a_onFlushComplete.
  void Flush(std::function<void()> a_onFlushComplete) { SendBatch(std::move(a_onFlushComplete), false); }
  // Like Flush, but waits until a batch can be sent, and always calls a_onFlushComplete once. If the client is
  // reconnecting, the waiting actions are dropped.
  void FlushImmediate(std::function<void()> a_onFlushComplete);
  bool IsWaitingOnBatch() const { return m_batchRequest != nullptr; }
  void ResetBatchCounter();
  // Drops the waiting actions, for example because they belong to another player or to outdated player data.
  void DiscardActions();

  // Requests are dropped while the account changes or the player is being reloaded, and if an earlier request in the
  // queue fails without a handler. Dropped requests fail in the next frame.
  static Ref<VTSRequest> SendVTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form,
                                        Callback a_onDone, Options a_options = {});
  void EnqueueVTSRequest(Ref<VTSRequest> a_req);

  // Reloads the player from the server. After a disconnection, drops the waiting actions.
  static void ForceRestart();
  // Shows a connection error above all screens. The player can only close it with OK, which calls a_onOK. If such a box
  // is open already, its OK also calls a_onOK.
  void AskToRetry(std::function<void()> a_onOK);
  // Call if the connection is lost, or if the server's copy of the player differs. Shows an error, then reloads the
  // player.
  void Disconnected(ConnectionProblem a_problem, const std::string& a_source);
  // Call if a response reports that the server's copy differs. Calls Disconnected after the current battle.
  void ReportSyncError(const Response& a_response);

  // Actions that are not part of a batch yet.
  const std::vector<Ref<ServerAction>>& WaitingActions() const { return m_actions; }
  const std::deque<Ref<VTSRequest>>& WaitingRequests() const { return m_requestQueue; }
  // False if an error ended the processing. The waiting requests are then sent together with the next one.
  bool IsProcessingRequests() const { return m_handlingVTSRequest; }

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
  bool IsBatchBlocked() const;
  void SendBatch(std::function<void()> a_onSendComplete, bool a_vtsRequestFlush);
  static std::string Write(ActionBatch& a_batch);
  Routine TransmitBatch(Ref<ActionBatch> a_batch, std::string a_text, std::function<void()> a_onDone);
  void BatchProcessedResponse(const Response* a_response, const ActionBatch& a_batch);
  Routine ReportSyncErrorCR();
  Routine FlushImmediateCR(std::function<void()> a_onFlushComplete);
  Routine ProcessVTSRequest();
  static Routine DropRequests(std::deque<Ref<VTSRequest>> a_requests);
  Routine WaitForBatch();
  Routine ResetBatchCounterCR();
  void OpenBox(Ref<LocalizationText> a_title, Ref<LocalizationText> a_text, std::function<void()> a_onOK);

  std::vector<Ref<ServerAction>> m_actions;
  std::deque<Ref<VTSRequest>> m_requestQueue;  // the first one is being processed
  Ref<VTSRequest> m_batchRequest;              // null if no batch is being sent
  int32_t m_batchNumber = 0;                   // of the next batch; -1 while it is being reset
  float m_timeSinceLastDispatch = 0;
  std::string m_syncFailMessage;
  bool m_handlingVTSRequest = false;
  bool m_isResetting = false;
  bool m_isReportingSyncError = false;
  bool m_isResetAsked = false;
  bool m_errorDialogOpen = false;
  std::vector<std::function<void()>> m_retries;  // called when the player closes the box of AskToRetry
  bool m_restartsAfterBox = false;               // the connection was lost while a retry box was open
};
QORV_ENUM(ServerActionManager::ConnectionProblem)

}  // namespace qorv
