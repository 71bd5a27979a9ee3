// What the server has written down about the player: his money and all that can be had for it.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/files/Database.h"

namespace qorv {

struct Books {
  int64_t tp = 0;
  int64_t gold = 0;
  int64_t dust = 0;
  int64_t tokens = 0;  // of all units and towers
  int64_t crystals = 0;
  int64_t stored = 0;  // things that a purchase left for later
  int64_t mails = 0;   // with money in them
  int64_t gifts = 0;   // not yet collected
  int64_t given = 0;   // tokens, to whoever asked for them in the guild
  int64_t goods = 0;   // made for a purchase, and
  int64_t sales = 0;   // sold, as the server counts for itself
  std::string cid = {};
  std::string handle = {};
  std::string units = {};  // as text: which units have how many tokens

  static Books Read();
  static Database Open();  // the server's own
  static constexpr const char* c_mail = "Toll";
  static constexpr const char* c_mate = "mate";  // the device of his friend

  // Numbers only.
  Books operator-(const Books& a_before) const;
  std::string ToText() const;  // "gold -20 tokens 1"; "nothing"
};

}  // namespace qorv
