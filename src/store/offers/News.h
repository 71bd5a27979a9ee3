// The page of news that the player sees once a day.
#pragma once

#include <string>

namespace qorv {

struct News {
  // Keeps for the account when he has seen it last.
  static void SaveViewed(const std::string& a_cid);
};

}  // namespace qorv
