// Runs screens without a server and without the start of the game, and uses them like a player:
//
//   TestGame game("Trained");                       // a player of content/players, settings, root canvas
//   game.Player().Info->...;                        // change the player before the screen is opened
//   TestScreen arsenal = game.Open("ArsenalUI");
//   arsenal.Press("Tabs/Towers");                   // taps; fails if the control is covered
//   EXPECT_EQ(arsenal.Text("Title"), "Arsenal");
//   game.Settle();                                  // until no animation, tween or load is running
//
// Paths may leave out names, see SeenScreen. The clock advances only by the frames that these functions run.
#pragma once

#include "driver/TestClock.h"
#include "driver/screens/ScreenGame.h"

namespace qorv {

// Fails the test, at the line of the call, if a player could not do the same.
class TestScreen : public SeenScreen {
 public:
  using SeenScreen::SeenScreen;
  explicit TestScreen(const Component* a_part) : SeenScreen(a_part ? &a_part->Owner() : nullptr) {}
  explicit TestScreen(const SeenScreen& a_screen) : SeenScreen(a_screen) {}

  using Line = const char*;
  void Press(std::string_view a_path, int a_line = __builtin_LINE(), Line a_file = __builtin_FILE()) const;
  void Hold(std::string_view a_path, float a_seconds, int a_line = __builtin_LINE(),
            Line a_file = __builtin_FILE()) const;
  void Drag(std::string_view a_path, Vector2 a_by, int a_line = __builtin_LINE(), Line a_file = __builtin_FILE()) const;
  void DragTo(std::string_view a_path, std::string_view a_target, int a_line = __builtin_LINE(),
              Line a_file = __builtin_FILE()) const;
  void Type(std::string_view a_path, std::string_view a_text, int a_line = __builtin_LINE(),
            Line a_file = __builtin_FILE()) const;
};

class TestGame {
 public:
  // `a_player` is the name of a file in content/players; empty for tests that need only settings and a canvas.
  explicit TestGame(const char* a_player = "");
  ~TestGame();

  // Fails the test if there is no such screen.
  TestScreen Open(const std::string& a_name, int a_line = __builtin_LINE(), const char* a_file = __builtin_FILE());
  // Opens a screen from the text of a .tree file.
  TestScreen OpenTree(const std::string& a_text);
  void Settle(int a_line = __builtin_LINE(), const char* a_file = __builtin_FILE());
  static void PressBack() { SeenScreen::PressBack(); }

  GameInstance& Game() const { return m_game.Game(); }
  PlayerData& Player() const { return m_game.Player(); }
  QorvSimClient& Client() const { return m_game.Client(); }
  InputManager& Input() const { return m_game.Input(); }
  MainUICanvas& Canvas() const { return m_game.Canvas(); }

  TestClock clock;

 private:
  ScreenGame m_game;
};

}  // namespace qorv
