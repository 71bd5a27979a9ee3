// A part of a texture, for the pictures on screens. Each picture file can be named as a sprite too; one
// that is more than the whole picture has a file of its own, which may stand beside it, "Panel.sprite" beside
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
  // The whole texture; none without a texture.
  static Ref<Sprite> Make(Ref<Texture> a_texture);

  const Ref<Texture>& Picture() const { return m_texture; }
  // In pixels from the lower left corner of the texture.
  Rect Part() const;
  void SetPart(Rect a_part) { m_part = a_part; }
  // Pixels at the left, bottom, right and top (x, y, z, w) that keep their size when a screen stretches the picture.
  Vector4 Border() const { return m_border; }
  void SetBorder(Vector4 a_border) { m_border = a_border; }
  // Pixels for each unit of a screen: 2 for a picture that is drawn at twice its size, for sharp displays.
  float Density() const { return m_density > 0 ? m_density : 1; }
  // Pixels on the same sides that lie outside the rectangle: a soft shadow, a glow. Part of the border.
  Vector4 Margin() const { return m_margin; }

 private:
  Ref<Texture> m_texture;
  Rect m_part;  // without a size: all of the texture
  Vector4 m_border;
  Vector4 m_margin;
  float m_density = 1;
};

}  // namespace qorv
