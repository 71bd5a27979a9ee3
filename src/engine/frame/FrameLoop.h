// Runs the program frame by frame, with or without a window. The steps of a frame:
//   1. inbox: finished transfers and loads, posted functions, plug-in replies, messages, pause and focus, touches, keys
//   2. clocks; change of the scene, if requested
//   3. OnStarted of newly enabled components
//   4. pointer and key events of screen controls
//   5. OnFrame by frame order
//   6. routines that are due
//   7. animators, clip players, particles
//   8. OnStarted of components enabled since step 3; OnLateFrame by frame order
//   9. destruction of objects
//  10. layout and text sizes
//  11. end-of-frame routines, then steps 9 and 10 again
//  12. drawing
// The parts of the engine register their functions for a phase with Register.
#pragma once

#include <functional>

namespace qorv {

class FrameLoop {
 public:
  // Closing runs once, when the program ends. Asleep runs instead of frames after the program has been paused for some
  // seconds: the window blocks there until the device wakes it. Without a window the program does not sleep.
  enum class Phase { Inbox, Pointers, Animators, Layout, Drawing, Asleep, Closing };
  static constexpr int c_phases = 7;
  // Functions of the same phase run in ascending a_order, then in the order of registration. Returns true, so that a
  // static constant can register a function once.
  static bool Register(Phase a_phase, std::function<void()> a_function, int a_order = 0);

  // Runs one frame that lasts a_seconds of real time.
  static void Step(float a_seconds);
  // Runs frames in real time until Quit is called, or the given number of frames.
  static void Run(int a_frames = -1);

  // Ends the program after the current frame: calls the OnQuit hooks, destroys all objects and saves the preferences.
  // May be called by signal handlers.
  static void Quit();
  // For a game that saves when it is paused. Quit then pauses the game first and runs frames while a_isSaving returns
  // true, for a few seconds at most.
  static void WaitWhileSaving(std::function<bool()> a_isSaving);
  static bool Quitting();  // true from the first OnQuit hook on
  static void Finish();    // called at the end of Run, and by tests that only call Step

  // The state of the window. The components' hooks run immediately. While paused, frames last 0 s of game time, and the
  // first frame after a pause lasts 1/30 s. Components lose the focus before a pause and regain it afterwards,
  // regardless of the order of the window's calls.
  static void SetPaused(bool a_paused);
  static void SetFocus(bool a_focused);
  static bool Paused();

  // Calls the OnDebugPanel hooks. For DebugPanel only.
  static void DrawDebugPanels();

  static int TargetRate();
  static void SetTargetRate(int a_framesPerSecond);  // -1: as fast as the display, or 60 without one
};

}  // namespace qorv
