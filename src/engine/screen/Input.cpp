#include "engine/screen/Input.h"

#include <algorithm>
#include <array>
#include <utility>

namespace qorv {

namespace {

constexpr int c_mouse = -1;

// An event of a finger or the mouse that was reported by the device.
struct Report {
  enum Kind { Down, Move, Up, Cancel } kind;
  int pointer;
  Vector2 at;
};
struct KeyReport {
  KeyCode key;
  bool isDown;
};

struct ButtonState {
  bool held = false;
  bool wentDown = false;
  bool wentUp = false;
  bool isUsed = false;

  void StartFrame() {
    wentDown = wentUp = false;
    isUsed &= held;
  }
  // Returns false if the button has already changed in this frame. The new change then has to wait for the next frame.
  bool Set(bool a_held) {
    if (held == a_held) return true;
    if (wentDown || wentUp) return false;
    held = a_held;
    (a_held ? wentDown : wentUp) = true;
    return true;
  }
};

struct State {
  std::vector<Report> reports;
  std::vector<KeyReport> keyReports;
  std::vector<Typed> typedReports;

  std::vector<Finger> fingers;
  std::vector<Typed> typed;
  std::array<ButtonState, static_cast<size_t>(KeyCode::Count)> keys;
  Vector2 pointer;
  Vector2 wheelReport;
  Vector2 wheel;
  ButtonState button;
  bool wasCancelled = false;
  bool hasMouse = false;
};

State& The() {
  static State& state = *new State;
  return state;
}

void StartFrame(State& a_state) {
  std::erase_if(a_state.fingers, [](const Finger& a_finger) { return !a_finger.IsDown(); });
  for (Finger& finger : a_state.fingers) finger.phase = FingerPhase::Still;
  a_state.button.StartFrame();
  for (ButtonState& key : a_state.keys) key.StartFrame();
}

bool TakeMouse(State& a_state, const Report& a_report) {
  // While fingers are on the screen, mouse events are emulated by the system and therefore ignored.
  if (!a_state.fingers.empty()) return true;
  a_state.hasMouse = true;
  if (a_report.kind == Report::Move) {
    // The press must be processed at its own position first.
    if (a_state.button.wentDown || a_state.button.wentUp) return false;
    a_state.pointer = a_report.at;
    return true;
  }
  if (a_report.kind == Report::Cancel && !a_state.button.held) return true;  // already released
  if (!a_state.button.Set(a_report.kind == Report::Down)) return false;
  a_state.wasCancelled |= a_report.kind == Report::Cancel;
  return true;
}

// Returns false if the report has to wait for the next frame.
bool Take(State& a_state, const Report& a_report) {
  if (a_report.pointer == c_mouse) return TakeMouse(a_state, a_report);
  std::vector<Finger>& fingers = a_state.fingers;
  const auto finger = std::ranges::find(fingers, a_report.pointer, &Finger::id);
  const bool isKnown = finger != fingers.end();
  if (a_report.kind == Report::Down) {
    // Ignore a repeated press; a new one waits until the end of the previous touch was processed.
    if (isKnown) return finger->IsDown();
    // Wait until the pointer was released.
    if (!fingers.empty() && std::ranges::none_of(fingers, &Finger::IsDown)) return false;
    fingers.push_back({a_report.pointer, a_report.at, FingerPhase::Began});
    return true;
  }
  if (!isKnown || !finger->IsDown()) return true;
  if (finger->phase == FingerPhase::Began) return false;  // the press must be processed at its own position first
  if (a_report.kind == Report::Up && std::ranges::count(fingers, FingerPhase::Ended, &Finger::phase) > 0) return false;
  if (a_report.kind == Report::Move) {
    if (finger->at != a_report.at) finger->phase = FingerPhase::Moved;
  } else {
    finger->phase = a_report.kind == Report::Up ? FingerPhase::Ended : FingerPhase::Cancelled;
  }
  a_state.wasCancelled |= a_report.kind == Report::Cancel;
  if (a_report.kind != Report::Cancel) finger->at = a_report.at;
  return true;
}

// The pointer is pressed while any finger is down, and has the position of the first one.
void DrivePointer(State& a_state) {
  if (a_state.fingers.empty()) return;
  a_state.hasMouse = false;
  const auto leader = std::ranges::find_if(a_state.fingers, &Finger::IsDown);
  const bool isHeld = leader != a_state.fingers.end();
  a_state.pointer = isHeld ? leader->at : a_state.fingers.front().at;
  a_state.button.Set(isHeld);
}

}  // namespace

void Input::Run() {
  State& state = The();
  StartFrame(state);

  // If a report has to wait, all following ones of the same finger wait as well.
  std::vector<int> waiting;
  std::erase_if(state.reports, [&](const Report& a_report) {
    if (std::ranges::count(waiting, a_report.pointer) == 0 && Take(state, a_report)) return true;
    waiting.push_back(a_report.pointer);
    return false;
  });
  DrivePointer(state);
  state.wasCancelled &= !state.button.wentDown;
  std::vector<KeyCode> waitingKeys;
  std::erase_if(state.keyReports, [&](const KeyReport& a_report) {
    ButtonState& key = state.keys[static_cast<size_t>(a_report.key)];
    if (std::ranges::count(waitingKeys, a_report.key) == 0 && key.Set(a_report.isDown)) return true;
    waitingKeys.push_back(a_report.key);
    return false;
  });
  state.typed = std::exchange(state.typedReports, {});
  state.wheel = std::exchange(state.wheelReport, {});
}

const std::vector<Finger>& Input::Fingers() {
  return The().fingers;
}
bool Input::HasMouse() {
  return The().hasMouse;
}
Vector2 Input::Pointer() {
  return The().pointer;
}
bool Input::Down() {
  return The().button.wentDown;
}
bool Input::Held() {
  return The().button.held;
}
bool Input::Up() {
  return The().button.wentUp;
}
bool Input::WasCancelled() {
  return The().wasCancelled;
}
Vector2 Input::Wheel() {
  return The().wheel;
}
const std::vector<Typed>& Input::TypedNow() {
  return The().typed;
}

KeyState Input::Key(KeyCode a_key) {
  const ButtonState& key = The().keys[static_cast<size_t>(a_key)];
  if (key.isUsed) return {};
  return {key.held, key.wentDown, key.wentUp};
}

void Input::Use(KeyCode a_key) {
  The().keys[static_cast<size_t>(a_key)].isUsed = true;
}

void Input::FingerDown(int a_id, Vector2 a_at) {
  The().reports.push_back({Report::Down, a_id, a_at});
}
void Input::FingerMove(int a_id, Vector2 a_at) {
  The().reports.push_back({Report::Move, a_id, a_at});
}
void Input::FingerUp(int a_id, Vector2 a_at) {
  The().reports.push_back({Report::Up, a_id, a_at});
}
void Input::FingerCancel(int a_id) {
  The().reports.push_back({Report::Cancel, a_id, {}});
}
void Input::MouseMove(Vector2 a_at) {
  The().reports.push_back({Report::Move, c_mouse, a_at});
}
void Input::MouseDown() {
  The().reports.push_back({Report::Down, c_mouse, {}});
}
void Input::MouseUp() {
  The().reports.push_back({Report::Up, c_mouse, {}});
}
void Input::MouseCancel() {
  The().reports.push_back({Report::Cancel, c_mouse, {}});
}

void Input::TurnWheel(Vector2 a_rows) {
  The().wheelReport += a_rows;
}

void Input::KeyDown(KeyCode a_key) {
  The().keyReports.push_back({a_key, true});
  The().typedReports.push_back({"", a_key});
}
void Input::KeyUp(KeyCode a_key) {
  The().keyReports.push_back({a_key, false});
}
void Input::Type(std::string_view a_text) {
  The().typedReports.push_back({std::string(a_text), KeyCode::Count});
}

void Input::ReleaseAll() {
  for (const Finger& finger : The().fingers) {
    if (finger.IsDown()) FingerCancel(finger.id);
  }
  if (The().hasMouse && The().button.held) MouseCancel();
  for (size_t i = 0; i < The().keys.size(); ++i) {
    if (The().keys[i].held) KeyUp(static_cast<KeyCode>(i));
  }
}

}  // namespace qorv
