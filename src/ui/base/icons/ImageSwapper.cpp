#include "ui/base/icons/ImageSwapper.h"

#include <algorithm>

#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(ImageSwapper) {
  QORV_FIELDS(targetImage, images);
  type.Add("_currentIndex", &Self::m_currentIndex);
  type.Add("_color", &Self::m_color);
}

ImageSwapper::ImageSwapper() = default;
ImageSwapper::~ImageSwapper() = default;

void ImageSwapper::SetCurrentIndex(int32_t a_index) {
  const int32_t index = std::clamp(a_index, -1, Count() - 1);
  if (index == m_currentIndex) return;
  m_currentIndex = index;
  if (!targetImage) return;
  targetImage->SetSprite(index < 0 ? nullptr : images[static_cast<size_t>(index)]);
  if (index >= 0) targetImage->SetColor(m_color);
  targetImage->SetEnabled(index >= 0);
}

void ImageSwapper::SetColor(Color a_color) {
  m_color = a_color;
  if (targetImage) targetImage->SetColor(a_color);
}

void ImageSwapper::SetSprite(int32_t a_spriteTID) {
  SpriteDisplayData::UpdateImage(targetImage, a_spriteTID);
}
void ImageSwapper::SetSprite(const Ref<Sprite>& a_sprite) {
  if (targetImage) targetImage->SetSprite(a_sprite);
}

}  // namespace qorv
