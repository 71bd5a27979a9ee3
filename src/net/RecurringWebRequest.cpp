#include "net/RecurringWebRequest.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "foundation/types/Describe.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(RecurringWebRequest) {}

RecurringWebRequest::RecurringWebRequest(float a_baseWaitTimeMS, std::function<Routine()> a_request,
                                         std::string a_requestName) {
  m_state->baseWaitTimeMS = m_state->clientWaitTimeMS = a_baseWaitTimeMS;
  m_state->request = std::move(a_request);
  m_state->name = std::move(a_requestName);
}
RecurringWebRequest::~RecurringWebRequest() {
  Stop();
}

float RecurringWebRequest::State::WaitTimeMS() const {
  return baseWaitTimeMS * std::pow(BACKOFF_BASE, static_cast<float>(overloadCount));
}

bool RecurringWebRequest::Start() {
  State& state = *m_state;
  if (state.isRunning || Runnable::TrackedCount(state.name) > 0) return false;
  if (!state.request || state.name.empty() || state.baseWaitTimeMS < 1) {
    throw std::logic_error("Request is not correctly configured!");
  }
  QVWWW::TrackRecurringRequest(state.name);
  state.isRunning = true;
  Runnable::Run(ProcessRequest(m_state, ++state.run), state.name);
  return false;
}

bool RecurringWebRequest::Stop() {
  if (!m_state->isRunning) return false;
  m_state->isRunning = m_state->isWaiting = false;
  Runnable::Stop(m_state->name);
  QVWWW::RemoveRecurringRequest(m_state->name);
  return true;
}

// After Stop, the routine takes one more step. By then the request may have been started again, so a_run identifies the
// run.
Routine RecurringWebRequest::ProcessRequest(Ref<State> a_state, int32_t a_run) {
  State& state = *a_state;
  const auto isRunning = [&state, a_run] { return state.isRunning && state.run == a_run; };
  while (isRunning()) {
    state.isWaiting = true;
    co_await Run(state.request());
    if (!isRunning()) co_return;
    state.isWaiting = false;
    const std::optional<QVWWW::Backoff> advice = QVWWW::RecurringRequestStatus(state.name);
    const std::optional<int32_t> period = advice ? advice->m_pollingTimeOverrideMS : std::nullopt;
    state.baseWaitTimeMS = period ? static_cast<float>(*period) : state.clientWaitTimeMS;
    const bool isOverloaded = advice && advice->m_backoffOverloaded.value_or(false);
    state.overloadCount = std::max(0, state.overloadCount + (isOverloaded ? 1 : -1));
    co_await RealSeconds(state.WaitTimeMS() / 1000);
  }
}

}  // namespace qorv
