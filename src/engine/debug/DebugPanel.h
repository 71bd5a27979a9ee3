// Panels of numbers and buttons over the game, for developers and testers: the frame rate, the memory. They are drawn
// anew each time from a component's OnDebugPanel hook, and only there. Pixels count from the TOP left.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

struct ScreenDrawing;

struct DebugStyle {
  int size = 13;  // pixels
  Color color = Color::White;
  bool italic = false;
};

class DebugPanel {
 public:
  static void Box(Rect a_area);
  static void Text(Rect a_area, std::string_view a_text, const DebugStyle& a_style = {});
  // True when it was pressed since the last frame.
  static bool Button(Rect a_area, std::string_view a_text);

  struct Item {
    enum Kind { IsBox, IsText, IsButton };
    Kind kind = IsBox;
    Rect area;
    std::string text;
    DebugStyle style;
  };
  // Keeps what the panels draw in each frame, and runs their hooks once a frame when nobody draws them.
  static void SetRecording(bool a_recording);
  static const std::vector<Item>& Recorded();
  // Presses the button of that text when it is drawn the next time.
  static void Press(std::string a_text);

  // For the window: runs the hooks and gives what they drew, in pixels from the BOTTOM left.
  static const ScreenDrawing& Draw();
};

}  // namespace qorv
