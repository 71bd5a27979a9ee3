// Repeats a request at regular intervals, for example to poll for mail. Responses can change the interval. It doubles
// with each response that reports an overloaded server, and halves again with each that does not.
//
//   RecurringWebRequest mail(10000, [this] { return PollCR(); }, "MailPoll");
//   mail.Start();
#pragma once

#include <functional>
#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class RecurringWebRequest : public Object {
  QORV_TYPE(RecurringWebRequest, Object)
 public:
  static constexpr float BACKOFF_BASE = 2;

  // Only responses to requests that a_request sends before its first co_await can change the interval.
  RecurringWebRequest(float a_baseWaitTimeMS, std::function<Routine()> a_request, std::string a_requestName);
  ~RecurringWebRequest() override;

  // Always returns false; call IsRunning for the result. Throws if the name, the routine or the interval is missing.
  bool Start();
  bool Stop();  // returns false if it is not running
  void Dispose() { Stop(); }
  bool IsRunning() const { return m_state->isRunning; }
  bool IsWaitingForResponse() const { return m_state->isWaiting; }
  float GetBaseWaitTimeMS() const { return m_state->baseWaitTimeMS; }
  float GetCurrentWaitTimeMS() const { return m_state->WaitTimeMS(); }

 private:
  // Shared with the routine, which may take one more step after this object has been destroyed.
  struct State : Object {
    float WaitTimeMS() const;
    float baseWaitTimeMS = 0;
    float clientWaitTimeMS = 0;
    std::function<Routine()> request;
    std::string name;
    int32_t overloadCount = 0;
    bool isRunning = false;
    bool isWaiting = false;
    int32_t run = 0;
  };
  static Routine ProcessRequest(Ref<State> a_state, int32_t a_run);

  Ref<State> m_state = New<State>();
};

}  // namespace qorv
