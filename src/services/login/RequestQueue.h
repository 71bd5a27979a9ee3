// A request that waits until earlier requests in the same queue have finished. Each derived class has its own queue, or
// several.
//
//   LoadUsersRequest::CreateByHandleID(ids, onLoaded)->Enqueue();
#pragma once

#include <deque>

#include "engine/routines/Routine.h"
#include "foundation/Ref.h"

namespace qorv {

class RequestQueue : public Object {
  QORV_TYPE(RequestQueue, Object)
 public:
  using Queue = std::deque<Ref<RequestQueue>>;

  // If the result is already known, OnComplete is called immediately.
  void Enqueue();

 protected:
  virtual Queue& InternalQueue() const = 0;  // shared by requests that wait for each other
  virtual bool IsComplete() const = 0;       // true if nothing has to be requested
  virtual void OnComplete() = 0;             // calls the callback
  virtual Routine OnProcess() = 0;           // sends the request and then calls the callback

 private:
  static Routine ProcessAll(Queue& a_queue);
};

}  // namespace qorv
