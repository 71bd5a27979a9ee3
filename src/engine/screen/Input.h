// Fingers, the pointer and keys, as one frame sees them: they change in its inbox and stay as they are until the next
// one. The window, or a test, reports what the device did through the functions at the end, at any time on the main
// thread; nothing is lost when a press and its release arrive between two frames.
//
// Positions are display pixels from the bottom left. The first finger also drives the pointer, and when it leaves, the
// next one that is still down; a mouse drives only the pointer, and then there are no fingers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

enum class FingerPhase { Began, Moved, Still, Ended, Cancelled };

struct Finger {
  int id = 0;
  Vector2 at;
  FingerPhase phase = FingerPhase::Began;

  bool IsDown() const { return phase < FingerPhase::Ended; }
};

// Escape is the device's back key.
enum class KeyCode {
  Return,
  KeypadEnter,
  LeftShift,
  Escape,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Count
};

struct KeyState {
  bool held = false;
  bool wentDown = false;
  bool wentUp = false;
};

// What was typed, in its order: a text, or a key that edits one.
struct Typed {
  std::string text;
  KeyCode key = KeyCode::Count;
};

class Input {
 public:
  // In the order of their arrival. An ended or cancelled one stays for exactly one frame.
  static const std::vector<Finger>& Fingers();

  // Whether the pointer is a mouse, which has a place without being pressed.
  static bool HasMouse();
  static Vector2 Pointer();
  static bool Down();  // in this frame
  static bool Held();
  static bool Up();  // in this frame
  // By how much the wheel was turned in this frame: rows to the right and up.
  static Vector2 Wheel();

  static KeyState Key(KeyCode a_key);
  // Said by who made use of a key: until it is up again, and that frame too, nobody else hears of it.
  static void Use(KeyCode a_key);
  static const std::vector<Typed>& TypedNow();

  // For the window and for tests.
  static void FingerDown(int a_id, Vector2 a_at);
  static void FingerMove(int a_id, Vector2 a_at);
  static void FingerUp(int a_id, Vector2 a_at);
  static void FingerCancel(int a_id);
  static void MouseMove(Vector2 a_at);
  static void MouseDown();
  static void MouseUp();
  static void TurnWheel(Vector2 a_rows);
  // Called again while the key is held, it repeats the key for the text that is edited.
  static void KeyDown(KeyCode a_key);
  static void KeyUp(KeyCode a_key);
  static void Type(std::string_view a_text);
  // Lifts everything that is down: the window lost the focus.
  static void ReleaseAll();

  // The step of the frame, after the window's: takes over what was reported.
  static void Run();
};

}  // namespace qorv
