// Runs the game's screens without a server, start-up or battle: with a player of `content/players`, the client's
// settings and the root canvas.
//
//   ScreenGame game("content", "Trained");
//   game.Player().Info->... = 5;            // change the player before the screen is opened
//   SeenScreen arsenal = game.Open("ArsenalUI");
//   arsenal.Press("Tabs/Towers");
//
// Only one may exist per process. Must be created after Folders and before anything else of the game.
#pragma once

#include <string>
#include <vector>

#include "driver/screens/SeenScreen.h"

namespace qorv {

class GameInstance;
class InputManager;
class MainUICanvas;
class PlayerData;
class QorvSimClient;

class ScreenGame {
 public:
  // If `a_player` is empty, creates only settings and canvas, which is much faster.
  ScreenGame(const std::string& a_content, const std::string& a_player);
  ~ScreenGame();
  ScreenGame(const ScreenGame&) = delete;
  ScreenGame& operator=(const ScreenGame&) = delete;

  GameInstance& Game() const;
  PlayerData& Player() const;
  QorvSimClient& Client() const;
  InputManager& Input() const;
  MainUICanvas& Canvas() const;

  // Opens a tree by its name, such as "ArsenalUI", or by its address, such as "Stock/Window". UIManager opens trees
  // with an id and a UIPrefab; all others are added to the canvas. Returns a closed SeenScreen if there is no such
  // tree.
  SeenScreen Open(const std::string& a_name);
  SeenScreen Open(const SceneObject& a_tree);

  // Runs frames until nothing moves on any screen and no load is pending. Returns false after a timeout.
  static bool Settle(float a_longest = 20);

  // Returns the address of a tree in `UI/`, such as "UI/Army/ArsenalUI" for "ArsenalUI". Returns other names unchanged.
  std::string AddressOf(const std::string& a_name) const;
  // addresses of all content files
  const std::vector<std::string>& Addresses() const { return m_addresses; }

 private:
  void MakeClient();
  void MakePlayer(const std::string& a_content, const std::string& a_player);

  std::vector<std::string> m_addresses;
  Ref<MainUICanvas> m_canvas;
  Ref<QorvSimClient> m_client;
  Ref<InputManager> m_input;
};

}  // namespace qorv
