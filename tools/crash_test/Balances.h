// The player's balances and goods in the server's database.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/files/Database.h"

namespace qorv {

struct Balances {
  int64_t tp = 0;
  int64_t gold = 0;
  int64_t dust = 0;
  int64_t tokens = 0;  // of all units and towers
  int64_t crystals = 0;
  int64_t stored = 0;  // purchased goods in the mailbox
  int64_t mails = 0;   // mails that contain money
  int64_t gifts = 0;   // uncollected gifts
  int64_t given = 0;   // tokens donated to the guild
  int64_t goods = 0;   // goods created for purchases
  int64_t sales = 0;   // purchases counted by the server
  std::string cid = {};
  std::string handle = {};
  std::string units = {};  // the tokens of each unit as text

  static Balances Read();
  static Database Open();  // the server's database
  static constexpr const char* c_mail = "Toll";
  static constexpr const char* c_friend = "friend";  // device id of the FriendAccount

  // Subtracts only the numbers.
  Balances operator-(const Balances& a_before) const;
  std::string ToText() const;  // such as "gold -20 tokens 1"; "nothing" if all numbers are 0
};

}  // namespace qorv
