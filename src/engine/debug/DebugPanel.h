// Panels with numbers and buttons on top of the game for developers and testers, such as the frame rate and the memory
// usage. They are redrawn in every frame, and may only be drawn in a component's OnDebugPanel hook. Positions are in
// pixels from the TOP left.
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
  // Returns true if the button was pressed since the last frame.
  static bool Button(Rect a_area, std::string_view a_text);

  struct Item {
    enum Kind { IsBox, IsText, IsButton };
    Kind kind = IsBox;
    Rect area;
    std::string text;
    DebugStyle style;
  };
  // Records what the panels draw in each frame. The hooks then run in every frame, even if no window shows the panels.
  static void SetRecording(bool a_recording);
  static const std::vector<Item>& Recorded();
  // Simulates a press of the button with that text the next time it is drawn.
  static void Press(std::string a_text);

  // Runs the hooks and returns what they have drawn, in pixels from the BOTTOM left. Called by the window.
  static const ScreenDrawing& Draw();
};

}  // namespace qorv
