#include "services/login/RequestQueue.h"

#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(RequestQueue) {}

void RequestQueue::Enqueue() {
  if (IsComplete()) return OnComplete();
  Queue& queue = InternalQueue();
  queue.emplace_back(this);
  if (queue.size() == 1) Runnable::Run(Process(this, false), "RequestEnqueue");
}

Routine RequestQueue::Process(Ref<RequestQueue> a_self, bool a_checkComplete) {
  // The next request must start even if this one throws. The exception is rethrown after that.
  std::exception_ptr error;
  try {
    if (a_checkComplete && a_self->IsComplete()) {
      a_self->OnComplete();
    } else {
      co_await Through(a_self->OnProcess());
    }
  } catch (...) {
    error = std::current_exception();
  }
  a_self->Dequeue();
  if (error) std::rethrow_exception(error);
}

void RequestQueue::Dequeue() {
  Queue& queue = InternalQueue();
  if (!queue.empty() && queue.front() == this) queue.pop_front();
  if (!queue.empty()) Runnable::Run(Process(queue.front(), true), "RequestDequeue");
}

}  // namespace qorv
