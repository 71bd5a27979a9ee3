#include "engine/screen/Label.h"

#include <algorithm>
#include <cmath>

#include "engine/screen/text/GlyphAtlas.h"
#include "engine/view/Material.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

std::vector<Ref<Label>> s_changed;

// A tolerance of one unit, so that a text fits into the width that was calculated for it.
constexpr TextUnits c_rounding = 1;

TextUnits ToTextUnits(float a_length) {
  constexpr float c_longest = 1e6f;
  return static_cast<TextUnits>(std::lround(std::clamp(a_length, 0.0f, c_longest) / c_textUnit)) + c_rounding;
}
float ToLength(TextUnits a_units) {
  return static_cast<float>(a_units) * c_textUnit;
}

}  // namespace

QORV_DESCRIBE(Label) {
  type.Namespace("Engine");
  type.Add("text", &Self::m_text).Then<&ScreenPart::FieldWasWritten>();
  type.Add("font", &Self::m_font).Then<&ScreenPart::FieldWasWritten>();
  type.Add("size", &Self::m_size).Then<&ScreenPart::FieldWasWritten>();
  type.Add("bestFit", &Self::m_bestFit).Then<&ScreenPart::FieldWasWritten>();
  type.Add("smallestSize", &Self::m_smallestSize).Then<&ScreenPart::FieldWasWritten>();
  type.Add("largestSize", &Self::m_largestSize).Then<&ScreenPart::FieldWasWritten>();
  type.Add("alignment", &Self::m_alignment).Then<&ScreenPart::FieldWasWritten>();
  type.Add("wraps", &Self::m_wraps).Then<&ScreenPart::FieldWasWritten>();
  type.Add("richText", &Self::m_richText).Then<&ScreenPart::FieldWasWritten>();
  type.Add("endsInDots", &Self::m_endsInDots).Then<&ScreenPart::FieldWasWritten>();
}

void Label::SetText(std::string a_text) {
  if (a_text == m_text) return;
  m_text = std::move(a_text);
  MarkText();
}

void Label::SetSize(float a_size) {
  if (m_size == a_size) return;
  m_size = a_size;
  MarkText();
}

void Label::SetBestFit(bool a_fits) {
  if (m_bestFit == a_fits) return;
  m_bestFit = a_fits;
  MarkText();
}

void Label::SetFitSizes(float a_smallest, float a_largest) {
  if (m_smallestSize == a_smallest && m_largestSize == a_largest) return;
  m_smallestSize = a_smallest;
  m_largestSize = a_largest;
  MarkText();
}

void Label::SetAlignment(Align a_alignment) {
  if (m_alignment == a_alignment) return;
  m_alignment = a_alignment;
  MarkMesh();
}

void Label::SetWraps(bool a_wraps) {
  if (m_wraps == a_wraps) return;
  m_wraps = a_wraps;
  MarkText();
}

void Label::SetRichText(bool a_isRich) {
  if (m_richText == a_isRich) return;
  m_richText = a_isRich;
  MarkText();
}

void Label::OnFieldWritten() {
  MarkText();
}

void Label::OnEnabled() {
  Visual::OnEnabled();
  MarkMesh();  // changes were not listed while the label was hidden
}

void Label::MarkText() {
  m_isShapeOld = m_areLinesOld = true;
  MarkLayout();
  MarkMesh();
}

void Label::MarkMesh() {
  Visual::MarkMesh();
  m_drawn.density = m_drawnRim.density = 0;
  if (m_isListed || !Running()) return;
  m_isListed = true;
  s_changed.push_back(this);
}

void Label::FinishChanged() {
  std::vector<Ref<Label>> changed;
  changed.swap(s_changed);
  for (const Ref<Label>& label : changed) {
    label.Peek()->m_isListed = false;
    if (label && label->Running()) Guarded(label.Get(), "updating a label's mesh", [&] { label->Vertices(); });
  }
}

void Label::OnResized(bool a_width, bool a_height) {
  Visual::OnResized(a_width, a_height);
  if (!m_bestFit && !(a_width && m_wraps)) return;
  m_areLinesOld = true;
  if (a_width && m_wraps) MarkHeight();
}

const Font* Label::ShownFont() const {
  return m_font ? m_font.Get() : Font::Default();
}

void Label::ShapeFor(float a_size) {
  if (!m_isShapeOld && m_shapeSize == a_size) return;
  m_isShapeOld = false;
  m_areLinesOld = true;
  m_shapeSize = a_size;
  m_shape.Set(Text(), ShownFont(), a_size, m_richText, a_size / std::max(m_size, 1.0f));
}

RequiredSize Label::MeasureWidth() {
  ShapeFor(m_size);
  return {.preferred = ToLength(m_shape.Width())};
}

RequiredSize Label::MeasureHeight() {
  if (!m_bestFit) return {.preferred = Height()};
  // With BestFit, the rectangle determines the text size. Measure the text with its normal size instead.
  ShapeFor(m_size);
  Break(m_lines);
  m_areLinesOld = true;
  return {.preferred = ToLength(HeightOf(m_lines))};
}

