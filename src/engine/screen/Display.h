// The display that screens are laid out on. The window tells its size; without one it is what a test or the options
// set.
#pragma once

#include "foundation/Object.h"
#include "foundation/events/Event.h"

namespace qorv {

enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
QORV_ENUM(Orientation)

struct DisplayFacts {
  int width = 1920;  // pixels to draw in
  int height = 1080;
  float dotsPerInch = 160;
  int resolutionWidth = 1920;  // of the whole display
  int resolutionHeight = 1080;
  int refreshRate = 60;
  Orientation orientation = Orientation::LandscapeLeft;

  bool operator==(const DisplayFacts&) const = default;
};

class Display {
 public:
  static const DisplayFacts& Facts();
  static int Width() { return Facts().width; }
  static int Height() { return Facts().height; }
  static bool IsUpright() { return Height() > Width(); }

  // For the window and for tests. Canvases have their new sizes when OnChanged is raised.
  static void Set(const DisplayFacts& a_facts);
  // As large as the whole display, with the orientation that follows from it.
  static void SetSize(int a_width, int a_height);

  static Event<> OnChanged;
};

}  // namespace qorv
