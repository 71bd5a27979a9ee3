// Base class of everything that is drawn on a screen: texts, pictures and coloured rectangles.
#pragma once

#include <cstdint>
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
  // Never null: without a material of its own, a visual uses the default material of its class.
  const Ref<Material>& GetMaterial() const;
  void SetMaterial(Ref<Material> a_material);

  // If false, pointer events pass through to what is behind the visual.
  bool TakesHits() const { return m_takesHits; }
  void SetTakesHits(bool a_takes);

  // Fades to an opacity in game time. It is multiplied with that of the colour and does not affect hit tests.
  void FadeTo(float a_opacity, float a_seconds);
  float Opacity() const { return m_opacity; }

  // The vertices in the object's own space. Each rectangle has four: lower left, upper left, upper right, lower right.
  // After a change, they are rebuilt when they are next requested.
  const std::vector<ScreenVertex>& Vertices();
  // The bounding box of the vertices.
  const Rect& Bounds() { return Vertices(), m_bounds; }

  void OnDisabled() override;

 protected:
  friend class CanvasContent;
  friend class Control;

  virtual const Ref<Material>& DefaultMaterial() const = 0;
  virtual void BuildMesh(std::vector<ScreenVertex>& a_vertices) = 0;
  // Appends the vertices for drawing, in the object's own space. a_density is the number of display pixels per unit.
  virtual void Draw(float a_density, std::vector<ScreenVertex>& a_vertices);
  // Returns the same vertices enlarged by a_width on all sides, or null if the visual does not support this.
  virtual const std::vector<ScreenVertex>* DrawRim(float /*a_density*/, float /*a_width*/) { return nullptr; }
  // The picture that the texture coordinates refer to.
  virtual const Texture* DrawnTexture() const { return nullptr; }
  virtual const GlyphPicture* DrawnGlyphs() const { return nullptr; }

  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override;
  // Must be called when the vertices have to be rebuilt.
  virtual void MarkMesh();

  // Appends the four vertices of a rectangle.
  static void AddPiece(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv, Color a_color);

 private:
  friend class Fades;
  // Sets a factor for the colour, with which a control shows its state.
  void SetTint(Color a_tint);

  Color m_color{1, 1, 1, 1};
  Color m_tint{1, 1, 1, 1};
  Ref<Material> m_material;
  std::vector<ScreenVertex> m_vertices;
  Rect m_bounds;
  float m_opacity = 1;
  bool m_takesHits = true;
  bool m_isMeshOld = true;

  // Set by CanvasContent for visuals with letters.
  float m_drawnScale = 0;
  uint64_t m_scaledIn = 0;  // frame in which that scale changed
  float m_letterScale = 0;  // scale for which the letters were rendered
};

}  // namespace qorv
