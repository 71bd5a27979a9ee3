// A request to the game server that must not overtake the actions of the player. ServerActionManager runs them one at a
// time; whoever makes one gets exactly one answer, whatever becomes of it.
#pragma once

#include <functional>
#include <string>

#include "net/QVServiceClient.h"

namespace qorv {

// Others of their own kind override Process and OnFail.
class VTSRequest : public Object {
  QORV_TYPE(VTSRequest, Object)
 public:
  using Response = QVServiceClient::ServiceResponse;
  using Callback = std::function<void(const Response*)>;  // none: no answer came

  struct Options {
    std::function<void()> onFail = nullptr;
    bool callNormalCallbackOnFailure = false;
    bool autoRetry = true;
    bool waitForActions = true;
    bool retriesSilently = false;  // without autoRetry: three more times before it fails
    bool isOfAccount = true;       // else the answer counts also once another account has signed in
    bool outlivesProgram = false;  // a fight: without an answer it leaves once more (see Outbox)
  };

  VTSRequest() = default;
  VTSRequest(std::string a_relativeServiceURL, QVServiceClient::Form a_form, Callback a_onDone, Options a_options);

  // Runs the request to its end: tries again, and asks the player, while nobody answers.
  virtual Routine Process();
  // False when nobody takes care of the failure.
  virtual bool OnFail();
  void OnSuccess(const Response* a_response);
  // It does not leave any more, or is broken off on its way, and ends like one that has failed.
  void Drop();
  // Its answer changes nothing any more, and nobody is called back.
  void GiveUp();

  bool IsDone() const { return m_done; }  // answered, given up, or dropped
  bool Success() const { return m_success; }
  bool WaitForActions() const { return m_options.waitForActions; }
  const std::string& URL() const { return m_vtsReqURL; }
  const QVServiceClient::Form& Params() const { return m_vtsParams; }
  const std::string& ID() const { return m_id; }

  bool Canceled = false;  // one that has not started is skipped

 private:
  void Fail();
  void Leave();  // unanswered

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
  bool m_isUnanswered = false;  // the server may get it, or may be at work on it
};

// Keeps one request of a kind: a newer one takes the place of the one before.
class PendingVTSRequestContainer : public Object {
  QORV_TYPE(PendingVTSRequestContainer, Object)
 public:
  PendingVTSRequestContainer(std::string a_url, VTSRequest::Callback a_onDone, std::function<void()> a_onFail);
  void Send(QVServiceClient::Form a_form, VTSRequest::Callback a_onDone = nullptr,
            std::function<void()> a_onFail = nullptr);
  void Cleanup();  // for good

 private:
  std::string m_url;
  VTSRequest::Callback m_onDone;
  std::function<void()> m_onFail;
  Ref<VTSRequest> m_activeRequest;
  int32_t m_asked = 0;  // counts the requests
  bool m_active = true;
};

}  // namespace qorv
