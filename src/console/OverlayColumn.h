// Draws an overlay: a dark box with lines of large text and a button at the bottom. Create one in each call of
// OnDebugPanel.
#pragma once

#include <string_view>

#include "engine/debug/DebugPanel.h"

namespace qorv {

class OverlayColumn {
 public:
  static constexpr float BORDER_WIDTH = 10;
  static constexpr float LINE_HEIGHT = 40;
  static constexpr int FONT_SIZE = 30;
  static constexpr Color Green{0, 1, 0, 1};
  static constexpr Color Yellow{1, 0.92f, 0.016f, 1};
  static constexpr Color Red{1, 0, 0, 1};

  explicit OverlayColumn(Rect a_area);
  void Line(std::string_view a_text, Color a_color, bool a_isItalic);
  bool Button(std::string_view a_text);  // returns true if it was pressed

 private:
  Rect m_line;
};

}  // namespace qorv
