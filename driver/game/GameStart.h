// Starts the whole game like the program, up to the player's town. A server must be running, such as LocalServer.
#pragma once

#include <string>
#include <vector>

namespace qorv {

struct GameStart {
  // Loads the game up to the player's town, with any server.
  static void StartClient();
  static void LoadGame(const char* a_scene = "MainMenu");  // the two steps of StartClient
  static void WaitForTown();

  // Creates a copy of the content for the server in which texts of players' records are replaced.
  struct Edit {
    std::string player;
    std::string from;
    std::string to;
  };
  static std::string ContentWith(const std::vector<Edit>& a_edits);
  // Replaces a file of that copy, such as "server/Events.json".
  static void ReplaceContent(const std::string& a_file, const std::string& a_text);
  // Raises the units of a new player so that he wins his first fights.
  static Edit StrongArmy() { return {"Trained", "\"LVL\": 1,", "\"LVL\": 8,"}; }
};

}  // namespace qorv
