// A request to the game server that must not overtake the player's actions. ServerActionManager processes these
// requests one at a time. Each request calls at most one of its callbacks, and only once.
#pragma once

#include <functional>
#include <string>

#include "net/QVServiceClient.h"

namespace qorv {

// Subclasses may override Process and OnFail.
class VTSRequest : public Object {
  QORV_TYPE(VTSRequest, Object)
 public:
  using Response = QVServiceClient::ServiceResponse;
  using Callback = std::function<void(const Response*)>;  // null if there was no response

  struct Options {
    std::function<void()> onFail = nullptr;
    bool callNormalCallbackOnFailure = false;
    bool autoRetry = true;
    bool waitForActions = true;
    bool retriesSilently = false;  // without autoRetry: retry three times before failing
    bool isOfAccount = true;       // if false, accept the response even after another account has signed in
    bool outlivesProgram = false;  // for fights: stored on the device until answered (see Outbox)
  };

  VTSRequest() = default;
  VTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form, Callback a_onDone, Options a_options);

  // Sends the request until there is a response. After several attempts, asks the player to retry. Without autoRetry
  // the request fails instead, unless the client is offline.
  virtual Routine Process();
  // Calls onFail. Returns false if neither onFail nor callNormalCallbackOnFailure is set.
  virtual bool OnFail();
  void OnSuccess(const Response* a_response);
  // Cancels the request and treats it as failed, even if it has already been sent.
  void Drop();
  // Cancels the request without calling a callback.
  void GiveUp();

  bool IsDone() const { return m_done; }  // answered, failed or cancelled
  bool Success() const { return m_success; }
  bool WaitForActions() const { return m_options.waitForActions; }
  const std::string& URL() const { return m_vtsReqURL; }
  const QVServiceClient::Form& Params() const { return m_vtsParams; }
  const std::string& ID() const { return m_id; }

  bool Canceled = false;  // set before the request starts to skip it

 private:
  void Fail();
  void ReportAbandoned();  // reports an unanswered request to QVServiceClient::AddAbandonedRequest

  std::string m_id;
  std::string m_vtsReqURL;
  QVServiceClient::Form m_vtsParams;
  Callback m_vtsCallback;
  Options m_options;
  bool m_failCalled = false;
  bool m_success = true;
  bool m_done = false;
  bool m_userWantsRetry = false;
  bool m_isGivenUp = false;
  bool m_isUnanswered = false;  // sent, but not answered: the server may still process it
};

// Manages requests of the same kind, of which only the latest one matters. A new request replaces the pending one.
class PendingVTSRequestContainer : public Object {
  QORV_TYPE(PendingVTSRequestContainer, Object)
 public:
  PendingVTSRequestContainer(std::string a_url, VTSRequest::Callback a_onDone, std::function<void()> a_onFail);
  void Send(QVServiceClient::Form a_form, VTSRequest::Callback a_onDone = nullptr,
            std::function<void()> a_onFail = nullptr);
  void Cleanup();  // cancels the pending request; Send does nothing afterwards

 private:
  std::string m_url;
  VTSRequest::Callback m_onDone;
  std::function<void()> m_onFail;
  Ref<VTSRequest> m_activeRequest;
  int32_t m_asked = 0;  // counts the requests
  bool m_active = true;
};

}  // namespace qorv
