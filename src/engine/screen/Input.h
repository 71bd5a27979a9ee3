// The state of fingers, pointer and keys, which changes only in the inbox step of a frame. The window or a test reports
// events with the functions at the end of the class, at any time on the main thread. If a press and its release arrive
// between two frames, both are processed. Only one finger is lifted per frame, because its tap may close the window
// below the others.
//
// Positions are display pixels from the lower left corner. The first finger also moves the pointer. When it is lifted,
// the next one takes over. A mouse moves only the pointer.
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

// Escape is also the back key of phones.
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

// An edit of the text that is being typed: either a text or a key.
struct Typed {
  std::string text;
  KeyCode key = KeyCode::Count;
};

class Input {
 public:
  // In the order of touching. A finger remains in the list for one frame after it has ended or was cancelled.
  static const std::vector<Finger>& Fingers();

  // True if the pointer is a mouse, which has a position even if it is not pressed.
  static bool HasMouse();
  static Vector2 Pointer();
  static bool Down();  // true only in the frame of the press
  static bool Held();
  static bool Up();  // true only in the frame of the release
  // True if the last press has ended without a release, for example because the window has lost the focus. It must not
  // count as a click.
  static bool WasCancelled();
  // The movement of the wheel in this frame: rows to the right and up.
  static Vector2 Wheel();

  static KeyState Key(KeyCode a_key);
  // Marks the key as handled. Key then returns an empty state up to and including the frame in which the key is
  // released.
  static void Use(KeyCode a_key);
  static const std::vector<Typed>& TypedNow();

  // Called by the window and by tests.
  static void FingerDown(int a_id, Vector2 a_at);
  static void FingerMove(int a_id, Vector2 a_at);
  static void FingerUp(int a_id, Vector2 a_at);
  static void FingerCancel(int a_id);
  static void MouseMove(Vector2 a_at);
  static void MouseDown();
  static void MouseUp();
  static void MouseCancel();
  static void TurnWheel(Vector2 a_rows);
  // Repeated calls while the key is held repeat the key in the text that is being edited.
  static void KeyDown(KeyCode a_key);
  static void KeyUp(KeyCode a_key);
  static void Type(std::string_view a_text);
  // Cancels all touches and releases all keys. Called when the window loses the focus.
  static void ReleaseAll();

  // Processes the reported events. Called once per frame, after the window has reported them.
  static void Run();
};

}  // namespace qorv
