// Runs the program frame by frame. One frame, with or without a window:
//   1. inbox: finished transfers and loads, posted functions, plug-in answers, messages, pause and focus, fingers, keys
//   2. clocks; a scene that was asked for replaces the old one
//   3. OnStarted of what was enabled since
//   4. pointer and key events to screen controls
//   5. OnFrame by frame order
//   6. routines that are due
//   7. animators, clip players, particles
//   8. OnStarted of what came since; OnLateFrame by frame order
//   9. what was destroyed ends
//  10. layout and text sizes
//  11. end-of-frame routines, then 9 and 10 again for what they changed
//  12. drawing
// Each part of the engine joins in with one function for its step.
#pragma once

#include <functional>

namespace qorv {

class FrameLoop {
 public:
  // Closing comes once, when the program ends. Asleep comes in place of frames while the program is paused for long:
  // the window waits there for the device to wake it. Without a window the program does not sleep.
  enum class Part { Inbox, Pointers, Animators, Layout, Drawing, Asleep, Closing };
  static constexpr int c_parts = 7;
  // Several functions of one part run in the order of a_order, then of their joining.
  static void Join(Part a_part, std::function<void()> a_function, int a_order = 0);

  // One frame that counts a_seconds of real time.
  static void Step(float a_seconds);
  // Frames by the device's clock until Quit(), or a number of frames.
  static void Run(int a_frames = -1);

  // Ends after the current frame: hooks, objects, preferences, in this order. May be called by signal handlers.
  static void Quit();
  // For a game that saves when it is paused: Quit pauses it first, and waits while this holds, some seconds at most.
  static void WaitWhileSaving(std::function<bool()> a_isSaving);
  static bool Quitting();  // the OnQuit hooks are running or are through
  static void Finish();    // what Run does at its end; for tests that only Step

  // Said by the window, in the inbox. The hooks run inside the call. While paused, frames count 0 s; the first one
  // afterwards counts 1/30 s. Focus is lost before a pause and regained after it, whatever the window says first.
  static void SetPaused(bool a_paused);
  static void SetFocus(bool a_focused);
  static bool Paused();

  // Calls OnDebugPanel of everybody; for whoever draws the debug panels.
  static void DrawDebugPanels();

  static int TargetRate();
  static void SetTargetRate(int a_framesPerSecond);  // -1: as fast as the display, 60 without one
};

}  // namespace qorv
