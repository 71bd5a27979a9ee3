// Progress that close friends share.
#pragma once

#include <string>

namespace qorv {

class GameServer;

struct CloseFriends {
  static void AddVictory(GameServer& a_server, const std::string& a_winner);
  // Ends the friendship. Both players keep their total progress and get uncollected rewards by mail. Returns false if
  // they were not close friends.
  static bool EndFriendship(GameServer& a_server, const std::string& a_one, const std::string& a_other);
  // Returns true if the friend is in one of the player's slots, even if the invitation is not confirmed yet.
  static bool IsInSlotOf(GameServer& a_server, const std::string& a_friend, const std::string& a_player);
};

}  // namespace qorv
