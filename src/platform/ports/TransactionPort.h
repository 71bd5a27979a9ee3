// Sends a form on behalf of the player's account. Implemented by QVWWW. Without it there is no account, and requests
// are not sent.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "foundation/Port.h"

namespace qorv {

class WebForm;

class TransactionPort : public PortOf<TransactionPort> {
 public:
  // A routine can wait for it with `co_await request`.
  class Request : public WaitObject {
   public:
    virtual bool isDone() const = 0;
    bool Waits() override { return !isDone(); }
  };

  virtual ~TransactionPort() = default;
  // The contact id of the account, or an empty text if there is no account.
  virtual std::string ContactID() { return {}; }
  // Uses the default timeout and network of QVWWW, and does not wait for a connection.
  virtual Ref<Request> RequestContentsWithTransaction(const std::string& /*a_url*/, const std::string& /*a_contactId*/,
                                                      const WebForm& /*a_postData*/) {
    return nullptr;
  }
};

}  // namespace qorv
