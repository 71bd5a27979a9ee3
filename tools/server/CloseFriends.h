// What the fights of a player bring to those with whom he shares a bar.
#pragma once

#include <string>

namespace qorv {

class GameServer;

struct CloseFriends {
  static void NoteVictory(GameServer& a_server, const std::string& a_winner);
  // Also before the invitation is confirmed.
  static bool HasPlace(GameServer& a_server, const std::string& a_friend, const std::string& a_player);
};

}  // namespace qorv
