// What the fights of a player bring to those with whom he shares a bar.
#pragma once

#include <string>

namespace qorv {

class GameServer;

struct CloseFriends {
  static void NoteVictory(GameServer& a_server, const std::string& a_winner);
  // Both keep in mind what they have earned together, and get by mail what they had not collected. False: they were
  // none.
  static bool Part(GameServer& a_server, const std::string& a_one, const std::string& a_other);
  // Also before the invitation is confirmed.
  static bool HasPlace(GameServer& a_server, const std::string& a_friend, const std::string& a_player);
};

}  // namespace qorv
