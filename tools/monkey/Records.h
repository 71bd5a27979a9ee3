// All that is stored of the player. The client changes its own copy at once and reports the change, and the server
// makes the same change in its record: once it is quiet, both hold the same.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/Json.h"

namespace qorv {

class PlayerData;

struct Records {
  static Json Of(const PlayerData& a_player);
  // Where the client's copy differs from the server's record, with the path, a line each.
  static std::vector<std::string> Faults(const Json& a_record);
};

}  // namespace qorv
