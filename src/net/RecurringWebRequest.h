// Repeats a request: new messages, mail, friends. The server may change the period, and ask for patience: then the wait
// doubles with each reply that does, and halves again with each that does not.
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

  // The requests that the routine makes in its first step are the ones whose replies count.
  RecurringWebRequest(float a_baseWaitTimeMS, std::function<Routine()> a_request, std::string a_requestName);
  ~RecurringWebRequest() override;

  // Always false; ask IsRunning. Throws when the request has no name, no routine or no period.
  bool Start();
  bool Stop();  // false when it does not run
  void Dispose() { Stop(); }
  bool IsRunning() const { return m_state->isRunning; }
  bool IsWaitingForResponse() const { return m_state->isWaiting; }
  float GetBaseWaitTimeMS() const { return m_state->baseWaitTimeMS; }
  float GetCurrentWaitTimeMS() const { return m_state->WaitTimeMS(); }

 private:
  // Outlives the request while its routine takes a last step.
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
