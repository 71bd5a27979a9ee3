// The window: shows the world, the screens and the debug panels at the end of each frame, and feeds fingers, mouse and
// keys into Input. The program runs the same without one.
#pragma once

#include <string>

#include "engine/view/PictureFile.h"

namespace qorv {

class Window {
 public:
  // From here on each frame is drawn. False, and a_fault says why, when that is not possible: there is no display, or
  // no OpenGL 3.3. A hidden window needs no display; it is for pictures. Open it before content is loaded: textures and
  // meshes that dropped their readable copy earlier cannot be drawn. An open one only takes the other size and title,
  // and keeps its pictures.
  static bool Open(int a_width, int a_height, const std::string& a_title, bool a_hidden, std::string& a_fault);
  static void Close();

  // Off: frames are not drawn, so that they pass faster. What they load can be drawn afterwards.
  static void SetDrawing(bool a_isOn);

  // The last frame that was drawn, as pixels or as a PNG file. Without a window no pixels, and false.
  static PixelRows Shot();
  static bool Shot(const std::string& a_file);

  // What the last frame cost; for benchmarks and tests.
  static int DrawCalls();
};

}  // namespace qorv
