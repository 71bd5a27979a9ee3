// Base of everything that is drawn on a screen: texts, pictures, fields of colour.
#pragma once

#include <vector>

#include "engine/screen/ScreenDrawing.h"
#include "engine/screen/ScreenPart.h"

namespace qorv {

class Visual : public ScreenPart {
  QORV_TYPE(Visual, ScreenPart)
 public:
  Visual();
  ~Visual() override;

  Color GetColor() const { return m_color; }
  void SetColor(Color a_color);
  // Never none: where none was set it is the shared one of its kind.
  const Ref<Material>& GetMaterial() const;
  void SetMaterial(Ref<Material> a_material);

  // Off: fingers reach what lies below it.
  bool TakesHits() const { return m_takesHits; }
  void SetTakesHits(bool a_takes);

  // Fades on the game clock, beside the colour's own opacity. It does not change which hits it takes.
  void FadeTo(float a_opacity, float a_seconds);
  float Opacity() const { return m_opacity; }

  // What it is drawn with, in the space of its object: four for each piece, bottom left, top left, top right, bottom
  // right. Made anew when they are asked for after a change.
  const std::vector<ScreenVertex>& Vertices();
  // Around them.
  const Rect& Bounds() { return Vertices(), m_bounds; }

  void OnDisabled() override;

 protected:
  friend class CanvasContent;
  friend class Control;

  virtual const Ref<Material>& DefaultMaterial() const = 0;
  virtual void BuildMesh(std::vector<ScreenVertex>& a_vertices) = 0;
  // Appends what goes to the drawing, still in the space of its object; a_density is display pixels for each unit.
  virtual void Draw(float a_density, std::vector<ScreenVertex>& a_vertices);
  // The same, piece by piece, grown on all sides by so much; none where it cannot.
  virtual const std::vector<ScreenVertex>* DrawRim(float /*a_density*/, float /*a_width*/) { return nullptr; }
  // What the vertices' uv refer to.
  virtual const Texture* DrawnTexture() const { return nullptr; }
  virtual const GlyphPicture* DrawnGlyphs() const { return nullptr; }

  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override;
  // Its vertices are out of date.
  virtual void MarkMesh();

  // Four vertices for a rectangle, all in one colour.
  static void AddPiece(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv, Color a_color);

 private:
  friend class Fades;
  // By which the colour is multiplied while a control shows its state.
  void SetTint(Color a_tint);

  Color m_color{1, 1, 1, 1};
  Color m_tint{1, 1, 1, 1};
  Ref<Material> m_material;
  std::vector<ScreenVertex> m_vertices;
  Rect m_bounds;
  float m_opacity = 1;
  bool m_takesHits = true;
  bool m_isMeshOld = true;
};

}  // namespace qorv
