// A sprite on a screen, or a rectangle in a single colour if it has no sprite.
#pragma once

#include "engine/screen/Visual.h"
#include "engine/view/Sprite.h"

namespace qorv {

// Which part of the picture remains visible, depending on the fill amount.
enum class PictureFill { Whole, FromLeft, FromRight, FromBottom, FromTop, Round };
QORV_ENUM(PictureFill)

class Picture : public Visual {
  QORV_TYPE(Picture, Visual)
 public:
  // If the sprite has a border, its corners keep their size, and the parts in between are stretched.
  const Ref<Sprite>& GetSprite() const { return m_sprite; }
  void SetSprite(Ref<Sprite> a_sprite);

  // Returned as it was set, but clamped to the range from 0 to 1 for drawing, with NaN as 0. PictureFill::Round starts
  // at the top and is clockwise.
  float FillAmount() const { return m_fillAmount; }
  void SetFillAmount(float a_amount);
  PictureFill Fill() const { return m_fill; }
  void SetFill(PictureFill a_fill);

  // The size of the sprite in canvas units.
  RequiredSize MeasureWidth() override;
  RequiredSize MeasureHeight() override;

 protected:
  friend class Control;
  const Ref<Material>& DefaultMaterial() const override;
  void BuildMesh(std::vector<ScreenVertex>& a_vertices) override;
  const Texture* DrawnTexture() const override;

 private:
  // Replaces the sprite while a control shows its state.
  void SetOverlay(Ref<Sprite> a_sprite);
  const Ref<Sprite>& Shown() const { return m_overlay ? m_overlay : m_sprite; }
  void AddRound(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv, float a_amount) const;

  Ref<Sprite> m_sprite;
  Ref<Sprite> m_overlay;
  float m_fillAmount = 1;
  PictureFill m_fill = PictureFill::Whole;
};

// Shows a texture, for pictures that are loaded or drawn at runtime.
class TexturePicture : public Visual {
  QORV_TYPE(TexturePicture, Visual)
 public:
  const Ref<Texture>& GetTexture() const { return m_texture; }
  void SetTexture(Ref<Texture> a_texture);

 protected:
  const Ref<Material>& DefaultMaterial() const override;
  void BuildMesh(std::vector<ScreenVertex>& a_vertices) override;
  const Texture* DrawnTexture() const override { return m_texture.Get(); }

 private:
  Ref<Texture> m_texture;
};

}  // namespace qorv
