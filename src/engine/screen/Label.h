// A text on a screen. Its lines depend on the width of the rectangle. They are updated in the layout step, or earlier
// if needed. Positions in the text are indices of UTF-16 units and include tags.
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
  // Chooses the largest integer text size between the two limits with which the text fits into the rectangle.
  void SetBestFit(bool a_fits);
  void SetFitSizes(float a_smallest, float a_largest);

  void SetAlignment(Align a_alignment);
  // Whether lines are wrapped at the width of the rectangle.
  void SetWraps(bool a_wraps);
  void SetRichText(bool a_isRich);

  // The position of the first character of each line.
  const std::vector<int>& Lines();
  // The total height of all lines.
  float Height();
  // There are four vertices per UTF-16 unit: those of unit n start at 4n. Tags and hidden lines have vertices without
  // an area.
  int VertexCount() { return static_cast<int>(Vertices().size()); }

  // Returns the position of the caret before the unit a_place, as a rectangle of width 0 and the height of the line.
  Rect CaretAt(int a_place);
  // Returns the text position that is nearest to a point in the label's own space.
  int PlaceAt(Vector2 a_point);

  void OnEnabled() override;
  RequiredSize MeasureWidth() override;
  RequiredSize MeasureHeight() override;

  // Updates the vertices of all changed labels. Called at the end of the layout step.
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

  // Must be called when the text, its font or its size has changed.
  void MarkText();

 private:
  const Font* ShownFont() const;
  // The vertices of the last call of Draw or DrawRim, for reuse.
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
  // Returns the number of lines that fit into the rectangle, and their height.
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
  bool m_endsInDots = false;  // show an ellipsis where the text does not fit
  std::vector<int> m_dotsAt;  // sorted positions of the letters that were replaced by an ellipsis

  bool m_isShapeOld = true;
  bool m_areLinesOld = true;
  bool m_isListed = false;  // in the list for FinishChanged
  float m_shapeSize = 0;
  TextShape m_shape;
  std::vector<TextLine> m_lines;
  std::vector<int> m_lineStarts;

  Drawn m_drawn;
  Drawn m_drawnRim;
};

}  // namespace qorv
