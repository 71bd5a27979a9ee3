#include "store/catalog/StorePicture.h"

#include "engine/view/Texture.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "store/catalog/ImageCache.h"

namespace qorv {

QORV_DESCRIBE(StorePicture) {}

StorePicture::StorePicture() = default;
StorePicture::~StorePicture() = default;
// Does not copy the image or the callbacks that wait for it.
StorePicture::StorePicture(const StorePicture& a_other) : Object(a_other), imagePath(a_other.imagePath) {}

uint32_t StorePicture::LoadImage(ImageCallback a_callback) {
  static uint32_t s_number = 0;
  const uint32_t number = ++s_number;
  if (a_callback) m_callbacks.push_back({number, std::move(a_callback)});
  if (std::exchange(m_isLoading, true)) return number;
  const Ref<StorePicture> self(this);
  ImageCache::GetImage(CacheName(), imagePath, preferLocalIcon,
                       [self](const Ref<Texture>& a_texture) { self->OnLoaded(a_texture); });
  return number;
}

void StorePicture::CancelLoadImage(uint32_t a_number) {
  std::erase_if(m_callbacks, [&](const Waiting& a_waiting) { return a_waiting.number == a_number; });
}

void StorePicture::OnLoaded(const Ref<Texture>& a_texture) {
  UpdateImage(a_texture);
  preferLocalIcon = true;
  m_isLoading = false;
  for (const Waiting& waiting : std::exchange(m_callbacks, {})) {
    Guarded(this, "the callback for a store image", [&] { waiting.callback(a_texture); });
  }
}

void StorePicture::UpdateImage(const Ref<Texture>& a_texture) {
  if (a_texture == m_icon) return;
  ClearImage();
  m_icon = a_texture;
  if (m_icon) ImageCache::SetImage(imagePath, m_icon);
}

void StorePicture::ClearImage() {
  m_icon = nullptr;
  ImageCache::RemoveFromCache(imagePath);
}

}  // namespace qorv