void Label::Break(std::vector<TextLine>& a_lines) const {
  if (m_wraps) {
    m_shape.Break(ToTextUnits(Place().Width()), a_lines);
  } else {
    m_shape.Break(a_lines);
  }
}

void Label::BreakLines() {
  if (!m_areLinesOld && !m_isShapeOld) return;
  float size = m_size;
  if (m_bestFit) {
    int smallest = static_cast<int>(std::ceil(TextShape::Limited(m_smallestSize)));
    int largest = std::max(static_cast<int>(TextShape::Limited(m_largestSize)), smallest);
    while (smallest < largest) {
      const int middle = (smallest + largest + 1) / 2;
      if (Fits(static_cast<float>(middle))) {
        smallest = middle;
      } else {
        largest = middle - 1;
      }
    }
    size = static_cast<float>(smallest);
  }
  ShapeFor(size);
  Break(m_lines);
  m_lineStarts.clear();
  for (const TextLine& line : m_lines) m_lineStarts.push_back(line.first);
  m_areLinesOld = false;
}

bool Label::Fits(float a_size) {
  ShapeFor(a_size);
  Break(m_lines);
  if (m_wraps ? m_shape.CutsWords(m_lines) : m_shape.Width() > ToTextUnits(Place().Width())) return false;
  return HeightOf(m_lines) <= ToTextUnits(Place().Height());
}

const std::vector<int>& Label::Lines() {
  BreakLines();
  return m_lineStarts;
}

float Label::Height() {
  BreakLines();
  return ToLength(HeightOf(m_lines));
}

size_t Label::CountShown(TextUnits& a_height) const {
  // A line is hidden if less than half of it fits into the rectangle. The first line is always shown.
  const TextUnits room = ToTextUnits(Place().Height());
  size_t shown = 0;
  while (shown < m_lines.size() && (shown == 0 || m_lines[shown].above + m_lines[shown].Height() / 2 <= room)) ++shown;
  a_height = m_lines[shown - 1].above + m_lines[shown - 1].Height();
  return shown;
}

Vector2 Label::StartOf(size_t a_line, TextUnits a_height) const {
  const Rect area = Place().Area();
  const TextLine& line = m_lines[a_line];
  return {area.x + (area.width - ToLength(line.width)) * ShareBefore(m_alignment, Axis::Horizontal),
          area.y + area.height - (area.height - ToLength(a_height)) * ShareBefore(m_alignment, Axis::Vertical) -
              ToLength(line.above + line.ascent)};
}

Rect Label::CaretAt(int a_place) {
  BreakLines();
  TextUnits height = 0;
  size_t line = CountShown(height) - 1;
  while (line > 0 && m_lines[line].first > a_place) --line;
  const Vector2 start = StartOf(line, height);
  TextUnits passed = 0;
  for (int i = m_lines[line].first; i < std::min(a_place, m_lines[line].end); ++i) {
    passed += m_shape.Units()[static_cast<size_t>(i)].advance;
  }
  return {start.x + ToLength(passed), start.y - ToLength(m_lines[line].descent), 0, ToLength(m_lines[line].Height())};
}

int Label::PlaceAt(Vector2 a_point) {
  BreakLines();
  TextUnits height = 0;
  const size_t shown = CountShown(height);
  size_t line = 0;
  while (line + 1 < shown && a_point.y < StartOf(line, height).y - ToLength(m_lines[line].descent)) ++line;
  float pen = StartOf(line, height).x;
  int place = m_lines[line].first;
  for (int i = place; i < m_lines[line].end; ++i) {
    const TextShape::Unit& unit = m_shape.Units()[static_cast<size_t>(i)];
    const float advance = ToLength(unit.advance);
    if (unit.endsLine || (advance > 0 && a_point.x < pen + advance / 2)) break;  // not within a surrogate pair
    pen += advance;
    place = i + 1;
  }
  return place;
}

void Label::BuildMesh(std::vector<ScreenVertex>& a_vertices) {
  BreakLines();
  const Font& font = ShownFont() ? *ShownFont() : Font::Plain();
  const std::vector<TextShape::Unit>& units = m_shape.Units();
  a_vertices.reserve(units.size() * 4);
  TextUnits height = 0;
  const size_t shown = CountShown(height);
  Vector2 pen;
  m_dotsAt.clear();
  for (size_t i = 0; i < shown; ++i) {
    Vector2 start = StartOf(i, height);
    TextUnits passed = 0;
    const TextUnits room = std::min(ToTextUnits(Place().Width()), m_lines[i].width);
    const bool isCut = m_endsInDots && (room < m_lines[i].width || (i + 1 == shown && shown < m_lines.size()));
    if (isCut && room < m_lines[i].width) start.x = Place().Area().x;
    bool isOver = false;
    for (int place = m_lines[i].first; place < m_lines[i].end; ++place) {
      TextShape::Unit unit = units[static_cast<size_t>(place)];
      pen = {start.x + ToLength(passed), start.y};
      if (isOver) {
        unit.letter = nullptr;
        unit.advance = 0;
      } else if (isCut && unit.letter) {
        const TextUnits dots = font.Scale(Dots(font).advance, m_shape.SizeOf(m_shape.Spans()[unit.span]));
        if (passed + unit.advance + dots > room) {
          m_dotsAt.push_back(place);
          isOver = true;
          unit.letter = &Dots(font);
          unit.advance = dots;
        }
      }
      if (unit.letter) {
        AddLetter(a_vertices, font, unit, pen);
      } else {
        AddPiece(a_vertices, {pen.x, pen.y, ToLength(unit.advance), 0}, {}, GetColor());
      }
      passed += unit.advance;
    }
    pen = {start.x + ToLength(passed), start.y};
  }
  // The vertices of hidden lines are at the end of the visible text.
  while (a_vertices.size() < units.size() * 4) AddPiece(a_vertices, {pen.x, pen.y, 0, 0}, {}, GetColor());
}

