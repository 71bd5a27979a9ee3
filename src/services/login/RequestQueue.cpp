#include "services/login/RequestQueue.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(RequestQueue) {}

void RequestQueue::Enqueue() {
  if (IsComplete()) return OnComplete();
  Queue& queue = InternalQueue();
  queue.emplace_back(this);
  if (queue.size() == 1) Runnable::Run(ProcessAll(queue), "RequestEnqueue");
}

// A loop, not a chain of calls: there may be thousands of requests that end without waiting for anything.
Routine RequestQueue::ProcessAll(Queue& a_queue) {
  while (!a_queue.empty()) {
    const Ref<RequestQueue> request = a_queue.front();
    try {
      if (request->IsComplete()) {  // an earlier request has loaded the result
        request->OnComplete();
      } else {
        co_await Through(request->OnProcess());
      }
    } catch (...) {
      ReportError(request.Get(), "a queued request");
    }
    a_queue.pop_front();
  }
}

}  // namespace qorv
