// The display that shows the screens. The window sets its size. Without a window, it is set by tests or command line
// options.
#pragma once

#include "foundation/Object.h"
#include "foundation/events/Event.h"

namespace qorv {

enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
QORV_ENUM(Orientation)

struct DisplayFacts {
  int width = 1920;  // size of the drawing area in pixels
  int height = 1080;
  float dotsPerInch = 160;
  int resolutionWidth = 1920;  // size of the whole display in pixels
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

  // Called by the window and by tests. When OnChanged is raised, all canvases have their new size.
  static void Set(const DisplayFacts& a_facts);
  // Sets both the drawing area and the whole display, and adjusts the orientation.
  static void SetSize(int a_width, int a_height);

  static Event<> OnChanged;
};

}  // namespace qorv