void Label::AddLetter(std::vector<ScreenVertex>& a_vertices, const Font& a_font, const TextShape::Unit& a_unit,
                      Vector2 a_pen) const {
  const TextSpan& span = m_shape.Spans()[a_unit.span];
  const float size = m_shape.SizeOf(span);
  const Letter& letter = *a_unit.letter;
  const Vector2 min(ToLength(a_font.Scale(letter.left, size)), ToLength(a_font.Scale(letter.bottom, size)));
  const Vector2 max(ToLength(a_font.Scale(letter.right, size)), ToLength(a_font.Scale(letter.top, size)));
  const Color color = span.isColored ? span.color.WithAlpha(span.color.a * GetColor().a) : GetColor();
  AddPiece(a_vertices, Rect::FromCorners(a_pen + min, a_pen + max), {}, color);
}

const Ref<Material>& Label::DefaultMaterial() const {
  static const Ref<Material> material = New<Material>("Text");
  return material;
}

const GlyphPicture* Label::DrawnGlyphs() const {
  return &GlyphAtlas::Picture();
}

void Label::Draw(float a_density, std::vector<ScreenVertex>& a_vertices) {
  DrawLetters(m_drawn, a_density, 0);
  a_vertices.insert(a_vertices.end(), m_drawn.vertices.begin(), m_drawn.vertices.end());
}

const std::vector<ScreenVertex>* Label::DrawRim(float a_density, float a_width) {
  DrawLetters(m_drawnRim, a_density, a_width);
  return &m_drawnRim.vertices;
}

void Label::DrawLetters(Drawn& a_drawn, float a_density, float a_rim) {
  if (a_drawn.density == a_density && a_drawn.rim == a_rim && a_drawn.order == GlyphAtlas::Order()) return;
  a_drawn.density = a_density;
  a_drawn.rim = a_rim;
  a_drawn.order = GlyphAtlas::Order();  // stored first, since adding letters may change the order
  const std::vector<ScreenVertex>& vertices = Vertices();
  a_drawn.vertices.clear();
  const Font* font = ShownFont();
  if (!font) return;
  const std::vector<TextShape::Unit>& units = m_shape.Units();
  for (size_t i = 0; i < units.size() && 4 * i + 3 < vertices.size(); ++i) {
    const ScreenVertex* piece = &vertices[4 * i];
    if (!units[i].letter || piece[0].at == piece[2].at) continue;
    const TextSpan& span = m_shape.Spans()[units[i].span];
    const float size = m_shape.SizeOf(span);
    const int pixels = std::clamp(static_cast<int>(std::lround(size * a_density)), 1, GlyphAtlas::c_largestLetter);
    const Letter& letter = std::ranges::binary_search(m_dotsAt, static_cast<int>(i)) ? Dots(*font) : *units[i].letter;
    const Font& drawn = letter.font ? *letter.font : *font;
    const bool isBold = span.bold || (letter.font && font->IsBold());
    const float unit = size / static_cast<float>(pixels);
    const int rim = std::clamp(static_cast<int>(std::lround(4 * a_rim / unit)), 0, GlyphAtlas::c_widestRim);
    const GlyphPlace place = GlyphAtlas::Find(drawn, letter.glyph, pixels, isBold, span.slanted, rim);
    if (place.uv.width == 0) continue;

    // The vertices around the letter were calculated from the same pen position.
    const Vector2 pen = piece[0].at.XY() -
                        Vector2(ToLength(font->Scale(letter.left, size)), ToLength(font->Scale(letter.bottom, size)));
    const Vector2 min = pen + place.at.Min() * unit;
    const Vector2 max = pen + place.at.Max() * unit;
    auto add = [&](const ScreenVertex& a_from, Vector2 a_at, Vector2 a_uv) {
      a_drawn.vertices.push_back(a_from);
      a_drawn.vertices.back().at = Vector3(a_at, a_from.at.z);
      a_drawn.vertices.back().uv = a_uv;
    };
    const Vector2 uvMin = place.uv.Min();
    const Vector2 uvMax = place.uv.Max();
    add(piece[0], min, uvMin);
    add(piece[1], {min.x, max.y}, {uvMin.x, uvMax.y});
    add(piece[2], max, uvMax);
    add(piece[3], {max.x, min.y}, {uvMax.x, uvMin.y});
  }
}

}  // namespace qorv
