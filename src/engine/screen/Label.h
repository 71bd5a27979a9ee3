// A text on a screen. Its lines follow from the rectangle's width; they are right after the layout step, and worked out
// at once when somebody asks earlier. Places count 16-bit units of the displayed text, tags included.
#pragma once

#include <string>

#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Visual.h"
#include "engine/screen/text/TextShape.h"

namespace qorv {

class Label : public Visual {
  QORV_TYPE(Label, Visual)
 public:
  virtual const std::string& Text() const { return m_text; }
  virtual void SetText(std::string a_text);

  float Size() const { return m_size; }
  void SetSize(float a_size);
  // Between the two sizes, the largest whole one with which the text fits into the rectangle.
  void SetBestFit(bool a_fits);
  void SetFitSizes(float a_smallest, float a_largest);

  void SetAlignment(Align a_alignment);
  // Lines are broken at the width of the rectangle.
  void SetWraps(bool a_wraps);
  void SetRichText(bool a_isRich);

  // The place of the first character of each line.
  const std::vector<int>& Lines();
  // Of all lines.
  float Height();
  // Four for each unit of the text: unit n has the vertices 4n to 4n + 3. Those of tags, and of lines for which the
  // rectangle has no room, cover nothing.
  int VertexCount() { return static_cast<int>(Vertices().size()); }

  // Between the units before and at a place: a rectangle without width, as high as the line.
  Rect CaretAt(int a_place);
  // The place whose caret is nearest to a point in the label's own space.
  int PlaceAt(Vector2 a_point);

  void OnEnabled() override;
  SizeNeed MeasureWidth() override;
  SizeNeed MeasureHeight() override;

  // Makes the vertices of all labels that changed: the end of the layout step.
  static void FinishChanged();

 protected:
  const Ref<Material>& DefaultMaterial() const override;
  void BuildMesh(std::vector<ScreenVertex>& a_vertices) override;
  void Draw(float a_density, std::vector<ScreenVertex>& a_vertices) override;
  const std::vector<ScreenVertex>* DrawRim(float a_density, float a_width) override;
  const GlyphPicture* DrawnGlyphs() const override;
  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override;
  void MarkMesh() override;

  // The text, its font or its size is another one.
  void MarkText();

 private:
  const Font* ShownFont() const;
  // What was drawn last, as long as it holds.
  struct Drawn {
    std::vector<ScreenVertex> vertices;
    float density = 0;
    float rim = 0;
    uint32_t order = 0;
  };
  void DrawLetters(Drawn& a_drawn, float a_density, float a_rim);
  void ShapeFor(float a_size);
  void Break(std::vector<TextLine>& a_lines) const;
  void BreakLines();
  bool Fits(float a_size);
  // How many lines the rectangle has room for, and where they start.
  size_t CountShown(TextUnits& a_height) const;
  Vector2 StartOf(size_t a_line, TextUnits a_height) const;
  void AddLetter(std::vector<ScreenVertex>& a_vertices, const Font& a_font, const TextShape::Unit& a_unit,
                 Vector2 a_pen) const;
  static const Letter& Dots(const Font& a_font) { return a_font.Find(U'\u2026'); }

  std::string m_text;
  Ref<Font> m_font;
  float m_size = 24;
  float m_smallestSize = 10;
  float m_largestSize = 40;
  Align m_alignment = Align::UpperLeft;
  bool m_bestFit = false;
  bool m_wraps = true;
  bool m_richText = true;
  bool m_endsInDots = false;  // lines that have no room
  std::vector<int> m_dotsAt;  // the places of the letters that gave way to them, in their order

  bool m_isShapeOld = true;
  bool m_areLinesOld = true;
  bool m_isListed = false;  // among those that FinishChanged looks at
  float m_shapeSize = 0;
  TextShape m_shape;
  std::vector<TextLine> m_lines;
  std::vector<int> m_lineStarts;

  Drawn m_drawn;
  Drawn m_drawnRim;
};

}  // namespace qorv
