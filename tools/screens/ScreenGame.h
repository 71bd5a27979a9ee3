// The game as its screens see it, with no server, no start and no battle before it: a player of `content/players`, the
// settings of the client, the root canvas. Screens open in it as in the game:
//
//   ScreenGame game("content", "Trained");
//   game.Player().Info->... = 5;            // before the screen looks
//   SeenScreen arsenal = game.Open("ArsenalUI");
//   arsenal.Press("Tabs/Towers");
//
// One in a process, after Folders and before anything else of the game.
#pragma once

#include <string>
#include <vector>

#include "screens/SeenScreen.h"

namespace qorv {

class GameInstance;
class InputManager;
class MainUICanvas;
class PlayerData;
class QorvSimClient;

class ScreenGame {
 public:
  // Without a player there are only settings and canvas; that is much quicker.
  ScreenGame(const std::string& a_content, const std::string& a_player);
  ~ScreenGame();
  ScreenGame(const ScreenGame&) = delete;
  ScreenGame& operator=(const ScreenGame&) = delete;

  GameInstance& Game() const;
  PlayerData& Player() const;
  QorvSimClient& Client() const;
  InputManager& Input() const;
  MainUICanvas& Canvas() const;

  // By the name of its tree, "ArsenalUI", or by its address, "Stock/Window". What has an id and a UIPrefab is opened by
  // the screen manager, all else is put below it on the canvas. No screen when there is no such tree.
  SeenScreen Open(const std::string& a_name);
  SeenScreen Open(const SceneObject& a_tree);

  // Frames until nothing on any screen moves, and nothing is loaded; false when that takes too long.
  static bool Settle(float a_longest = 20);

  // "UI/Army/ArsenalUI" for "ArsenalUI"; what is no name of a tree of `UI/` stays as it is.
  std::string AddressOf(const std::string& a_name) const;
  // Of all files of the content.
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
