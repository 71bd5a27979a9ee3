// The actions during which the client is killed.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace qorv {

enum class Deed { Money, Gold, Dust, Safe, Bundle, Tokens, Crystal, Meteor, Mail, Gift, Ask, Give, Idle };

struct Deeds {
  static const char* Name(Deed a_deed);
  // Parses a list such as "money,gift". An empty list contains all except Idle. Throws std::invalid_argument for an
  // unknown name.
  static std::vector<Deed> Named(const std::string& a_list);
  // Returns the server calls that the action depends on.
  static std::span<const char* const> Calls(Deed a_deed);
};

}  // namespace qorv
