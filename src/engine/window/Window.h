// Shows the world, the screens and the debug panels at the end of each frame, and passes touch, mouse and key events to
// Input. The program also runs without a window.
#pragma once

#include <string>

#include "engine/view/PictureFile.h"

namespace qorv {

class Window {
 public:
  static constexpr const char* c_noDisplay = "there is no display";  // a reason for which Open fails

  // Opens the window, after which all frames are drawn. Returns false and stores the reason in a_fault if there is no
  // display or no OpenGL 3.3. A hidden window needs no display and is used for screenshots. Must be called before
  // content is loaded, since textures and meshes whose readable data was already freed cannot be drawn. If the window
  // is already open, only its size and title change.
  // With a_fitsDisplay, a new window is enlarged on large displays and reduced on small ones.
  static bool Open(int a_width, int a_height, const std::string& a_title, bool a_hidden, std::string& a_fault,
                   bool a_fitsDisplay = false);
  static void Close();

  static void BringToFront();  // also if the window is minimized; does nothing without a window

  // Shows a message box, and returns when it is closed. Does nothing without a display. Also works before Open.
  static void ShowError(const std::string& a_title, const std::string& a_text);

  // With false, frames are not drawn, which makes them faster. Content that is loaded meanwhile can still be drawn
  // later.
  static void SetDrawing(bool a_isOn);

  // Returns the last drawn frame as pixels, or writes it to a PNG file. Without a window, returns an empty picture or
  // false.
  static PixelRows Screenshot();
  static bool Screenshot(const std::string& a_file);

  // The number of draw calls in the last frame, for benchmarks and tests.
  static int DrawCalls();
  // The number of textures and meshes that are stored on the graphics device, for tests.
  static size_t Copies();
};

}  // namespace qorv
