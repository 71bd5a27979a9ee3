// Turns what the device reports into Input, focus, pause and the end of the program.
#pragma once

struct SDL_Window;

namespace qorv {

class WindowEvents {
 public:
  // All that came since the last call. True when the window has another size or display.
  static bool Take(SDL_Window* a_window);
};

}  // namespace qorv
