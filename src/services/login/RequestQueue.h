// Requests that run one after another: those of a derived class share a queue, and the next one starts only after the
// work of the first has ended.
//
//   New<LoadBoardRequest>(board)->Enqueue();
#pragma once

#include <deque>

#include "engine/routines/Routine.h"
#include "foundation/Ref.h"

namespace qorv {

class RequestQueue : public Object {
  QORV_TYPE(RequestQueue, Object)
 public:
  using Queue = std::deque<Ref<RequestQueue>>;

  // A request whose result is there already is answered at once.
  void Enqueue();

 protected:
  virtual Queue& InternalQueue() const = 0;  // one for all requests of the class
  virtual bool IsComplete() const = 0;       // nothing has to be asked any more
  virtual void OnComplete() = 0;             // tells the result
  virtual Routine OnProcess() = 0;           // does the work, and tells the result itself

 private:
  static Routine Process(Ref<RequestQueue> a_self, bool a_checkComplete);
  void Dequeue();
};

}  // namespace qorv
