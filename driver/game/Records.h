// Compares the client's copy of the player with the server's record. The client changes its copy immediately and sends
// the action; the server applies the same change. Without pending actions, both must be equal.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/Json.h"

namespace qorv {

class PlayerData;

struct Records {
  static Json Of(const PlayerData& a_player);
  // Returns one line for each difference, with its path.
  static std::vector<std::string> Differences(const Json& a_record);
};

}  // namespace qorv
