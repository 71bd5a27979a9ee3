// Screens in a game without server and start, as a player meets them:
//
//   TestGame game("Trained");                          // a player of content/players, settings, root canvas
//   game.Player().Info->...;                       // changed in code, before the screen looks
//   TestScreen arsenal = game.Open("ArsenalUI");
//   arsenal.Press("Tabs/Towers");                  // as a finger: fails when something covers it
//   EXPECT_EQ(arsenal.Text("Title"), "Arsenal");
//   game.Settle();                                 // until no animation, tween or load is under way
//
// Paths may leave names out: see SeenScreen. The clock stands but for the frames that these operations take.
#pragma once

#include "screens/ScreenGame.h"
#include "support/TestClock.h"

namespace qorv {

// What a player could not do fails the test, in the line that asked for it.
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
  // A name of content/players, or none for tests that need only settings and canvas.
  explicit TestGame(const char* a_player = "");
  ~TestGame();

  // Fails when there is no such screen.
  TestScreen Open(const std::string& a_name, int a_line = __builtin_LINE(), const char* a_file = __builtin_FILE());
  // A tree that the test writes itself.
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
