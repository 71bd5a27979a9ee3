// A text with the widths of its letters, which can be broken into lines of any width. Labels recreate it only when the
// text or its style changes. Positions are indices of UTF-16 units and include tags.
#pragma once

#include <string_view>
#include <vector>

#include "engine/screen/text/Font.h"
#include "engine/screen/text/MarkUp.h"

namespace qorv {

struct TextLine {
  int first = 0;  // position of the first unit
  int end = 0;
  TextUnits width = 0;  // without trailing spaces
  TextUnits above = 0;  // total height of the lines above
  TextUnits ascent = 0;
  TextUnits descent = 0;

  TextUnits Height() const { return ascent + descent; }
};

class TextShape {
 public:
  struct Unit {
    const Letter* letter = nullptr;  // null if nothing is drawn, for example for tags, tabs and line breaks
    TextUnits advance = 0;
    uint16_t span = 0;
    bool isBlank = false;       // spaces at the end of a line do not count towards its width
    bool breaksBefore = false;  // a line may start here
    bool endsLine = false;
  };

  // Returns the nearest valid text size; 0 for NaN. Other sizes would cause integer overflows.
  static float Limited(float a_size);

  // a_font must outlive the shape. If it is null, each letter is half as wide as the text size. Sizes in tags are
  // multiplied by a_tagShare.
  void Set(std::string_view a_text, const Font* a_font, float a_size, bool a_markUp, float a_tagShare = 1);

  const std::vector<Unit>& Units() const { return m_units; }
  const std::vector<TextSpan>& Spans() const { return m_spans; }
  float SizeOf(const TextSpan& a_span) const { return a_span.size > 0 ? a_span.size : m_size; }

  // The width of the widest line without wrapping.
  TextUnits Width() const { return m_width; }
  // Breaks the text into lines. Returns at least one line, even for an empty text. A word that is wider than a_width is
  // split.
  void Break(TextUnits a_width, std::vector<TextLine>& a_lines) const;
  // Breaks the text only at line breaks in the text.
  void Break(std::vector<TextLine>& a_lines) const;
  // True if a word had to be split.
  bool CutsWords(const std::vector<TextLine>& a_lines) const;

 private:
  void FinishLine(TextLine a_line, std::vector<TextLine>& a_lines) const;

  std::vector<Unit> m_units;
  std::vector<TextSpan> m_spans;
  const Font* m_font = nullptr;
  float m_size = 0;
  TextUnits m_width = 0;
};

// The total height of the lines.
TextUnits HeightOf(const std::vector<TextLine>& a_lines);

}  // namespace qorv
