// Shows one of several sprites, selected by index, or no sprite.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Picture;
class Sprite;

class ImageSwapper final : public Component {
  QORV_TYPE(ImageSwapper, Component)
 public:
  ImageSwapper();
  ~ImageSwapper() override;

  int32_t Count() const { return static_cast<int32_t>(images.size()); }
  // Clamped to the range from -1 (no sprite) to the last index.
  int32_t currentIndex() const { return m_currentIndex; }
  void SetCurrentIndex(int32_t a_index);
  Color color() const { return m_color; }
  void SetColor(Color a_color);

  // Shows a different sprite without changing the index.
  void SetSprite(int32_t a_spriteTID);
  void SetSprite(const Ref<Sprite>& a_sprite);

  Ref<Picture> targetImage;
  std::vector<Ref<Sprite>> images;

 private:
  int32_t m_currentIndex = -1;
  Color m_color = Color::White;
};

}  // namespace qorv
