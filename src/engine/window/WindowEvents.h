// Passes the events of the window to Input and FrameLoop.
#pragma once

struct SDL_Window;

namespace qorv {

class WindowEvents {
 public:
  // Handles all events since the last call. Returns true if the size or the display of the window has changed.
  static bool Take(SDL_Window* a_window);
};

}  // namespace qorv
