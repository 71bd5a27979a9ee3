// A sprite on a screen, or a plain field of colour without one.
#pragma once

#include "engine/screen/Visual.h"
#include "engine/view/Sprite.h"

namespace qorv {

// Which part of the picture the fill amount leaves.
enum class PictureFill { Whole, FromLeft, FromRight, FromBottom, FromTop, Round };
QORV_ENUM(PictureFill)

class Picture : public Visual {
  QORV_TYPE(Picture, Visual)
 public:
  // A sprite with a border keeps its corners as they are and stretches what lies between.
  const Ref<Sprite>& GetSprite() const { return m_sprite; }
  void SetSprite(Ref<Sprite> a_sprite);

  // Read back as it was set; shown from 0 to 1, and what is no number as 0. Round starts at the top, clockwise.
  float FillAmount() const { return m_fillAmount; }
  void SetFillAmount(float a_amount);
  PictureFill Fill() const { return m_fill; }
  void SetFill(PictureFill a_fill);

  // The sprite's pixels.
  SizeNeed MeasureWidth() override;
  SizeNeed MeasureHeight() override;

 protected:
  friend class Control;
  const Ref<Material>& DefaultMaterial() const override;
  void BuildMesh(std::vector<ScreenVertex>& a_vertices) override;
  const Texture* DrawnTexture() const override;

 private:
  // Shown in place of the own one while a control shows its state.
  void SetOverlay(Ref<Sprite> a_sprite);
  const Ref<Sprite>& Shown() const { return m_overlay ? m_overlay : m_sprite; }
  void AddRound(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv, float a_amount) const;

  Ref<Sprite> m_sprite;
  Ref<Sprite> m_overlay;
  float m_fillAmount = 1;
  PictureFill m_fill = PictureFill::Whole;
};

// A texture on a screen, for pictures that are loaded or drawn while the game runs.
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
