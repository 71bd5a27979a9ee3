// What a player is killed at.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace qorv {

enum class Deed { Money, Gold, Dust, Safe, Bundle, Tokens, Crystal, Meteor, Mail, Gift, Ask, Give, Idle };

struct Deeds {
  static const char* Name(Deed a_deed);
  // Of a list, "money,gift"; all but idling without one. Throws std::invalid_argument for a name that there is not.
  static std::vector<Deed> Named(const std::string& a_list);
  // Of the server, that something hangs on.
  static std::span<const char* const> Calls(Deed a_deed);
};

}  // namespace qorv
