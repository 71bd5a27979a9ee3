// Identifies this run of the client. The server only accepts the actions of the client that has loaded the player last.
#pragma once

#include <string>

#include "foundation/ids/GUID.h"

namespace qorv {

inline const std::string& ClientID() {
  static const auto& s_id = *new GUID([] {
    GUID id;
    id.GenerateID();
    return id;
  }());
  return s_id.ID();
}

}  // namespace qorv
