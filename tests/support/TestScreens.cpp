/*
 * Turns the faults that SeenScreen returns as text into failures of the running test. Each gesture
 * passes its result to Expect together with the line and file of the caller, which the default
 * arguments in the header capture, so that a failure points at the test and not at this helper.
 */
#include "tests/support/TestScreens.h"

#include <gtest/gtest.h>

#include "engine/content/TreeFile.h"
#include "engine/screen/Display.h"
#include "foundation/json/Json.h"

namespace qorv {

// An empty text means success. ADD_FAILURE_AT is not fatal, so the test goes on after a failed
// gesture.
static void Expect(const std::string& a_fault, int a_line, const char* a_file) {
  if (!a_fault.empty()) ADD_FAILURE_AT(a_file, a_line) << a_fault;
}

void TestScreen::Press(std::string_view a_path, int a_line, Line a_file) const {
  Expect(SeenScreen::Press(a_path), a_line, a_file);
}
void TestScreen::Hold(std::string_view a_path, float a_seconds, int a_line, Line a_file) const {
  Expect(SeenScreen::Hold(a_path, a_seconds), a_line, a_file);
}
void TestScreen::Drag(std::string_view a_path, Vector2 a_by, int a_line, Line a_file) const {
  Expect(SeenScreen::Drag(a_path, a_by), a_line, a_file);
}
void TestScreen::DragTo(std::string_view a_path, std::string_view a_target, int a_line, Line a_file) const {
  Expect(SeenScreen::DragTo(a_path, a_target), a_line, a_file);
}
void TestScreen::Type(std::string_view a_path, std::string_view a_text, int a_line, Line a_file) const {
  Expect(SeenScreen::Type(a_path, a_text), a_line, a_file);
}

// Runs inside the initializer of m_game, so that the display already has its size when ScreenGame
// is constructed. The body of the constructor would be too late.
static const char* OnAPhone(const char* a_player) {
  Display::SetSize(1136, 640);
  return a_player;
}

TestGame::TestGame(const char* a_player) : m_game("content", OnAPhone(a_player)) {}
TestGame::~TestGame() = default;

TestScreen TestGame::Open(const std::string& a_name, int a_line, const char* a_file) {
  TestScreen screen(m_game.Open(a_name));
  Expect(screen.Top() ? "" : "there is no screen " + a_name, a_line, a_file);
  return screen;
}

TestScreen TestGame::OpenTree(const std::string& a_text) {
  return TestScreen(m_game.Open(*ReadTree(Json::Parse(a_text), "Tree")));
}

void TestGame::Settle(int a_line, const char* a_file) {
  Expect(ScreenGame::Settle() ? "" : "something still moves", a_line, a_file);
}

}  // namespace qorv
