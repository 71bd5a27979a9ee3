// The actions during which the client is killed. Those up to Meteor are purchases; Request and Donate are about tokens
// of guild members.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace qorv {

enum class PlayerAction { Money, Gold, Dust, Safe, Bundle, Tokens, Crystal, Meteor, Mail, Gift, Request, Donate, Idle };

struct PlayerActions {
  static const char* Name(PlayerAction a_action);
  // Parses a list such as "money,gift". An empty list contains all except Idle. Throws std::invalid_argument for an
  // unknown name.
  static std::vector<PlayerAction> Parse(const std::string& a_list);
  // Returns the server calls that the action depends on.
  static std::span<const char* const> Calls(PlayerAction a_action);
};

}  // namespace qorv
