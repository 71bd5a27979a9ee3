// Posts a form in the name of the player's account. The request queue of the services and the login stand behind it;
// while they have not installed themselves there is no account, and every request is over at once.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "foundation/Port.h"

namespace qorv {

class WebForm;

class TransactionPort : public PortOf<TransactionPort> {
 public:
  // A routine waits for it with `co_await request`.
  class Request : public WaitObject {
   public:
    virtual bool isDone() const = 0;
    bool Waits() override { return !isDone(); }
  };

  virtual ~TransactionPort() = default;
  // The contact id of the account; empty when the device has none.
  virtual std::string ContactID() { return {}; }
  // With the queue's usual time-out and network, without waiting for a connection.
  virtual Ref<Request> RequestContentsWithTransaction(const std::string& /*a_url*/, const std::string& /*a_contactId*/,
                                                      const WebForm& /*a_postData*/) {
    return nullptr;
  }

  static TransactionPort& None();
};

}  // namespace qorv
