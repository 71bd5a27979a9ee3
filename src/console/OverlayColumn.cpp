/*
 * Places the texts from top to bottom by moving one rectangle, m_line, down after each of them.
 */
#include "console/OverlayColumn.h"

namespace qorv {

OverlayColumn::OverlayColumn(Rect a_area)
    : m_line{a_area.x + BORDER_WIDTH, a_area.y, a_area.width - BORDER_WIDTH, LINE_HEIGHT} {
  DebugPanel::Box(a_area);
}

void OverlayColumn::Line(std::string_view a_text, Color a_color, bool a_isItalic) {
  DebugPanel::Text(m_line, a_text, {.size = FONT_SIZE, .color = a_color, .italic = a_isItalic});
  m_line.y += LINE_HEIGHT;
}

bool OverlayColumn::Button(std::string_view a_text) {
  // Leaves a margin on the right as well. This narrows m_line for good, so call Button last.
  m_line.width -= BORDER_WIDTH;
  return DebugPanel::Button(m_line, a_text);
}

}  // namespace qorv
