// An image that shows one of several sprites by number, or none.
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
  // Cut to -1 (none) up to the last one.
  int32_t currentIndex() const { return m_currentIndex; }
  void SetCurrentIndex(int32_t a_index);
  Color color() const { return m_color; }
  void SetColor(Color a_color);

  // Another one in its place; the number stays.
  void SetSprite(int32_t a_spriteTID);
  void SetSprite(const Ref<Sprite>& a_sprite);

  Ref<Picture> targetImage;
  std::vector<Ref<Sprite>> images;

 private:
  int32_t m_currentIndex = -1;
  Color m_color = Color::White;
};

}  // namespace qorv
