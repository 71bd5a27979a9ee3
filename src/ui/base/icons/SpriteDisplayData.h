// Screens name their icons by template id; this is the template. SpriteDisplayData::UpdateImage(image, id) shows one.
#pragma once

#include <functional>

#include "engine/content/TemplateObject.h"

namespace qorv {

class Picture;
class Sprite;
class Texture;

class SpriteDisplayData final : public TemplateObject {
  QORV_TYPE(SpriteDisplayData, TemplateObject)
 public:
  // Gets the template, or none.
  using LoadCallback = std::function<void(SpriteDisplayData* a_data)>;

  SpriteDisplayData();
  ~SpriteDisplayData() override;

  const Ref<Sprite>& UISprite() const { return m_uiSprite; }

  static Ref<Sprite> GetIcon(int32_t a_tid);
  // The id 0 leaves the image as it is; one that gives nothing empties it.
  static void UpdateImage(const Ref<Picture>& a_image, int32_t a_tid);
  // At once when it is in the cache.
  static void GetIconAsync(int32_t a_tid, LoadCallback a_loadCallback);

 private:
  Ref<Sprite> m_uiSprite;
};

struct SpriteHelpers {
  // The whole texture, with its pivot at the bottom left.
  static Ref<Sprite> CreateSprite(const Ref<Texture>& a_tex);
};

}  // namespace qorv
