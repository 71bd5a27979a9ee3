// The ids of the signed-in account that are sent to the servers. Implemented by LoginIDs.
#pragma once

#include <string>

#include "foundation/Port.h"

namespace qorv {

class LoginIDsPort : public PortOf<LoginIDsPort> {
 public:
  virtual ~LoginIDsPort() = default;

  virtual std::string CID() const { return {}; }  // contact id; empty without an account
  virtual std::string PID() const { return {}; }  // profile id
};

}  // namespace qorv
