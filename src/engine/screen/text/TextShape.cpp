#include "engine/screen/text/TextShape.h"

#include <algorithm>

#include "foundation/text/Utf16.h"

namespace qorv {

namespace {

// True for characters of scripts without spaces, where a line can end after each character.
bool IsIdeographic(char32_t a_character) {
  return (a_character >= 0x2e80 && a_character < 0xa000) || (a_character >= 0xf900 && a_character < 0xfb00) ||
         (a_character >= 0xff00 && a_character < 0xff61) || (a_character >= 0x20000 && a_character < 0x40000);
}
// These characters never start (ClosesText) or end (OpensText) a line in such scripts.
bool ClosesText(char32_t a_character) {
  return std::u32string_view(U"、。，．・：；？！）」』】〕〉》”’ーぁぃぅぇぉっゃゅょァィゥェォッャュョ々!),.:;?]}%")
             .find(a_character) != std::u32string_view::npos;
}
bool OpensText(char32_t a_character) {
  return std::u32string_view(U"（「『【〔〈《“‘([{").find(a_character) != std::u32string_view::npos;
}

bool IsBlank(char32_t a_character) {
  return a_character == ' ' || a_character == '\t' || a_character == 0x200b || a_character == 0x3000 ||
         (a_character >= 0x2000 && a_character <= 0x200a && a_character != 0x2007);
}
bool IsInvisible(char32_t a_character) {
  return a_character < ' ' || (a_character >= 0x200b && a_character <= 0x200f) || a_character == 0xfeff ||
         (a_character >= 0xfe00 && a_character <= 0xfe0f);
}

}  // namespace

float TextShape::Limited(float a_size) {
  return std::min(1000.0f, std::max(0.0f, a_size));
}

void TextShape::Set(std::string_view a_text, const Font* a_font, float a_size, bool a_markUp, float a_tagShare) {
  m_font = a_font ? a_font : &Font::Plain();
  m_size = Limited(a_size);
  m_width = 0;
  m_units.clear();
  m_spans.clear();
  m_units.reserve(a_text.size());

  const std::u16string text = ToUtf16(a_text);
  const int length = static_cast<int>(text.size());
  if (a_markUp && text.find(u'<') != std::u16string::npos) {
    m_spans = ReadMarkUp(text);
    for (TextSpan& span : m_spans) span.size = Limited(span.size * a_tagShare);
  } else if (length > 0) {
    m_spans.push_back({.first = 0, .end = length});
  }

  TextUnits width = 0;
  TextUnits ink = 0;  // without trailing spaces
  char32_t before = 0;
  uint16_t number = 0;
  for (const TextSpan& span : m_spans) {
    m_units.resize(static_cast<size_t>(span.first), Unit{.span = number});  // the tags before the span
    const float size = SizeOf(span);
    const TextUnits bold = span.bold ? m_font->Scale(m_font->UnitsPerEm() / Font::c_boldShare, size) : 0;
    for (int i = span.first; i < span.end; ++i) {
      char32_t character = text[static_cast<size_t>(i)];
      const bool isPair = character >= 0xd800 && character < 0xdc00 && i + 1 < span.end;
      if (isPair) character = 0x10000 + ((character - 0xd800) << 10) + (text[static_cast<size_t>(i) + 1] - 0xdc00u);

      Unit unit{.span = number};
      unit.isBlank = IsBlank(character);
      unit.endsLine = character == '\n';
      unit.breaksBefore =
          (IsBlank(before) && !unit.isBlank) || ((IsIdeographic(character) || IsIdeographic(before)) &&
                                                 !ClosesText(character) && !OpensText(before) && !unit.isBlank);
      if (character == '\t') {
        unit.advance = 4 * m_font->Scale(m_font->Find(' ').advance, size);
      } else if (!IsInvisible(character)) {
        unit.letter = &m_font->Find(character);
        unit.advance = m_font->Scale(unit.letter->advance, size) + bold;
      }
      before = character;
      m_units.push_back(unit);
      if (isPair) {
        m_units.push_back(Unit{.span = number});
        ++i;
      }

      width += unit.advance;
      if (!unit.isBlank && unit.advance > 0) ink = width;
      if (unit.endsLine) {
        m_width = std::max(m_width, ink);
        width = ink = 0;
      }
    }
    if (number < UINT16_MAX) ++number;
  }
  m_width = std::max(m_width, ink);
  m_units.resize(static_cast<size_t>(length), Unit{.span = static_cast<uint16_t>(number > 0 ? number - 1 : 0)});
}

void TextShape::Break(TextUnits a_width, std::vector<TextLine>& a_lines) const {
  a_lines.clear();
  const int length = static_cast<int>(m_units.size());
  TextLine line;
  TextUnits pen = 0;
  int breakAt = 0;             // start of the current word
  TextUnits widthAtBreak = 0;  // width of the line if it ends before the current word
  TextUnits penAtBreak = 0;
  for (int i = 0; i < length; ++i) {
    const Unit& unit = m_units[static_cast<size_t>(i)];
    if (unit.breaksBefore && i > line.first) {
      breakAt = i;
      widthAtBreak = line.width;
      penAtBreak = pen;
    }
    while (!unit.isBlank && unit.advance > 0 && pen + unit.advance > a_width && pen > 0) {
      if (breakAt <= line.first) {  // the line contains a single word, which has to be split
        breakAt = i;
        widthAtBreak = line.width;
        penAtBreak = pen;
      }
      line.end = breakAt;
      line.width = widthAtBreak;
      FinishLine(line, a_lines);
      line = {.first = breakAt};
      pen -= penAtBreak;
      line.width = pen;
    }
    pen += unit.advance;
    // Spaces at the end of a line do not count, even if a tag or a line break follows them. These have no width.
    if (!unit.isBlank && unit.advance > 0) line.width = pen;
    if (unit.endsLine) {
      line.end = i + 1;
      FinishLine(line, a_lines);
      line = {.first = i + 1};
      pen = 0;
    }
  }
  line.end = length;
  FinishLine(line, a_lines);
}

void TextShape::Break(std::vector<TextLine>& a_lines) const {
  Break(INT32_MAX / 2, a_lines);
}

bool TextShape::CutsWords(const std::vector<TextLine>& a_lines) const {
  for (size_t i = 1; i < a_lines.size(); ++i) {
    const auto first = static_cast<size_t>(a_lines[i].first);
    if (first < m_units.size() && !m_units[first].breaksBefore && !m_units[first - 1].endsLine) return true;
  }
  return false;
}

void TextShape::FinishLine(TextLine a_line, std::vector<TextLine>& a_lines) const {
  float size = m_size;
  if (a_line.end > a_line.first && !m_spans.empty()) {
    size = 0;
    const int last = m_units[static_cast<size_t>(a_line.end) - 1].span;
    for (int i = m_units[static_cast<size_t>(a_line.first)].span; i <= last; ++i) {
      size = std::max(size, SizeOf(m_spans[static_cast<size_t>(i)]));
    }
  }
  if (!a_lines.empty()) a_line.above = a_lines.back().above + a_lines.back().Height();
  a_line.ascent = m_font->Scale(m_font->Ascent(), size);
  a_line.descent = m_font->Scale(m_font->Descent(), size);
  a_lines.push_back(a_line);
}

TextUnits HeightOf(const std::vector<TextLine>& a_lines) {
  return a_lines.empty() ? 0 : a_lines.back().above + a_lines.back().Height();
}

}  // namespace qorv
