// A part of a texture, shown as a picture on screens. Every picture file can be used as a sprite directly. A sprite
// that needs further settings has a file of its own, which may have the same name, such as "Panel.sprite" next to
// "Panel.png":
//
//   { "texture": "@Common/Panel", "part": [0, 0, 64, 64], "border": [12, 12, 12, 12],
//     "margin": [4, 8, 4, 4], "density": 2 }
#pragma once

#include "engine/view/Texture.h"

namespace qorv {

class Sprite final : public Asset {
  QORV_TYPE(Sprite, Asset)
 public:
  Sprite() = default;
  // Creates a sprite of the whole texture. Returns null if a_texture is null.
  static Ref<Sprite> Make(Ref<Texture> a_texture);

  const Ref<Texture>& Picture() const { return m_texture; }
  // In pixels from the lower left corner of the texture.
  Rect Part() const;
  void SetPart(Rect a_part) { m_part = a_part; }
  // Pixels at the left, bottom, right and top (x, y, z, w) that are not scaled when the picture is stretched.
  Vector4 Border() const { return m_border; }
  void SetBorder(Vector4 a_border) { m_border = a_border; }
  // Pixels per screen unit, for example 2 for a picture with double resolution.
  float Density() const { return m_density > 0 ? m_density : 1; }
  // Pixels on the same sides that are drawn outside of the rectangle, such as a soft shadow or a glow. Included in the
  // border.
  Vector4 Margin() const { return m_margin; }

 private:
  Ref<Texture> m_texture;
  Rect m_part;  // if its size is 0, the whole texture
  Vector4 m_border;
  Vector4 m_margin;
  float m_density = 1;
};

}  // namespace qorv
