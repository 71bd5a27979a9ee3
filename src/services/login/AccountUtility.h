// Checks whether an id belongs to an account or a player.
#pragma once

#include <string>

namespace qorv {

struct AccountUtility {
  static constexpr const char* INVALID_ACCOUNT_ID = "0";  // means "no account"
  static bool IsValidAccountID(const std::string& a_id) { return !a_id.empty() && a_id != INVALID_ACCOUNT_ID; }
};

}  // namespace qorv
