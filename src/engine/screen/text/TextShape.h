// A text with the widths of its letters, from which lines are broken for any width. Labels keep one and make it anew
// only when the text or its look changes. Places count 16-bit units of the displayed text, tags included.
#pragma once

#include <string_view>
#include <vector>

#include "engine/screen/text/Font.h"
#include "engine/screen/text/MarkUp.h"

namespace qorv {

struct TextLine {
  int first = 0;  // place of the first unit
  int end = 0;
  TextUnits width = 0;  // without blanks at its end
  TextUnits above = 0;  // height of the lines before it
  TextUnits ascent = 0;
  TextUnits descent = 0;

  TextUnits Height() const { return ascent + descent; }
};

class TextShape {
 public:
  struct Unit {
    const Letter* letter = nullptr;  // none: a tag, a line end, or the second half of a pair
    TextUnits advance = 0;
    uint16_t span = 0;
    bool isBlank = false;       // may hang over the end of a line
    bool breaksBefore = false;  // a line may start here
    bool endsLine = false;
  };

  // Without a font every letter is half as wide as the text is high. a_font must outlive the shape.
  // Sizes in tags are taken times a_tagShare.
  void Set(std::string_view a_text, const Font* a_font, float a_size, bool a_markUp, float a_tagShare = 1);

  const std::vector<Unit>& Units() const { return m_units; }
  const std::vector<TextSpan>& Spans() const { return m_spans; }
  float SizeOf(const TextSpan& a_span) const { return a_span.size > 0 ? a_span.size : m_size; }

  // The widest line when none is broken.
  TextUnits Width() const { return m_width; }
  // At least one line, also for an empty text. A word that is wider than the line is broken within.
  void Break(TextUnits a_width, std::vector<TextLine>& a_lines) const;
  // Only at line ends.
  void Break(std::vector<TextLine>& a_lines) const;
  // A word had to be broken within.
  bool CutsWords(const std::vector<TextLine>& a_lines) const;

 private:
  void FinishLine(TextLine a_line, std::vector<TextLine>& a_lines) const;

  std::vector<Unit> m_units;
  std::vector<TextSpan> m_spans;
  const Font* m_font = nullptr;
  float m_size = 0;
  TextUnits m_width = 0;
};

// How high lines are together.
TextUnits HeightOf(const std::vector<TextLine>& a_lines);

}  // namespace qorv
